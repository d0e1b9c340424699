import type { Numeric } from '@/common/numeric'

/** A report about a sick animal, including the vet's treatment. */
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

/** Cases that a page shows: all cases of a farmer's farm (`farm`), or a vet's open (`waiting`) or handled cases. */
export type CaseView = 'farm' | 'waiting' | 'handled'

/**
 * Groups vet cases by farm, in the order in which the farms first appear. Each case contains the farm's name and
 * address, so `farm` is simply the group's first case.
 */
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
