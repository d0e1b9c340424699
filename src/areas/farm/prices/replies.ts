import type { Numeric } from '@/common/numeric'
import type { ReferencePrice } from './usePriceTrend'

declare module '@/api/replies' {
  interface Replies {
    'cattel.jiageList': ReferencePrice[] | null
    /** Cattle breeds that users can reserve. */
    'cattel.niuYang': string[] | null
  }

  interface RequestParams {
    /** Dates have the format "2026-03-05". Empty values match all prices. */
    'cattel.jiageList': {
      page: Numeric
      province: string
      city: string
      start_time: string
      end_time: string
      pinzhong?: string
    }
    'cattel.addNiuYang': {
      /** 1 or 2. */
      need_card: Numeric
      pinzhong: string
      num: string
      price: string
      province: string
      city: string
      area: string
      time: string
      content: string
      user_name: string
    }
  }
}
