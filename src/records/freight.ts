import type { Numeric } from '@/common/numeric'

/** Who carries the goods, and in what. */
export interface Carrier {
  /** The company he drives for. */
  chengyundanwei?: string
  staff_name?: string
  phone?: Numeric
  car_num?: string
  /** A second number plate, such as that of the trailer. */
  car_numb?: string
}

/** How it stands: offered to drivers, or taken, and the driver owes his fee; then both agree on the money. */
export const [freightPublished, freightOffered, freightAgreeing, freightUnderWay, freightSigned] = [
  1, 2, 3, 4, 5,
] as const

/** Goods that a merchant has a driver carry. Amounts are in yuan, times are texts to show. */
export interface FreightOrder {
  id?: number
  order_number?: string
  status?: Numeric
  /** With 2 the driver has until `end_time` to pay his fee. */
  form_type?: Numeric
  end_time?: string | null
  /** What the cashier knows the driver's fee by, and his recorded way, too. */
  order_id?: Numeric | null

  merchant_name?: string
  merchant_user_name?: string
  merchant_user_phone?: Numeric
  send_address?: string
  get_user_danwei?: string
  get_user_name?: string
  get_user_phone?: Numeric
  get_user_address?: string
  /** Who carries it, once somebody has taken it. */
  sj?: Carrier | null

  /** The vehicle: type, body, length of the box, load and volume. */
  car?: string
  peizhi?: string
  xiangchang?: string
  zaizhong?: string
  zaifang?: string

  goods_name?: string
  /** 0 when its goods have plain chips to be traced by, and otherwise the precise ones. */
  need_xinpian?: Numeric
  /** How it is packed. */
  descc?: string
  goods_num?: Numeric
  good_img_thumbnail?: string
  fahuo_timea?: string
  daohuo_time?: string
  /** How long the driver waits for the unloading. */
  xiehuoshijian?: string

  /** The freight that was offered, and the one that was agreed on. */
  postage?: Numeric
  shiji_postage?: Numeric
  /** 1 once it is paid. */
  shiji_postage_status?: Numeric
  shiji_postage_pay_orderid?: Numeric | null
  /** The technical service fee. */
  jishufei?: Numeric
  jishufei_status?: Numeric
  jishu_pay_orderid?: Numeric | null
  pay_type?: string
  beizhu?: string

  /** 1 once the way has been recorded. */
  guiji_status?: Numeric
  create_at?: string
  sj_ok_time?: string
  get_time?: string
  /** 0 until it is signed for. */
  get_status?: Numeric
  /** 1 once it is rated. */
  comment_status?: Numeric
  comment_star?: Numeric
  comment_descc?: string
}

/** What a driver has uploaded at one time: pictures and videos, each joined with "|". */
export interface FreightUpload {
  id?: number
  create_at?: string
  descc?: string
  content?: string | null
  contentb?: string | null
}

/** Somebody who sends or gets freight, with his address. */
export interface FreightAddress {
  id?: number
  type?: Numeric
  /** Province, city and district, with blanks between. */
  city?: string
  city_detail?: string
  user?: string
  phone?: string
  /** All of it in one text, which the server writes. */
  address?: string
}

/** Somebody from the phone's address book who is to take part in a freight order. */
export interface FreightContact {
  /** His place in the phone's address book. */
  id: number
  name: string
  phone: string
  img: ''
}
