import type { Numeric } from '@/common/numeric'

/**
 * What a dealer buys from a supplier of doors. It begins as a request, which the supplier prices, and goes on as an order;
 * both have ids of their own. Amounts are in yuan, times in Unix seconds, 0 while nothing has happened.
 */
export interface DoorOrder {
  id?: Numeric
  order_number?: string
  /** 29 and the type of its supplier; `doorsBySalesman`, too, when a salesman has placed it. */
  order_type?: Numeric
  /** A `DoorState`; a request knows only `toReview` and, once it is priced, `depositDue`. */
  status?: Numeric
  merchant_message_id?: Numeric
  merchant_name?: string
  merchantInfo?: { merchant_name?: string } | null
  /** The trading company that placed it. */
  maoyi_merchant_id?: Numeric
  /** 1: placed by a salesman for a consumer. */
  is_merchant?: Numeric
  /** A text in lists. */
  address_data?: DoorAddress | string | null

  price?: Numeric
  deposit?: Numeric
  small_balance?: Numeric
  postage?: Numeric
  /** The same as the supplier has fixed them. */
  use_price?: Numeric
  use_deposit?: Numeric
  use_small_balance?: Numeric
  use_postage?: Numeric
  order_price?: Numeric
  /** Days of credit or reservation; with 0 all is paid at once. */
  credit_time?: Numeric

  create_time?: Numeric
  /** The same as a text, of a request. */
  create_at?: string
  deposit_time?: Numeric
  small_balance_time?: Numeric
  postage_time?: Numeric
  /** Until when they are to be paid. */
  small_balance_time_up?: Numeric
  postage_time_up?: Numeric
  order_pay_way?: string

  order_message?: string
  order_message_img?: string[] | null
  merchant_check_img?: string
  merchant_check_imgb?: string
  wuliu_img?: string
  wuliuyunshu?: string
  merchant_address?: string
  /** Pictures of the sizes that a salesman has agreed on, joined with "|". */
  small_img?: string
  /** What a consumer scans to pay. */
  code_img_deposit?: string
  code_img_small_balance?: string

  /** 0: received by a tap, otherwise signed for with a code by SMS. */
  jiu?: Numeric
  /** 1 while a repair runs, 2 when it is done. */
  repair_status?: Numeric
  is_discuss?: Numeric

  /** The goods, under the name that each list gives them: read them with `doorLines`. */
  normList?: DoorLineRecord[] | null
  googInfo?: DoorLineRecord[] | null
  details?: DoorLineRecord[] | null
  goodsDetail?: DoorLineRecord[] | null
}

export interface DoorAddress {
  nickname?: string
  phone?: Numeric
  address?: string
  detailed_address?: string
}

interface DoorLineRecord {
  good_name?: string
  good_img_thumbnail?: string
  good_img?: string
  name?: string
  norm_name?: string
  price?: Numeric
  postage?: Numeric
  good_postage?: Numeric
  order_num?: Numeric
}

/** One kind of goods within an order. */
export interface DoorLine {
  title: string
  picture: string
  norm: string
  /** One piece, in yuan. */
  price: Numeric
  /** Freight of one piece, in yuan. */
  postage: Numeric
  count: Numeric
}
