import type { Numeric } from '@/common/numeric'
import type { DoorOrder } from '@/records/doorOrder'
import type { FreightOrder } from '@/records/freight'
import type { DriverOrder, PickupPoint } from './driverOrder'

declare module '@/api/replies' {
  interface Replies {
    /** What comes to the user: 2 is on its way, 3 signed for. */
    'door.zizhuOrderList': FreightOrder[] | null
    'door.chOrderList': { list?: DoorOrder[] | null } | null
    'door.chOrderDetail': DriverOrder | null
    'cattel.niuAddressList': PickupPoint[] | null
  }

  interface RequestParams {
    'door.zizhuOrderList': { status: Numeric; page: Numeric }
    'door.chOrderList': { order_number: string; type: Numeric; pageNum: Numeric }
    'door.chOrderDetail': { id: Numeric }
    'cattel.niuAddressList': { longitude: Numeric; latitude: Numeric }
  }
}
