import type { Numeric } from '@/common/numeric'
import type { TradeDocument } from './tradeDocument'

declare module '@/api/replies' {
  interface Replies {
    /** Logistics companies. */
    'cattel.wuliumer': { id?: number; merchant_name?: string }[] | null
    /** The user's company and its owner. */
    'cattel.getmerboss': { phone?: string; merchant_name?: string; boss_name?: string } | null
    /** Cattle chips that the user can add to a purchase order. */
    'cattel.getxinpian': { xinpian_num?: string }[] | null
    'cattel.addcaigou': null
    /** Purchase orders for which the user can create a receipt letter. */
    'cattel.mycaigoulistbefore': TradeDocument[] | null
    'cattel.addquerenhan': null
    /** Documents that the user's company has created. */
    'cattel.myjiaohuodan': TradeDocument[] | null
    /** Documents that the user's company has to confirm or has already confirmed. */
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
