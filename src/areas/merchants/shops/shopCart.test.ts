/*
 * Runs the shop cart against the local server's handler by way of a stubbed `fetch`, with the page
 * runtime and the toasts replaced by spies. Answers pass through switches that the tests set in
 * order to lose, delay or rewrite them, and those switches, the tables and the login are set up
 * afresh before each test. A second cart opened on the same shop reads the rows from the server
 * again, which shows whether the first one agrees with it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/common/storage'
import { store } from '@/store'
import { handle } from '../../../../server/handle'
import { resetTables } from '../../../../server/tables'
import { resetFaults, setFault } from '../../../../server/faults'
import { logIn } from '../../../../server/testing'
import { useShop } from './shop'
import { useShopCart, type ShopCart } from './shopCart'

/**
 * Vitest moves `vi.mock` above the imports, so spies that a factory reads at once have to be
 * hoisted as well.
 */
const { push, toast } = vi.hoisted(() => ({ push: vi.fn(), toast: vi.fn() }))
const deeds: (() => unknown)[] = []
vi.mock('@/runtime', () => ({
  push,
  onReturn: vi.fn(),
  onPullDownRefresh: vi.fn(),
  onBeforeSubmit: (listener: () => unknown) => deeds.push(listener),
  // Resolves to an array, which is truthy even when empty, so a checkout goes on once the
  // listeners have settled.
  ensurePageLoaded: () => Promise.all(deeds.map((known) => known())),
  createPageCheck: () => () => true,
  pageUrl: vi.fn(),
}))
vi.mock('@/common/feedback', () => ({ toast, $Loading: vi.fn() }))

/** What the app asks the local server for; a test can lose an answer, or hold one back. */
const asked = vi.fn()
/**
 * Runs after the server has handled a request and before its answer is returned. A rejection here
 * therefore loses the answer, but not the change.
 */
let meanwhile: (path: string) => unknown = () => undefined
/** Some servers send ids as text. */
let idsAsText = false
/**
 * Matches `id` and `good_id`, but not a key such as `paid`. Null stays null instead of turning
 * into the text "null".
 */
const asText = (key: string, value: unknown) => (/(^|_)id$/.test(key) && value !== null ? String(value) : value)
vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
  const { pathname } = new URL(url)
  asked(pathname.split('/').pop(), JSON.parse(String(init.body)))
  const answer = await handle(new Request(url, { ...init, signal: undefined }))
  await meanwhile(pathname)
  return idsAsText ? Response.json(JSON.parse(await answer.text(), asText)) : answer
})
const times = (name: string) => asked.mock.calls.filter(([one]) => one === name).length

const [beans, rice, small, feast, germ] = [2103, 2101, 21011, 21013, 2102]

/**
 * Waits for a total, which takes both goods and cart rows. Tests in which the rows can't be read
 * call `useShopCart` themselves, because this would time out.
 */
async function openShop(settings: Partial<Parameters<typeof useShopCart>[0]> = {}, id = 11): Promise<ShopCart> {
  const cart = useShopCart({ shop: useShop(id), ...settings })
  await vi.waitFor(() => expect(cart.totalMoney).toBeDefined())
  return cart
}

let users = 0
beforeEach(async () => {
  resetTables()
  resetFaults()
  // Emptied in place, since the mocked runtime holds on to this very array.
  deeds.length = 0
  meanwhile = () => undefined
  idsAsText = false
  store.$reset()
  storage.set('token_mobile', await logIn('13800000001'))
  // Nobody is asked about what got no answer in an earlier test.
  storage.set('user_id', ++users)
  store.login = true
  vi.clearAllMocks()
})

test('the cart is what the server holds, and changes when it has agreed', async () => {
  const cart = await openShop()
  expect([cart.count(beans), cart.totalMoney]).toEqual([1, '12.50'])
  // The second tap falls while the first is under way.
  await Promise.all([cart.add(beans), cart.add(beans)])
  await cart.add(rice, feast)
  // Of the two simultaneous taps only one counts: 2 × 12.50 = 25.00, and the variant adds 24.00.
  expect([cart.count(beans), cart.count(rice), cart.totalMoney]).toEqual([2, 1, '49.00'])
  await cart.take(rice, feast)
  expect([cart.count(rice), cart.lines.length]).toEqual([0, 1])
  expect(cart.lines).toEqual((await openShop()).lines)

  await cart.take(rice, feast)
  expect(toast).toHaveBeenLastCalledWith('至少选购一件')
  store.login = false
  await cart.add(beans)
  expect(push).toHaveBeenLastCalledWith('pages/login/login', expect.anything())
  // The dropped tap, the tap on a missing row and the tap while signed out have sent nothing.
  expect([times('AddShopCar'), times('DelShopCar')]).toEqual([2, 1])
})

test('a lost answer changes nothing and lets the next tap through', async () => {
  const cart = await openShop()
  meanwhile = () => Promise.reject(new Error('no network'))
  // Reading the cart again fails as well, so the cart shows none, although the handler has already
  // run.
  await cart.add(germ)
  expect(cart.count(germ)).toBe(0)
  meanwhile = () => undefined
  await cart.add(beans)
  expect(cart.count(beans)).toBe(2)
})

test('what the server did without an answer is in the cart', async () => {
  const cart = await openShop()
  // Only the answer to the change is lost. Reading the rows again succeeds and brings the new
  // quantity, 2 × 12.50 = 25.00.
  meanwhile = (path) => (path.endsWith('AddShopCar') ? Promise.reject(new Error('no network')) : undefined)
  await cart.add(beans)
  expect([cart.count(beans), cart.totalMoney]).toEqual([2, '25.00'])
})

test('a cart that the server refuses is not empty, and locks nobody out', async () => {
  setFault({ path: '/api/good/getShopCartList', refuse: '系统繁忙' })
  const cart = useShopCart({ shop: useShop(11) })
  await vi.waitFor(() => expect(cart.goods.length).toBeGreaterThan(0))
  await cart.checkout()
  // The total stays undefined rather than zero, so a refused cart isn't mistaken for an empty one.
  expect([cart.totalMoney, toast.mock.lastCall, push.mock.calls]).toEqual([undefined, ['系统繁忙'], []])
  await cart.add(germ)
  expect(cart.count(germ)).toBe(1)
})

test('who typed a number that is refused does not order the old one', async () => {
  const cart = await openShop()
  setFault({ path: '/api/good/AddShopCar', refuse: '库存不够了' })
  // Not awaited, so that the checkout meets the change under way. It gets false from it and stops
  // before the order page.
  void cart.type(beans, 500)
  await cart.checkout()
  expect(push).not.toHaveBeenCalled()
})

test('the order waits for the shop, which says what kind it is', async () => {
  setFault({ path: '/api/merchant/getMerchantOne', delay: 300 })
  // The total doesn't depend on the shop's record, so the cart is ready here while the record may
  // still be loading.
  const cart = await openShop({}, 14)
  await cart.add(2401)
  await cart.checkout()
  expect(push.mock.lastCall?.[0]).toBe(takeaway)
})

test('goods stand there without an answer about the cart, which is read before it changes', async () => {
  meanwhile = (path) => (path.endsWith('getShopCartList') ? Promise.reject(new Error('no network')) : undefined)
  const cart = useShopCart({ shop: useShop(11) })
  await vi.waitFor(() => expect(cart.goods.length).toBeGreaterThan(0))
  expect(cart.totalMoney).toBeUndefined()
  meanwhile = () => undefined
  await cart.add(beans)
  expect([cart.count(beans), cart.lines.length]).toEqual([2, 1])
})

test('rows that were read while a goods was added are read again', async () => {
  const cart = await openShop()
  meanwhile = async (path) => {
    if (!path.endsWith('getShopCartList')) return
    // Switches itself off first, so that the tap happens during one read only. The answer held
    // back still has the old quantity.
    meanwhile = () => undefined
    await cart.add(beans)
  }
  await cart.reload()
  expect(cart.count(beans)).toBe(2)
})

// Seven is sent as `change_shop_num`, whereas zero deletes the whole row. The second cart proves
// that the server holds the same.
test.each([7, 0])('a typed quantity holds: %i', async (num) => {
  const cart = await openShop()
  await cart.type(beans, num)
  expect([cart.count(beans), (await openShop()).count(beans)]).toEqual([num, num])
})

test('a typed quantity waits for the row that the tap before it makes', async () => {
  const cart = await openShop()
  await Promise.all([cart.add(germ), cart.type(germ, 5)])
  expect(cart.count(germ)).toBe(5)
  // A number as id shows that the typed quantity found the new row. Had it not waited, it would
  // have sent a blank.
  expect(asked).toHaveBeenCalledWith(
    'AddShopCar',
    expect.objectContaining({ id: expect.any(Number), change_shop_num: 5 }),
  )
})

test.each([false, true])('lines keep their order while their numbers change (ids as text: %s)', async (text) => {
  idsAsText = text
  const cart = await openShop()
  await cart.add(rice, feast)
  await cart.add(rice, small)
  const shown = () => cart.lines.map(({ norm_id, num }) => [Number(norm_id), num])
  const before = shown()
  // Each tap looks up the first line anew. If lines changed places, the taps would land on
  // different goods and the first wouldn't go from 1 to 4.
  for (let tap = 0; tap < 3; tap++) await cart.add(cart.lines[0]!.id, cart.lines[0]!.norm_id)
  expect(shown()).toEqual([[before[0]![0], 4], ...before.slice(1)])
  expect((await openShop()).totalMoney).toBe(cart.totalMoney)
})

test.each([
  ['more of a goods', 11, beans, 5, '62.50'],
  ['fewer of it, after a tap on the plus', 11, beans, 1, '12.50'],
  ['the first goods in the cart', 14, 2401, 3, '18.00'],
])(
  'whoever types %s and taps the checkout at once pays for what he typed',
  async (_name, id, goods, num, totalMoney) => {
    const cart = await openShop({}, id)
    void cart.add(goods)
    // Replaces the tap as the change under way and waits for it in turn, so the checkout needs to
    // await only this one.
    void cart.type(goods, num)
    await cart.checkout()
    expect(push).toHaveBeenLastCalledWith(expect.any(String), expect.objectContaining({ totalMoney }))
    expect((await openShop({}, id)).totalMoney).toBe(totalMoney)
  },
)

const order = 'pages/merchant/place_order/place_order'
const takeaway = 'pages/wmall/shopper/place_order/place_order'
const shop = { minimum: true, firstClass: true }
/**
 * `as const` keeps the offer a literal type; a plain string wouldn't fit the settings.
 */
const festive = { minimum: true, offer: 'activity' } as const

test.each([
  ['a storefront', shop, 11, germ, order, { totalMoney: '45.30', classify_one: 1 }],
  ['a shop at festival prices', festive, 11, germ, order, { totalMoney: '41.30', seckill: '3' }],
  ['a list of goods', {}, 11, germ, order, { totalMoney: '45.30' }],
  ['a storefront that sends meals', shop, 14, 2401, takeaway, { totalMoney: '6.00', classify_one: 2 }],
  ['the same at festival prices', festive, 14, 2401, takeaway, { totalMoney: '6.00' }],
])('%s hands over the total that it showed', async (_name, settings, id, goods, path, query) => {
  const cart = await openShop(settings, id)
  await cart.add(goods)
  expect(cart.totalMoney).toBe(query.totalMoney)
  await cart.checkout()
  // `toEqual` treats an undefined property like a missing one, so rows at regular prices needn't
  // mention `seckill`.
  expect(push.mock.lastCall).toEqual([path, { id, classify_two: id === 11 ? 11 : 21, ...query }])
})

test('too few of a variant stop the checkout where the shop says how many it takes', async () => {
  const cart = await openShop(shop)
  await cart.add(rice, feast)
  await cart.checkout()
  expect(toast).toHaveBeenLastCalledWith('商品喜宴装 2.5 公斤未达到起订量')
  expect(push).not.toHaveBeenCalled()
  // The same cart on the server passes where `minimum` isn't set.
  await (await openShop()).checkout()
  expect(push).toHaveBeenCalledOnce()
  // Without anything to pay for, the checkout stops before it looks at minimum quantities.
  await (await openShop(shop, 16)).checkout()
  expect(toast).toHaveBeenLastCalledWith('请添加商品')
})
