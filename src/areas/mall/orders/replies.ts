import type { Numeric } from '@/common/numeric'
import type { MallCartLine } from '@/records/mall'
import type { OrderKind } from '@/records/orderKind'

declare module '@/api/replies' {
  interface PaymentParams {
    mallOrder: {
      order_type: typeof OrderKind.mall
      /** Price before all discounts, in yuan. */
      total_money: string
      money: string
      user_id: Numeric | undefined
      address_id: Numeric | undefined
      /** The delivery address for external suppliers. */
      third_address: {
        consignee?: string
        phone?: Numeric
        province?: string
        city?: string
        area?: string
        street?: string
        description?: string
      }
      goods: MallCartLine[]
      /** Products that external suppliers ship. */
      spu: { sku: Numeric; number: number }[]
      transport: number
      goods_type: Numeric
      pay_mode: string
      share_user_id?: Numeric
      user_coupon_id?: Numeric
      user_third_coupon_id?: Numeric
      is_sell?: Numeric
      /** IDs of the coupons that are only valid for one product. */
      single_coupon?: (Numeric | undefined)[]
      /** IDs of the merchants, separated by commas. */
      merchant_id?: string
    }
  }
}
