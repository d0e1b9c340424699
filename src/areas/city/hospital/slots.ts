import { arrayOrEmpty } from '@/common/coerce'
import { formatTime } from '@/common/time'
import type { AppointmentSlotRecord } from './replies'

/** Last characters of the Chinese weekdays, starting with Sunday. */
const weekdays = '天一二三四五六'
const millisecondsPerDay = 86_400_000

/** Returns the days that patients can book. Type "1" only allows today. All other types allow the next seven days. */
export function getBookableDays(registrationType: string, today = new Date()) {
  const daysAhead = registrationType === '1' ? [0] : [1, 2, 3, 4, 5, 6, 7]
  return daysAhead.map((days) => {
    const date = new Date(today.getFullYear(), today.getMonth(), today.getDate() + days)
    const seconds = date.getTime() / 1000
    return {
      time: formatTime(seconds, 'YYYY-MM-DD'),
      date: formatTime(seconds, 'M-D'),
      weekday: ` (星期${weekdays[date.getDay()]})`,
    }
  })
}

/**
 * Returns a title and a subtitle for an appointment, such as "明天 08:30" and "12月25日，星期五". For today and
 * tomorrow, the title contains the relative day, and the date moves to the subtitle.
 */
export function formatAppointmentTime(
  { time = '', HBTime = '' }: { time?: string; HBTime?: string },
  now = new Date(),
) {
  const date = new Date(time.replaceAll('-', '/'))
  if (Number.isNaN(date.getTime())) return [HBTime, ''] as const
  const startOfToday = new Date(now).setHours(0, 0, 0, 0)
  const daysAhead = Math.round((date.getTime() - startOfToday) / millisecondsPerDay)
  const relativeDay = ['今天', '明天'][daysAhead]
  const calendarDay = formatTime(date.getTime() / 1000, 'M月D日')
  // Same-day appointments have no hour. Their `HBTime` says that they are valid all day.
  const hasHour = /\d/.test(HBTime)

  const day = relativeDay ?? calendarDay
  const title = hasHour ? `${day} ${HBTime}` : day
  const subtitleParts = [relativeDay && calendarDay, `星期${weekdays[date.getDay()]}`, !hasHour && HBTime]
  return [title, subtitleParts.filter(Boolean).join('，')] as const
}

interface Clinic {
  id: string
  name?: string
  price?: string | number
  slots: AppointmentSlotRecord[]
}

/** Groups the appointment times of a day by clinic and price. */
export function groupSlotsByClinic(slots: readonly AppointmentSlotRecord[] | null | undefined) {
  const clinics = new Map<string, Clinic>()
  for (const slot of arrayOrEmpty(slots)) {
    const id = `${slot.RegisterName} ${slot.Price}`
    const clinic = clinics.get(id) ?? { id, name: slot.RegisterName, price: slot.Price, slots: [] }
    clinic.slots.push(slot)
    clinics.set(id, clinic)
  }
  return [...clinics.values()]
}

interface ChosenDepartment {
  department_name?: string
  department_id?: string
  /** Day of the appointment, as YYYY-MM-DD. */
  time: string
}

/** Returns all fields that the hospital expects in a booking, in the order in which the hospital reads them. */
export const createAppointmentData = (
  slot: AppointmentSlotRecord,
  { department_name, department_id, time }: ChosenDepartment,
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
