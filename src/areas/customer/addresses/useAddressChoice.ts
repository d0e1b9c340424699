import { toSuccessReply } from '@/api'
import { computed, reactive, shallowRef, watch } from 'vue'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { AddressRecord } from '@/records/place'
import { persist } from '@/runtime/persist'
import { AddressType, loadAddresses } from './loadAddresses'

interface AddressChoiceOptions {
  /** Only offer addresses with a province, city and district. Orders that are shipped need such an address. */
  requireRegion?: boolean
  /** ID of the initially chosen address. Defaults to the first address in the list. Pass `null` to choose none. */
  initialId?: Numeric | null
  /** Returns whether the order currently needs no address, because nothing is delivered. */
  isOptional?: () => boolean
}

/**
 * Loads the user's addresses, and lets the user choose one for an order. Pass the result to `AddressChoice` or
 * `AddressField`, which show the chosen address.
 *
 *     const address = useAddressChoice({ requireRegion: true })
 *     watch(() => address.chosen, loadShippingFee)
 *
 *     <AddressChoice :state="address" />
 */
export function useAddressChoice({ requireRegion = false, initialId, isOptional }: AddressChoiceOptions = {}) {
  const addresses = useAsyncData(
    async () => {
      // Guests don't have to log in until they choose an address.
      if (!storage.get('token_mobile')) return toSuccessReply(null)
      return loadAddresses(requireRegion ? { type: AddressType.region } : {})
    },
    { reloadOnShow: true, errorMessage: false, optional: isOptional },
  )
  const list = computed(() => addresses.data ?? [])
  const chosen = shallowRef<AddressRecord>()
  let restoredId = initialId
  /** IDs of the addresses before the list was reloaded. If the new list contains another ID, the user has added it. */
  let knownIds: AddressRecord['id'][] | undefined
  persist({
    get id() {
      return chosen.value?.id ?? restoredId
    },
    set id(id) {
      restoredId = id ?? initialId
    },
    // Persist `knownIds` as well, because the phone may close the app while the user is adding an address.
    get knownIds() {
      return knownIds
    },
    set knownIds(ids) {
      knownIds ??= ids
    },
  })

  function findAddedAddress(rows: AddressRecord[] | undefined) {
    const previousIds = knownIds
    const hasOneMoreRow = previousIds && rows?.length === previousIds.length + 1
    if (!hasOneMoreRow) return undefined
    return rows.find(({ id }) => !previousIds.some((previousId) => isSameNumber(previousId, id)))
  }
  // If the user has just added an address, choose it. Otherwise, keep the chosen address unless it was deleted.
  watch(
    () => addresses.data ?? undefined,
    (rows) => {
      const wantedId = findAddedAddress(rows)?.id ?? chosen.value?.id ?? restoredId
      const wanted = wantedId ? rows?.find(({ id }) => isSameNumber(id, wantedId)) : undefined
      const fallback = initialId === null ? undefined : rows?.[0]
      knownIds = rows?.map(({ id }) => id)
      chosen.value = wanted ?? fallback
    },
  )

  return reactive({
    needsRegion: requireRegion,
    list,
    chosen: computed(() => chosen.value),
    /** Whether the addresses are loading for the first time. */
    loading: computed(() => addresses.loading && addresses.data === undefined),
    /** Whether the user has to log in again before the addresses can load. */
    needsLogin: computed(() => addresses.needsLogin && addresses.data === undefined),
    /** Whether the addresses couldn't be loaded. */
    loadFailed: computed(() => !addresses.loading && addresses.data === undefined),
    /** Whether the server refused to return the addresses, for example because the user has no addresses. */
    isRefused: computed(() => Boolean(addresses.errorMessage)),
    /**
     * Returns the error message for an order without an address: "log in", "loading failed", or `message` if the user
     * simply hasn't chosen an address.
     */
    getMissingAddressMessage(message = '') {
      if (addresses.needsLogin || !storage.get('token_mobile')) return '请先登录'
      return addresses.data === undefined ? '地址加载失败，请重试' : message
    },
    reload: addresses.reload,
    choose(address: AddressRecord) {
      // Copy the address, so that watchers also run if the user chooses the same address again.
      chosen.value = { ...address }
    },
  })
}

export type AddressChoiceState = ReturnType<typeof useAddressChoice>
