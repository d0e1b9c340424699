import type { Numeric } from '@/common/numeric'

declare module '@/api/replies' {
  interface Replies {
    'door.upSelfOrderData': null
    /** The contracts that the user has signed. */
    'door.getUserHt': { id?: Numeric; title?: string }[] | null
  }
}
export {}
