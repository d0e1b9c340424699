import { onScopeDispose, computed } from 'vue'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { roundSumToCents } from '@/common/money'
import { isSameNumber } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { CartRow, Garment } from './replies'

const countOf = ({ sum }: CartRow) => Number(sum) || 0

/** The cart with one piece more of a garment, or one less; of which none is left, that goes. */
export function withPiece(rows: readonly CartRow[], garment: Garment, by: 1 | -1): CartRow[] {
  const isIt = (row: CartRow) => isSameNumber(row.clean_id, garment.clean_id)
  const all = rows.some(isIt) ? rows : [...rows, { ...garment, sum: 0 }]
  return all.map((row) => (isIt(row) ? { ...row, sum: countOf(row) + by } : row)).filter((row) => countOf(row) > 0)
}

export const piecesIn = (rows: readonly CartRow[]) => rows.reduce((all, row) => all + countOf(row), 0)
/** What it will cost, in cents; the price is settled at the door. */
export const estimateOf = (rows: readonly CartRow[]) =>
  roundSumToCents(rows.map((row) => [row.sell_price, countOf(row)] as const))
export const piecesOf = (rows: readonly CartRow[], { clean_id }: Garment) =>
  piecesIn(rows.filter((row) => isSameNumber(row.clean_id, clean_id)))

/** The garments that are to be fetched. The server keeps them, whatever page they were chosen on. */
export function useLaundryCart() {
  const cart = useAsyncData(() => api.clean.carList(), {
    transform: (data) => arrayOrEmpty(data?.list).filter(countOf),
    reloadOnShow: true,
  })
  const rows = computed(() => cart.data ?? [])

  async function send(garment: Garment, by: 1 | -1) {
    const call = () => api.clean.addCar({ goodId: garment.clean_id, status: by === 1 ? 1 : 2 })
    if (!(await submit({ call, loading: true, successMessage: true }))) return
    if (cart.data) cart.data = withPiece(cart.data, garment, by)
    else await cart.reload()
  }

  // Two taps that were meant as one are one; other garments don't wait for it.
  const taps = new Map<unknown, { timer: number; send: () => void }>()
  let underWay: Promise<unknown> = Promise.resolve()
  function change(garment: Garment, by: 1 | -1) {
    const { clean_id } = garment
    clearTimeout(taps.get(clean_id)?.timer)
    const sendNow = () => {
      taps.delete(clean_id)
      underWay = Promise.all([underWay, send(garment, by)])
    }
    taps.set(clean_id, { timer: window.setTimeout(sendNow, 200), send: sendNow })
  }
  onScopeDispose(() => taps.forEach(({ timer }) => clearTimeout(timer)))

  /** The cart with what was tapped just before, for whoever goes on to order it; nothing while it isn't known. */
  async function settled() {
    for (const { timer, send } of [...taps.values()]) {
      clearTimeout(timer)
      send()
    }
    await underWay
    if (!cart.data) await cart.reload()
    return cart.data
  }

  async function clear() {
    if (await submit({ call: () => api.clean.delCar(), loading: true, successMessage: '清空购物车' })) cart.data = []
  }

  return { cart, rows, change, clear, settled }
}
