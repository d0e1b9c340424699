import { computed, reactive, ref, watch } from 'vue'
import { api, isLikelySuccess, toSuccessReply, withErrorToast } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { toCents } from '@/common/money'
import { useAsyncData } from '@/components/show/useAsyncData'
import { onShow } from '@/runtime'
import { store } from '@/store'
import { groupCartRows, type CartItem } from './groupCartRows'

/** Loads the mall's cart each time the page is shown, and stores which items the user has selected for the order. */
export function useMallCart(isResale: boolean) {
  /** Until the latest request succeeds, the page may still show products that the user has already paid for. */
  const isUpToDate = ref(false)
  const cartData = useAsyncData(
    async () => {
      isUpToDate.value = false
      // Guests have no cart, and the request would fail.
      if (!store.login) return toSuccessReply([])
      const reply = await api.user.getShopCartList({ merchant_message_id: 0 })
      isUpToDate.value = isLikelySuccess(reply)
      return reply
    },
    { reloadOnShow: true, acceptAnySuccessCode: true },
  )

  const items = ref<CartItem[]>([])
  /** Whether the user has tapped "全选" (select all), even if the items hadn't loaded yet. */
  const wantsAll = ref(false)
  watch(
    () => cartData.data,
    (rows) => {
      const previousItems = items.value
      items.value = groupCartRows(arrayOrEmpty(rows), isResale)
      // Keep what the user has selected and changed while the cart was loading.
      for (const item of items.value) {
        const previousItem = previousItems.find(({ rowIds }) => rowIds.some((id) => item.rowIds.includes(id)))
        item.isSelected = previousItems.length ? Boolean(previousItem?.isSelected) : wantsAll.value
        const hasChangedQuantity = previousItem && previousItem.line.num !== previousItem.savedQuantity
        if (hasChangedQuantity) item.line.num = previousItem.line.num
      }
    },
  )

  // Clear the selection when the user returns from another page, since the selected items may have been paid for.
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
    // Also remove the rows from the loaded data. Otherwise, a running request could bring the item back.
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
