import { computed } from 'vue'
import { toText } from '@/common/coerce'
import { getStartOfToday } from '@/common/today'
import { store } from '@/store'

/** The user's phone number, which forms show but don't send. The server knows the number from the login. */
export const useOwnPhoneNumber = () => computed(() => toText(store.userInfo.mobile))

/** Creates a required field for the date of a shipment or delivery, which can't be in the past. */
export const createTransportDateField = <Name extends string>(name: Name, label: string) => ({
  name,
  label,
  kind: 'day' as const,
  minDate: getStartOfToday,
  required: `请选择${label}`,
})
