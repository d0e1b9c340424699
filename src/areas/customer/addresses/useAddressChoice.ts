import { toSuccessReply } from '@/api'
import { computed, reactive, shallowRef, watch } from 'vue'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { AddressRecord } from '@/records/place'
import { persist } from '@/runtime/persist'
import { loadAddresses } from './addresses'

interface Settings {
  /** Only addresses with province, city and district: goods that are sent from afar need them. */
  region?: boolean
  /** The id of the one that is chosen at first; `null` leaves the choice to the user. */
  first?: Numeric | null
  /** While this says so, the order goes nowhere, and needs none. */
  beside?: () => boolean
}

/**
 * Where an order goes: the user's addresses, read at each show, and the chosen one, at first the first or the one that is named.
 * `AddressChoice` draws it; `chosen` is what the order is sent with.
 *
 *     const address = useAddressChoice({ region: true })
 *     watch(() => address.chosen, askFreight)        // after each load and each choice
 *
 *     <AddressChoice :of="address" />
 */
export function useAddressChoice({ region = false, first, beside }: Settings = {}) {
  const addresses = useAsyncData(
    async () => {
      // Nobody is told to sign in before he wants an address.
      if (!storage.get('token_mobile')) return toSuccessReply(null)
      return loadAddresses(region ? { type: 2 } : {})
    },
    { reloadOnShow: true, errorMessage: '', optional: beside },
  )
  const list = computed(() => addresses.data ?? [])
  const chosen = shallowRef<AddressRecord>()
  let begun = first
  /** The ids of those that were there the last time. */
  let had: AddressRecord['id'][] | undefined
  persist({
    get id() {
      return chosen.value?.id ?? begun
    },
    set id(id) {
      begun = id ?? first
    },
    // The phone may close the app while he adds one.
    get had() {
      return had
    },
    set had(ids) {
      had ??= ids
    },
  })
  /** Who comes back from the address form wants the one he has added there, or keeps his choice, unless that is gone. */
  watch(
    () => addresses.data ?? undefined,
    (rows) => {
      const isNew = ({ id }: AddressRecord) => !had?.some((one) => isSameNumber(one, id))
      const added = had && rows?.length === had.length + 1 ? rows.find(isNew) : undefined
      const wanted = added?.id ?? chosen.value?.id ?? begun
      const found = wanted ? rows?.find(({ id }) => isSameNumber(id, wanted)) : undefined
      had = rows?.map(({ id }) => id)
      chosen.value = found ?? (first === null ? undefined : rows?.[0])
    },
  )

  return reactive({
    region,
    list,
    chosen: computed(() => chosen.value),
    /** Nobody knows yet whether there are any. */
    loading: computed(() => addresses.loading && addresses.data === undefined),
    /** His login has ended. */
    guest: computed(() => addresses.needsLogin && addresses.data === undefined),
    lost: computed(() => !addresses.loading && addresses.data === undefined),
    /** The server won't say; maybe because there are none. */
    refused: computed(() => Boolean(addresses.errorMessage)),
    /** What to say to whoever orders without one: these words, if it is known that he has none. */
    countMissing(words = '') {
      if (addresses.needsLogin || !storage.get('token_mobile')) return '请先登录'
      return addresses.data === undefined ? '地址没有加载出来，请重试' : words
    },
    reload: addresses.reload,
    /** A copy, so that choosing the same one again asks for its freight again. */
    choose: (address: AddressRecord) => void (chosen.value = { ...address }),
  })
}

export type ChosenAddress = ReturnType<typeof useAddressChoice>
