/*
 * Merges the feeding and feed order endpoints into the shared interfaces of `@/api/replies`, keyed
 * by endpoint name.
 */
import type { Numeric } from '@/common/numeric'
import type { FeedingEntry } from '@/records/cattle'
import type { FarmFeedOverview, FeedOrder } from './records'

declare module '@/api/replies' {
  // The data of these endpoints can be null, even for the lists, so callers must handle that as
  // well as an empty array.
  interface Replies {
    'cattel.baseInfo': FarmFeedOverview | null
    /** Feedings on the user's farm, newest first. */
    'cattel.touweiList': FeedingEntry[] | null
    /** Unpaid feed orders of the user. */
    'cattel.getPayOrderList': FeedOrder[] | null
  }

  interface RequestParams {
    'cattel.touweiList': { page: Numeric }
    'cattel.getPayOrderList': { page: Numeric }
    'cattel.changeAddress': { address_id: Numeric; order_id: Numeric }
    'cattel.touwei': {
      address: string
      siliao: string
      gancao: string
      qingzhu: string
      niu_nojiankang: string
      descc: string
    }
  }
}
