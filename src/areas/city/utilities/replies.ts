import type { Numeric } from '@/common/numeric'

/** A household's account at the company for water or gas, under the company's own words. */
export interface UtilityBill {
  member?: {
    用户名称?: string
    用户地址?: string
    用户电话?: Numeric
    用户余额?: Numeric
    用户性质?: string
  } | null
  /** The account owes nothing, and has no bill. */
  result?: boolean
  msg?: {
    用户编号?: Numeric
    欠费月份?: string
    用量?: Numeric
    上次余额?: Numeric
    本次余额?: Numeric
    /** Yuan. */
    总欠费?: Numeric
  } | null
}

declare module '@/api/replies' {
  interface Replies {
    'user.water': UtilityBill | null
  }

  interface RequestParams {
    'user.water': { merchant_id: Numeric; house_number: string }
  }
}
