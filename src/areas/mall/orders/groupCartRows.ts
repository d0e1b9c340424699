import { parseJson } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { MallCartLine } from '@/records/mall'

/** A row of the mall's cart on the server. */
export interface MallCartRow {
  id?: Numeric
  /** The product with its variant, price and quantity, as JSON. */
  data?: string | null
}

/** A product variant in the cart. The server has a separate row for each time that the user added the variant. */
export interface CartItem {
  /** IDs of all rows for this variant on the server. */
  rowIds: MallCartRow['id'][]
  line: MallCartLine
  /** Quantity on the server. The quantity in `line` also includes changes that the user has made on this page. */
  savedQuantity: number
  isSelected: boolean
}

/** Returns a key that is unique for each variant. Products without variants have no `sku`. */
const getVariantKey = ({ sku, type, goods_id }: MallCartLine) => String(sku || `${type}/${goods_id}`)

/** Regular and resale products are in the same cart on the server, but the app shows them in two carts. */
const isShownInCart = ({ is_sell }: MallCartLine, isResaleCart: boolean) =>
  isResaleCart ? Number(is_sell) === 1 : !is_sell

const getItemSortKey = ({ line }: CartItem) => Number(line.sku) || Number.MAX_VALUE

/** Groups the server's cart rows by variant. Returns either the regular products or those for resale. */
export function groupCartRows(rows: MallCartRow[], isResaleCart: boolean): CartItem[] {
  const items = new Map<string, CartItem>()
  for (const { id, data } of rows) {
    const line = parseJson<MallCartLine>(data)
    if (!line || !isShownInCart(line, isResaleCart)) continue
    const quantity = Number(line.num) || 1
    const variantKey = getVariantKey(line)
    const existingItem = items.get(variantKey)
    if (existingItem) {
      existingItem.rowIds.push(id)
      existingItem.line.num += quantity
      existingItem.savedQuantity += quantity
    } else {
      const newLine = { ...line, num: quantity }
      items.set(variantKey, { rowIds: [id], line: newLine, savedQuantity: quantity, isSelected: false })
    }
  }
  // The server returns the rows in no fixed order. Sorting keeps the items in place when the cart is reloaded.
  return [...items.values()].sort((first, second) => getItemSortKey(first) - getItemSortKey(second))
}
