import type { Numeric } from '@/common/numeric'

declare module '@/api/replies' {
  interface Replies {
    'door.upSelfOrderData': null
    /** The freight contracts that the merchant has signed. */
    'door.getUserHt': { id?: Numeric; title?: string }[] | null
  }
}
export {}
