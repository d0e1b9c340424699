import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { store } from '@/store'
import { useMallCart } from './useMallCart'

vi.mock('@/runtime', () => ({
  onShow: vi.fn(),
  onRefetch: vi.fn(),
  onPullDownRefresh: vi.fn(),
  onBeforeSubmit: vi.fn(),
  push: vi.fn(),
  pageUrl: vi.fn(),
}))

test('a goods leaves the cart with all its rows, and stays when the server refuses', async () => {
  const row = (id: number, sku: number, price: string) => ({ id, data: JSON.stringify({ sku, price, num: 2 }) })
  const data = [row(1, 12, '0.10'), row(2, 305, '9.90'), row(3, 305, '9.90')]
  vi.spyOn(api.user, 'getShopCartList').mockResolvedValue({ code: 1, msg: '', data } as never)
  const remove = vi.spyOn(api.user, 'DelShopCar').mockResolvedValue({ code: 0, msg: '', data: null } as never)
  store.login = true
  const cart = useMallCart(false)
  await vi.waitFor(() => expect(cart.goods).toHaveLength(2))

  cart.all = true
  expect([cart.chosen.length, cart.cents]).toEqual([2, 3980])
  await cart.remove(cart.goods[1]!)
  expect(cart.goods).toHaveLength(2)

  remove.mockClear().mockResolvedValue({ code: 1, msg: '', data: null } as never)
  await cart.remove(cart.goods[1]!)
  expect(remove.mock.calls.map(([params]) => params?.id)).toEqual([2, 3])
  expect([cart.goods.length, cart.all, cart.cents]).toEqual([1, true, 20])
})

test('what stands there is not ordered while the server refuses the cart as it is now', async () => {
  const data = [{ id: 1, data: JSON.stringify({ sku: 12, price: '9.90', num: 1 }) }]
  const list = vi.spyOn(api.user, 'getShopCartList').mockResolvedValue({ code: 1, msg: '', data } as never)
  store.login = true
  const cart = useMallCart(false)
  await vi.waitFor(() => expect(cart.current).toBe(true))

  list.mockResolvedValue({ code: 0, msg: '系统繁忙', data: null } as never)
  await cart.loaded.reload()
  expect([cart.goods.length, cart.current]).toEqual([1, false])
})

test('what was ticked and counted stays when the cart comes late', async () => {
  const row = (id: number, num: number) => ({ id, data: JSON.stringify({ sku: id, price: '1.00', num }) })
  const list = vi.spyOn(api.user, 'getShopCartList')
  list.mockResolvedValue({ code: 1, msg: '', data: [row(1, 1), row(2, 1)] } as never)
  store.login = true
  const cart = useMallCart(false)
  await vi.waitFor(() => expect(cart.goods).toHaveLength(2))

  list.mockResolvedValue({ code: 1, msg: '', data: [row(1, 1), row(2, 3), row(3, 1)] } as never)
  const coming = cart.loaded.reload()
  cart.all = true
  cart.goods[0]!.line.num = 2
  await coming
  expect(cart.goods.map(({ ticked, line }) => [ticked, line.num])).toEqual([
    [true, 2],
    [true, 3],
    [false, 1],
  ])
})

test('a goods that was removed while the cart loads stays away', async () => {
  const row = (id: number) => ({ id, data: JSON.stringify({ sku: id, price: '1.00', num: 1 }) })
  const list = vi.spyOn(api.user, 'getShopCartList')
  list.mockResolvedValue({ code: 1, msg: '', data: [row(1), row(2)] } as never)
  vi.spyOn(api.user, 'DelShopCar').mockResolvedValue({ code: 1, msg: '', data: null } as never)
  store.login = true
  const cart = useMallCart(false)
  await vi.waitFor(() => expect(cart.goods).toHaveLength(2))

  let answer: (reply: never) => void = () => {}
  list.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const coming = cart.loaded.reload()
  const removing = cart.remove(cart.goods[0]!)
  list.mockResolvedValue({ code: 1, msg: '', data: [row(2)] } as never)
  await removing
  answer({ code: 1, msg: '', data: [row(1), row(2)] } as never)
  await coming
  cart.all = true
  expect(cart.chosen.map(({ ids }) => ids[0])).toEqual([2])
})
