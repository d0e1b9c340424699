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

  interface RequestParams {
    'cattel.niuList': { info_type: Numeric; type?: Numeric; page: Numeric }
    'cattel.myNiuList': { info_type: Numeric; type: Numeric; page: Numeric }
    'cattel.niuDetail': { id: Numeric }
    'cattel.addPrice': { province: string; city: string; area: string; pinzhong: string; price: string }
    'cattel.changeState': { id: Numeric; state: Numeric }
  }
}
