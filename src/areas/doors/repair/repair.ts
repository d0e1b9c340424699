import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { formatTime } from '@/common/time'
import { RepairState } from '@/records/doorState'

/** A buyer has a firm repair what he was delivered. */
export interface RepairOrder {
  id?: Numeric
  /** The order of doors that it belongs to. */
  order_id?: Numeric
  /** A `RepairState`. */
  status?: Numeric
  repair_descc?: string
  /** The day with its weekday, and between which hours. */
  repair_time?: string
  repair_timeb?: string
  repair_address?: string
  repair_img?: string[] | null
  /** The same once it is repaired. */
  end_img?: string[] | '' | null
  /** What the firm asks for it, in yuan. */
  price?: Numeric | null
  end_time?: string | null
  /** In lists: the other party, his phone, and the first picture. */
  merchant_name?: string
  mobile?: Numeric
  first_img?: string
}

/** What buyers know of a firm. */
export interface RepairFirm {
  id?: Numeric
  merchant_name?: string
  merchant_img?: string | null
  merchant_phone?: Numeric
  repairInfo?: { area?: string; repairTime?: string; repairDescc?: string } | null
}

/** What a firm says of its master. */
export interface RepairMaster {
  repairName?: string
  repairSex?: string
  repairIds?: Numeric
  repairAge?: Numeric
  repairPhone?: Numeric
  repairYear?: Numeric
  repairTime?: string
  repairDescc?: string
  repairImg?: string
  province?: string
  city?: string
  area?: string
}

/** A firm's own account; the amounts are in yuan. */
export interface OwnRepairFirm {
  merchant_name?: string
  merchant_img?: string | null
  staff_name?: string
  staff_phone?: Numeric
  getOrderMoney?: Numeric
  willOrderMoney?: Numeric
  repair_info?: RepairMaster | null
}

export interface RepairTakings {
  today_money?: Numeric
  count?: Numeric
  money?: Numeric
  list?: { order_num?: string; order_pay_way?: string; end_time?: string; price?: Numeric }[] | null
}

/** How a repair stands: for who has booked it, and for the firm, which has a tab for each. */
export const buyerWords = { 0: '待接单', 1: '待维修', 2: '待付款', 3: '已完成', 4: '已拒绝' }
export const firmWords = { 0: '待接单', 1: '待维修', 2: '待收款', 3: '已收款', 4: '已拒绝' }

export const repairMoment = ({ repair_time = '', repair_timeb = '' }: RepairOrder) => repair_time + repair_timeb

/** Without pictures of the result the firm isn't done yet. */
export const isRepaired = ({ end_img }: RepairOrder) => arrayOrEmpty(end_img).length > 0
export const isPaid = ({ status }: RepairOrder) => isSameNumber(status, RepairState.paid)

export const slots = ['9:00-11:00', '11:00-13:00', '13:00-15:00', '15:00-17:00', '17:00-19:00']

/** The day of a repair, as all write it: 2026-03-05(周四). Nobody comes on the same day, so today means tomorrow. */
export function repairDay(chosen: string) {
  const [year, month, day] = chosen.split('-').map(Number.parseFloat)
  const date = new Date(year!, month! - 1, day)
  if (date.toDateString() === new Date().toDateString()) date.setDate(date.getDate() + 1)
  return `${formatTime(date.getTime() / 1000, 'YYYY-MM-DD')}(周${'日一二三四五六'[date.getDay()]})`
}
