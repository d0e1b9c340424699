/*
 * Checks what `openOrderPageForProduct` leaves behind: the order line in `store.oneGood`, and the
 * path and query passed to `push`. The shop request, navigation and login are mocked, while the
 * price calculation and the choice of page run for real. Tests start logged in, with a shop that
 * leads to the standard page, and override what they need.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { MerchantProductVariant, MerchantProduct } from '@/records/merchantProduct'
import { push } from '@/runtime'
import { openLoginAndWait } from '@/runtime/login'
import { store } from '@/store'
import { openOrderPageForProduct } from './openOrderPageForProduct'

/**
 * Vitest moves `vi.mock` above the imports, so the mock function that its factory uses has to be
 * hoisted as well.
 */
const { getMerchantOne } = vi.hoisted(() => ({ getMerchantOne: vi.fn() }))
// Only `api` is replaced. The reply helpers stay real, which is why the mocked shop arrives in
// `msg`.
vi.mock('@/api', async (original) => ({ ...(await original<object>()), api: { merchant: { getMerchantOne } } }))
vi.mock('@/runtime', async (original) => ({ ...(await original<object>()), push: vi.fn() }))
// Login fails unless a test overrides it.
vi.mock('@/runtime/login', () => ({ openLoginAndWait: vi.fn(async () => false), isOnLoginPage: () => false }))

const rice: MerchantProduct = { id: 21, merchant_message_id: 11, good_price: 45, classify_two: { id: 12 } }
const promotedRice = { ...rice, activity_price: '39.9' }
const flashSaleRice = { ...promotedRice, kill_price: 29.9, classify_two: 12 }
const bulkPack: MerchantProductVariant = { id: 3, price: 24, start_num: 5 }

const standardPage = 'pages/merchant/place_order/place_order'
const takeawayPage = 'pages/wmall/shopper/place_order/place_order'

beforeEach(() => {
  store.$reset()
  store.login = true
  getMerchantOne.mockResolvedValue({ code: 1, msg: { takefood_status: 1, classify_one: 112 } })
})

// The last two columns are the expected parts of the stored line and of the query. Every row asks
// for the 'activity' price, but plain rice has none, so 3 × 45 gives 135.00 with an empty
// `seckill`. With the variant, 2 is raised to its `start_num` of 5, and 5 × 24 gives 120.00,
// because the product's 39.9 doesn't apply to variants.
test.each<[string, MerchantProduct, MerchantProductVariant | undefined, number, object, object]>([
  [
    'the quantity that the user has typed',
    rice,
    undefined,
    3,
    { good_num: 3, norm_id: 0 },
    { totalMoney: '135.00', seckill: '' },
  ],
  ['one unit if the quantity is empty', rice, undefined, NaN, { good_num: 1 }, { totalMoney: '45.00' }],
  [
    'a product at its promotional price',
    promotedRice,
    undefined,
    2,
    { good_num: 2 },
    { totalMoney: '79.80', seckill: '3' },
  ],
  [
    'the minimum quantity of a variant',
    promotedRice,
    bulkPack,
    2,
    { good_num: 5, norm_id: 3 },
    { totalMoney: '120.00', seckill: '' },
  ],
  ['more than the minimum quantity', rice, bulkPack, 6, { good_num: 6, norm_id: 3 }, { totalMoney: '144.00' }],
])('orders %s', async (_what, product, variant, num, line, query) => {
  await openOrderPageForProduct(product, { variant, quantity: num, priceType: 'activity', distribution_id: '103' })
  expect(store.oneGood).toMatchObject([{ good_id: 21, distribution_id: '103', ...line }])
  const common = { oneId: 11, classify_one: 112, classify_two: 12, distribution_id: '103' }
  expect(push).toHaveBeenLastCalledWith(standardPage, expect.objectContaining({ ...common, ...query }))
})

// Both rows use the same shop, so it is subcategory 344 alone that leads back to the standard
// page.
test.each([
  ['a dish', takeawayPage, promotedRice],
  ['a canteen meal', standardPage, { ...promotedRice, classify_two: 344 }],
])('opens the order page for %s if the shop offers takeaways', async (_what, path, product) => {
  getMerchantOne.mockResolvedValue({ code: 1, msg: { takefood_status: '2' } })
  await openOrderPageForProduct(product, { quantity: 1, priceType: 'activity', distribution_id: '103' })
  expect(push).toHaveBeenLastCalledWith(path, expect.objectContaining({ oneId: 11, seckill: '3' }))
})

test.each([
  ['flash', { totalMoney: '29.90', seckill: '1' }],
  ['regular', { totalMoney: '45.00', seckill: '' }],
] as const)('lets guests open the order page for a flash sale product at its %s price', async (offer, query) => {
  store.login = false
  await openOrderPageForProduct(flashSaleRice, { quantity: 1, priceType: offer, allowGuests: true })
  expect(store.oneGood).toMatchObject([{ good_id: 21, good_num: 1, norm_id: 0, kill_price: 29.9 }])
  expect(push).toHaveBeenLastCalledWith(
    standardPage,
    expect.objectContaining({ oneId: 11, classify_two: 12, ...query }),
  )
})

test('sends guests to the login page first and opens the order page afterwards', async () => {
  store.login = false
  const buy = () => openOrderPageForProduct(rice, { quantity: 1, priceType: 'regular', distribution_id: '' })
  await buy()
  // A refused login must return before the line is stored.
  expect(store.oneGood).toEqual([])
  // Holds for one call only, so just the second attempt succeeds.
  vi.mocked(openLoginAndWait).mockResolvedValueOnce(true)
  await buy()
  expect(store.oneGood).toHaveLength(1)
})
