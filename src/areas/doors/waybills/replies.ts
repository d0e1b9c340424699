/*
 * Adds the reply and parameter types of these waybill and pickup point calls to the shared API
 * interfaces through declaration merging. It has no effect at runtime.
 */
import type { Numeric } from '@/common/numeric'
import type { DoorOrder } from '@/records/doorOrder'
import type { FreightOrder } from '@/records/freight'
import type { DriverOrder, PickupPoint } from './driverOrder'

declare module '@/api/replies' {
  // Only the order detail comes in the drivers' format. The list already has the general
  // `DoorOrder` format.
  interface Replies {
    'door.zizhuOrderList': FreightOrder[] | null
    'door.chOrderList': { list?: DoorOrder[] | null } | null
    'door.chOrderDetail': DriverOrder | null
    'cattel.niuAddressList': PickupPoint[] | null
  }

  interface RequestParams {
    /** `status`: 2 for deliveries on their way, 3 for deliveries that the recipient has signed for. */
    'door.zizhuOrderList': { status: Numeric; page: Numeric }
    'door.chOrderList': { order_number: string; type: Numeric; pageNum: Numeric }
    'door.chOrderDetail': { id: Numeric }
    'cattel.niuAddressList': { longitude: Numeric; latitude: Numeric }
  }
}
