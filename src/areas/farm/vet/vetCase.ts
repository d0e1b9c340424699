import type { Numeric } from '@/common/numeric'

/** A sick animal that a farm has reported, and how the vet treated it. */
export interface VetCase {
  id?: number
  /** 0 open, 1 handled. */
  status?: Numeric
  /** 0 until the vet has entered the treatment. */
  result?: Numeric
  merchant_name?: string
  merchant_img?: string
  merchant_phone?: Numeric
  merchant_address?: string
  /** Time of the report: "2026-03-05 07:10:00". */
  create_at?: string
  xinpian_num?: string
  niu_cate?: string
  niu_color?: string
  /** Symptoms. */
  zhengzhuang?: string
  /** Prescribed medicine. */
  chufang?: string
  /** Result of the treatment. */
  result_descc?: string
  /** Remark. */
  descc?: string
}

/** Which cases a page shows: all cases of the user's farm, or the open (`waiting`) or handled cases of a vet. */
export type CaseView = 'farm' | 'waiting' | 'handled'

/** Returns the end of the chip number, the breed and the sex, so that the vet can find the animal in the pen. */
export function describeSickAnimal({ xinpian_num: chipNumber, niu_cate: breed, niu_color: sex }: VetCase) {
  const chipNumberEnd = chipNumber && `芯片尾号${String(chipNumber).slice(-4)}`
  return [chipNumberEnd, breed, sex].filter(Boolean).join('，')
}

/** Groups cases by farm. The farms appear in the order of their first cases. */
export function groupCasesByFarm(cases: readonly VetCase[]) {
  const groups = new Map<string, { farm: VetCase; cases: VetCase[] }>()
  for (const vetCase of cases) {
    const farmKey = `${vetCase.merchant_name} ${vetCase.merchant_phone}`
    const group = groups.get(farmKey)
    if (group) group.cases.push(vetCase)
    else groups.set(farmKey, { farm: vetCase, cases: [vetCase] })
  }
  return [...groups.values()]
}
