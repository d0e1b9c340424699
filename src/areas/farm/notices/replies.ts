/*
 * Adds the replies and parameters of the `cattel` calls to the interfaces of `@/api/replies`, by
 * declaration merging. Reading a notice and publishing one use different shapes: lists and details
 * share `TradeNotice`, while each publishing call names its own fields.
 */
import type { Numeric } from '@/common/numeric'
import type { TradeNotice } from './tradeNotice'

declare module '@/api/replies' {
  interface Replies {
    /** Notices on the public board. */
    'cattel.niuList': TradeNotice[] | null
    /** Notices that the user has published. */
    'cattel.myNiuList': TradeNotice[] | null
    'cattel.niuDetail': TradeNotice | null
    /** Product categories. */
    'cattel.newType': { id?: number; title?: string }[] | null
    /** Cattle breeds that have reference prices. */
    'cattel.niuPinzhong': string[] | null
  }

  // `type` is optional on the board, since `kinds` has none for transport, but a request for the
  // user's own notices must name it.
  interface RequestParams {
    'cattel.niuList': { info_type: Numeric; type?: Numeric; page: Numeric }
    'cattel.myNiuList': { info_type: Numeric; type: Numeric; page: Numeric }
    'cattel.niuDetail': { id: Numeric }
    'cattel.addPrice': { province: string; city: string; area: string; pinzhong: string; price: string }
    'cattel.changeState': { id: Numeric; state: Numeric }
    'cattel.addNiu': {
      type: Numeric
      new_type?: string
      pinzhong: string
      /**
       * The form holds this as text, while bulk notices send the number 40.
       */
      num: Numeric
      weight: Numeric
      /**
       * Stays text because a price can be a range, such as "26-32".
       */
      price: string
      province: string
      city: string
      area: string
      address_detail: string
      time: string
      imgs: string
      content: string
      user_name: string
    }
    'cattel.addYunshu': {
      pinzhong: string
      num: string
      weight: string
      province: string
      city: string
      area: string
      address_detail: string
      /**
       * The `to_` fields are where the goods are received; the four address fields above are where
       * they are dispatched.
       */
      to_province: string
      to_city: string
      to_area: string
      to_address_detail: string
      /** Day of delivery. */
      time: string
      /** Day of dispatch. */
      timeb: string
      imgs: string
      content: string
    }
  }
}
