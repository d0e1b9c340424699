import { parseJson, arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import type { DoorCart, DoorCartLine, DoorSupplierRecord } from '../doorProduct'
import type { SupplierParams } from '../suppliers'
import { getVariantStock, type DirectOrder } from './salesChannel'

/**
 * The cart that the cart page saves for the order form. The old version of the door mall saves its cart under the same
 * storage key, but in another format, so the stored value may not be a `CartSnapshot`.
 */
interface CartSnapshot extends DoorCart {
  list: (DoorCartLine & { selected: boolean })[]
  /** Request parameters with which the order form loads the cart again. */
  cartParams: SupplierParams
}

/** Saves the cart for the order form, which shows only the selected lines. */
export function saveCartSnapshot(cart: DoorCart, selectedLines: readonly DoorCartLine[], cartParams: SupplierParams) {
  const list = arrayOrEmpty(cart.list).map((line) => ({ ...line, selected: selectedLines.includes(line) }))
  storage.set('doorDupplyChaincarInfo', { ...cart, list, cartParams } satisfies CartSnapshot)
}

/** A product in an order form. */
export interface OrderFormLine {
  /** Id of the cart line. Undefined if the user ordered directly from the product page. */
  id?: Numeric
  good_id?: Numeric
  norm_id?: Numeric
  title?: string
  picture?: string
  variantName?: string
  price?: Numeric
  /** Deposit for one unit, in yuan. */
  start_num?: Numeric
  /** Shipping fee for one unit, in yuan. */
  postage?: Numeric
  quantity: number
  stock: number
}

interface OrderFormContents {
  lines: OrderFormLine[]
  supplier: DoorSupplierRecord
  /** Request parameters for loading the cart that contains the lines. Undefined for orders from the product page. */
  cartParams?: SupplierParams
}

/** Returns what the user orders: the product in the page's URL or, if there is none, the selected cart lines. */
export function getOrderFormContents({ order, postage }: { order?: string; postage?: string }): OrderFormContents {
  return order ? parseDirectOrder(order, postage) : getOrderContentsFromCart()
}

function parseDirectOrder(json: string, defaultPostage?: string): OrderFormContents {
  const order = parseJson<DirectOrder>(json)
  if (!order) return { lines: [], supplier: {} }
  const line: OrderFormLine = {
    good_id: order.good_id,
    norm_id: order.id,
    title: order.good_name,
    picture: order.good_img_thumbnail,
    variantName: order.name,
    price: order.price,
    start_num: order.start_num,
    postage: order.postage ?? defaultPostage,
    quantity: Number(order.good_num) || 0,
    stock: getVariantStock(order),
  }
  return { lines: [line], supplier: { merchant_type: order.merchant_type } }
}

function getOrderContentsFromCart(): OrderFormContents {
  const snapshot = storage.get('doorDupplyChaincarInfo') as Partial<CartSnapshot> | undefined
  const selectedLines = arrayOrEmpty(snapshot?.list).filter(({ selected }) => selected)
  const lines = selectedLines.map((line) => ({
    ...line,
    title: line.good_name,
    picture: line.good_img_thumbnail,
    variantName: line.norm_name,
    quantity: Number(line.good_num) || 1,
    stock: getVariantStock(line),
  }))
  return { lines, supplier: snapshot?.merchant_info ?? {}, cartParams: snapshot?.cartParams }
}

/** Updates a quantity in the saved cart, so that the order form shows the new quantity when it opens again. */
export function updateCartSnapshotQuantity(lineId: Numeric | undefined, quantity: number) {
  const snapshot = storage.get('doorDupplyChaincarInfo') as CartSnapshot | undefined
  const list = arrayOrEmpty(snapshot?.list).map((line) => {
    const isChangedLine = line.id === lineId
    return isChangedLine ? { ...line, good_num: quantity } : line
  })
  storage.set('doorDupplyChaincarInfo', { ...snapshot, list })
}

/** Converts order lines to JSON for the API parameter `goodsInfo`. */
export const toOrderLinesJson = (lines: readonly OrderFormLine[]) =>
  JSON.stringify(lines.map(({ norm_id, quantity, good_id }) => ({ norm_id, good_num: quantity, good_id })))
