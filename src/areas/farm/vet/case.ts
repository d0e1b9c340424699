import type { Numeric } from '@/common/numeric'

/** A sick animal that its farm has reported, and what the vet did about it. */
export interface VetCase {
  id?: number
  /** 0 open, 1 handled. */
  status?: Numeric
  /** 0 as long as the vet has not written what he did. */
  result?: Numeric
  merchant_name?: string
  merchant_img?: string
  merchant_phone?: Numeric
  merchant_address?: string
  /** "2026-03-05 07:10:00" */
  create_at?: string
  xinpian_num?: string
  niu_cate?: string
  niu_color?: string
  /** Symptoms, medicine, what came of it, and a remark. */
  zhengzhuang?: string
  chufang?: string
  result_descc?: string
  descc?: string
}

/** Who looks: the farm at its own cases, the vet at those that wait for him or that he has handled. */
export type CaseView = 'farm' | 'waiting' | 'handled'

/** The animal as one finds it in the pen: the end of its chip's number, its breed and sex. */
export const animalOf = ({ xinpian_num, niu_cate, niu_color }: VetCase) =>
  [xinpian_num && `芯片尾号${String(xinpian_num).slice(-4)}`, niu_cate, niu_color].filter(Boolean).join('，')

/** The cases of each farm together, in the order in which the first of them comes. */
export function byFarm(cases: readonly VetCase[]) {
  const farms = new Map<string, { farm: VetCase; cases: VetCase[] }>()
  for (const one of cases) {
    const name = `${one.merchant_name} ${one.merchant_phone}`
    if (!farms.has(name)) farms.set(name, { farm: one, cases: [] })
    farms.get(name)!.cases.push(one)
  }
  return [...farms.values()]
}
