/*
 * Checks how the buyer's choices on the order page become request parameters or an error message,
 * and which delivery modes are offered. The tests copy one shared draft and override only the
 * fields that matter to them. Canteen orders also depend on the current time, so the clock is set
 * before each test and restored afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { OrderKind } from '@/records/orderKind'
import { createOrderParamsOrError, getDeliveryOptions, getOrderKindFromQuery, type OrderDraft } from './orderRequest'

const beans = { id: 2103, norm_id: 0, norm_name: '', num: 2, cents: 1250 }
const riceVariant = { id: 2101, norm_id: '21012', norm_name: '10 公斤', num: 1, cents: 8600 }
const draft: OrderDraft = {
  order_type: OrderKind.goods,
  deliveryMode: '1',
  lines: [beans, riceVariant],
  priceType: 'regular',
  totalAfterCouponsInCents: 11_100,
  address_id: 1,
}

// At 08:00 lunch is still ahead, so a valid canteen time isn't rejected as past. Setting the time
// again before each test also undoes the jump to 13:00 in the canteen test.
beforeEach(() => vi.setSystemTime('2026-03-05T08:00'))
afterEach(() => vi.useRealTimers())

test('orders products at the price on the page, but flash sale products at the price after coupons', () => {
  // A `norm_id` of 0 means no variant and is sent as an empty string. `money` is the unit price,
  // so two units at 1250 cents still give 12.50.
  const goods_message = [
    { id: 2103, norm_id: '', num: 2, money: '12.50' },
    { id: 2101, norm_id: '21012', num: 1, money: '86.00' },
  ]
  const order = { order_type: 1, address_id: 1, goods_message, canteen_time: '' }
  expect(createOrderParamsOrError(draft)).toEqual(order)
  // The address is sent even if the buyer picks up the products.
  expect(createOrderParamsOrError({ ...draft, deliveryMode: '2' })).toEqual(order)

  // The unit price is 9.90, but the request has to contain the 7.90 left after coupons.
  const flashSaleLines = [{ ...beans, num: 1, cents: 990 }]
  const flashSaleOrder = createOrderParamsOrError({
    ...draft,
    priceType: 'flash',
    totalAfterCouponsInCents: 790,
    lines: flashSaleLines,
  })
  expect(flashSaleOrder).toMatchObject({ goods_message: [{ money: '7.90', num: 1 }] })
})

test('orders a coupon without any products', () =>
  expect(createOrderParamsOrError({ ...draft, order_type: OrderKind.coupon, coupon_id: '731' })).toEqual({
    order_type: 3,
    coupon_id: '731',
  }))

// Only the hour is compared, so 12:59 still passes. An empty time gives hour 0 and gets the same
// message as a wrong hour.
test.each([
  ['', false],
  ['2026-03-05 10:59', false],
  ['2026-03-05 11:00', true],
  ['2026-03-05 12:59', true],
  ['2026-03-05 13:00', false],
])('accepts canteen orders only for lunch: "%s"', (canteenTime, isAccepted) => {
  const order = createOrderParamsOrError({ ...draft, order_type: OrderKind.meal, canteenTime })
  if (!isAccepted) return expect(order).toBe('预约时间请选择在11~12点之间')
  // `new Date` reads this text in the time zone of the test run, which therefore has to agree with
  // the zone that `parseChinaTimeToSeconds` uses.
  const canteen_time = String(new Date(canteenTime.replace(' ', 'T')).getTime() / 1000)
  expect(order).toMatchObject({ order_type: 6, canteen_time, address_id: 1 })
  // Orders close when lunch ends, not at the chosen time, so 13:00 sharp is the first moment when
  // both accepted times are refused.
  vi.setSystemTime('2026-03-05T13:00')
  const orderAfterLunch = createOrderParamsOrError({ ...draft, order_type: OrderKind.meal, canteenTime })
  return expect(orderAfterLunch).toBe('预约时间已过，请重新选择')
})

test('sends the address with a canteen order only if the meal is delivered', () => {
  const meal: OrderDraft = { ...draft, order_type: OrderKind.meal, canteenTime: '2026-03-05 11:30' }
  expect(createOrderParamsOrError({ ...meal, deliveryMode: '2' })).not.toHaveProperty('address_id')
  expect(createOrderParamsOrError({ ...meal, address_id: undefined })).toBe('请添加配送地址')
})

// The order of the digits decides the default: "21" puts pickup first. Text without a 1 or 2 falls
// back to delivery, and a coupon id takes precedence over the canteen category.
test.each([
  [{}, undefined, ['邮寄']],
  [{}, '21', ['到店', '邮寄']],
  [{}, 2, ['到店']],
  [{}, '很多', ['邮寄']],
  [{ classify_two: '344' }, '2', ['配送', '到店']],
  [{ classify_two: '344', coupon_id: '7' }, '1', ['到店']],
])('offers the delivery modes for an order with %j in a shop whose `take_goods` is %s', (query, takeGoods, labels) =>
  expect(getDeliveryOptions(getOrderKindFromQuery(query), takeGoods).map(([, label]) => label)).toEqual(labels),
)
