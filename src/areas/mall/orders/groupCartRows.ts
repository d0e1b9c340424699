import { parseJson } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { MallCartLine } from '@/records/mall'

/** A row of the mall's cart, as the server stores it. */
export interface MallCartRow {
  id?: Numeric
  /** The product with its variant, price and quantity, as JSON. */
  data?: string | null
}

/**
 * A product variant in the cart. If the user has added the variant several times, the server has several rows for it.
 */
export interface CartItem {
  /** IDs of the server's rows for this variant. */
  rowIds: MallCartRow['id'][]
  line: MallCartLine
  /** Quantity on the server. If the user changes the quantity on the cart page, only `line.num` changes. */
  savedQuantity: number
  isSelected: boolean
}

/**
 * Returns a key that identifies a variant in the cart. The variant's ID isn't enough, because the suppliers' products
 * and the platform's own products can have variants with the same ID.
 */
export const getCartVariantKey = ({ type, goods_id, sku: variantId }: MallCartLine) =>
  [type, goods_id, variantId].join('/')

/** Whether a product belongs in this cart. The server has one cart, but the app shows resale products separately. */
function isShownInCart({ is_sell }: MallCartLine, isResaleCart: boolean) {
  if (isResaleCart) return Number(is_sell) === 1
  return !is_sell
}

/** Returns a number for sorting cart items by variant ID. Items without a numeric ID come last. */
const getCartItemSortKey = ({ line }: CartItem) => Number(line.sku) || Number.MAX_VALUE

/** Groups the server's cart rows by variant. `isResaleCart` selects either the resale products or the regular ones. */
export function groupCartRows(rows: MallCartRow[], { isResaleCart }: { isResaleCart: boolean }): CartItem[] {
  const items = new Map<string, CartItem>()
  const oldestFirst = rows.toSorted((first, second) => Number(first.id) - Number(second.id))
  for (const { id, data } of oldestFirst) {
    const line = parseJson<MallCartLine>(data)
    if (!line || !isShownInCart(line, isResaleCart)) continue
    const variantKey = getCartVariantKey(line)
    const { rowIds = [], savedQuantity = 0 } = items.get(variantKey) ?? {}
    const quantity = savedQuantity + (Number(line.num) || 1)
    // Replace the data of older rows, because the price may have changed since the user added them.
    items.set(variantKey, {
      rowIds: [...rowIds, id],
      line: { ...line, num: quantity },
      savedQuantity: quantity,
      isSelected: false,
    })
  }
  // Sort the items, so that they stay in place when the cart reloads.
  return [...items.values()].sort((first, second) => getCartItemSortKey(first) - getCartItemSortKey(second))
}
