/*
 * Adds the types of the beef order calls and of the beef payment's fields to the shared API
 * interfaces.
 */
import type { Numeric } from '@/common/numeric'
import type { BeefOrder } from './beefOrder'

/**
 * The imports above make this file a module, so this block extends the existing interfaces instead
 * of declaring a new module.
 */
declare module '@/api/replies' {
  interface Replies {
    'cattel.niuRouOrder': BeefOrder[] | null
    'cattel.orderDetail': BeefOrder | null
    'cattel.changeStatus': null
    'cattel.discuss': null
  }

  interface RequestParams {
    'cattel.niuRouOrder': { page: Numeric; type: Numeric }
    'cattel.orderDetail': { id: Numeric }
    'cattel.changeStatus': { id: Numeric; status: Numeric }
    'cattel.discuss': { id: Numeric; content: string; discuss_img: string; discuss_start: Numeric }
  }

  interface PaymentParams {
    /** `niu_ka` is 1. Only WeChat payments need the `openid`. */
    beefOrder: { orderid: Numeric; niu_ka: Numeric; openid?: string }
  }
}
