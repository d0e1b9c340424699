import type { Numeric } from '@/common/numeric'

/** The driver who carries a shipment, and the number plates of the vehicle. */
export interface Carrier {
  /** Name of the company that employs the driver. */
  chengyundanwei?: string
  /** Name of the driver. */
  staff_name?: string
  phone?: Numeric
  car_num?: string
  /** A second number plate, such as the trailer's. */
  car_numb?: string
}

// Freight statuses: the values of `status` in a freight order, from first to last.

/** The shipper has created the order, but drivers can't see it yet. */
export const freightPublished = 1
/** Drivers can take the order. A driver who has taken it still has to pay the service fee. */
export const freightOffered = 2
/** The driver has paid the service fee. The driver and the shipper now agree on the price. */
export const freightAgreeing = 3
/** The shipment is on its way. */
export const freightUnderWay = 4
/** The recipient has signed for the shipment. */
export const freightSigned = 5

/** A merchant's order to transport goods. Amounts are in yuan. The server has formatted all times for display. */
export interface FreightOrder {
  id?: number
  order_number?: string
  /** A freight status, such as `freightUnderWay`. */
  status?: Numeric
  /** 2: the driver has to pay the service fee before `end_time`. */
  form_type?: Numeric
  end_time?: string | null
  /** Id of the driver's service fee payment. The recorded route of the shipment has the same id. */
  order_id?: Numeric | null

  /** Name of the merchant who ships the goods. */
  merchant_name?: string
  /** Name of the contact person at the shipper. */
  merchant_user_name?: string
  /** Phone number of the contact person at the shipper. */
  merchant_user_phone?: Numeric
  /** Address where the driver picks up the goods. */
  send_address?: string
  /** Name of the company that receives the goods. */
  get_user_danwei?: string
  /** Name of the recipient. */
  get_user_name?: string
  /** Phone number of the recipient. */
  get_user_phone?: Numeric
  /** Delivery address. */
  get_user_address?: string
  /** The driver. Missing until a driver has taken the order. */
  sj?: Carrier | null

  /** Required vehicle type. */
  car?: string
  /** Required vehicle body, such as 冷藏 (refrigerated). */
  peizhi?: string
  /** Length of the vehicle's cargo area, as display text. */
  xiangchang?: string
  /** Maximum load of the vehicle, as display text. */
  zaizhong?: string
  /** Cargo volume of the vehicle, as display text. */
  zaifang?: string

  goods_name?: string
  /** Type of the tracking chips for the goods. 0: standard chips. Any other value: high-precision chips. */
  need_xinpian?: Numeric
  /** Packaging of the goods. */
  descc?: string
  /** Quantity, as display text. */
  goods_num?: Numeric
  good_img_thumbnail?: string
  /** Loading time. */
  fahuo_timea?: string
  /** Time by which the goods have to arrive. */
  daohuo_time?: string
  /** Maximum time that the driver waits for the goods to be unloaded. */
  xiehuoshijian?: string

  /** Freight charge that the shipper has offered. */
  postage?: Numeric
  /** Freight charge that the shipper and the driver have agreed on. */
  shiji_postage?: Numeric
  /** 1: the shipper has paid the freight charge. */
  shiji_postage_status?: Numeric
  /** Id of the freight charge payment. */
  shiji_postage_pay_orderid?: Numeric | null
  /** Technical service fee, which the shipper pays to the platform. */
  jishufei?: Numeric
  /** 1: the shipper has paid the technical service fee. */
  jishufei_status?: Numeric
  /** Id of the technical service fee payment. */
  jishu_pay_orderid?: Numeric | null
  /** Payment terms: one of `freightPaymentTerms`. */
  pay_type?: string
  /** Remarks. */
  beizhu?: string

  /** 1: the driver's phone has recorded the complete route. */
  guiji_status?: Numeric
  create_at?: string
  /** Time at which the goods were shipped. */
  sj_ok_time?: string
  /** Time at which the recipient signed for the goods. */
  get_time?: string
  /** 0: the recipient hasn't signed for the goods yet. */
  get_status?: Numeric
  /** 1: the shipper has written a review. */
  comment_status?: Numeric
  /** Number of stars in the review. */
  comment_star?: Numeric
  /** Text of the review. */
  comment_descc?: string
}

/** Pictures and videos that a driver has uploaded during a shipment. */
export interface FreightUpload {
  id?: number
  create_at?: string
  /** Remarks. */
  descc?: string
  /** Paths of the pictures, separated by "|". */
  content?: string | null
  /** Paths of the videos, separated by "|". */
  contentb?: string | null
}

/** An entry in the merchant's address book for freight orders: a sender or a recipient. */
export interface FreightAddress {
  id?: number
  /** 1: address of a sender, 2: address of a recipient. */
  type?: Numeric
  /** Province, city and district, separated by spaces. */
  city?: string
  /** Street and house number. */
  city_detail?: string
  /** Name of the contact person. */
  user?: string
  phone?: string
  /** Full address, which the server creates from `city` and `city_detail`. */
  address?: string
}

/** A contact that the user has chosen from the phone's address book for a freight order. */
export interface FreightContact {
  /** Position of the contact in the phone's address book. */
  id: number
  name: string
  phone: string
  img: ''
}
