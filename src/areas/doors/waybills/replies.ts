import type { Numeric } from '@/common/numeric'
import type { DoorOrder } from '@/records/doorOrder'
import type { FreightOrder } from '@/records/freight'
import type { CarriedOrder, ReceivingPoint } from './carried'

declare module '@/api/replies' {
  interface Replies {
    /** What comes to the user: 2 is on its way, 3 signed for. */
    'door.zizhuOrderList': FreightOrder[] | null
    'door.chOrderList': { list?: DoorOrder[] | null } | null
    'door.chOrderDetail': CarriedOrder | null
    'cattel.niuAddressList': ReceivingPoint[] | null
  }

  interface RequestParams {
    'door.zizhuOrderList': { status: Numeric; page: Numeric }
    'door.chOrderList': { order_number: string; type: Numeric; pageNum: Numeric }
    'door.chOrderDetail': { id: Numeric }
    'cattel.niuAddressList': { longitude: Numeric; latitude: Numeric }
  }
}
