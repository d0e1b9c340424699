import type { Numeric } from '@/common/same'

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
