import { api, isLikelySuccess } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import type { ShopCartRow } from '@/records/merchantProduct'

/** A user's change to a shop's cart that the server has accepted. */
interface CartChange {
  userId: unknown
  shopId: Numeric
  /** The changed row with its new quantity in `good_num`. A quantity of 0 means that the row was removed. */
  row: ShopCartRow
  time: number
}

/** The latest changes to all carts, with the most recent one last. */
let recentChanges: CartChange[] = []

/**
 * How long the server may still return the old cart after a change. During this time, the app applies the user's
 * changes to the server's replies. Keep this delay shorter than the time that users need to place and pay for an order.
 * Otherwise, the app would put paid products back into the cart.
 */
const maxReplicationDelayInMs = 5000

/** Returns whether the current user has made this change to the cart of this shop. */
const isOwnChangeToShopCart = (change: CartChange, shopId: Numeric) =>
  change.userId === storage.get('user_id') && isSameNumber(change.shopId, shopId)

function isSameRow(row: ShopCartRow, otherRow: ShopCartRow) {
  const haveIds = Number(row.id) > 0 && Number(otherRow.id) > 0
  if (haveIds) return isSameNumber(row.id, otherRow.id)
  // The server doesn't always return the id of a new row, so compare the product and its variant instead.
  return isSameNumber(row.good_id, otherRow.good_id) && isSameNumber(row.norm_id, otherRow.norm_id)
}

/**
 * Returns the rows of a cart with the new quantity of `changedRow`. Adds the row if it's new, and removes it if its
 * quantity is 0. The other rows keep their positions, because the user may be about to tap one of them.
 */
function applyCartChange(rows: ShopCartRow[], changedRow: ShopCartRow) {
  const isRemoved = Number(changedRow.good_num) <= 0
  const index = rows.findIndex((row) => isSameRow(row, changedRow))
  if (index < 0) return isRemoved ? rows : [...rows, changedRow]
  if (isRemoved) return rows.toSpliced(index, 1)
  // Only overwrite the quantity. Take the other fields from `changedRow` only if the existing row lacks them.
  return rows.with(index, { ...changedRow, ...rows[index], good_num: changedRow.good_num })
}

/**
 * Returns the rows of a shop's cart after a change that the server has accepted. Also remembers the change for
 * `loadShopCart`, because the server may still return the old cart for a few seconds.
 */
export function applyAndRememberCartChange(shopId: Numeric, rows: ShopCartRow[], changedRow: ShopCartRow) {
  recentChanges.push({ userId: storage.get('user_id'), shopId, row: changedRow, time: Date.now() })
  return applyCartChange(rows, changedRow)
}

/**
 * Forgets the user's recent changes to a shop's cart, so that `loadShopCart` returns exactly what the server sends.
 * Call this function if the request for a change got no response. The server may have saved this change, and reapplying
 * earlier changes would undo it.
 */
export function forgetRecentCartChanges(shopId: Numeric) {
  recentChanges = recentChanges.filter((change) => !isOwnChangeToShopCart(change, shopId))
}

/**
 * Loads the user's cart in a shop. Right after a change, the server may still return the old cart, so this function
 * applies the user's changes from the last few seconds to the reply. Otherwise, the user would order the old quantity.
 */
export async function loadShopCart(shopId: Numeric) {
  const startTime = Date.now()
  const reply = await api.user.getShopCartList({ merchant_message_id: shopId })
  if (!isLikelySuccess(reply)) return reply
  recentChanges = recentChanges.filter(({ time }) => startTime - time < maxReplicationDelayInMs)
  const changesToThisCart = recentChanges.filter((change) => isOwnChangeToShopCart(change, shopId))
  let rows = arrayOrEmpty(reply.data)
  for (const { row } of changesToThisCart) rows = applyCartChange(rows, row)
  return { ...reply, data: rows }
}
