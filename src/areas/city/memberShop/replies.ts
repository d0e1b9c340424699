import type { Numeric } from '@/common/numeric'
import type { OrderKind } from '@/records/orderKind'
import type { MemberOrder } from './orders'
import type { MemberShopProduct, MemberShopSettings, ShopMember } from './shop'

declare module '@/api/replies' {
  interface Replies {
    /** The user's `type` is 1 for members, 2 for pickers, 3 for delivery staff, and 4 for everybody else. */
    'vantel.checkUserType': { type?: Numeric } | null
    'vantel.getUserInfo': ShopMember | null
    'vantel.getPhone': { phone?: string } | null
    'vantel.getSite': MsgPayload<MemberShopSettings>

    'vantel.getCate': MemberShopProduct[] | null
    'vantel.indexGoods': MemberShopProduct[] | null
    'vantel.getGoodsFormCate': MemberShopProduct[] | null
    'vantel.getGoodsFormSearch': MemberShopProduct[] | null
    'vantel.goodsDetail': MemberShopProduct | null
    'vantel.myCar': MemberShopProduct[] | null
    'vantel.addCar': null
    'vantel.delCar': null

    /** If `code` is 2, the member's points didn't cover the price. `money` is the amount still to be paid, in yuan. */
    'vantel.makeOrder': { orderId?: Numeric; money?: Numeric } | null
    'vantel.cancel': null
    'vantel.getUserOrder': MemberOrder[] | null
    'vantel.orderDetail': MemberOrder | null

    'vantel.pickingOrder': MemberOrder[] | null
    'vantel.sendOrder': MemberOrder[] | null
    /** Numbers of waiting orders in the tabs of a queue. `staffQueues` says which tabs `a` and `b` belong to. */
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

  interface PaymentParams {
    memberShopOrder: { order_type: typeof OrderKind.memberShop; orderId: Numeric; money: Numeric }
  }
}
