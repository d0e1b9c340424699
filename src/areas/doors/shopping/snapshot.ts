import { parseJson, arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import type { DoorCart, DoorCartLine, DoorShop } from '../goods'
import { stockOf, type DirectLine } from './roads'

/** The cart as it goes on to the order form, with what is ticked. All suppliers and the early mall share its place. */
interface CartSnapshot extends DoorCart {
  list: (DoorCartLine & { selected: boolean })[]
}

export function keepCart(cart: DoorCart, ticked: readonly DoorCartLine[]) {
  const list = arrayOrEmpty(cart.list).map((line) => ({ ...line, selected: ticked.includes(line) }))
  storage.set('doorDupplyChaincarInfo', { ...cart, list } satisfies CartSnapshot)
}

/** A line of an order form. */
export interface FormLine {
  /** Its place in the cart; nothing when it comes from the goods itself. */
  id?: Numeric
  good_id?: Numeric
  norm_id?: Numeric
  title?: string
  picture?: string
  norm?: string
  price?: Numeric
  /** The deposit for one. */
  start_num?: Numeric
  postage?: Numeric
  count: number
  stock: number
}

interface Wanted {
  lines: FormLine[]
  seller: DoorShop
}

/** What an order form is about: the one goods in its address, or else what was ticked in the cart. */
export function wantedGoods({ order, postage }: { order?: string; postage?: string }): Wanted {
  if (order) {
    const line = parseJson<DirectLine>(order)
    if (!line) return { lines: [], seller: {} }
    const { id, name, good_num, good_name, good_img_thumbnail, merchant_type, ...rest } = line
    const one = { ...rest, postage: rest.postage ?? postage, norm_id: id, norm: name, title: good_name }
    return {
      lines: [{ ...one, picture: good_img_thumbnail, count: Number(good_num) || 0, stock: stockOf(line) }],
      seller: { merchant_type },
    }
  }
  const kept = storage.get('doorDupplyChaincarInfo') as Partial<CartSnapshot> | undefined
  return {
    lines: arrayOrEmpty(kept?.list)
      .filter(({ selected }) => selected)
      .map((line) => ({
        ...line,
        title: line.good_name,
        picture: line.good_img_thumbnail,
        norm: line.norm_name,
        count: Number(line.good_num) || 1,
        stock: stockOf(line),
      })),
    seller: kept?.merchant_info ?? {},
  }
}

/** The number of a line has changed while the order is written: whoever opens the form anew finds it so. */
export function keepCount(id: Numeric | undefined, count: number) {
  const kept = storage.get('doorDupplyChaincarInfo') as CartSnapshot | undefined
  const list = arrayOrEmpty(kept?.list).map((line) => (line.id === id ? { ...line, good_num: count } : line))
  storage.set('doorDupplyChaincarInfo', { ...kept, list })
}

/** The lines as an order is sent with them. */
export const goodsInfo = (lines: readonly FormLine[]) =>
  JSON.stringify(lines.map(({ norm_id, count, good_id }) => ({ norm_id, good_num: count, good_id })))
