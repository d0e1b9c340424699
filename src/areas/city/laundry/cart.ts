import { onScopeDispose, computed } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { getRoundedTotalInCents } from '@/common/money'
import { isSameNumber } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { CartRow, LaundryItem } from './replies'

const getCartRowPieceCount = ({ sum: pieceCount }: CartRow) => Number(pieceCount) || 0

/** Returns the cart after adding or removing one piece of an item. Leaves out rows without any pieces. */
export function changeLaundryItemQuantity(rows: readonly CartRow[], item: LaundryItem, change: 1 | -1): CartRow[] {
  const isSameItem = (row: CartRow) => isSameNumber(row.clean_id, item.clean_id)
  const isInCart = rows.some(isSameItem)
  const rowsWithItem = isInCart ? rows : [...rows, { ...item, sum: 0 }]
  const changedRows = rowsWithItem.map((row) =>
    isSameItem(row) ? { ...row, sum: getCartRowPieceCount(row) + change } : row,
  )
  return changedRows.filter((row) => getCartRowPieceCount(row) > 0)
}

export const countLaundryPieces = (rows: readonly CartRow[]) =>
  rows.reduce((total, row) => total + getCartRowPieceCount(row), 0)

export function countPiecesOfLaundryItem(rows: readonly CartRow[], item: LaundryItem) {
  const itemRows = rows.filter((row) => isSameNumber(row.clean_id, item.clean_id))
  return countLaundryPieces(itemRows)
}

/** Estimates the price of an order. The courier sets the final price when collecting the laundry. */
export const estimateLaundryPriceInCents = (rows: readonly CartRow[]) =>
  getRoundedTotalInCents(rows.map((row) => [row.sell_price, getCartRowPieceCount(row)] as const))

/** Loads the user's laundry cart from the server, and returns functions that change it there. */
export function useLaundryCart() {
  const cart = useAsyncData(() => api.clean.carList(), {
    transform: (data) => arrayOrEmpty(data?.list).filter(getCartRowPieceCount),
    reloadOnShow: true,
  })
  const rows = computed(() => cart.data ?? [])

  /** Returns whether the server has accepted the change. */
  async function sendChange(item: LaundryItem, change: 1 | -1) {
    // Despite its name, `addCar` removes a piece if `status` is 2.
    const status = change === 1 ? 1 : 2
    const reply = await submit({
      call: () => api.clean.addCar({ goodId: item.clean_id, status }),
      loading: true,
      successMessage: true,
    })
    if (!reply) return false
    if (cart.data) cart.data = changeLaundryItemQuantity(cart.data, item, change)
    else await cart.reload()
    return true
  }

  // Debounced changes that haven't been sent yet, keyed by item ID.
  const debouncedChanges = new Map<unknown, { timer: number; send: () => void }>()
  const runningChanges = new Set<Promise<boolean>>()

  /** Adds or removes one piece. Quick repeated taps on the same item count as a single tap. */
  function changeQuantity(item: LaundryItem, change: 1 | -1) {
    const { clean_id } = item
    clearTimeout(debouncedChanges.get(clean_id)?.timer)
    const send = () => {
      debouncedChanges.delete(clean_id)
      const runningChange = sendChange(item, change).finally(() => runningChanges.delete(runningChange))
      runningChanges.add(runningChange)
    }
    debouncedChanges.set(clean_id, { timer: window.setTimeout(send, 200), send })
  }
  onScopeDispose(() => debouncedChanges.forEach(({ timer }) => clearTimeout(timer)))

  /**
   * Sends the debounced changes immediately, and waits for all replies. Returns false if a change has failed. The user
   * then sees an error message.
   */
  async function sendPendingCartChanges() {
    for (const { timer, send } of [...debouncedChanges.values()]) {
      clearTimeout(timer)
      send()
    }
    const results = await Promise.all(runningChanges)
    return results.every(Boolean)
  }

  async function clearCart() {
    const reply = await submit({ call: () => api.clean.delCar(), loading: true, successMessage: '清空购物车' })
    if (reply) cart.data = []
  }

  return { cart, rows, changeQuantity, clearCart, sendPendingCartChanges }
}
