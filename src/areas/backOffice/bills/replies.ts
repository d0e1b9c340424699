import type { Numeric } from '@/common/numeric'
import type { BillTotals } from '@/components/list/BillSearch.vue'

/** A merchant's bill for a payment from a customer. Amounts are in yuan. */
export interface ShopBill {
  id?: number
  order_number?: string
  /** Type of the paid order. `records/bill.ts` contains the labels. */
  order_type?: Numeric
  /** 1: the customer used a coupon. */
  is_coupon?: Numeric
  /** Name of the payment method. */
  order_pay_way?: string
  /** Amount that the customer paid. */
  order_price?: Numeric
  now_money?: Numeric
  /** Discount from a subsidised coupon. */
  subsidy?: Numeric | null
  /** Face value of the coupon. */
  discount?: Numeric
  /** Price that the customer paid for the coupon. */
  money?: Numeric
  pay_time?: Numeric
}

export interface ShopBillDetail extends ShopBill {
  total_price?: Numeric
  /** Price that the customer paid for the coupon. In lists, this field is called `money`. */
  price?: Numeric
  /** Title of the coupon. */
  main_title?: string
  /** Number of the coupon. */
  consume_number?: Numeric
  /** The pickup card that covered part of the price, or an empty array if the customer didn't use one. */
  thirdCouponInfo?: { id?: Numeric; coupon_money?: Numeric } | never[] | null
}

interface ShopBillPage extends BillTotals {
  order?: ShopBill[] | null
}

/** A payment from a customer who scanned the shop's QR code with the app. Amounts are in yuan. */
export interface QrCodePayment {
  id?: number
  order_number?: string
  pay_time?: Numeric
  /** Amount that the shop received: the sum of `now_money` and `subsidy`. */
  total_price?: Numeric
  /** Amount that the customer paid. */
  now_money?: Numeric
  /** 1: the customer used a city voucher. */
  is_coupon?: Numeric
  /** Amount that the city paid for the voucher. */
  subsidy?: Numeric | null
}

export interface QrCodePaymentDetail extends QrCodePayment {
  order_pay_way?: string
  /** Transaction number of the payment service. */
  order?: Numeric
  /** Title of the city voucher. */
  consume_title?: string
  /** Number of the city voucher. */
  consume_number?: Numeric
}

/** A coupon that the shop has sold. */
interface SoldCoupon {
  id?: number
  order_number?: string
  order_pay_way?: string
  /** 0: unused, 1: used, any other value: expired. */
  status?: Numeric
  pay_time?: Numeric
  order_price?: Numeric
}

/** A city voucher that a customer has used in the shop. Amounts are in yuan. */
interface UsedVoucher {
  consume_number?: Numeric
  /** Minimum purchase amount for using the voucher. */
  consume_full_money?: Numeric
  /** Value of the voucher. */
  consume_money?: Numeric
  use_time?: Numeric
  /** ID of the bill that was paid with the voucher. */
  order_id?: number
}

/** A free coupon from the platform, or from a task that a member has shared. */
export interface FreeCoupon {
  id?: number
  /** Value in yuan. */
  money?: Numeric
  /** Description. */
  descc?: string
  end_time?: Numeric
  /** 0: the user can claim the coupon, 1: the user has claimed it, 2: none are left. */
  get_status?: Numeric
}

/** A free coupon from a service provider, with a minimum purchase amount. */
export interface ProviderCoupon {
  id?: number
  /** Value in yuan. */
  money?: Numeric
  /** Minimum purchase amount in yuan. */
  full_money?: Numeric
  /** Name of the service provider. */
  service_name?: string
  start_time?: Numeric
  end_time?: Numeric
  /** 0: the user can claim the coupon, any other value: the user has claimed it. */
  is_get?: Numeric
}

/** Request params for one page of a shop's bills or coupons. */
interface ShopListParams {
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
    'user.getCouponList': QrCodePayment[] | null
    'user.couponDetail': QrCodePaymentDetail | null
  }

  interface RequestParams {
    'merchant.getAllOrder': ShopListParams & {
      order_type: string
      is_coupon: string
      startingTime: string
      endTime: string
    }
    'merchant.orderDetail': { id: Numeric }
    'merchant.financeTotal': ShopListParams & { status: Numeric; order_type: Numeric }
    'merchant.couponOrder': ShopListParams
    'merchant.consumerCouponOrder': ShopListParams
    'couponMore.taskInfoForTaskId': { task_id?: Numeric; top_user?: string }
    'user.getCouponList': { page: Numeric }
    'user.couponDetail': { id: Numeric }
    'couponMore.getCouponFromPlatform': { id: Numeric }
    'couponMore.getTaskCoupon': { task_id?: Numeric; top_user?: string; phone?: string }
    'couponMore.getServiceCoupon': { couponId: Numeric }
  }
}
