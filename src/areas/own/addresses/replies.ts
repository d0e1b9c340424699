import type { AddressRecord } from '@/records/place'

declare module '@/api/replies' {
  interface Replies {
    /** All of them, or the one with an `id`. */
    'user.getAddressList': AddressRecord[] | AddressRecord | null
  }
}
