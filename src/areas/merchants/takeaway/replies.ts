/*
 * Adds the takeaway and errand requests to the app's shared API types, so a call such as
 * `api.leg_work.getFee` can be checked by name. The declarations extend the interfaces of
 * `@/api/replies` with what requests answer, what they take, and what a payment sends. Keys join
 * the group and the method with a dot. It has types alone and leaves no code at run time.
 */
import type { Numeric } from '@/common/numeric'
import type { AdRecord } from '@/records/adsAndNews'
import type { OrderKind } from '@/records/orderKind'
import type { OrderedProductParams } from '../orders/replies'
import type { TakeawayRecord } from './takeawayOrder'

/** Content of the rider's dashboard. Amounts are in yuan. */
export interface RiderDashboard {
  /** The rider. `status` is a `DutyStatus`. */
  user?: { status?: Numeric } | null
  /** The order that the rider is delivering, if any. */
  now_order?: TakeawayRecord | [] | '' | null
  today_order_money?: Numeric
  today_order_count?: Numeric
  month_order_money?: Numeric
  month_order_count?: Numeric
}

/**
 * The imports above make this a module, so the block merges into the existing interfaces; in a
 * file without imports or exports it would declare a separate module instead.
 */
declare module '@/api/replies' {
  interface Replies {
    'leg_work.getBanner': AdRecord[] | null
    'leg_work.getFee': Numeric | null
    'leg_work.getMoney': Numeric | null
    'leg_work.getOrderDetail': TakeawayRecord | null
    'leg_work.getRiderOrderList': TakeawayRecord[] | null
    'leg_work.getRiderInfo': RiderDashboard | null
  }

  // Some requests, such as `leg_work.loop`, have parameters here but no entry in `Replies`.
  interface RequestParams {
    'leg_work.getFee': { merchant_id: Numeric; address_id: Numeric }
    'leg_work.getMoney': { lat: Numeric; lng: Numeric; address_id: Numeric; weight: Numeric }
    'leg_work.getOrderDetail': { lat: Numeric; lng: Numeric; order_id: Numeric }
    'leg_work.getRiderOrderList': { lat: Numeric; lng: Numeric; type: Numeric }
    'leg_work.getRiderInfo': { lat: Numeric; lng: Numeric }
    'leg_work.loop': { lat: Numeric; lng: Numeric }
    'coupon.refund': { out_trade_no: string }
    'leg_work.doRiderEditStatus': { order_id: Numeric; status: Numeric }
    'leg_work.doRiderGetOrder': { order_id: Numeric }
    'leg_work.doShopEditStatus': { order_id: Numeric; status: Numeric }
    'leg_work.refund': { order_id: Numeric; refund_remarks: string; status: Numeric }
    'leg_work.RiderStatus': { status: Numeric }
  }

  interface PaymentParams {
    /** `order_type` is `goods` if the customer picks up the order. */
    takeaway: {
      order_type: typeof OrderKind.takeaway | typeof OrderKind.goods
      shop_id: Numeric
      merchant_id: Numeric
      goods_message: OrderedProductParams[]
      /** ID of the user who shared the product and earns a commission. */
      share_user_id?: Numeric
      address_id: Numeric
      canteen_time: string
      remarks: string
      pay_mode: string
      money: Numeric
    }
    errand: {
      order_type: typeof OrderKind.errand
      /**
       * Coordinates of the pickup place; the delivery address goes by `address_id`.
       */
      takefood_to_lat: Numeric
      takefood_to_lng: Numeric
      /**
       * Name and address of the pickup place, as in "春风超市|人民路1号".
       */
      takefood_address: string
      takefood_send_time: string
      takefood_weight: Numeric
      remarks: string
      address_id: Numeric
      pay_mode: string
      money: Numeric
    }
  }
}
