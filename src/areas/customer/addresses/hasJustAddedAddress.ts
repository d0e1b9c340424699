import { ref } from 'vue'
import { $on } from '@/runtime/events'
import { persist } from '@/runtime/persist'

/**
 * Whether the user has just added an address on this phone. The open order form then chooses the new address. It
 * ignores addresses that the user has added on another phone.
 */
export const hasJustAddedAddress = persist(ref(false), 'addressAdded')
$on('userChanged', () => (hasJustAddedAddress.value = false))
