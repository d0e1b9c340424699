import type { Numeric } from '@/common/numeric'
import type { FreightOrder, FreightUpload } from '@/records/freight'

/** What is to be paid for a freight order: to the driver, or to the platform. */
interface FreightFee {
  merInfo?: { merchant_name?: string } | null
  /** Above 1 it is paid. */
  status?: Numeric
  order_price?: Numeric
}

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
    'payment.getOrderInfoFromId': FreightFee | null
  }

  interface RequestParams {
    'door.zizhuOrderListForPay': { status: Numeric; page: Numeric }
    'door.zizhuOrderForSjList': { status: Numeric; page: Numeric }
    'door.zizhuOrderForMerList': { status: Numeric; page: Numeric }
    'door.zizhuOrderDetail': { id: Numeric }
    'door.zizhuOrderLog': { id: Numeric }
    'door.guijiForOrder': { order_id: Numeric }
    'door.sjJiedan': { id: Numeric }
    'door.upGuijiEnd': { order_id: Numeric }
    'door.upGuiji': { order_id: Numeric; content: string; longitude: string; latitude: string; name: string }
    'door.comment': { comment_star: Numeric; comment_img: string; comment_descc: string; id: Numeric }
    'door.sjQueren': { id: Numeric }
    'door.upOrderInfoFromMer': { shiji_postage: string; jishufei: string; id: Numeric }
    'door.zizhuOrderLogUp': { descc: string; content?: string | string[]; contentb?: string | string[]; id: Numeric }
    'door.selfOrderRefund': { id: Numeric }
    'payment.getOrderInfoFromId': { orderId: Numeric }
  }
}
