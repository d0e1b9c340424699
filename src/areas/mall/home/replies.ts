import type { Reply } from '@/api'
import type { Numeric } from '@/common/numeric'
import type {
  CartCoupon,
  ShippingFees,
  ProductCoupon,
  MallCategory,
  MallComment,
  MallProductDetails,
  MallCartLine,
  ListedMallProduct,
} from '@/records/mall'

declare module '@/api/replies' {
  interface Replies {
    'third_goods.doGetClass': MallCategory[] | null
    /** The reply's `data` contains another `data` object with the list. */
    'third_goods.doGetGoodsList': { data?: { list?: ListedMallProduct[] | null } | null } | null
    'third_goods.doGetGoodsDetail': { data?: MallProductDetails | null } | null
    'third_goods.handeGetComment': MallComment[] | null
    'third_goods.handleGetGoodsCoupon': ProductCoupon | null
    'third_goods.handleCheckCoupon': CartCoupon[] | null
    'third_goods.doGetOrderDetail': Reply<ShippingFees | null> | null
  }

  interface RequestParams {
    'third_goods.doGetClass': { source?: Numeric; parent_id?: Numeric }
    'third_goods.doGetGoodsDetail': { id: Numeric; type: string }
    'third_goods.handeGetComment': { page: Numeric; limit: Numeric; sku: string }
    'third_goods.handleGetGoodsCoupon': { third_id?: Numeric; type?: string }
    'third_goods.handleCheckCoupon': { goods: (string | number)[] }
    'third_goods.handeAddCart': { merchant_message_id: Numeric; good_num: Numeric; data: MallCartLine }
    'third_goods.handleReciveGoodsCoupon': { third_id?: Numeric; type?: string }
    'third_goods.doGetGoodsList': {
      source: Numeric
      page?: Numeric
      limit?: Numeric
      category_id?: Numeric
      search_words?: string
      /** Only products with this tag, or 1 for products that users can share to earn a commission. */
      tag?: Numeric
      share_scale?: Numeric
      /** Only limited offers that end after this Unix time. */
      end_time?: Numeric
    }
    /** Returns the shipping fees, despite its name. */
    'third_goods.doGetOrderDetail': {
      sku: { sku: Numeric; number: number }[]
      consignee: string
      phone: Numeric
      province: string
      city: string
      area: string
      street: string
      description: string
    }
  }
}
