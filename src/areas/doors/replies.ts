/*
 * Adds the types of the door shop's API methods and payments to the shared interfaces of
 * `@/api/replies`; it holds types only. A method's name is the key both for its reply in `Replies`
 * and for its parameters in `RequestParams`, so both entries need the same spelling. Payments have
 * their own interface, `PaymentParams`, from which `payment.doPayc` takes part of its parameters.
 */
import type { MsgPayload } from '@/api/replies'
import type { Numeric } from '@/common/numeric'
import type { DoorOrder } from '@/records/doorOrder'
import type { OrderKind } from '@/records/orderKind'
import type { DoorCart, DoorContract, DoorProduct, DoorSupplierRecord, DoorStore } from './doorProduct'
import type { SupplierParams } from './suppliers'

/** Reply to a permission check. `auth` is 1 if the user has the permission. */
type PermissionReply = MsgPayload<{ auth?: Numeric; merchant_message_id?: Numeric }>

declare module '@/api/replies' {
  // Merged with the `Replies` of the repair area. If a method is declared in both places, its
  // types have to be identical, or the code doesn't compile. Lists can be null as well as empty,
  // so callers have to handle both.
  interface Replies {
    /** The dealer's suppliers. */
    'door.myMerchant': DoorSupplierRecord[] | null
    /**
     * A brand's store with its products, or the brands of a supplier in `list`. `is_out` is set if the server has
     * copied the supplier's products to the user's own trading company.
     */
    'door.followMerchant': (DoorStore & { list?: DoorSupplierRecord[] | null; is_out?: Numeric }) | null
    'door.followMerchantb': DoorStore | null
    'door.getMerchantName': DoorSupplierRecord | null
    'door.goodsDetail': DoorProduct | null
    'door.checkDoorAgreenmentStatus': PermissionReply
    'door.agreement': DoorContract[] | null
    'door.agreementDetail': DoorContract | null
    'door.getAgreement': null

    'door.myCar': DoorCart | null
    'door.addCar': null
    'door.delCar': null
    'door.changeNum': null

    'door.createOrder': { door_order_id?: Numeric } | null
    'door.myCheckOrder': DoorOrder[] | null
    'door.myOrder': DoorOrder[] | null
    'door.staffOrder': DoorOrder[] | null
    'door.orderDetail': DoorOrder | null
    'door.orderChangeStatus': null
    'door.sendShouhuoMsg': null
    'door.jiuOrderEnd': null
    'door.refundApply': null
    'door.discussOrder': null
    'door.changeOrderDeposit': null
    'door.changeOrderSmall': null
    'door.endSelfOrder': null
    'payment.doPayc': { pay_info?: object } | null
    'payment.doPayKs': { pay_info?: object } | null
    /** Whether the user has access to the repair service. */
    'doorRepair.checkUserStatus': { auth?: Numeric } | null

    // API methods for a supplier's managers.
    'door.checkOrderList': DoorOrder[] | null
    'door.checkOrderDetail': DoorOrder | null
    'door.merchantAddress': { address?: string }[] | null
    'door.updateCheckOrder': null
    'door.todayOrderList': DoorOrder[] | null

    'door.checkUserAuth': PermissionReply
    'door.isChStaff': PermissionReply
    'door.isMerchant': PermissionReply
    'door.checkIsMaoyis': { is_mao?: Numeric } | null
    'door.userInfo': unknown
  }

  // Five methods above have no entry here: `doorRepair.checkUserStatus`, `door.isChStaff`,
  // `door.isMerchant`, `door.checkIsMaoyis` and `door.userInfo`. In `door.changeNum`, `good_num`
  // is optional because only a typed quantity sends it: typing 5 sends type 3 with `good_num` 5,
  // while tapping plus sends just type 1.
  interface RequestParams {
    'door.myMerchant': { merchant_name: string }
    'door.followMerchant': { merchantId: Numeric; good_name?: string; goods_type?: Numeric }
    'door.followMerchantb': { good_name: string; goods_type: Numeric; merchantId: Numeric; pinpai: Numeric }
    'door.getMerchantName': { pinpai: Numeric }
    'door.goodsDetail': { goodId: Numeric }
    'door.checkDoorAgreenmentStatus': { merchant_message_id: Numeric }
    'door.agreement': { merchant_message_id: Numeric; type: string }
    'door.agreementDetail': { agreement_id: Numeric }
    'door.getAgreement': { merchant_message_id: Numeric; agreement_id: Numeric }
    'door.myCar': { merchant_message_id: Numeric; pinpai?: Numeric }
    'door.addCar': {
      /**
       * Optional, unlike in `door.myCar`, so the compiler also accepts a request with `pinpai`
       * alone, or with neither.
       */
      merchant_message_id?: Numeric
      pinpai?: Numeric
      good_id: Numeric
      /**
       * Id of the variant. In a `DirectOrder` it's the object's own `id`, which `parseDirectOrder`
       * copies to `norm_id`.
       */
      norm_id: Numeric
      good_num: Numeric
    }
    'door.delCar': { good_id: Numeric; norm_id: Numeric }
    'door.changeNum': { type: Numeric; good_num?: Numeric; id: Numeric; good_id: Numeric; norm_id: Numeric }
    'door.createOrder': {
      is_merchant?: Numeric
      is_allMoney?: string
      order_message_img?: string | string[]
      credit_time: Numeric
      merchant_message_id: Numeric
      pinpai?: Numeric
      address_id: Numeric
      order_type: Numeric
      /**
       * JSON text as made by `toOrderLinesJson`, not an array: two units of one variant become
       * [{"norm_id":7,"good_num":2,"good_id":3}]. It contains no prices, deposits or shipping
       * fees.
       */
      goodsInfo: string
      order_message: string
    }
    /** Pass `is_merchant: 1` to load the requests that the user has placed for consumers as a salesman. */
    'door.myCheckOrder': SupplierParams & { is_merchant?: Numeric }
    'door.myOrder': SupplierParams & { status: Numeric }
    'door.orderDetail': { id: Numeric; type: Numeric }
    'door.orderChangeStatus': { id: Numeric; status: Numeric }
    'door.sendShouhuoMsg': { order_id: Numeric; type?: Numeric }
    /** `type` is 2 for a freight order. Omit it for a door order. */
    'door.jiuOrderEnd': {
      /**
       * Id of a freight order if `type` is 2, otherwise of a door order.
       */
      id: Numeric
      type?: Numeric
      code: string
      get_address: string
      get_message: string
      get_img: string | string[]
    }
    'door.refundApply': { refund_remarks: string; refund_img: string; id: Numeric }
    'door.discussOrder': { discuss_content: string; discuss_img: string; id: Numeric; type: Numeric }
    'door.changeOrderDeposit': { id: Numeric; deposit: string }
    'door.changeOrderSmall': { id: Numeric; small_balance: string; small_img: string }
    'door.endSelfOrder': { id: Numeric }
    /** Prepares a consumer's payment in WeChat's built-in browser. */
    'payment.doPayc': PaymentParams['doorOrder'] & PaymentMethodParams
    'payment.doPayKs': { order_number: string; openid: string; type: Numeric }
    'door.checkOrderList': { merchant_message_id: Numeric; page: Numeric }
    'door.checkOrderDetail': { id: Numeric }
    'door.merchantAddress': { merchant_message_id: Numeric }
    'door.updateCheckOrder': {
      id: Numeric
      /**
       * Has to be text, while the `Numeric` fields below also take numbers. No field of this
       * request is optional, so a caller that changes one value still has to pass all the others.
       */
      use_price: string
      merchant_address: string
      credit_time: Numeric
      use_deposit: Numeric
      use_small_balance: Numeric
      use_postage: Numeric
      wuliuyunshu: string
      merchant_check_img: string
    }
    'door.todayOrderList': { merchant_message_id: Numeric; page: Numeric; type: Numeric; keywords: string }
    'door.checkUserAuth': { merchant_message_id: Numeric }
    'door.staffOrder': SupplierParams & { status: Numeric; is_merchant: Numeric; phone: string }
  }

  // `payment.doPayc` reuses `doorOrder`, so a change there also changes that request. Its first
  // union asks for the id of an order or of an order request. The second allows leaving out
  // `openid` only if `order_type` is missing or is `OrderKind.doorsBySalesman`; any other kind
  // needs both.
  interface PaymentParams {
    /** A payment for a door order or, with `order_door_id`, for an order request. The server knows the amount. */
    doorOrder: { payment_order: Numeric; pay_mode: string } & ({ order_id: Numeric } | { order_door_id: Numeric }) &
      ({ order_type: Numeric; openid: string } | { order_type?: typeof OrderKind.doorsBySalesman; openid?: string })
    doorMallOrder: {
      order_type: typeof OrderKind.doorsOnCredit
      merchant_id: Numeric
      /**
       * `door.createOrder` replies with a field of this name, but there the field is optional and
       * the whole reply can be null, so check it before passing it on.
       */
      door_order_id: Numeric
      address_id: Numeric
      remarks: string
      /**
       * Typed as a plain string, so the compiler can't check the JSON inside.
       */
      goodsInfo: string
      pay_mode: string
    }
  }
}
/**
 * `declare module` extends an existing module only if the file around it is a module itself, which
 * takes a top-level import or export.
 */
export {}
