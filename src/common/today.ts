import { ref } from 'vue'
import { formatTime } from './time'

const formatToday = () => formatTime(Date.now() / 1000, 'YYYY-MM-DD')

/**
 * The phone's date, such as 2026-01-05. Changes at midnight, or when the user returns to the app the next day. Pages
 * about today use it to replace the previous day, because they can stay open overnight:
 *
 *     watch(today, (newDay, previousDay) => chosenDay.value === previousDay && chooseDay(newDay))
 */
export const today = ref(formatToday())

/** Called every second, and before a page learns that the user has returned to the app. */
export function updateToday() {
  today.value = formatToday()
}
