import type { Numeric } from '@/common/numeric'
import type { AppointmentRecord } from './replies'

interface State {
  patient: string
  doctor: string
  look: 'wait' | 'ok' | 'off'
}

/** What either side reads about a booking; who has a number in the queue reads that. */
const states: Record<string, State> = {
  1: { patient: '暂无排号', doctor: '', look: 'wait' },
  3: { patient: '', doctor: '待就诊', look: 'wait' },
  4: { patient: '', doctor: '就诊中', look: 'wait' },
  2: { patient: '已确诊', doctor: '已完成', look: 'ok' },
  5: { patient: '已取消', doctor: '', look: 'off' },
}

export function stateFor(side: 'patient' | 'doctor', { status, room_number, room_sort }: AppointmentRecord) {
  const state = states[String(status)]
  const queue = side === 'patient' && state?.patient === '' ? `${room_number ?? ''}室 ${room_sort ?? ''}号` : ''
  return { text: queue || state?.[side] || '', look: state?.look ?? 'off' }
}

interface Deed {
  text: string
  status: number
  row_type?: number
  /** The state that it leads to, and what is said then. */
  to?: number
  done?: string
}

const deeds = {
  patient: [
    { act: 'cancel', text: '取消预约', status: 1, row_type: 1, to: 5, done: '已取消' },
    { act: 'rate', text: '立即评价', status: 2 },
  ],
  doctor: [
    { act: 'move', text: '加入就诊', status: 1, row_type: 2, to: 3, done: '加入成功' },
    { act: 'paid', text: '确认缴费', status: 1, row_type: 1 },
    { act: 'call', text: '叫号', status: 3, done: '叫号成功' },
    { act: 'move', text: '就诊', status: 3, to: 4, done: '就诊中' },
    { act: 'move', text: '已确诊', status: 4, to: 2, done: '已确诊' },
  ],
} as const satisfies Record<string, readonly (Deed & { act: string })[]>

export type DeedOf<Side extends keyof typeof deeds> = (typeof deeds)[Side][number]

/** What one can do with a booking. What the hospital has made out a bill for is no longer cancelled here. */
export const deedsFor = <Side extends keyof typeof deeds>(side: Side, booking: AppointmentRecord) =>
  (deeds[side] as readonly (Deed & { act: string })[]).filter(
    ({ act, status, row_type }) =>
      status === Number(booking.status) &&
      (!row_type || row_type === Number(booking.row_type)) &&
      !(act === 'cancel' && booking.order_number),
  ) as DeedOf<Side>[]

/** The doctor's tabs, by the state that each asks for. */
export const doctorTabs = [
  [1, '预约记录'],
  [3, '候诊列表'],
  [2, '就诊记录'],
] as const

/** Whether a booking stands in a tab. One without payment and bill may still be cancelled, and isn't the doctor's yet. */
export const standsIn = (tab: Numeric, { status, row_type, order_number }: AppointmentRecord) =>
  (Number(status) === tab || (tab === 3 && Number(status) === 4)) && !(Number(row_type) === 1 && !order_number)
