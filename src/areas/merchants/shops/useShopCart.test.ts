/*
 * Checks `useShopCart` together with `useShop` against the local server's `handleRequest`, which a
 * stubbed `fetch` calls in the same process. The page runtime and the toasts are mocked, so the
 * tests read navigation from `push` and messages from `toast`. Each test opens a cart, taps or
 * types, and then compares the cart's state, the requests that were sent, or the order page's
 * parameters. Tests create failures in two ways: `setFault` changes how the server answers a path,
 * while `beforeResponse` acts after the server has done its work. Both are shared state, so
 * `beforeEach` resets them along with the tables and the login.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/common/storage'
import { store } from '@/store'
import { findProductById } from '../../../../server/data/products'
import { resetFaultsAndRequests, setFault } from '../../../../server/faults'
import { handleRequest } from '../../../../server/handleRequest'
import { resetTables } from '../../../../server/tables'
import { logIn } from '../../../../server/testing'
import { useShop } from './useShop'
import { useShopCart, type ShopCart } from './useShopCart'

/**
 * Vitest moves `vi.mock` calls above the imports. Their factories read these two mocks
 * immediately, so the mocks must be hoisted as well.
 */
const { push, toast } = vi.hoisted(() => ({ push: vi.fn(), toast: vi.fn() }))
/**
 * Needs no hoisting, because the mocked functions read it only when they are called, not when the
 * factory runs.
 */
const beforeSubmitListeners: (() => unknown)[] = []
vi.mock('@/runtime', () => ({
  push,
  onReturn: vi.fn(),
  onPullDownRefresh: vi.fn(),
  onBeforePayment: () => {},
  onBeforeSubmit: (listener: () => unknown) => beforeSubmitListeners.push(listener),
  // Runs the collected listeners, as a real submit would wait for the page's data. The result is
  // an array, which is truthy even when empty, so `checkOut` continues unless a listener rejects.
  ensurePageLoaded: () => Promise.all(beforeSubmitListeners.map((listener) => listener())),
  createPageCheck: () => () => true,
  pageUrl: vi.fn(),
}))
vi.mock('@/common/feedback', () => ({ toast, $Loading: vi.fn() }))

/** Called for each request with the last part of its path and its parameters. */
const requestSpy = vi.fn()
/** Runs after the server has processed a request, but before the app receives the response. Can delay or drop it. */
let beforeResponse: (path: string) => unknown = () => undefined
/** Return ids as strings, as some servers do. */
let returnsStringIds = false
/**
 * Matches `id` and keys that end in `_id`, such as `norm_id`. Null stays null instead of becoming
 * the text "null".
 */
const stringifyId = (key: string, value: unknown) => (/(^|_)id$/.test(key) && value !== null ? String(value) : value)
vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
  const { pathname } = new URL(url)
  requestSpy(pathname.split('/').pop(), JSON.parse(String(init.body)))
  // Without the app's abort signal, the server finishes its work even if the app gives up on the
  // request.
  const response = await handleRequest(new Request(url, { ...init, signal: undefined }))
  await beforeResponse(pathname)
  return returnsStringIds ? Response.json(JSON.parse(await response.text(), stringifyId)) : response
})
const countRequests = (name: string) => requestSpy.mock.calls.filter(([requestName]) => requestName === name).length

const [beans, rice, smallRiceBag, bulkRicePack, germRice] = [2103, 2101, 21011, 21013, 2102]

/** Returns the cart of a shop as soon as it has loaded. */
async function openShop(options: Partial<Parameters<typeof useShopCart>[0]> = {}, id = 11): Promise<ShopCart> {
  const cart = useShopCart({ shop: useShop(id), ...options })
  // The total is defined once both products and cart have loaded. It doesn't depend on the shop's
  // own record, which may still be loading when this returns.
  await vi.waitFor(() => expect(cart.totalInYuan).toBeDefined())
  return cart
}

let users = 0
beforeEach(async () => {
  resetTables()
  resetFaultsAndRequests()
  beforeSubmitListeners.length = 0
  beforeResponse = () => undefined
  returnsStringIds = false
  store.$reset()
  storage.set('token_mobile', await logIn('13800000001'))
  // Use a new user each time. Otherwise the app would ask about requests that got no response in an earlier test.
  storage.set('user_id', ++users)
  store.login = true
  // Comes last, so that calls made during the setup don't count in the test.
  vi.clearAllMocks()
})

test('changes the cart after the server has accepted the change', async () => {
  const cart = await openShop()
  expect([cart.getQuantity(beans), cart.totalInYuan]).toEqual([1, '12.50'])
  // The second tap is ignored, because the first change is still being sent.
  await Promise.all([cart.addUnit(beans), cart.addUnit(beans)])
  await cart.addUnit(rice, bulkRicePack)
  // Two units of beans at 12.50 and one bulk pack at 24.00 make 49.00.
  expect([cart.getQuantity(beans), cart.getQuantity(rice), cart.totalInYuan]).toEqual([2, 1, '49.00'])
  await cart.removeUnit(rice, bulkRicePack)
  expect([cart.getQuantity(rice), cart.lines.length]).toEqual([0, 1])
  expect(cart.lines).toEqual((await openShop()).lines)

  await cart.removeUnit(rice, bulkRicePack)
  expect(toast).toHaveBeenLastCalledWith('至少选购一件')
  store.login = false
  await cart.addUnit(beans)
  expect(push).toHaveBeenLastCalledWith('pages/login/login', expect.anything())
  // Neither the ignored second tap, the removal of a missing row, nor the tap without a login
  // sends a request.
  expect([countRequests('AddShopCar'), countRequests('DelShopCar')]).toEqual([2, 1])
})

test('accepts the next tap after a request without a response', async () => {
  const cart = await openShop()
  // Also drops the response to the reload that follows the failed change. The cart's rows are then
  // unknown, so the next tap has to load them before it sends anything.
  beforeResponse = () => Promise.reject(new Error('no network'))
  await cart.addUnit(germRice)
  expect(cart.getQuantity(germRice)).toBe(0)
  beforeResponse = () => undefined
  await cart.addUnit(beans)
  expect(cart.getQuantity(beans)).toBe(2)
})

test('shows a change that the server has made although the response was lost', async () => {
  const cart = await openShop()
  // Drops just the response to the change. The reload that follows gets through and finds the
  // second unit, so the total is 2 × 12.50.
  beforeResponse = (path) => (path.endsWith('AddShopCar') ? Promise.reject(new Error('no network')) : undefined)
  await cart.addUnit(beans)
  expect([cart.getQuantity(beans), cart.totalInYuan]).toEqual([2, '25.00'])
})

test('refuses the checkout, but not changes, if the server refuses to return the cart', async () => {
  setFault({ path: '/api/good/getShopCartList', refuse: '系统繁忙' })
  // `openShop` would time out here, because the total stays undefined while the server refuses the
  // cart.
  const cart = useShopCart({ shop: useShop(11) })
  await vi.waitFor(() => expect(cart.products.length).toBeGreaterThan(0))
  await cart.checkOut()
  expect([cart.totalInYuan, toast.mock.lastCall, push.mock.calls]).toEqual([undefined, ['系统繁忙'], []])
  // A refusal is still a response, so the change is sent. Only a cart request without any response
  // stops it.
  await cart.addUnit(germRice)
  expect(cart.getQuantity(germRice)).toBe(1)
})

test('does not open the order page if the server refuses the typed quantity', async () => {
  const cart = await openShop()
  setFault({ path: '/api/good/AddShopCar', refuse: '库存不够了' })
  // Not awaited, but `setQuantity` registers its change before its first `await` when the user is
  // logged in. `checkOut` therefore finds the change and stops when it resolves to false.
  void cart.setQuantity(beans, 500)
  await cart.checkOut()
  expect(push).not.toHaveBeenCalled()
})

test("waits for the shop's data, which decides which order page opens", async () => {
  setFault({ path: '/api/merchant/getMerchantOne', delay: 300 })
  const cart = await openShop({}, 14)
  await cart.addUnit(2401)
  await cart.checkOut()
  expect(push.mock.lastCall?.[0]).toBe(takeawayPage)
})

test('shows products before the cart has loaded, and loads the cart before changing it', async () => {
  beforeResponse = (path) => (path.endsWith('getShopCartList') ? Promise.reject(new Error('no network')) : undefined)
  const cart = useShopCart({ shop: useShop(11) })
  await vi.waitFor(() => expect(cart.products.length).toBeGreaterThan(0))
  expect(cart.totalInYuan).toBeUndefined()
  beforeResponse = () => undefined
  await cart.addUnit(beans)
  // A single line shows that the tap used the existing row's id. Without it, the server would add
  // a second row for the beans.
  expect([cart.getQuantity(beans), cart.lines.length]).toEqual([2, 1])
})

test('loads the cart again if a product is added while the cart is loading', async () => {
  const cart = await openShop()
  beforeResponse = async (path) => {
    if (!path.endsWith('getShopCartList')) return
    // Reset before the tap, so that further cart requests don't add yet another unit. At this
    // point the server has already built its reply with the old quantity of 1, which must not
    // replace the 2.
    beforeResponse = () => undefined
    await cart.addUnit(beans)
  }
  await cart.reload()
  expect(cart.getQuantity(beans)).toBe(2)
})

// 7 is sent with `AddShopCar`, whereas 0 takes the separate path through `DelShopCar`. The second
// `openShop` checks that the quantity survives loading the cart anew.
test.each([7, 0])('saves the typed quantity %i', async (quantity) => {
  const cart = await openShop()
  await cart.setQuantity(beans, quantity)
  expect([cart.getQuantity(beans), (await openShop()).getQuantity(beans)]).toEqual([quantity, quantity])
})

test('waits until the tapped product has a cart row before sending a typed quantity', async () => {
  const cart = await openShop()
  // `setQuantity` looks up the row after the tap has finished. If it looked earlier, it would find
  // no row and send a space instead of a numeric id.
  await Promise.all([cart.addUnit(germRice), cart.setQuantity(germRice, 5)])
  expect(cart.getQuantity(germRice)).toBe(5)
  expect(requestSpy).toHaveBeenCalledWith(
    'AddShopCar',
    expect.objectContaining({ id: expect.any(Number), change_shop_num: 5 }),
  )
})

test.each([false, true])('keeps the order of lines when quantities change (string ids: %s)', async (useStringIds) => {
  returnsStringIds = useStringIds
  const cart = await openShop()
  await cart.addUnit(rice, bulkRicePack)
  await cart.addUnit(rice, smallRiceBag)
  // Converts `norm_id` to a number, so the same expectation holds for both kinds of ids.
  const getLines = () => cart.lines.map(({ norm_id, num }) => [Number(norm_id), num])
  const linesBefore = getLines()
  for (let tap = 0; tap < 3; tap++) await cart.addUnit(cart.lines[0]!.id, cart.lines[0]!.norm_id)
  expect(getLines()).toEqual([[linesBefore[0]![0], 4], ...linesBefore.slice(1)])
  expect((await openShop()).totalInYuan).toBe(cart.totalInYuan)
})

test.each([
  ['a higher quantity', 11, beans, 5, '62.50'],
  ['a lower quantity after a tap on the plus button', 11, beans, 1, '12.50'],
  ['a quantity for a product that is not in the cart yet', 14, 2401, 3, '18.00'],
])(
  'orders the typed quantity if the user types %s and immediately taps the checkout button',
  async (_name, id, product, quantity, totalMoney) => {
    const cart = await openShop({}, id)
    void cart.addUnit(product)
    void cart.setQuantity(product, quantity)
    await cart.checkOut()
    expect(push).toHaveBeenLastCalledWith(expect.any(String), expect.objectContaining({ totalMoney }))
    expect((await openShop({}, id)).totalInYuan).toBe(totalMoney)
  },
)

/**
 * These constants must precede the `test.each` table below, which is evaluated while the module
 * loads. The earlier test can use `takeawayPage` because its callback runs later.
 */
const orderPage = 'pages/merchant/place_order/place_order'
const takeawayPage = 'pages/wmall/shopper/place_order/place_order'
const storefrontOptions = { enforceMinimum: true, passMainCategory: true }
const festivalOptions = { enforceMinimum: true, priceType: 'activity' } as const

test.each([
  ['a storefront', storefrontOptions, 11, germRice, orderPage, { totalMoney: '45.30', classify_one: 1 }],
  ['a festival shop', festivalOptions, 11, germRice, orderPage, { totalMoney: '41.30', seckill: '3' }],
  ['a product list', {}, 11, germRice, orderPage, { totalMoney: '45.30' }],
  [
    'a storefront with takeaway orders',
    storefrontOptions,
    14,
    2401,
    takeawayPage,
    { totalMoney: '6.00', classify_one: 2 },
  ],
  [
    'a festival shop with takeaway orders',
    festivalOptions,
    14,
    2407,
    takeawayPage,
    { totalMoney: '12.00', seckill: '3' },
  ],
])('passes the displayed total from %s to the order page', async (_name, options, id, product, path, query) => {
  const cart = await openShop(options, id)
  await cart.addUnit(product)
  expect(cart.totalInYuan).toBe(query.totalMoney)
  // `checkOut` requests the cart again. Even with this fault on that request, the order must carry
  // the total that was displayed before.
  setFault({ path: '/api/good/getShopCartList', stale: true })
  await cart.checkOut()
  // `toEqual` ignores undefined properties, so rows without a `seckill` value needn't list it.
  expect(push.mock.lastCall).toEqual([path, { id, classify_two: id === 11 ? 11 : 21, ...query }])
})

test('refuses the checkout below the minimum quantity of a variant, if the page enforces it', async () => {
  const cart = await openShop(storefrontOptions)
  await cart.addUnit(rice, bulkRicePack)
  await cart.checkOut()
  expect(toast).toHaveBeenLastCalledWith('商品喜宴装 2.5 公斤未达到起订量')
  expect(push).not.toHaveBeenCalled()
  // The same cart passes on a page without `enforceMinimum`, which shows that the limit comes from
  // the page's option.
  await (await openShop()).checkOut()
  expect(push).toHaveBeenCalledOnce()
  await (await openShop(storefrontOptions, 16)).checkOut()
  expect(toast).toHaveBeenLastCalledWith('请添加商品')
})

test('orders the other products if the shop has stopped selling one, even if its quantity was below the minimum', async () => {
  await (await openShop()).addUnit(rice, bulkRicePack)
  // The row stays in the cart, but no line is created for it. It therefore adds nothing to the
  // total and is skipped by the minimum check, which leaves one unit of beans at 12.50.
  findProductById(rice)!.good_shelves_status = 0
  await (await openShop(storefrontOptions)).checkOut()
  expect(push.mock.lastCall).toEqual([orderPage, expect.objectContaining({ totalMoney: '12.50' })])
})
