import { getCurrentTimeInChina } from '@/common/chinaTime'
import { arrayOrEmpty } from '@/common/coerce'
import { formatTime, parseLocalTime } from '@/common/time'
import type { AppointmentSlotRecord } from './replies'

/** The characters that follow "星期" in the names of the weekdays, starting with Sunday. */
const weekdays = '天一二三四五六'
const millisecondsPerDay = 86_400_000
/** Value of the `type` parameter in a page's URL for same-day appointments. */
const sameDayType = '1'

/** Returns the days that patients can book: only today for same-day appointments, otherwise the next seven days. */
export function getBookableDays(appointmentType: string, today = getCurrentTimeInChina()) {
  const daysAhead = appointmentType === sameDayType ? [0] : [1, 2, 3, 4, 5, 6, 7]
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
 * Formats the time of an appointment as a title and a subtitle: "明天 08:30" and "12月25日，星期五" for tomorrow, or
 * "1月1日 14:00" and "星期五" for a later day.
 */
export function formatAppointmentTime(
  { time = '', HBTime = '' }: { time?: string; HBTime?: string },
  now = getCurrentTimeInChina(),
) {
  const date = parseLocalTime(time)
  if (Number.isNaN(date.getTime())) return [HBTime, ''] as const
  const startOfToday = new Date(now).setHours(0, 0, 0, 0)
  const daysAhead = Math.round((date.getTime() - startOfToday) / millisecondsPerDay)
  const relativeDay = ['今天', '明天'][daysAhead]
  const calendarDay = formatTime(date.getTime() / 1000, 'M月D日')
  const weekday = `星期${weekdays[date.getDay()]}`
  // Same-day appointments have no hour. Their `HBTime` says that they are valid all day.
  const hasHour = /\d/.test(HBTime)

  const day = relativeDay ?? calendarDay
  const title = hasHour ? `${day} ${HBTime}` : day
  const subtitleParts = [relativeDay ? calendarDay : '', weekday, hasHour ? '' : HBTime]
  return [title, subtitleParts.filter(Boolean).join('，')] as const
}

interface Clinic {
  id: string
  name?: string
  price?: string | number
  slots: AppointmentSlotRecord[]
}

/** Groups the time slots of a day by clinic and price. */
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

/** Returns the data that the hospital needs to book a time slot. The hospital expects the fields in this order. */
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
