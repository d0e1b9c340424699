import type { Numeric } from '@/common/numeric'
import type { OrderKind } from '@/records/orderKind'

/** A customer's account at a water or gas company, with the unpaid bill in `msg`. */
export interface UtilityBill {
  member?: {
    用户名称?: string
    用户地址?: string
    用户电话?: Numeric
    用户余额?: Numeric
    用户性质?: string
  } | null
  /** True if the customer has no unpaid bill. */
  result?: boolean
  msg?: {
    用户编号?: Numeric
    欠费月份?: string
    用量?: Numeric
    上次余额?: Numeric
    本次余额?: Numeric
    /** Total amount due, in yuan. */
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

  interface PaymentParams {
    /** Gas bills have the same fields as water bills. */
    utilityBill: {
      order_type: typeof OrderKind.utilities
      merchant_id: Numeric
      money: Numeric
      water_name: string
      house_number: Numeric
      water_month: string
    }
  }
}
