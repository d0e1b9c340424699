import type { Numeric } from '@/common/same'
import type { OwnRepairFirm, RepairFirm, RepairOrder, RepairTakings } from './repair'

declare module '@/api/replies' {
  interface Replies {
    'doorRepair.getRepairMer': RepairFirm[] | null
    'doorRepair.makeOrder': null
    'doorRepair.merOrderList': RepairOrder[] | null
    'doorRepair.repairOrderDetail': RepairOrder | null

    /** The firm's side. */
    'doorRepair.repairApply': null
    'doorRepair.repairMerInfo': OwnRepairFirm | null
    'doorRepair.repairInfoEdit': null
    'doorRepair.repairOrderList': RepairOrder[] | null
    /** What it was paid in a month. */
    'doorRepair.repairOrderListMoney': Numeric | null
    'doorRepair.acceptOrder': null
    'doorRepair.refuseOrder': null
    'doorRepair.repairOrderOk': null
    'doorRepair.censusBalance': RepairTakings | null
  }

  interface Asks {
    'doorRepair.repairApply': { nickname: string; phone: string; province: string; city: string; area: string }
    'doorRepair.acceptOrder': { id: Numeric }
    'doorRepair.repairOrderOk': { price: string; end_img: string; id: Numeric }
    'doorRepair.refuseOrder': { id: Numeric }
    'doorRepair.repairInfoEdit': { key: string; value: string }
    'doorRepair.makeOrder': {
      merchant_message_id: Numeric
      order_id: Numeric
      repair_descc: string
      repair_time: string
      repair_timeb: string
      repair_address: string
      repair_img: string
    }
  }
}
