import type { Numeric } from '@/common/numeric'
import type { TradeDocument } from './document'

declare module '@/api/replies' {
  interface Replies {
    /** Logistics firms. */
    'cattel.wuliumer': { id?: number; merchant_name?: string }[] | null
    /** The user's own firm. */
    'cattel.getmerboss': { phone?: string; merchant_name?: string; boss_name?: string } | null
    /** Chips that can be put on a purchase order. */
    'cattel.getxinpian': { xinpian_num?: string }[] | null
    'cattel.addcaigou': null
    /** Purchase orders that a letter can go back to. */
    'cattel.mycaigoulistbefore': TradeDocument[] | null
    'cattel.addquerenhan': null
    /** Drawn up by the user's side. */
    'cattel.myjiaohuodan': TradeDocument[] | null
    /** Confirmed by it, or to be confirmed. */
    'cattel.jiaohuodan': TradeDocument[] | null
    'cattel.delmycaigou': null
    'cattel.caigoudetail': TradeDocument | null
    'cattel.sendcaigouMsg': null
    'cattel.jiaohuoqianshou': null
  }

  interface RequestParams {
    'cattel.delmycaigou': { id: Numeric }
    'cattel.caigoudetail': { order_id: Numeric }
    'cattel.sendcaigouMsg': { order_id: Numeric }
    'cattel.jiaohuoqianshou': { order_id: Numeric; get_user: string; get_user_phone: string; code: string }
  }
}
