import type { Numeric } from '@/common/numeric'
import type { MerchantListRow } from '@/records/merchant'
import type { OrderKind } from '@/records/orderKind'

/** A category of housekeeping services. */
export interface ServiceCategory {
  id?: Numeric
  name?: string
  thumb?: string
  /** URL of the page to open instead of the category's list of services. */
  url?: string
}

export interface ServiceVariant {
  id?: Numeric
  specs_name?: string
  /** Price in yuan. */
  specs_price?: Numeric
}

export interface ServiceRecord {
  id?: Numeric
  good_name?: string
  swiper_img?: string[] | null
  /** Price of the cheapest variant in yuan. */
  min_price?: Numeric
  /** HTML description. The server sends it only with the details of a service, not in lists. */
  good_service_content?: string
  /** Variants such as "2 hours". The server sends them only with the details of a service, not in lists. */
  specs?: ServiceVariant[] | null
}

export interface ServiceReview {
  user_nickname?: string
  image?: string
  evaluate_xing?: Numeric
  evaluate_content?: string
  /** The first element contains the paths of all pictures, separated by commas. */
  evaluate_img?: string[] | null
  create_time?: string
  merchant_name?: string
}

/** A merchant that offers a service at its own price. */
export interface ServiceOffer {
  merchant_id?: Numeric
  merchant_name?: string
  merchant_address?: string
  merchant_phone?: Numeric
  latitude?: Numeric
  longitude?: Numeric
  real_price?: Numeric
  shop_sales_num?: Numeric
}

export interface ServiceOrder {
  id?: Numeric
  order_number?: string
  good_name?: string
  specs_name?: string
  good_thumb?: string
  merchant_name?: string
  price?: Numeric
  /** Time at which the merchant visits the customer. */
  time?: string
  create_time?: string
  nickname?: string
  phone?: Numeric
  detailed_address?: string
  /** See `ServiceOrderStatus`. */
  status?: Numeric
}

/** A domestic worker in the district's public register. */
export interface WorkerRecord {
  id?: Numeric
  img?: string
  number?: string
  name?: string
  /** 1 male, 2 female. */
  sex?: Numeric
  age?: Numeric
  city?: string
  IDCard?: string
  work_year?: Numeric
  marriage?: string
  education?: string
  healthy?: string
  credit_status?: string
  /** Result of the worker's training and exams. */
  assessment?: string
  skills_level?: string
  limit_time?: string
  // The ID card photos are private, so the app doesn't show them.
  IDCardFront?: string
  IDCardBack?: string
  /** Picture of the training certificate. */
  employment?: string
  /** Picture of the skills certificate. */
  skillset?: string
  experience?: { exp_time?: string; exp_name?: string; exp_content?: string }[] | null
  glory?: { glory_time?: string; glory_name?: string; glory_content?: string }[] | null
}

export interface WorkerReview {
  image?: string
  user_nickname?: string
  create_time?: string
  level?: Numeric
  content?: string
}

export interface WorkerReply {
  housePeople?: WorkerRecord
  houseSkills?: { img?: string; name?: string }[] | null
  merchant?: { merchant_name?: string; merchant_address?: string; merchant_introduce?: string } | null
  count?: Numeric
  score?: Numeric
  houseComment?: WorkerReview[] | null
}

/** One of the operator's local service centres. */
export interface ServiceHall {
  id?: Numeric
  img?: string
  name?: string
  synopsis?: string
  address?: string
  latitude?: Numeric
  longitude?: Numeric
  /** Picture paths, separated by commas. */
  carousel?: string
  url?: string
}

declare module '@/api/replies' {
  interface Replies {
    'Nhome.getClassify': ServiceCategory[] | null
    'Nhome.getHotClassify': ServiceCategory[] | null
    'Nhome.getGoodsFormHotClassify': ServiceRecord[] | null
    'Nhome.getGoodsFormClassify': { name?: string; goods?: ServiceRecord[] | null }[] | null
    'Nhome.getGoods': ServiceRecord | null
    'Nhome.getGoodsComment': ServiceReview[] | null
    'Nhome.getMerchant': ServiceOffer[] | null
    'Nhome.markOrder': { orderid?: Numeric } | null
    'Nhome.getNhomeOrderList': ServiceOrder[] | null
    'Nhome.merchantOrderList': ServiceOrder[] | null
    'Nhome.getOrderInfo': ServiceOrder | null
    'Nhome.cancelOrder': null
    'Nhome.userEndOrder': null
    'Nhome.refundOrder': null
    'Nhome.userToEvaluate': null
    'Nhome.merchantToOrder': null
    'merchant.getHousePeopleInfo': WorkerReply | null
    'merchant.addComment': null
    /** `vip` is 1 or 2 for the two kinds of VIP merchants. */
    'merchant.Housekeeping': (MerchantListRow & { vip?: Numeric })[] | null
    /** The server sends one hall if the request contains an `id`, otherwise a list. */
    'merchant.cityLife': ServiceHall[] | ServiceHall | null
  }

  interface RequestParams {
    'Nhome.getGoodsFormHotClassify': { cateId: Numeric }
    'Nhome.getGoodsFormClassify': { cateId: Numeric }
    'Nhome.getGoods': { goodId: Numeric }
    'Nhome.getGoodsComment': { goodId: Numeric; page: Numeric }
    'Nhome.getMerchant': { goodId: Numeric; goodSpecsId: Numeric }
    'Nhome.markOrder': { time: string; goodId: Numeric; specsId: Numeric; merchantId: Numeric; addressId: Numeric }
    'Nhome.getNhomeOrderList': { page: Numeric; type: Numeric }
    'Nhome.merchantOrderList': { page: Numeric; type: string }
    'Nhome.getOrderInfo': { orderid: Numeric }
    'Nhome.cancelOrder': { orderid: Numeric }
    'Nhome.userEndOrder': { orderid: Numeric }
    'Nhome.refundOrder': { refund_desc: string; refund_img: string; orderid: Numeric }
    'Nhome.userToEvaluate': {
      orderid: Numeric
      evaluate_type: string
      evaluate_xing: Numeric
      evaluate_content: string
      evaluate_img: string
    }
    'Nhome.merchantToOrder': { orderid: Numeric; status: Numeric }
    'merchant.getHousePeopleInfo': { id: Numeric }
    'merchant.addComment': { score: Numeric; evaluationDetail: string; id: Numeric }
    'merchant.Housekeeping': { page: Numeric; keywords: string }
    'merchant.cityLife': { longitude?: Numeric; latitude?: Numeric; keywords?: string; id?: Numeric }
  }

  interface PaymentParams {
    housekeepingOrder: { order_type: typeof OrderKind.housekeeping; orderid: Numeric; money: Numeric }
  }
}
