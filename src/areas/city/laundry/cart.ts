import { onScopeDispose, computed } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { roundSumToCents } from '@/common/money'
import { isSameNumber } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { CartRow, Garment } from './replies'

const getRowPieceCount = ({ sum: pieceCount }: CartRow) => Number(pieceCount) || 0

/** Returns the cart after adding or removing one piece of a garment. Rows without any pieces are left out. */
export function changeGarmentQuantity(rows: readonly CartRow[], garment: Garment, change: 1 | -1): CartRow[] {
  const isSameGarment = (row: CartRow) => isSameNumber(row.clean_id, garment.clean_id)
  const isInCart = rows.some(isSameGarment)
  const rowsWithGarment = isInCart ? rows : [...rows, { ...garment, sum: 0 }]
  const changedRows = rowsWithGarment.map((row) =>
    isSameGarment(row) ? { ...row, sum: getRowPieceCount(row) + change } : row,
  )
  return changedRows.filter((row) => getRowPieceCount(row) > 0)
}

export const countLaundryPieces = (rows: readonly CartRow[]) =>
  rows.reduce((total, row) => total + getRowPieceCount(row), 0)

export function countPiecesOfGarment(rows: readonly CartRow[], garment: Garment) {
  const garmentRows = rows.filter((row) => isSameNumber(row.clean_id, garment.clean_id))
  return countLaundryPieces(garmentRows)
}

/** Estimates the price of the laundry. The courier sets the final price when collecting the garments. */
export const estimateLaundryPriceInCents = (rows: readonly CartRow[]) =>
  roundSumToCents(rows.map((row) => [row.sell_price, getRowPieceCount(row)] as const))

/** Loads the user's laundry cart from the server, and returns functions that change it there. */
export function useLaundryCart() {
  const cart = useAsyncData(() => api.clean.carList(), {
    transform: (data) => arrayOrEmpty(data?.list).filter(getRowPieceCount),
    reloadOnShow: true,
  })
  const rows = computed(() => cart.data ?? [])

  async function sendChange(garment: Garment, change: 1 | -1) {
    // Despite its name, `addCar` removes a piece if `status` is 2.
    const status = change === 1 ? 1 : 2
    const reply = await submit({
      call: () => api.clean.addCar({ goodId: garment.clean_id, status }),
      loading: true,
      successMessage: true,
    })
    if (!reply) return
    if (cart.data) cart.data = changeGarmentQuantity(cart.data, garment, change)
    else await cart.reload()
  }

  // Debounced changes that haven't been sent yet, keyed by garment ID.
  const debouncedChanges = new Map<unknown, { timer: number; send: () => void }>()
  let runningRequests: Promise<unknown> = Promise.resolve()

  /** Adds or removes one piece. Quick repeated taps on the same garment count as a single tap. */
  function changeQuantity(garment: Garment, change: 1 | -1) {
    const { clean_id } = garment
    clearTimeout(debouncedChanges.get(clean_id)?.timer)
    const send = () => {
      debouncedChanges.delete(clean_id)
      runningRequests = Promise.all([runningRequests, sendChange(garment, change)])
    }
    debouncedChanges.set(clean_id, { timer: window.setTimeout(send, 200), send })
  }
  onScopeDispose(() => debouncedChanges.forEach(({ timer }) => clearTimeout(timer)))

  /** Sends the debounced changes immediately. Returns the updated cart, or undefined if the cart can't be loaded. */
  async function sendPendingCartChanges() {
    for (const { timer, send } of [...debouncedChanges.values()]) {
      clearTimeout(timer)
      send()
    }
    await runningRequests
    if (!cart.data) await cart.reload()
    return cart.data
  }

  async function clearCart() {
    const reply = await submit({ call: () => api.clean.delCar(), loading: true, successMessage: '清空购物车' })
    if (reply) cart.data = []
  }

  return { cart, rows, changeQuantity, clearCart, sendPendingCartChanges }
}
