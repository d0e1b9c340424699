import { computed, reactive, shallowRef } from 'vue'
import { api } from '@/api'
import { storage } from '@/common/storage'
import type { AddressRecord } from '@/records/place'
import { onShow } from '@/runtime'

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
  const list = shallowRef<AddressRecord[]>([])
  const chosen = shallowRef<AddressRecord>()
  let latest = 0

  async function reload() {
    const current = ++latest
    // Nobody is told to sign in before he wants an address.
    if (!storage.get('token_mobile')) return put([])
    const { code, data } = await api.user.getAddressList<AddressRecord[] | null>(region ? { type: 2 } : {})
    if (current === latest && code === 1) put(Array.isArray(data) ? data.filter(Boolean) : [])
  }

  /** Who comes back from the address form keeps his choice, unless that address is gone. */
  function put(addresses: AddressRecord[]) {
    list.value = addresses
    chosen.value = addresses.find(({ id }) => id === chosen.value?.id) ?? addresses[0]
  }

  onShow(reload)
  return reactive({
    region,
    list: computed(() => list.value),
    chosen: computed(() => chosen.value),
    /** A copy, so that choosing the same one again asks for its freight again. */
    choose: (address: AddressRecord) => void (chosen.value = { ...address }),
  })
}

export type ChosenAddress = ReturnType<typeof useAddressChoice>
