import type { Numeric } from '@/common/numeric'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'

/** Creates a row with a phone number that the user can call. Without a number, the row has no call button. */
export const createPhoneRow = (label: string, phoneNumber?: Numeric): KeyValueRow =>
  phoneNumber ? [label, phoneNumber, 'call'] : [label, phoneNumber]
