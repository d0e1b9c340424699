import type { Numeric } from '@/common/numeric'

/**
 * A dealer's order for doors. It starts as a request, which the supplier reviews and prices. The request then becomes
 * an order with a new id.
 *
 * Amounts are in yuan. Times are in Unix seconds, or 0 if the event hasn't happened yet.
 */
export interface DoorOrder {
  id?: Numeric
  order_number?: string
  /** An `OrderKind`. 32 if a salesman placed the order, and otherwise 29 plus the supplier's `merchant_type`. */
  order_type?: Numeric
  /** A `DoorState`. A request is `toReview` until the supplier has priced it, and then `depositDue`. */
  status?: Numeric
  /** Id of the supplier's shop. */
  merchant_message_id?: Numeric
  /** Name of the supplier. For requests, `merchantInfo` contains the name instead. */
  merchant_name?: string
  merchantInfo?: { merchant_name?: string } | null
  /** Id of the trading company that placed the order on behalf of the dealer. */
  maoyi_merchant_id?: Numeric
  /** 1: a salesman placed the order on behalf of a consumer. */
  is_merchant?: Numeric
  /** Delivery address. In lists, this is JSON text instead of an object. */
  address_data?: DoorAddress | string | null

  /** Total price of the doors. */
  price?: Numeric
  deposit?: Numeric
  /** Final payment: the rest of the price after the deposit. */
  small_balance?: Numeric
  /** Shipping fee. */
  postage?: Numeric
  /** Total price that the supplier set when reviewing the request. */
  use_price?: Numeric
  /** Deposit that the supplier set when reviewing the request. */
  use_deposit?: Numeric
  /** Final payment that the supplier set when reviewing the request. */
  use_small_balance?: Numeric
  /** Shipping fee that the supplier set when reviewing the request. */
  use_postage?: Numeric
  /** Order total. The app shows it as the amount paid. */
  order_price?: Numeric
  /** Number of days that the dealer has for the final payment. 0: the dealer pays the full price at once. */
  credit_time?: Numeric

  create_time?: Numeric
  /** Requests only: creation time as display text. */
  create_at?: string
  /** Time at which the dealer paid the deposit. */
  deposit_time?: Numeric
  /** Time at which the dealer made the final payment. */
  small_balance_time?: Numeric
  /** Time at which the dealer paid the shipping fee. */
  postage_time?: Numeric
  /** Deadline for the final payment. */
  small_balance_time_up?: Numeric
  /** Deadline for the shipping fee. */
  postage_time_up?: Numeric
  /** Payment method as display text. */
  order_pay_way?: string

  /** The dealer's note, such as the sizes of the doors. */
  order_message?: string
  /** Photos that belong to the dealer's note. */
  order_message_img?: string[] | null
  /** Image of the supplier's order confirmation. */
  merchant_check_img?: string
  /** Image of the factory's confirmation. */
  merchant_check_imgb?: string
  /** Image of the shipping document. */
  wuliu_img?: string
  /** Notes about the transport. */
  wuliuyunshu?: string
  /** Address from which the supplier ships the doors. */
  merchant_address?: string
  /** Photos of the door sizes that a salesman and the consumer have agreed on, separated by "|". */
  small_img?: string
  /** Image of the QR code that a consumer scans to pay the deposit. */
  code_img_deposit?: string
  /** Image of the QR code that a consumer scans to make the final payment. */
  code_img_small_balance?: string

  /** 0: the dealer confirms the delivery with a tap. Any other value: the dealer has to enter a code sent by SMS. */
  jiu?: Numeric
  /** 1: repair in progress, 2: repair finished. Any other value: the dealer can book a repair. */
  repair_status?: Numeric
  /** 1: the dealer has reviewed the order. */
  is_discuss?: Numeric

  /** Order lines, if a single order was requested. Other replies contain the lines in one of the next three fields. */
  normList?: DoorLineRecord[] | null
  /** Order lines in a list of orders. */
  googInfo?: DoorLineRecord[] | null
  /** Order lines in a list of requests. */
  details?: DoorLineRecord[] | null
  /** Order lines in all other replies. */
  goodsDetail?: DoorLineRecord[] | null
}

export interface DoorAddress {
  nickname?: string
  phone?: Numeric
  address?: string
  detailed_address?: string
}

/** An order line as sent by the server. Each API method uses different field names. */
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

/** One product in an order for doors. */
export interface DoorLine {
  title: string
  picture: string
  /** Name of the variant, such as a size. */
  variant: string
  /** Price of one unit, in yuan. */
  price: Numeric
  /** Shipping fee for one unit, in yuan. */
  postage: Numeric
  /** Quantity. */
  quantity: Numeric
}
