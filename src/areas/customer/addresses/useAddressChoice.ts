import { computed, reactive, shallowRef, watch } from 'vue'
import { toSuccessReply } from '@/api'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { AddressRecord } from '@/records/place'
import { persist } from '@/runtime/persist'
import { hasJustAddedAddress } from './hasJustAddedAddress'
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
      const load = () => loadAddresses(requireRegion ? { type: AddressType.region } : {})
      const reply = await load()
      const lacksAddedAddress = hasJustAddedAddress.value && knownIds && reply.code === 1 && !findNewAddress(reply.data)
      if (!lacksAddedAddress) return reply
      // Right after the user has added an address, the server may still return the previous list.
      await new Promise((resolve) => setTimeout(resolve, 1000))
      return load()
    },
    {
      reloadOnShow: true,
      // The order keeps the chosen address, even if the list has changed.
      reloadBeforePayment: false,
      errorMessage: false,
      optional: isOptional,
    },
  )
  const list = computed(() => addresses.data ?? [])
  const chosen = shallowRef<AddressRecord>()
  /** The last address that the user has added since opening this order form. */
  const addedAddress = shallowRef<AddressRecord>()
  /** ID of the address to choose once the list contains it. */
  let restoredId = initialId
  /** IDs of the addresses in the last list. If a new list contains another ID, somebody has added this address. */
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

  /** Returns the newest address that wasn't in the previous list. Returns undefined if there is no previous list. */
  function findNewAddress(rows: AddressRecord[]) {
    const newRows = rows.filter(({ id }) => knownIds && !knownIds.some((knownId) => isSameNumber(knownId, id)))
    return newRows.toSorted((a, b) => Number(b.id) - Number(a.id))[0]
  }
  /** Returns the address that the user has just added on this phone, if the list contains it. */
  function takeAddedAddress(rows: AddressRecord[]) {
    const newAddress = hasJustAddedAddress.value ? findNewAddress(rows) : undefined
    // Also reset `hasJustAddedAddress` if there is no previous list. In this case, the user added the address before
    // opening this order form, and the app can't tell which address is new.
    if (newAddress || !knownIds) hasJustAddedAddress.value = false
    return newAddress
  }
  // If the user has just added an address, choose it. Otherwise, keep the chosen address unless it was deleted.
  watch(
    () => addresses.data ?? undefined,
    (rows) => {
      if (!rows) {
        // The login has expired. Choose the same address again after the next login.
        restoredId = chosen.value?.id ?? restoredId
        chosen.value = undefined
        return
      }
      const newAddress = takeAddedAddress(rows)
      if (newAddress) addedAddress.value = newAddress
      const wantedId = newAddress?.id ?? chosen.value?.id ?? restoredId
      const wanted = wantedId ? rows.find(({ id }) => isSameNumber(id, wantedId)) : undefined
      const fallback = initialId === null ? undefined : rows[0]
      knownIds = rows.map(({ id }) => id)
      chosen.value = wanted ?? fallback
    },
  )

  return reactive({
    needsRegion: requireRegion,
    list,
    chosen: computed(() => chosen.value),
    addedAddress,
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
    waitUntilLoaded: addresses.waitUntilLoaded,
    choose(address: AddressRecord) {
      // A new address that arrives later must not replace the choice.
      hasJustAddedAddress.value = false
      // Copy the address, so that watchers also run if the user chooses the same address again.
      chosen.value = { ...address }
    },
  })
}

export type AddressChoiceState = ReturnType<typeof useAddressChoice>
