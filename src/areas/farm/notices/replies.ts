import type { Numeric } from '@/common/numeric'
import type { TradeNotice } from './notice'

declare module '@/api/replies' {
  interface Replies {
    /** The board. */
    'cattel.niuList': TradeNotice[] | null
    /** One's own. */
    'cattel.myNiuList': TradeNotice[] | null
    'cattel.niuDetail': TradeNotice | null
    /** Classes of products. */
    'cattel.newType': { id?: number; title?: string }[] | null
    /** Breeds that have reference prices. */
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
