import type { PriceRow } from './prices'

declare module '@/api/replies' {
  interface Replies {
    'cattel.jiageList': PriceRow[] | null
    /** Breeds that can be reserved. */
    'cattel.niuYang': string[] | null
  }
}
