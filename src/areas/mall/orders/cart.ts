import { parseJson } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { MallGoodsLine } from '@/records/mall'

/** A row of the mall's cart. What was chosen is JSON text. */
export interface MallCartRow {
  id?: Numeric
  data?: string | null
}

/** One choice of a goods, however often it was put into the cart. */
export interface CartGoods {
  /** Its rows at the server. */
  ids: MallCartRow['id'][]
  line: MallGoodsLine
  /** How many the server holds; the buyer may have changed the number here since. */
  held: number
  ticked: boolean
}

/** Only goods with something to choose have a number for it. */
const choiceOf = ({ sku, type, goods_id }: MallGoodsLine) => String(sku || `${type}/${goods_id}`)

/** The goods of the cart. Those bought to be resold lie in the same cart, and are shown in one of their own. */
export function cartGoods(rows: MallCartRow[], resale: boolean): CartGoods[] {
  const found = new Map<string, CartGoods>()
  for (const { id, data } of rows) {
    const line = parseJson<MallGoodsLine>(data)
    if (!line || (resale ? Number(line.is_sell) !== 1 : line.is_sell)) continue
    const num = Number(line.num) || 1
    const same = found.get(choiceOf(line))
    if (same) {
      same.ids.push(id)
      same.held = same.line.num += num
    } else found.set(choiceOf(line), { ids: [id], line: { ...line, num }, held: num, ticked: false })
  }
  // The server sends the rows as it likes; the goods keep their places.
  const place = ({ line }: CartGoods) => Number(line.sku) || Number.MAX_VALUE
  return [...found.values()].sort((one, other) => place(one) - place(other))
}
