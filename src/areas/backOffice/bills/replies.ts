import type { Numeric } from '@/common/numeric'
import type { BillTotals } from '@/components/list/BillSearch.vue'

/** Money that a shop took in. Amounts are yuan. */
export interface ShopBill {
  id?: number
  order_number?: string
  /** Its words stand in `records/bill.ts`. */
  order_type?: Numeric
  /** 1: paid with a coupon. */
  is_coupon?: Numeric
  /** How it was paid, in words. */
  order_pay_way?: string
  /** What the customer paid. */
  order_price?: Numeric
  now_money?: Numeric
  /** What a subsidised coupon took off. */
  subsidy?: Numeric | null
  /** The face value of a coupon, and what the customer had paid for it. */
  discount?: Numeric
  money?: Numeric
  pay_time?: Numeric
}

export interface ShopBillDetail extends ShopBill {
  total_price?: Numeric
  /** What the customer had paid for the coupon; lists call it `money`. */
  price?: Numeric
  main_title?: string
  consume_number?: Numeric
  /** The part that a pickup card paid; an empty list when there was none. */
  thirdCouponInfo?: { id?: Numeric; coupon_money?: Numeric } | never[] | null
}

interface ShopBillPage extends BillTotals {
  order?: ShopBill[] | null
}

/** A payment by the shop's code, perhaps with a voucher of the city. */
export interface VoucherCollection {
  id?: number
  order_number?: string
  pay_time?: Numeric
  /** What the shop got: what the customer paid, and what the voucher took off. */
  total_price?: Numeric
  now_money?: Numeric
  is_coupon?: Numeric
  subsidy?: Numeric | null
}

export interface VoucherCollectionDetail extends VoucherCollection {
  order_pay_way?: string
  /** Its number at the payment service. */
  order?: Numeric
  consume_title?: string
  consume_number?: Numeric
}

/** A coupon that the shop sold. */
interface SoldCoupon {
  id?: number
  order_number?: string
  order_pay_way?: string
  /** 0 not used, 1 used, otherwise expired. */
  status?: Numeric
  pay_time?: Numeric
  order_price?: Numeric
}

/** A voucher of the city that was used at the shop. */
interface UsedVoucher {
  consume_number?: Numeric
  consume_full_money?: Numeric
  consume_money?: Numeric
  use_time?: Numeric
  /** The bill that it helped to pay. */
  order_id?: number
}

/** A coupon of the platform, or of a task that somebody shares, for whoever asks for it. */
export interface FreeCoupon {
  id?: number
  money?: Numeric
  descc?: string
  end_time?: Numeric
  /** 0 to be had, 1 had already, 2 none left. */
  get_status?: Numeric
}

/** The same from a service provider, above a certain amount. */
export interface ProviderCoupon {
  id?: number
  money?: Numeric
  full_money?: Numeric
  service_name?: string
  start_time?: Numeric
  end_time?: Numeric
  /** 0 to be had. */
  is_get?: Numeric
}

/** One page of a list about a shop. */
interface ShopPage {
  merchant_message_id: Numeric
  page: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'merchant.getAllOrder': ShopBillPage | null
    'merchant.orderDetail': ShopBillDetail | null
    'merchant.financeTotal': ShopBillPage | null
    'merchant.couponOrder': SoldCoupon[] | null
    'merchant.consumerCouponOrder': UsedVoucher[] | null
    'couponMore.platformCouponList': FreeCoupon[] | null
    'couponMore.serviceCouponList': ProviderCoupon[] | null
    'couponMore.taskInfoForTaskId': FreeCoupon[] | null
    'user.getCouponList': VoucherCollection[] | null
    'user.couponDetail': VoucherCollectionDetail | null
  }

  interface RequestParams {
    'merchant.getAllOrder': ShopPage & { order_type: string; is_coupon: string; startingTime: string; endTime: string }
    'merchant.orderDetail': { id: Numeric }
    'merchant.financeTotal': ShopPage & { status: Numeric; order_type: Numeric }
    'merchant.couponOrder': ShopPage
    'merchant.consumerCouponOrder': ShopPage
    'couponMore.taskInfoForTaskId': { task_id?: Numeric; top_user?: string }
    'user.getCouponList': { page: Numeric }
    'user.couponDetail': { id: Numeric }
    'couponMore.getCouponFromPlatform': { id: Numeric }
    'couponMore.getTaskCoupon': { task_id?: Numeric; top_user?: string; phone?: string }
    'couponMore.getServiceCoupon': { couponId: Numeric }
  }
}
