import type { Numeric } from '@/common/same'
import type { FreightOrder, FreightUpload } from '@/records/freight'

declare module '@/api/replies' {
  interface Replies {
    /** What drivers can take. */
    'door.zizhuOrderListForPay': FreightOrder[] | null
    /** The driver's own. */
    'door.zizhuOrderForSjList': FreightOrder[] | null
    /** The shipper's own. */
    'door.zizhuOrderForMerList': FreightOrder[] | null
    'door.zizhuOrderDetail': FreightOrder | null
    'door.zizhuOrderLog': FreightUpload[] | null
    /** The recorded way of an order, if there is one: the text of its points. */
    'door.guijiForOrder': { content?: string }[] | null
    /** The fee that is to be paid for it. */
    'door.sjJiedan': { orderId?: Numeric } | null
  }
}
