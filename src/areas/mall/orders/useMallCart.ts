import { computed, reactive, ref, watch } from 'vue'
import { api, isLikelySuccess, toSuccessReply, withErrorToast } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { toCents } from '@/common/money'
import { useAsyncData } from '@/components/show/useAsyncData'
import { onShow } from '@/runtime'
import { store } from '@/store'
import { groupCartRows, type CartItem } from './groupCartRows'

/** Loads the mall's cart each time the page is shown. Keeps track of the items that the user has selected. */
export function useMallCart(isResale: boolean) {
  /** Whether the latest request succeeded. If not, the cart may contain products that the user has already paid for. */
  const isUpToDate = ref(false)
  const cartData = useAsyncData(
    async () => {
      isUpToDate.value = false
      // Guests have no cart. For them, the request would fail.
      if (!store.login) return toSuccessReply([])
      const reply = await api.user.getShopCartList({ merchant_message_id: 0 })
      isUpToDate.value = isLikelySuccess(reply)
      return reply
    },
    { reloadOnShow: true, acceptAnySuccessCode: true },
  )

  const items = ref<CartItem[]>([])
  /** Whether the user has tapped "全选" (select all). If so, items that load later are selected, too. */
  const wantsAll = ref(false)
  watch(
    () => cartData.data,
    (rows) => {
      const previousItems = items.value
      items.value = groupCartRows(arrayOrEmpty(rows), { isResaleCart: isResale })
      // Keep the user's selection and the quantities that the user has changed.
      for (const item of items.value) {
        const previousItem = previousItems.find(({ rowIds }) => rowIds.some((id) => item.rowIds.includes(id)))
        item.isSelected = previousItems.length ? Boolean(previousItem?.isSelected) : wantsAll.value
        const hasChangedQuantity = previousItem && previousItem.line.num !== previousItem.savedQuantity
        if (hasChangedQuantity) item.line.num = previousItem.line.num
      }
    },
  )

  // Clear the selection when the user returns from another page, where they may have paid for the selected items.
  onShow((from) => {
    const isReturningToApp = from === 'app'
    if (isReturningToApp) return
    wantsAll.value = false
    for (const item of items.value) {
      item.isSelected = false
      item.line = { ...item.line, num: item.savedQuantity }
    }
  })
  const selectedItems = computed(() => items.value.filter(({ isSelected }) => isSelected))

  /** Removes an item and all of its rows from the cart on the server. */
  async function removeItem(item: CartItem) {
    let hasRemovedRows = false
    for (const id of item.rowIds) {
      const reply = await withErrorToast(api.user.DelShopCar({ id, del: 1 }), { loading: true })
      if (!reply) {
        if (hasRemovedRows) await cartData.reload()
        return
      }
      hasRemovedRows = true
    }
    // Remove the rows from the loaded data, too. If the cart is reloading, changing `cartData.data` also discards the
    // pending reply, which may still contain the item.
    cartData.data = arrayOrEmpty(cartData.data).filter(({ id }) => !item.rowIds.includes(id))
  }

  const isAllSelected = computed({
    get() {
      if (items.value.length) return selectedItems.value.length === items.value.length
      return wantsAll.value && cartData.loading
    },
    set(isSelected) {
      wantsAll.value = isSelected
      for (const item of items.value) item.isSelected = isSelected
    },
  })

  return reactive({
    cartData,
    isUpToDate,
    items,
    selectedItems,
    totalInCents: computed(() =>
      selectedItems.value.reduce((sum, { line }) => sum + toCents(line.price) * line.num, 0),
    ),
    isAllSelected,
    removeItem,
  })
}
