import { hoursAgo, nextId, nowInSeconds, table } from '../tables.ts'
import { platformShopId } from './shops.ts'

/** What the cashier collects for orders that were placed elsewhere, such as freight. */
interface Fee {
  id: number
  /** Who gets the money. */
  shopId: number
  /** In yuan. */
  order_price: number
  /** 1 open, 2 paid. */
  status: number
  /** Until when it can be paid, in Unix seconds; always, if nothing stands here. */
  until?: number
}

export const fees = table('fees', (): Fee[] => [
  { id: 6001, shopId: 12, order_price: 36, status: 1 },
  { id: 6002, shopId: 12, order_price: 5000.01, status: 1 },
  // Of the freight orders that are there from the beginning.
  { id: 6010, shopId: platformShopId, order_price: 20, status: 2 },
  { id: 6011, shopId: platformShopId, order_price: 20, status: 1, until: hoursAgo(0) + 1800 },
  { id: 6012, shopId: platformShopId, order_price: 20, status: 2 },
  { id: 6013, shopId: platformShopId, order_price: 280, status: 1 },
  { id: 6014, shopId: platformShopId, order_price: 14, status: 1 },
  { id: 6015, shopId: platformShopId, order_price: 380, status: 1 },
  { id: 6016, shopId: platformShopId, order_price: 19, status: 1 },
  { id: 6017, shopId: platformShopId, order_price: 120, status: 1 },
  { id: 6018, shopId: platformShopId, order_price: 6, status: 1 },
  { id: 6024, shopId: platformShopId, order_price: 20, status: 2 },
  { id: 6025, shopId: platformShopId, order_price: 20, status: 2 },
  { id: 6026, shopId: platformShopId, order_price: 20, status: 2 },
  // Of feed that the farmer has ordered.
  { id: 6021, shopId: 31, order_price: 1384, status: 1 },
  { id: 6022, shopId: 32, order_price: 1440, status: 1 },
  { id: 6023, shopId: 33, order_price: 5125, status: 1 },
])
const isLapsed = ({ status, until }: Fee) => status === 1 && !!until && until <= nowInSeconds()
/** Nobody finds one whose time is over. */
export const findFee = (id: unknown) => fees.find((one) => one.id === Number(id) && !isLapsed(one))

export function addFee(shopId: number, order_price: number, until?: number) {
  const fee = { id: nextId(fees), shopId, order_price, status: 1, until }
  fees.push(fee)
  return fee.id
}
