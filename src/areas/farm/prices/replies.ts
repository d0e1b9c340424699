import type { ReferencePrice } from './usePriceTrend'

declare module '@/api/replies' {
  interface Replies {
    'cattel.jiageList': ReferencePrice[] | null
    /** Cattle breeds that users can reserve. */
    'cattel.niuYang': string[] | null
  }
}
