/*
 * Checks the way from cart rows to a paid mall order: rows are grouped into lines, lines and
 * coupons become amounts in cents, and these become the payment fields. The tests of plain
 * functions pass in small hand-made records. The tests of coupon choice and supplier shipping run
 * reactive state against mocked replies, so they change a ref and then wait for Vue or for the
 * reply. `waitBeforeSubmit` holds the listener that the shipping state registers, which lets a
 * test act as if the user submitted the order.
 */
import { expect, test, vi } from 'vitest'
import { nextTick, reactive, ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { PlatformCoupon } from '@/records/coupon'
import type { MallCartLine } from '@/records/mall'
import { groupCartRows } from './groupCartRows'
import { calculateOrderAmounts, createPaymentParams, type MallOrder } from './mallOrder'
import { useSupplierShippingFee } from './supplierShipping'
import { filterUsableCoupons, useOrderCoupons } from './useOrderCoupons'

let waitBeforeSubmit = async () => {}
// Vitest moves this call above the imports, so the factory may use `waitBeforeSubmit` only inside
// a function that runs later.
vi.mock('@/runtime', () => ({
  onShow: vi.fn(),
  onRefetch: vi.fn(),
  onPullDownRefresh: vi.fn(),
  onBeforePayment: () => {},
  // Keeps only the listener registered last, so a test must create its shipping state before it
  // calls `waitBeforeSubmit`.
  onBeforeSubmit: (listener: () => Promise<void>) => void (waitBeforeSubmit = listener),
  push: vi.fn(),
  pageUrl: vi.fn(),
}))

const createLine = (fields: object) =>
  ({ sku: '', num: 1, price: '10.00', transport: '', type: 1, ...fields }) as MallCartLine
const createRow = (id: number, lineFields: object) => ({ id, data: JSON.stringify(createLine(lineFields)) })

test('each cart shows only its own products, grouped by variant and in a fixed order', () => {
  // Rows 1, 3 and 12 share variant 305, as a number or a string, and add up to 3 + 1 + 2 = 6
  // units. Row 11 stays separate because its type differs. Row 5 belongs to neither cart, and rows
  // 9 and 10 must be skipped without an exception.
  const rows = [
    createRow(1, { sku: 305, num: 3 }),
    createRow(2, { sku: 12 }),
    createRow(12, { sku: '305', num: '2', price: '12.00' }),
    createRow(3, { sku: 305 }),
    createRow(4, { sku: 12, is_sell: 1 }),
    createRow(5, { sku: 12, is_sell: 2 }),
    createRow(6, { sku: 7, is_sell: '1' }),
    createRow(7, { goods_id: 1 }),
    createRow(8, { goods_id: 2 }),
    createRow(11, { sku: 305, type: 2 }),
    { id: 9, data: '{"sku"' },
    { id: 10, data: 'null' },
  ]
  const getIdsAndQuantities = (isResaleCart: boolean) =>
    groupCartRows(rows, { isResaleCart }).map(({ rowIds, line: { num } }) => [rowIds, num])
  expect(getIdsAndQuantities(false)).toEqual([
    [[2], 1],
    [[1, 3, 12], 6],
    [[11], 1],
    [[7], 1],
    [[8], 1],
  ])
  // Variant 7 comes first although its row is later in the input. Sorted as text, 12 would precede
  // 7.
  expect(getIdsAndQuantities(true)).toEqual([
    [[6], 1],
    [[4], 1],
  ])
  // The price has changed since the user added the first two of these rows.
  expect(groupCartRows(rows, { isResaleCart: false })[1]!.line.price).toBe('12.00')
})

const createPlatformLine = (num: number, transport: string) => createLine({ type: 2, num, transport })
/**
 * Both fields give the same discount here: 3 × 0.50 yuan is 150 cents, and so is 5 % of 3000.
 */
const memberFields = { num: 3, member_price: '0.50', member_discount: 95 }
const couponFields = { single_coupon: 4, single_coupon_money: '8' }
// With everything together, 2000 + 500 − 100 − 1000 leaves 1400 for the pickup card, which pays
// 400 of it. Platform shipping counts per unit: 2 × 350 + 0 + 750 = 1450. A coupon on the line
// itself replaces those of the cart, hence 800 and not 1300.
test.each<[string, Partial<MallOrder>, object]>([
  [
    'the shipping fees of the platform and the suppliers',
    {
      lines: [createPlatformLine(2, '3.5'), createPlatformLine(1, '0'), createLine({})],
      supplierShippingInCents: 750,
    },
    { shippingInCents: 1450 },
  ],
  [
    'the member discount',
    { lines: [createLine(memberFields)] },
    { productsInCents: 3000, memberDiscountInCents: 150, amountDueInCents: 2850 },
  ],
  [
    'a member discount of 0 %',
    { lines: [createLine({ ...memberFields, member_discount: 100 })] },
    { memberDiscountInCents: 0, amountDueInCents: 3000 },
  ],
  [
    'all fees, discounts and coupons together',
    {
      lines: [createLine({ num: 2, member_price: '0.50', member_discount: 95 })],
      supplierShippingInCents: 500,
      platformCoupon: { coupon_money: '10' },
      pickupCard: { coupon_money: 4 },
    },
    {
      productsInCents: 2000,
      shippingInCents: 500,
      memberDiscountInCents: 100,
      pickupCardLimitInCents: 1400,
      amountDueInCents: 1000,
    },
  ],
  [
    'the coupon of a product that the user buys directly',
    { lines: [createLine(couponFields)], cartCoupons: [{ coupon_money: 5 }] },
    { productCouponsInCents: 800 },
  ],
  [
    'the coupons for products in the cart',
    { cartCoupons: [{ coupon_money: 5 }, { coupon_money: '3' }] },
    { productCouponsInCents: 800, pickupCardLimitInCents: 200, amountDueInCents: 200 },
  ],
  [
    'nothing to pay if the coupons are worth more than the products',
    { cartCoupons: [{ coupon_money: 50 }] },
    { amountDueInCents: 0 },
  ],
])('the order amounts include %s', (_name, order, expectedAmounts) => {
  // A case that sets `lines` replaces the default line, so only the other cases start from 1000
  // cents.
  const defaultOrder = { lines: [createLine({})], supplierShippingInCents: 0 }
  expect(calculateOrderAmounts({ ...defaultOrder, ...order })).toMatchObject(expectedAmounts)
})

test('a usable coupon is unused, hasn’t expired, and isn’t worth more than the limit', () => {
  const now = Date.now() / 1000
  // Coupon 1 is worth exactly the limit and passes, while coupon 2 is one cent above it. A missing
  // expiry time means no expiry, and a status of '0' counts as unused.
  const coupons: PlatformCoupon[] = [
    { id: 1, coupon_money: '5.00', over_time: null, status: 0 },
    { id: 2, coupon_money: 5.01, over_time: null },
    { id: 3, coupon_money: 5, over_time: now - 1 },
    { id: 4, coupon_money: 5, over_time: now + 60, status: '0' },
    { id: 5, coupon_money: 5, status: 1 },
  ]
  expect(filterUsableCoupons(coupons, 500).map(({ id }) => id)).toEqual([1, 4])
})

test('the payment request contains the full price and the IDs of all coupons and cards', () => {
  const address = {
    id: 2,
    nickname: '林小满',
    phone: '138',
    address: '重庆市/重庆市/青禾县/桑溪镇',
    detailed_address: '1 号',
  }
  // Products cost 2 × 10 + 10 = 30 yuan and shipping 6 + 6 = 12, hence 42.00 below. Coupons don't
  // lower this price. Only the first line has type 1, so `spu` omits the second.
  const lines = [createLine({ sku: 'a', num: 2, merchant_id: 11 }), { ...createPlatformLine(1, '6'), merchant_id: 12 }]
  const order = {
    lines,
    supplierShippingInCents: 600,
    platformCoupon: { id: 7, coupon_money: 5 },
    pickupCard: { id: 6, coupon_money: 10 },
    cartCoupons: [{ id: 8, coupon_money: 3 }],
  }
  expect(createPaymentParams(order, { id: 101, address, sharerId: '9', isReseller: false })).toEqual({
    total_money: '42.00',
    money: '42.00',
    user_id: 101,
    address_id: 2,
    order_type: 24,
    third_address: {
      consignee: '林小满',
      phone: '138',
      province: '重庆市',
      city: '重庆市',
      area: '青禾县',
      street: address.address,
      description: '1 号',
    },
    goods: lines,
    spu: [{ sku: 'a', number: 2 }],
    transport: 12,
    goods_type: 1,
    pay_mode: 'app',
    share_user_id: '9',
    user_coupon_id: 7,
    user_third_coupon_id: 6,
    single_coupon: [8],
    merchant_id: '11,12',
  })
  const minimalOrder = { lines: [createPlatformLine(1, '')], supplierShippingInCents: 0 }
  const minimalParams = createPaymentParams(minimalOrder, { id: 101, address, isReseller: true })
  expect(minimalParams).toMatchObject({ goods_type: 2, spu: [], is_sell: 1 })
  // `toMatchObject` accepts extra fields, so the absence of these needs its own check.
  for (const name of ['share_user_id', 'user_coupon_id', 'user_third_coupon_id', 'single_coupon', 'merchant_id'])
    expect(minimalParams).not.toHaveProperty(name)
})

test('applies the largest usable coupon, and removes the pickup card if the price changes', async () => {
  const list = [5, 20, 10].map((coupon_money, index) => ({ id: index + 1, coupon_money, classify_one: index % 2 }))
  vi.spyOn(api.coupon, 'couponMore').mockResolvedValue({ code: 1, msg: '', data: { list } } as never)
  const maxCents = ref(2000)
  const coupons = useOrderCoupons('platformCoupon', () => maxCents.value)
  const cards = useOrderCoupons('pickupCard', () => maxCents.value)
  await vi.waitFor(() => expect(cards.couponData.data && coupons.couponData.data).toBeTruthy())
  expect([coupons.usableCoupons.map(({ id }) => id), coupons.chosenCoupon?.id]).toEqual([[2, 3, 1], 2])
  expect([cards.usableCoupons.map(({ id }) => id), cards.chosenCoupon]).toEqual([[1, 3], undefined])

  // The tap stores the limit of 2000. At 1500 the card's 5 yuan would still fit, but the changed
  // limit drops it. The platform coupon falls back from 20 yuan to 10.
  cards.toggle(1)
  maxCents.value = 1500
  await nextTick()
  expect([coupons.chosenCoupon?.id, cards.chosenCoupon]).toEqual([3, undefined])
  // Tapping the automatically applied coupon stores ID 0. That choice persists at 600, although
  // coupon 1 would fit.
  coupons.toggle(3)
  maxCents.value = 600
  await nextTick()
  expect(coupons.chosenCoupon).toBeUndefined()
})

test('an order is blocked if a supplier refuses it, but can be retried if the server is busy', async () => {
  const getShipping = vi.spyOn(api.third_goods, 'doGetOrderDetail')
  // `data` is the suppliers' own reply with a `code` of its own. Null means that they gave no
  // answer, which isn't a refusal.
  const mockSupplierReply = (data: object | null) =>
    getShipping.mockResolvedValue({ code: data ? 1 : 0, msg: '系统繁忙', data } as never)
  const chosen = shallowRef({ id: 1, address: '重庆市' })
  const lines = reactive([createLine({ sku: 'a' })])
  const shipping = useSupplierShippingFee(lines, reactive({ chosen, waitUntilLoaded: async () => {} }))

  mockSupplierReply(null)
  // Nothing has changed yet, so the watcher hasn't sent a request. The listener sends the first
  // one itself.
  await waitBeforeSubmit()
  expect([shipping.isKnown, shipping.isRefused]).toEqual([false, false])
  mockSupplierReply({ code: 1, data: [{ freight: 600 }, { freight: '500' }] })
  await waitBeforeSubmit()
  expect([shipping.isKnown, shipping.feeInCents]).toEqual([true, 1100])
  // The watcher's request and the listener's retry both fail, so the old 1100 stays but counts as
  // unknown.
  mockSupplierReply(null)
  chosen.value = { id: 3, address: '重庆市' }
  await nextTick()
  await waitBeforeSubmit()
  expect([shipping.isKnown, shipping.feeInCents]).toEqual([false, 1100])

  mockSupplierReply({ code: 10002, msg: '您的地址暂时不能配送' })
  chosen.value = { id: 2, address: '青海省' }
  await vi.waitFor(() => expect([shipping.isRefused, shipping.feeInCents]).toEqual([true, 0]))
  mockSupplierReply({ code: 1, data: [{ freight: 900 }] })
  // `isRefused` is reset when the request starts, while the fee is still 0, so both values are
  // awaited together.
  lines[0]!.num = 3
  await vi.waitFor(() => expect([shipping.isRefused, shipping.feeInCents]).toEqual([false, 900]))
})
