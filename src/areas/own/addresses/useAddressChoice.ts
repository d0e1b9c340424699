import { computed, reactive, shallowRef, watch } from 'vue'
import { same } from '@/common/same'
import { storage } from '@/common/storage'
import { useLoaded } from '@/components/show/loaded'
import type { AddressRecord } from '@/records/place'
import { loadAddresses } from './addresses'

interface Settings {
  /** Only addresses with province, city and district: goods that are sent from afar need them. */
  region?: boolean
}

/**
 * Where an order goes: the user's addresses, read at each show, and the chosen one, at first the first.
 * `AddressChoice` draws it; `chosen` is what the order is sent with.
 *
 *     const address = useAddressChoice({ region: true })
 *     watch(() => address.chosen, askFreight)        // after each load and each choice
 *
 *     <AddressChoice :of="address" />
 */
export function useAddressChoice({ region = false }: Settings = {}) {
  const addresses = useLoaded(
    async () => {
      // Nobody is told to sign in before he wants an address.
      if (!storage.get('token_mobile')) return { code: 1, msg: '', data: [] }
      return loadAddresses(region ? { type: 2 } : {})
    },
    { show: true, refused: '' },
  )
  const list = computed(() => addresses.data ?? [])
  const chosen = shallowRef<AddressRecord>()
  /** Who comes back from the address form keeps his choice, unless that address is gone. */
  watch(list, (rows) => (chosen.value = rows.find(({ id }) => same(id, chosen.value?.id)) ?? rows[0]))

  return reactive({
    region,
    list,
    chosen: computed(() => chosen.value),
    /** Nobody knows yet whether there are any. */
    loading: computed(() => addresses.loading && addresses.data === undefined),
    lost: computed(() => !addresses.loading && addresses.data === undefined),
    reload: addresses.reload,
    /** A copy, so that choosing the same one again asks for its freight again. */
    choose: (address: AddressRecord) => void (chosen.value = { ...address }),
  })
}

export type ChosenAddress = ReturnType<typeof useAddressChoice>
