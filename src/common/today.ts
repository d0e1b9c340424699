import { ref } from 'vue'
import { formatTime } from './time'

const formatToday = () => formatTime(Date.now() / 1000, 'YYYY-MM-DD')

/**
 * The phone's date, such as 2026-01-05. Changes at midnight, or when the user returns to the app the next day. Pages
 * can stay open overnight, so a page that shows today's data has to switch to the new day:
 *
 *     watch(today, (newDay, previousDay) => chosenDay.value === previousDay && chooseDay(newDay))
 */
export const today = ref(formatToday())

/** Called every second, and when the user returns to the app, before the page reloads its data. */
export function updateToday() {
  today.value = formatToday()
}

/** Returns today at midnight, the earliest date in many forms: `minDate: getStartOfToday`. */
export const getStartOfToday = () => new Date(new Date().setHours(0, 0, 0, 0))

/** Returns the last minute of the day after tomorrow, which is the latest time that some forms accept. */
export function getEndOfDayAfterTomorrow() {
  const now = new Date()
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + 2, 23, 59)
}
