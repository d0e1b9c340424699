import type { Numeric } from '@/common/numeric'
import type { AddressRecord } from '@/records/place'

declare module '@/api/replies' {
  interface Replies {
    /** All addresses of the user, or a single address if the request contains an `id`. */
    'user.getAddressList': AddressRecord[] | AddressRecord | null
  }

  interface RequestParams {
    'user.getAddressList': { id?: Numeric; type?: Numeric }
    'user.edit_address': {
      id?: Numeric
      type?: Numeric
      nickname: string
      phone: string
      address: string
      detailed_address: string
      // Only addresses on the map have coordinates and a community (`area`).
      lng?: Numeric
      lat?: Numeric
      area?: string
    }
    'user.del_address': { id: Numeric }
  }
}
