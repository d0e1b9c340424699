import type { Numeric } from '@/common/numeric'

/** A kind of help that people order with a few words. */
export interface ServiceKind {
  id?: Numeric
  name?: string
  thumb?: string
  /** HTML that says what it is. */
  content?: string
}

/** A small job that somebody posts, and a merchant or one of his staff takes. */
export interface SmartOrder {
  id?: number
  order_number?: string
  classify_name?: string
  /** What is to be done. */
  order_message?: string
  /** In yuan; empty until the two have agreed. */
  order_price?: Numeric | null
  /** A `SmartOrderState`. */
  order_status?: Numeric
  /** When it is to be done. */
  run_time?: string
  user_name?: string
  user_phone?: Numeric
  address?: string
  detailed_address?: string
  /** Who took it. */
  merchant_message_id?: Numeric | null
  merchant_name?: string
  /** 1 WeChat, otherwise Alipay; empty until it is paid. */
  order_pay_way?: Numeric | null
}

/** Somebody who works for a merchant. */
export interface StaffMember {
  id?: number
  staff_name?: string
  /** Of his own account. */
  phone?: Numeric
  /** What he may do, as codes joined with ",". */
  staff_auth?: string
}

declare module '@/api/replies' {
  interface Replies {
    'auto_setOrder.getOrderlist': ServiceKind[] | null
    'auto_setOrder.getClassDetail': ServiceKind | null
    'auto_setOrder.createOrder': { orderid?: Numeric; location?: unknown } | null
    'auto_setOrder.getOrderCenterList': SmartOrder[] | null
    'auto_setOrder.getStaffOrder': SmartOrder[] | null
    'auto_setOrder.getOrderDetail': SmartOrder | null
    'auto_setOrder.getStaffList': StaffMember[] | null
    'auto_setOrder.getStaffDetail': StaffMember | null
  }

  interface RequestParams {
    'auto_setOrder.getClassDetail': { id: Numeric }
    'auto_setOrder.createOrder': { time: string; description: string; cateid: Numeric; addressId: Numeric }
    'auto_setOrder.getOrderCenterList': { page: Numeric; type: Numeric; is_business: Numeric }
    'auto_setOrder.getOrderDetail': { orderid: Numeric; type: string }
    'auto_setOrder.getStaffDetail': { staffid: string }
    /** Who took the job says so by `is_business`. */
    'auto_setOrder.talkMoney': { orderid: Numeric; price: string; is_business?: Numeric }
    'auto_setOrder.delOrderItem': { orderid: Numeric; is_business: Numeric }
    'auto_setOrder.doGetOrder': { orderid: Numeric }
    'auto_setOrder.doSetPrice': { is_business: Numeric; orderid: Numeric; price: string }
    'auto_setOrder.doComment': { orderid: Numeric; discuss_content: string; discuss_star: Numeric }
    'auto_setOrder.doAddStaff': { id?: Numeric; staff_name: string; phone: string; staff_auth: string }
    'auto_setOrder.doDeleteStaff': { id: Numeric }
    'auto_setOrder.notice': { orderid: Numeric; location: unknown }
  }
}
