import { ref } from 'vue'
import { $on } from '@/runtime/events'
import { persist } from '@/runtime/persist'

/**
 * Whether the user has just added an address on this phone, so that the open order form chooses it. Other new addresses
 * come from another phone of the same account.
 */
export const isAddressAdded = persist(ref(false), 'addressAdded')
$on('userChanged', () => (isAddressAdded.value = false))
