/*
 * Checks orders from the server's record to what each role sees, then the packaging fee, the
 * errand form with its fee, and the rider's location reports. The request functions, the phone's
 * location and the toast are mocks, so the tests decide when and what the server answers. The
 * mocks are shared and their calls are cleared before each test, which the exact call counts rely
 * on. The timer of the location reports lives in its module, so the last test also leaves it
 * stopped.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { toast } from '@/common/feedback'
import { $emit } from '@/runtime/events'
import { toErrandFeeParams, findErrandFormError, toErrandOrder, type ErrandForm } from './errandForm'
import { getPackagingFee } from './getPackagingFee'
import { startRiderLocationReports, stopRiderLocationReports } from './riderLocationReports'
import { formatOrderedDishes, parseTakeawayOrder, type TakeawayRecord } from './takeawayOrder'
import {
  canRequestRefund,
  findNextRiderAction,
  getCustomerActions,
  getTakeawayStatusLabel,
  isPaidWithoutRefund,
  isVisibleToShop,
} from './takeawayStatus'
import { useErrandFee } from './useErrandFee'

/**
 * Vitest moves `vi.mock` above the imports, so the mocks that its factories use have to be created
 * just as early.
 */
const { getMoney, loop, getCoordinates } = vi.hoisted(() => ({
  getMoney: vi.fn(),
  loop: vi.fn(),
  getCoordinates: vi.fn(),
}))
// Keeps the module's other exports, but `api` has just these two requests; a test that reaches
// another one needs it added here.
vi.mock('@/api', async (original) => ({ ...(await original<object>()), api: { leg_work: { getMoney, loop } } }))
vi.mock('@/platform/location', () => ({ getCoordinates }))
vi.mock('@/common/feedback', () => ({ toast: vi.fn() }))
vi.mock('@/runtime', async (original) => ({ ...(await original<object>()), onBeforePayment: () => {} }))
// Forgets recorded calls between tests; without it, a toast or request from an earlier test would
// count in a later one.
beforeEach(() => vi.clearAllMocks())

const [takeawayType, errandType] = [10, 11]

// The last four columns are: the label and actions in the customer's list, the same on the customer's detail page, the
// label and action for riders, and who else sees the order.
test.each([
  [takeawayType, 1, 0, '待支付 cancel pay', '', '', 'nobody'],
  [takeawayType, 2, 1, '未接单 refund', '等待骑手接单 退款', '未接单 grab', 'shop rider'],
  [takeawayType, 2, 2, '待取货', '商家制作中 退款', '制作中', 'shop rider'],
  [takeawayType, 2, 3, '待取货', '骑手取货中 退款', '待取货 fetch', 'shop rider'],
  [takeawayType, 2, 4, '配送中', '骑手配送中 退款', '配送中 deliver', 'shop rider'],
  [takeawayType, 4, 5, '已完成 rate', '已完成 退款', '已完成', 'shop rider'],
  [takeawayType, 5, 5, '已完成', '已完成 退款', '已完成', 'shop rider'],
  [takeawayType, 6, 4, '退款中', '退款申请中', '申请退款中 deliver', 'shop'],
  [takeawayType, 8, 3, '已退款', '退款成功', '已退款', 'shop'],
  [takeawayType, 7, 1, '', '', '未接单 grab', 'nobody'],
  [errandType, 2, 1, '未接单 refund', '等待骑手接单', '未接单 grab', 'shop rider'],
  [errandType, 2, 2, '待取货', '骑手取货中', '待取货 fetch', 'shop rider'],
  [errandType, 2, 3, '待取货', '骑手取货中', '', 'shop rider'],
  [errandType, 2, 4, '配送中', '骑手配送中', '配送中 deliver', 'shop rider'],
  [errandType, 4, 5, '已完成 rate', '已完成', '已完成', 'shop rider'],
])(
  'shows each role the right label and actions for order_type %d, status %d, takefood_status %d',
  (order_type, status, takefood_status, inCustomerList, inCustomerDetail, forRider, otherViewers) => {
    const order = parseTakeawayOrder({ order_type, status, takefood_status })
    // Drops empty labels and `false`, so an order without a label leaves no stray space: status 7
    // gives '' in the customer's list.
    const joinTexts = (...texts: (string | false | undefined)[]) => texts.filter(Boolean).join(' ')
    // Compares the four columns at once, so a failure shows the whole row. With status 6 and
    // delivery status 4, the refund request hides the order from `isPaidWithoutRefund` but not
    // from the shop, which leaves 'shop', while the rider can still 'deliver'.
    expect([
      joinTexts(getTakeawayStatusLabel(order, 'customerList'), ...getCustomerActions(order)),
      joinTexts(getTakeawayStatusLabel(order, 'customerDetail'), canRequestRefund(order) && '退款'),
      joinTexts(getTakeawayStatusLabel(order, 'rider'), findNextRiderAction(order)),
      joinTexts(isVisibleToShop(order) && 'shop', isPaidWithoutRefund(order) && 'rider') || 'nobody',
    ]).toEqual([inCustomerList, inCustomerDetail, forRider, otherViewers])
  },
)

test('finds the places and details of takeaways and errands, although the server sends them in different fields', () => {
  // The two addresses differ, so each expectation shows which field was used.
  const [addressData, userAddress] = [{ address: '槐树街' }, { address: '人民路' }]
  const record: TakeawayRecord = {
    order_type: errandType,
    school_data: JSON.stringify({
      to: { address: '春风超市|人民路1号' },
      goods: { weight: 8, send_time: '2026-12-23 9:00' },
    }),
    address_data: JSON.stringify(addressData),
    user_address: userAddress,
  }
  const preferAddressData = true
  expect(parseTakeawayOrder(record, { preferAddressData })).toMatchObject({
    pickupPlace: { name: '春风超市', address: '人民路1号' },
    deliveryAddress: addressData,
    requestedTime: '2026-12-23 9:00',
    weightInKilograms: '8',
  })
  expect(parseTakeawayOrder(record).deliveryAddress).toEqual(userAddress)
  // `null` counts as no address, so `address_data` steps in even without the option.
  expect(parseTakeawayOrder({ ...record, user_address: null }).deliveryAddress).toEqual(addressData)
  // The preference has no effect on a takeaway, because `address_data` is read for errands alone.
  const takeaway = { ...record, order_type: takeawayType, school_data: '' }
  expect(parseTakeawayOrder(takeaway, { preferAddressData }).deliveryAddress).toEqual(userAddress)
  const nameOnly = JSON.stringify({ to: { address: '春风超市' } })
  // Without a "|" the split gives one part, and the address falls back to ''.
  expect(parseTakeawayOrder({ ...record, school_data: nameOnly }).pickupPlace).toEqual({
    name: '春风超市',
    address: '',
  })
  // Broken JSON must not stop an order from being shown; its place is just empty.
  expect(parseTakeawayOrder({ ...record, school_data: '{' }).pickupPlace).toEqual({ name: '', address: '' })

  // Covers a quantity sent as text, a deleted product, and a variant without a quantity. A
  // quantity is printed from 2 upwards, so '2' becomes ' x2' and 1 adds nothing.
  const orderDetails = [
    { good_data: { good_name: '豆浆' }, order_num: '2' },
    { good_data: null, order_num: 1 },
    { good_data: { good_name: '牛肉粉' }, specification_id: { name: '大份' } },
  ]
  expect(formatOrderedDishes(parseTakeawayOrder({ orderDetails }))).toBe('豆浆 x2,商品已删除,牛肉粉(大份)')
})

// The exact text "0.00" turns the fee off. Other values, even '0' or '1.50', leave it at 3 × 2 = 6
// yuan.
test.each([
  ['0.00', 0],
  ['0', 6],
  ['0.0', 6],
  ['1.50', 6],
  [undefined, 6],
])('if takefood_bz is %j, the packaging of three items costs %d yuan', (takefood_bz, fee) => {
  const line = { cents: 100, norm_id: 0, norm_name: '' }
  // Two lines hold 2 + 1 = 3 items. Counting lines instead of items would give 4 yuan.
  expect(
    getPackagingFee(takefood_bz, [
      { ...line, num: 2 },
      { ...line, num: 1 },
    ]),
  ).toBe(fee)
})

const completeForm: ErrandForm = {
  description: '买米',
  extraRequests: [],
  deliveryAddress: { id: 1 },
  pickupPlace: { name: '春风超市', address: '人民路1号', latitude: 29.5, longitude: 106.5 },
  deliveryTime: '2026-12-23 09:00',
  weight: 20,
}

test('sends the coordinates of the pickup place, its name and address, and the description and requests with an errand order', () => {
  // The description is followed by a comma even if there are no extra requests, hence '买米,'.
  expect(toErrandOrder(completeForm, '9.00')).toMatchObject({
    takefood_address: '春风超市|人民路1号',
    takefood_to_lat: 29.5,
    takefood_to_lng: 106.5,
    takefood_weight: 20,
    remarks: '买米,',
    address_id: 1,
    money: '9.00',
  })
  const formWithRequests = { ...completeForm, extraRequests: ['联系我', '需要小票'] }
  expect(toErrandOrder(formWithRequests, 9).remarks).toBe('买米,联系我,需要小票')
})

// Columns: what is missing, the message, and whether the fee can be requested. If several values
// are missing, one message wins: the weight in the last row, the delivery address before the
// description. The fee needs neither the description nor the delivery time.
test.each<[Partial<ErrandForm>, string | undefined, boolean]>([
  [{}, undefined, true],
  [{ description: '' }, '请填写备注', true],
  [{ deliveryTime: '' }, '请选择配送时间', true],
  [{ description: '', deliveryAddress: undefined }, '请选择收获地址', false],
  [{ pickupPlace: undefined, deliveryTime: '' }, '请选择配送时间', false],
  [
    { description: '', deliveryAddress: undefined, pickupPlace: undefined, deliveryTime: '', weight: '' },
    '请选择商品重量',
    false,
  ],
])('reports one missing value if an errand form contains %j', (missingValues, message, canLoadFee) => {
  // A key that is present but `undefined` also replaces the complete form's value.
  const form = { ...completeForm, ...missingValues }
  expect(findErrandFormError(form)).toBe(message)
  expect(Boolean(toErrandFeeParams(form))).toBe(canLoadFee)
})

test('shows only the fee for the current form, and no fee while it is loading', async () => {
  const replies: ((yuan: string) => void)[] = []
  // Holds each request open and keeps its resolver, so the test can answer in any order. Empty
  // data stands for a failure: code 0 with the message '太远了'.
  getMoney.mockImplementation(
    () => new Promise((resolve) => replies.push((data) => resolve({ code: data ? 1 : 0, msg: '太远了', data }))),
  )
  // Starts without a weight, so no fee is requested until the loop sets one and `replies[0]`
  // belongs to 6.
  const form = reactive<ErrandForm>({ ...completeForm, weight: '' })
  // The scope owns the composable's effects, as a component would.
  const fee = effectScope().run(() => useErrandFee(form))!
  for (const weight of [6, 7]) {
    form.weight = weight
    await flushPromises()
  }
  // Answers the newer request first. The late '6.00' belongs to the old weight and must not
  // replace '7.00'.
  replies[1]!('7.00')
  replies[0]!('6.00')
  await flushPromises()
  expect(fee.yuan).toBe('7.00')

  // The user has moved the address on the map, which doesn't change its ID.
  form.deliveryAddress = { id: 1, lat: 29.6 }
  await flushPromises()
  // The old fee goes as soon as the address changes, before the new reply is there.
  expect(fee.yuan).toBe('')
  // The app asks again, because the server may only be busy.
  for (const index of [2, 3]) {
    // `replies[3]` exists only once the failure of `replies[2]` has led to another request, so
    // each answer is flushed before the next.
    replies[index]!('')
    await flushPromises()
  }
  // Two failures in a row show one toast, not two.
  expect([fee.yuan, vi.mocked(toast).mock.calls]).toEqual(['', [['太远了']]])
})

test('reports the location of a rider on duty every five minutes until the rider goes off duty or logs out', async () => {
  // Has to come before the start, so that the interval is created on the fake clock.
  vi.useFakeTimers()
  getCoordinates.mockResolvedValue({ latitude: 29.5, longitude: 106.5 })
  const waitFiveMinutes = () => vi.advanceTimersByTimeAsync(300_000)
  startRiderLocationReports()
  // A second start must not add a second timer, or the first five minutes would bring two reports.
  startRiderLocationReports()
  expect(loop).not.toHaveBeenCalled()
  // The async variant also lets the awaited coordinates arrive before the calls are checked.
  await waitFiveMinutes()
  expect(loop.mock.calls).toEqual([[{ lat: 29.5, lng: 106.5 }]])
  stopRiderLocationReports()
  await waitFiveMinutes()
  startRiderLocationReports()
  // A change of user clears the restarted timer before it fires, so the total stays at the one
  // report from the first interval.
  $emit('userChanged', undefined)
  await waitFiveMinutes()
  expect(loop).toHaveBeenCalledOnce()
  vi.useRealTimers()
})
