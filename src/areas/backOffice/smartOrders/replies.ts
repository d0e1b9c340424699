import type { Numeric } from '@/common/numeric'
import type { OrderKind } from '@/records/orderKind'

/** A type of service, such as cleaning, that customers can request with a smart order. */
export interface ServiceType {
  id?: Numeric
  name?: string
  thumb?: string
  /** Description as HTML. */
  content?: string
}

/** A small job that a customer has posted. Merchants and their employees can take it. */
export interface SmartOrder {
  id?: number
  order_number?: string
  /** Name of the service type. */
  classify_name?: string
  /** The customer's description of the job. */
  order_message?: string
  /** Price in yuan. Empty until the customer and the merchant have agreed on a price. */
  order_price?: Numeric | null
  /** Status of the order, a value of `SmartOrderState`. */
  order_status?: Numeric
  /** Date and time at which the customer wants the job done. */
  run_time?: string
  user_name?: string
  user_phone?: Numeric
  address?: string
  detailed_address?: string
  /** ID of the merchant who has taken the job. Empty while the job is open. */
  merchant_message_id?: Numeric | null
  merchant_name?: string
  /** Payment method. 1: WeChat, any other value: Alipay. Empty until the order is paid. */
  order_pay_way?: Numeric | null
}

/** An employee of a merchant's shop. */
export interface Employee {
  id?: number
  staff_name?: string
  /** Phone number of the employee's own account in the app. */
  phone?: Numeric
  /** Codes of the employee's permissions, separated by ",". */
  staff_auth?: string
}

declare module '@/api/replies' {
  interface Replies {
    'auto_setOrder.getOrderlist': ServiceType[] | null
    'auto_setOrder.getClassDetail': ServiceType | null
    'auto_setOrder.createOrder': { orderid?: Numeric; location?: unknown } | null
    'auto_setOrder.getOrderCenterList': SmartOrder[] | null
    'auto_setOrder.getStaffOrder': SmartOrder[] | null
    'auto_setOrder.getOrderDetail': SmartOrder | null
    'auto_setOrder.getStaffList': Employee[] | null
    'auto_setOrder.getStaffDetail': Employee | null
  }

  interface RequestParams {
    'auto_setOrder.getClassDetail': { id: Numeric }
    'auto_setOrder.createOrder': { time: string; description: string; cateid: Numeric; addressId: Numeric }
    'auto_setOrder.getOrderCenterList': { page: Numeric; type: Numeric; is_business: Numeric }
    'auto_setOrder.getOrderDetail': { orderid: Numeric; type: string }
    'auto_setOrder.getStaffDetail': { staffid: string }
    /** Sets the price as the customer. Employees use `doSetPrice`: the same URL, but with `is_business`. */
    'auto_setOrder.talkMoney': { orderid: Numeric; price: string; is_business?: Numeric }
    'auto_setOrder.delOrderItem': { orderid: Numeric; is_business: Numeric }
    'auto_setOrder.doGetOrder': { orderid: Numeric }
    'auto_setOrder.doSetPrice': { is_business: Numeric; orderid: Numeric; price: string }
    'auto_setOrder.doComment': { orderid: Numeric; discuss_content: string; discuss_star: Numeric }
    'auto_setOrder.doAddStaff': { id?: Numeric; staff_name: string; phone: string; staff_auth: string }
    'auto_setOrder.doDeleteStaff': { id: Numeric }
    'auto_setOrder.notice': { orderid: Numeric; location: unknown }
    'auto_setOrder.dopay': { orderid: Numeric; paytype: Numeric }
    'auto_setOrder.getStaffOrder': { page: Numeric; type: Numeric }
  }

  interface PaymentParams {
    smartOrder: { order_type: typeof OrderKind.smartOrder; orderid: Numeric; money: Numeric }
  }
}
