/*
 * Adds the types of the `doorRepair` methods to the shared interfaces of `@/api/replies` by
 * declaration merging; nothing here runs. The same method name is the key for the reply in
 * `Replies` and for the parameters in `RequestParams`, while `PaymentParams` describes the payment
 * of a repair.
 */
import type { Numeric } from '@/common/numeric'
import type { OrderKind } from '@/records/orderKind'
import type { PayType } from '@/records/payType'
import type { OwnRepairCompany, RepairCompany, RepairIncome, RepairOrder } from './repair'

declare module '@/api/replies' {
  interface Replies {
    'doorRepair.getRepairMer': RepairCompany[] | null
    'doorRepair.makeOrder': null
    'doorRepair.merOrderList': RepairOrder[] | null
    'doorRepair.repairOrderDetail': RepairOrder | null

    // Methods for repair companies
    'doorRepair.repairApply': null
    'doorRepair.repairMerInfo': OwnRepairCompany | null
    'doorRepair.repairInfoEdit': null
    'doorRepair.repairOrderList': RepairOrder[] | null
    /** Total price of the company's repairs in a month, in yuan. */
    'doorRepair.repairOrderListMoney': Numeric | null
    'doorRepair.acceptOrder': null
    'doorRepair.refuseOrder': null
    'doorRepair.repairOrderOk': null
    'doorRepair.censusBalance': RepairIncome | null
  }

  // `doorRepair.getRepairMer` and `doorRepair.repairMerInfo` have a reply above but no entry here.
  interface RequestParams {
    'doorRepair.makeOrder': {
      merchant_message_id: Numeric
      order_id: Numeric
      repair_descc: string
      /**
       * In the format of `toBookableRepairDate`: choosing 2026-03-05 on that same day gives
       * 2026-03-06(周五).
       */
      repair_time: string
      repair_timeb: string
      repair_address: string
      /**
       * One string, although `RepairOrder` has an array under this name, so the photos of a loaded
       * order don't fit here unchanged.
       */
      repair_img: string
    }
    'doorRepair.merOrderList': { type: Numeric; page: Numeric }
    'doorRepair.repairOrderDetail': { id: Numeric }
    'doorRepair.repairApply': { nickname: string; phone: string; province: string; city: string; area: string }
    'doorRepair.repairInfoEdit': { key: string; value: string }
    'doorRepair.repairOrderList': { page: Numeric; year?: string; month?: string; status: Numeric }
    'doorRepair.repairOrderListMoney': { year?: string; month?: string; status: Numeric }
    'doorRepair.acceptOrder': { id: Numeric }
    'doorRepair.refuseOrder': { id: Numeric }
    'doorRepair.repairOrderOk': { price: string; end_img: string; id: Numeric }
    'doorRepair.censusBalance': { start_time: string; end_time: string; type: string }
  }

  interface PaymentParams {
    /** For repairs, `payment_order` is the payment method. */
    doorRepair: {
      /**
       * Pinned to one constant, so another kind of order doesn't compile.
       */
      order_type: typeof OrderKind.doorRepair
      order_id: Numeric
      payment_order: PayType
      pay_mode: string
      openid: string
    }
  }
}
