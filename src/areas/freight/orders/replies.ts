import type { Numeric } from '@/common/numeric'
import type { FreightOrder, FreightUpload } from '@/records/freight'

/** A payment for a freight order: the freight charge, which the driver receives, or a fee for the platform. */
interface FreightPayment {
  /** The payee whose name the payment page shows. */
  merInfo?: { merchant_name?: string } | null
  /** 1: unpaid. Any higher number: paid. */
  status?: Numeric
  order_price?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    /** Orders that drivers can take. */
    'door.zizhuOrderListForPay': FreightOrder[] | null
    /** The driver's own orders. */
    'door.zizhuOrderForSjList': FreightOrder[] | null
    /** The shipper's own orders. */
    'door.zizhuOrderForMerList': FreightOrder[] | null
    'door.zizhuOrderDetail': FreightOrder | null
    'door.zizhuOrderLog': FreightUpload[] | null
    /** The recorded route of an order. `content` contains its points as JSON. Without a route, the array is empty. */
    'door.guijiForOrder': { content?: string }[] | null
    /** Lets the driver take an order. `orderId` is the id of the service fee that the driver then has to pay. */
    'door.sjJiedan': { orderId?: Numeric } | null
    'payment.getOrderInfoFromId': FreightPayment | null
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
    /** Checks that a fee is still unpaid, before the mini program opens. */
    'cattel.doPayTwo': PaymentParams['orderFee'] & PaymentMethodParams
  }

  interface PaymentParams {
    /** A fee for an order that was placed earlier: a freight or feed order. */
    orderFee: { orderid: Numeric; openid: string }
  }
}
