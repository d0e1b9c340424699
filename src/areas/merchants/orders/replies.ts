import type { PricedOrderLine } from '@/areas/merchants/shops/productPrices'
import type { Numeric } from '@/common/numeric'
import type { OrderKind } from '@/records/orderKind'

/** A product in an order request. `money` is the price of one unit in yuan. */
export interface OrderedProductParams {
  id: Numeric | undefined
  /** ID of the variant, or an empty string. */
  norm_id: Numeric
  num: Numeric | undefined
  money: Numeric | undefined
}

/** What the user orders in a merchant's shop: a coupon, meals or products. */
type ShopOrderContents =
  | { order_type: typeof OrderKind.coupon; coupon_id: Numeric }
  | {
      order_type: typeof OrderKind.meal
      goods_message: OrderedProductParams[]
      canteen_time: string
      /** Only sent if the meal is delivered. */
      address_id?: Numeric
    }
  | {
      order_type: typeof OrderKind.goods
      goods_message: OrderedProductParams[]
      canteen_time: string
      address_id: Numeric
    }

declare module '@/api/replies' {
  interface Replies {
    'user.createOrderT': { order_id?: number } | null
  }

  interface RequestParams {
    'user.createOrderT': { coupon_code: string; address_id: Numeric; order_message: string; merchant_id: Numeric }
    /** Pays with stored-value cards. `remarks` contains their card numbers. */
    'user.payCardOrder': {
      goods_message: PricedOrderLine[]
      remarks: (Numeric | undefined)[]
      address_id: Numeric
      merchant_id: Numeric
      order_message: string
    }
  }

  interface PaymentParams {
    shopOrder: ShopOrderContents & {
      shop_id: Numeric
      /** The buyer's note. */
      supplement: string
      niu_ka: Numeric
      /** ID of the user who shared the product and earns a commission. */
      share_user_id?: Numeric
      other_id?: Numeric
      pay_mode: string
      /** IDs of the pickup cards or group coupons. */
      user_third_coupon_id: (Numeric | undefined)[]
      /** Sent in payments from the talent wallet and in the mini program. */
      merchant_id?: Numeric
      /** Only for the talent wallet. */
      personnel_id?: Numeric
      /** Price before all discounts, for the mini program. */
      money?: Numeric
    }
  }
}
