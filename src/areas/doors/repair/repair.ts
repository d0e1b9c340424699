import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { formatTime } from '@/common/time'
import { RepairState } from '@/records/doorState'
import type { OrderStatus } from '@/records/orderStatus'

/** A buyer's order for repairing doors that were delivered earlier. */
export interface RepairOrder {
  id?: Numeric
  /** Id of the door order that contains the damaged doors. */
  order_id?: Numeric
  /** A `RepairState`. */
  status?: Numeric
  /** The buyer's description of the damage. */
  repair_descc?: string
  /** Date of the repair with its weekday: 2026-03-05(周四). */
  repair_time?: string
  /** Time slot of the repair: 9:00-11:00. */
  repair_timeb?: string
  repair_address?: string
  /** Photos of the damage. */
  repair_img?: string[] | null
  /** Photos of the finished repair. */
  end_img?: string[] | '' | null
  /** Price in yuan. The repair company sets the price after the repair. */
  price?: Numeric | null
  /** Completion time, formatted for display. */
  end_time?: string | null
  /** For buyers, this is the repair company's name. For repair companies, it's the buyer's name. */
  merchant_name?: string
  /** Contact phone number. Only included in lists. */
  mobile?: Numeric
  /** First photo of the damage. Only included in lists. */
  first_img?: string
}

/** A repair company, as buyers see it. */
export interface RepairCompany {
  id?: Numeric
  merchant_name?: string
  merchant_img?: string | null
  merchant_phone?: Numeric
  repairInfo?: { area?: string; repairTime?: string; repairDescc?: string } | null
}

/** Profile of a repair company's technician. */
export interface RepairTechnician {
  repairName?: string
  repairSex?: string
  /** Personal ID number. */
  repairIds?: Numeric
  repairAge?: Numeric
  repairPhone?: Numeric
  /** Years of work experience. */
  repairYear?: Numeric
  /** Working hours, as free text. */
  repairTime?: string
  /** The technician's skills, as free text. */
  repairDescc?: string
  repairImg?: string
  province?: string
  city?: string
  area?: string
}

/** The signed-in user's own repair company. */
export interface OwnRepairCompany {
  merchant_name?: string
  merchant_img?: string | null
  staff_name?: string
  staff_phone?: Numeric
  /** Total amount that buyers have paid, in yuan. */
  getOrderMoney?: Numeric
  /** Total amount that buyers still have to pay, in yuan. */
  willOrderMoney?: Numeric
  repair_info?: RepairTechnician | null
}

/** Statistics about a repair company's income. Amounts are in yuan. */
export interface RepairIncome {
  today_money?: Numeric
  /** Number of repairs in the selected period. */
  count?: Numeric
  /** Total amount in the selected period. */
  money?: Numeric
  list?: { order_num?: string; order_pay_way?: string; end_time?: string; price?: Numeric }[] | null
}

const buyerStatuses: Readonly<Partial<Record<Numeric, OrderStatus>>> = {
  [RepairState.booked]: { label: '待接单', progress: 'active' },
  [RepairState.accepted]: { label: '待维修', progress: 'active' },
  [RepairState.repaired]: { label: '待付款', progress: 'unpaid' },
  [RepairState.paid]: { label: '已完成', progress: 'over' },
  [RepairState.turnedDown]: { label: '已拒绝', progress: 'over' },
}
/** Returns the status of a repair as buyers see it. Undefined for an unknown status. */
export const findRepairStatusForBuyer = ({ status }: RepairOrder) => buyerStatuses[status ?? '']

/** The repair companies' label for each `RepairState`. Their order list has one tab for each status. */
export const companyStatusLabels = { 0: '待接单', 1: '待维修', 2: '待收款', 3: '已收款', 4: '已拒绝' }

/** Joins the date and time slot of a repair: 2026-03-05(周四)9:00-11:00. */
export const formatRepairTime = ({ repair_time: date = '', repair_timeb: timeSlot = '' }: RepairOrder) =>
  date + timeSlot

/** Whether the repair is finished. To finish a repair, the company has to upload photos of the result. */
export const isRepairFinished = ({ end_img: resultPhotos }: RepairOrder) => arrayOrEmpty(resultPhotos).length > 0

export const isRepairPaid = ({ status }: RepairOrder) => isSameNumber(status, RepairState.paid)

/** Time slots that buyers can book for a repair. */
export const repairTimeSlots = ['9:00-11:00', '11:00-13:00', '13:00-15:00', '15:00-17:00', '17:00-19:00']

/**
 * Converts the chosen date to the API's format, which includes the weekday: 2026-03-05(周四). Buyers can't book a repair
 * for the same day, so today becomes tomorrow.
 */
export function toBookableRepairDate(chosenDate: string) {
  // If the date already includes its weekday, `parseFloat` ignores the weekday: "05(周四)" becomes 5.
  const [year, month, day] = chosenDate.split('-').map(Number.parseFloat)
  const date = new Date(year!, month! - 1, day)
  const isToday = date.toDateString() === new Date().toDateString()
  if (isToday) date.setDate(date.getDate() + 1)

  const weekdaysFromSunday = '日一二三四五六'
  const formattedDate = formatTime(date.getTime() / 1000, 'YYYY-MM-DD')
  return `${formattedDate}(周${weekdaysFromSunday[date.getDay()]})`
}
