import type { Numeric } from '@/common/numeric'
import type { MemberOrder } from './orders'
import type { MemberGoods, ShopMember, ShopSite } from './shop'

declare module '@/api/replies' {
  interface Replies {
    /** 1 a member, 2 a picker, 3 a deliverer, 4 nobody it knows. */
    'vantel.checkUserType': { type?: Numeric } | null
    'vantel.getUserInfo': ShopMember | null
    'vantel.getPhone': { phone?: string } | null
    'vantel.getSite': MsgPayload<ShopSite>

    'vantel.getCate': MemberGoods[] | null
    'vantel.indexGoods': MemberGoods[] | null
    'vantel.getGoodsFormCate': MemberGoods[] | null
    'vantel.getGoodsFormSearch': MemberGoods[] | null
    'vantel.goodsDetail': MemberGoods | null
    'vantel.myCar': MemberGoods[] | null
    'vantel.addCar': null
    'vantel.delCar': null

    /** With code 2 the points fell short: so much is still to be paid. */
    'vantel.makeOrder': { orderId?: Numeric; money?: Numeric } | null
    'vantel.cancel': null
    'vantel.getUserOrder': MemberOrder[] | null
    'vantel.orderDetail': MemberOrder | null

    'vantel.pickingOrder': MemberOrder[] | null
    'vantel.sendOrder': MemberOrder[] | null
    /** How many orders wait in a queue. */
    'vantel.getNum': { a?: Numeric; b?: Numeric } | null
    'vantel.pickOrderStatus': null
    'vantel.ztOrderStatus': null
    'vantel.sendOrderStatus': null

    'vantel.getUserInfoFoemPhone': ShopMember | null
    'vantel.reduceIntegral': null
    'vantel.integralList': { create_at?: string; integral?: Numeric }[] | null
  }

  interface RequestParams {
    'vantel.indexGoods': { page: Numeric }
    'vantel.getGoodsFormCate': { page: Numeric; cateId: Numeric }
    'vantel.getGoodsFormSearch': { page: Numeric; FullName: string }
    'vantel.goodsDetail': { goodId: Numeric }
    'vantel.addCar': { goodId: Numeric; type: Numeric }
    'vantel.delCar': { goodId: Numeric }
    'vantel.makeOrder': { type: Numeric; form: string; orderData: string }
    'vantel.cancel': { orderId: Numeric }
    'vantel.getUserOrder': { page: Numeric; status: Numeric }
    'vantel.orderDetail': { orderId: Numeric }
    'vantel.pickingOrder': { status: Numeric; page: Numeric; phone: string; type: Numeric }
    'vantel.sendOrder': { status: Numeric; page: Numeric; phone: string }
    'vantel.getNum': { userType: Numeric }
    'vantel.pickOrderStatus': { orderId: Numeric }
    'vantel.ztOrderStatus': { orderId: Numeric }
    'vantel.sendOrderStatus': { orderId: Numeric; status: Numeric }
    'vantel.getUserInfoFoemPhone': { phone: string }
    'vantel.reduceIntegral': { phone: string; integral: string }
  }
}
