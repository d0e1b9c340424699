import { arrayOrEmpty } from '@/common/coerce'
import { formatTime } from '@/common/time'
import type { AppointmentSlotRecord } from './replies'

const weekdays = '天一二三四五六'

/** What can be booked: today alone (`type` 1), or the seven days from tomorrow on. */
export function daysToBook(type: string, today = new Date()) {
  const ahead = type === '1' ? [0] : [1, 2, 3, 4, 5, 6, 7]
  return ahead.map((days) => {
    const date = new Date(today.getFullYear(), today.getMonth(), today.getDate() + days)
    const seconds = date.getTime() / 1000
    return {
      time: formatTime(seconds, 'YYYY-MM-DD'),
      date: formatTime(seconds, 'M-D'),
      weekday: ` (星期${weekdays[date.getDay()]})`,
    }
  })
}

/** When one is to come: the day and hour, and what else a calendar says of it. */
export function whenToCome({ time = '', HBTime = '' }: { time?: string; HBTime?: string }, today = new Date()) {
  const date = new Date(time.replaceAll('-', '/'))
  const isHour = /\d/.test(HBTime)
  if (Number.isNaN(date.getTime())) return [HBTime, ''] as const
  const day = formatTime(date.getTime() / 1000, 'M月D日')
  const near = ['今天', '明天'][Math.round((date.getTime() - new Date(today).setHours(0, 0, 0, 0)) / 86_400_000)]
  const rest = [near && day, `星期${weekdays[date.getDay()]}`, !isHour && HBTime]
  return [`${near ?? day}${isHour ? ` ${HBTime}` : ''}`, rest.filter(Boolean).join('，')] as const
}

/** The times of a day, each clinic's together. */
export function clinicsOf(slots: readonly AppointmentSlotRecord[] | null | undefined) {
  const clinics = new Map<
    string,
    { id: string; name?: string; price?: string | number; slots: AppointmentSlotRecord[] }
  >()
  for (const slot of arrayOrEmpty(slots)) {
    const id = `${slot.RegisterName} ${slot.Price}`
    const clinic = clinics.get(id) ?? { id, name: slot.RegisterName, price: slot.Price, slots: [] }
    clinic.slots.push(slot)
    clinics.set(id, clinic)
  }
  return [...clinics.values()]
}

/** All that the hospital wants back with a booking; it reads these in this order. */
export const bookingOf = (
  slot: AppointmentSlotRecord,
  { department_name, department_id, time }: { department_name?: string; department_id?: string; time: string },
) => ({
  DepName: department_name,
  HBTime: slot.HBTime,
  Price: slot.Price,
  RegCount: slot.RegCount,
  RegisterNO: slot.RegisterNO,
  RegisterName: slot.RegisterName,
  ResCount: slot.ResCount,
  StraPrice: slot.StraPrice,
  TimeRange: slot.TimeRange,
  Yuyoukz: slot.Yuyoukz,
  department_id,
  time,
})
