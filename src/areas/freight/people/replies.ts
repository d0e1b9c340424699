import type { DriverProfile, FreightAddress } from './people'

declare module '@/api/replies' {
  interface Replies {
    'door.getUserAdd': FreightAddress[] | null
    'door.makeUserAdd': null
    'door.getUserDel': null
    'door.applySj': null
    'door.staffInfo': DriverProfile | null
    'door.upStaffInfo': null
  }
}
