import { api, isLikelySuccess } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import type { ShopCartRow } from '@/records/merchantProduct'

/** A change to a cart that the server has accepted. */
interface CartChange {
  userId: unknown
  shopId: Numeric
  /** The changed row with its new quantity in `good_num`. A quantity of 0 means that the row was removed. */
  row: ShopCartRow
  time: number
}

/** The user's latest changes to the carts of all shops. */
let recentChanges: CartChange[] = []

/**
 * For how long after a change the server may still return the old cart, in milliseconds. Nobody can order and pay within
 * this time, so paid products don't reappear in the cart.
 */
const maxServerDelay = 5000

const isChangeInShop = (change: CartChange, shopId: Numeric) =>
  change.userId === storage.get('user_id') && isSameNumber(change.shopId, shopId)

function isSameRow(row: ShopCartRow, otherRow: ShopCartRow) {
  const haveIds = Number(row.id) > 0 && Number(otherRow.id) > 0
  if (haveIds) return isSameNumber(row.id, otherRow.id)
  // The server doesn't always return the id of a new row.
  return isSameNumber(row.good_id, otherRow.good_id) && isSameNumber(row.norm_id, otherRow.norm_id)
}

/**
 * Returns the rows of a cart with the new quantity of `changedRow`. The other rows keep their positions, because the
 * user may be about to tap one of them.
 */
function applyChange(rows: ShopCartRow[], changedRow: ShopCartRow) {
  const isRemoved = Number(changedRow.good_num) <= 0
  const index = rows.findIndex((row) => isSameRow(row, changedRow))
  if (index < 0) return isRemoved ? rows : [...rows, changedRow]
  return isRemoved
    ? rows.toSpliced(index, 1)
    : rows.with(index, { ...changedRow, ...rows[index], good_num: changedRow.good_num })
}

/**
 * Returns the rows of a shop's cart after a change that the server has accepted. Also remembers the change for
 * `loadShopCart`.
 */
export function updateShopCart(shopId: Numeric, rows: ShopCartRow[], changedRow: ShopCartRow) {
  recentChanges.push({ userId: storage.get('user_id'), shopId, row: changedRow, time: Date.now() })
  return applyChange(rows, changedRow)
}

/**
 * Lets `loadShopCart` return the cart as the server sends it. Call this function if a change got no response, because
 * the server may have changed the same row once more.
 */
export function forgetCartChanges(shopId: Numeric) {
  recentChanges = recentChanges.filter((change) => !isChangeInShop(change, shopId))
}

/**
 * Loads the user's cart in a shop. Right after a change, the server may still return the old cart, so apply the user's
 * changes of the last seconds to its reply. Otherwise, the user would order the old quantity.
 */
export async function loadShopCart(shopId: Numeric) {
  const startTime = Date.now()
  const reply = await api.user.getShopCartList({ merchant_message_id: shopId })
  recentChanges = recentChanges.filter(({ time }) => startTime - time < maxServerDelay)
  if (!isLikelySuccess(reply)) return reply
  const changedRows = recentChanges.filter((change) => isChangeInShop(change, shopId)).map(({ row }) => row)
  return { ...reply, data: changedRows.reduce(applyChange, arrayOrEmpty(reply.data)) }
}
