/*
 * Runs the mall cart against mocked replies and checks what survives when rows are removed or
 * loaded again: the selection, edited quantities and the items themselves. Each test logs in
 * before it creates the cart, because guests get an empty one without a request. The `onShow` mock
 * never calls its listener, so nothing clears the selection in between.
 */
import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { store } from '@/store'
import { useMallCart } from './useMallCart'

vi.mock('@/runtime', () => ({
  onShow: vi.fn(),
  onRefetch: vi.fn(),
  onPullDownRefresh: vi.fn(),
  onBeforePayment: () => {},
  onBeforeSubmit: vi.fn(),
  push: vi.fn(),
  pageUrl: vi.fn(),
}))

test('removing a product deletes all of its cart rows, and an error keeps the product in the cart', async () => {
  const createRow = (id: number, sku: number, price: string) => ({ id, data: JSON.stringify({ sku, price, num: 2 }) })
  // Rows 2 and 3 hold the same variant and form one item with 4 units. The total is 2 × 10 + 4 ×
  // 990 = 3980 cents.
  const data = [createRow(1, 12, '0.10'), createRow(2, 305, '9.90'), createRow(3, 305, '9.90')]
  vi.spyOn(api.user, 'getShopCartList').mockResolvedValue({ code: 1, msg: '', data } as never)
  const removeRow = vi.spyOn(api.user, 'DelShopCar').mockResolvedValue({ code: 0, msg: '', data: null } as never)
  store.login = true
  const cart = useMallCart(false)
  await vi.waitFor(() => expect(cart.items).toHaveLength(2))

  cart.isAllSelected = true
  expect([cart.selectedItems.length, cart.totalInCents]).toEqual([2, 3980])
  await cart.removeItem(cart.items[1]!)
  expect(cart.items).toHaveLength(2)

  // Clears the call from the failed attempt, which also asked for row 2. Otherwise the IDs below
  // would start with 2 twice.
  removeRow.mockClear().mockResolvedValue({ code: 1, msg: '', data: null } as never)
  await cart.removeItem(cart.items[1]!)
  expect(removeRow.mock.calls.map(([params]) => params?.id)).toEqual([2, 3])
  expect([cart.items.length, cart.isAllSelected, cart.totalInCents]).toEqual([1, true, 20])
})

test('the cart is marked as outdated if reloading fails', async () => {
  const data = [{ id: 1, data: JSON.stringify({ sku: 12, price: '9.90', num: 1 }) }]
  const getCart = vi.spyOn(api.user, 'getShopCartList').mockResolvedValue({ code: 1, msg: '', data } as never)
  store.login = true
  const cart = useMallCart(false)
  await vi.waitFor(() => expect(cart.isUpToDate).toBe(true))

  // A failed reload keeps the loaded rows, so only `isUpToDate` reveals that they may be old.
  getCart.mockResolvedValue({ code: 0, msg: '系统繁忙', data: null } as never)
  await cart.cartData.reload()
  expect([cart.items.length, cart.isUpToDate]).toEqual([1, false])
})

test('keeps the selection and changed quantities when the cart finishes reloading', async () => {
  const createRow = (id: number, num: number) => ({ id, data: JSON.stringify({ sku: id, price: '1.00', num }) })
  const getCart = vi.spyOn(api.user, 'getShopCartList')
  getCart.mockResolvedValue({ code: 1, msg: '', data: [createRow(1, 1), createRow(2, 1)] } as never)
  store.login = true
  const cart = useMallCart(false)
  await vi.waitFor(() => expect(cart.items).toHaveLength(2))

  // Item 1 keeps the user's quantity of 2. Item 2 wasn't edited, so it takes the server's 3. Item
  // 3 is new and stays unselected, because "select all" only covers later items if the cart was
  // empty before.
  const newRows = [createRow(1, 1), createRow(2, 3), createRow(3, 1)]
  getCart.mockResolvedValue({ code: 1, msg: '', data: newRows } as never)
  // Not awaited yet, so that the next two changes happen while the request is pending.
  const reloading = cart.cartData.reload()
  cart.isAllSelected = true
  cart.items[0]!.line.num = 2
  await reloading
  expect(cart.items.map(({ isSelected, line }) => [isSelected, line.num])).toEqual([
    [true, 2],
    [true, 3],
    [false, 1],
  ])
})

test('a product that the user removes while the cart is reloading doesn’t come back', async () => {
  const createRow = (id: number) => ({ id, data: JSON.stringify({ sku: id, price: '1.00', num: 1 }) })
  const getCart = vi.spyOn(api.user, 'getShopCartList')
  getCart.mockResolvedValue({ code: 1, msg: '', data: [createRow(1), createRow(2)] } as never)
  vi.spyOn(api.user, 'DelShopCar').mockResolvedValue({ code: 1, msg: '', data: null } as never)
  store.login = true
  const cart = useMallCart(false)
  await vi.waitFor(() => expect(cart.items).toHaveLength(2))

  // Holds back the reply to the next request until the test calls `sendReply`, so the removal can
  // finish first.
  let sendReply: (reply: never) => void = () => {}
  getCart.mockReturnValueOnce(new Promise((resolve) => (sendReply = resolve)))
  const reloading = cart.cartData.reload()
  const removing = cart.removeItem(cart.items[0]!)
  getCart.mockResolvedValue({ code: 1, msg: '', data: [createRow(2)] } as never)
  await removing
  // This late reply still contains row 1. It must be discarded, or the removed product would
  // reappear.
  sendReply({ code: 1, msg: '', data: [createRow(1), createRow(2)] } as never)
  await reloading
  // Selecting everything makes a returned row 1 show up in `selectedItems`.
  cart.isAllSelected = true
  expect(cart.selectedItems.map(({ rowIds }) => rowIds[0])).toEqual([2])
})
