/*
 * Adds the address and driver profile calls to the typings of the API by declaration merging.
 */
import type { Numeric } from '@/common/numeric'
import type { FreightAddress } from '@/records/freight'
import type { DriverProfile } from './driverProfile'

/**
 * The imports make this a module, so the block extends the existing interfaces.
 */
declare module '@/api/replies' {
  interface Replies {
    'door.getUserAdd': FreightAddress[] | null
    'door.makeUserAdd': null
    'door.getUserDel': null
    'door.applySj': null
    'door.staffInfo': DriverProfile | null
    'door.upStaffInfo': null
  }

  // `Required` makes requests name all profile fields, photos included.
  interface RequestParams {
    'door.getUserAdd': { type: Numeric }
    'door.makeUserAdd': FreightAddress & { city: string; city_detail: string; user: string; phone: string }
    'door.getUserDel': { id: Numeric; appid: string }
    'door.applySj': Required<DriverProfile>
    'door.upStaffInfo': Required<DriverProfile>
  }
}
