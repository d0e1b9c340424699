/*
 * Checks the rules for door orders with plain order objects and compares the results with literal
 * labels, amounts and status numbers. Most cases start from one unpaid sample order and change
 * only the fields that matter, so each expected value can be traced to its inputs. The order types
 * and statuses are written as numbers, so renumbering them in the app makes these tests fail. One
 * large table covers status labels and buttons together, and the later tests cover single
 * functions.
 */
import { afterEach, expect, test } from 'vitest'
import { storage } from '@/common/storage'
import type { DoorOrder } from '@/records/doorOrder'
import {
  findStatusAfterDelivery,
  getAmountDue,
  doorOrderActionLabels,
  getDoorOrderActions,
  getDoorOrderStatus,
  getDoorOrderTabs,
  isPaymentDue,
  doorPayments,
  type DoorOrderView,
} from './orders'
import { getDoorOrderType, getPurchaseTypeLabel, getOrderSupplierType } from './suppliers'

// Whatever a test leaves in `localStorage` would otherwise still be there for the next one.
afterEach(() => localStorage.clear())

/** Values of `order_type`. */
const [onCredit, reserved, bySalesman, otherType] = [30, 31, 32, 33]

/**
 * Nothing is paid by default: a payment time of 0 counts as unpaid. Amounts are strings here,
 * while some cases override them with numbers, so both forms are covered. `otherValues` comes last
 * in order to replace the defaults.
 */
const createOrder = (order_type: number, status: number, otherValues: DoorOrder = {}): DoorOrder => ({
  order_type,
  status,
  deposit: '300',
  small_balance: '700',
  postage: '20.5',
  deposit_time: 0,
  small_balance_time: 0,
  postage_time: 0,
  repair_status: 0,
  is_discuss: 0,
  ...otherValues,
})
/**
 * The shipping fee stays unpaid here, so an order at status 6 still offers to pay it and can't be
 * reviewed yet.
 */
const finalPaymentMade = { small_balance_time: 1700000000 }
const allPaid = { ...finalPaymentMade, postage_time: 1700000000 }

// A row without a context uses tab 0 and no access to the repair service. The tab matters: a
// credit order at status 3 offers the final payment in tab 0, but not in tab 3. On the order page,
// tab 0 hides that button and tab 99 shows it.
test.each<
  [DoorOrderView, DoorOrder, label: string, actions: string, context?: { tab?: number; canBookRepair?: boolean }]
>([
  ['list', createOrder(onCredit, 1), '待付订金', '付订金'],
  ['list', createOrder(onCredit, 2), '待发货', ''],
  ['list', createOrder(reserved, 2), '备货中', ''],
  ['list', createOrder(onCredit, 3), '待收货', '付尾款 确认收货'],
  ['list', createOrder(onCredit, 3), '待收货', '确认收货', { tab: 3 }],
  ['list', createOrder(bySalesman, 3), '待收货', '付尾款 确认收货 维修服务'],
  [
    'list',
    createOrder(bySalesman, 3, { repair_status: 1 }),
    '待收货',
    '付尾款 确认收货 维修中',
    { canBookRepair: true },
  ],
  ['list', createOrder(reserved, 3), '', ''],
  ['list', createOrder(onCredit, 4), '待付尾款', '付尾款'],
  ['list', createOrder(reserved, 4), '（已备货）待付尾款', '付尾款'],
  [
    'list',
    createOrder(reserved, 5, finalPaymentMade),
    '待收货',
    '付运费 已付尾款 确认收货 维修服务',
    { canBookRepair: true },
  ],
  ['list', createOrder(reserved, 5, { repair_status: '2' }), '待收货', '确认收货 维修完成', { canBookRepair: true }],
  ['list', createOrder(onCredit, 5), '', ''],
  ['list', createOrder(onCredit, 6, finalPaymentMade), '待评价', '付运费 已付尾款'],
  ['list', createOrder(onCredit, 4, { small_balance: '0' }), '待付尾款', '付运费'],
  ['list', createOrder(onCredit, 6, allPaid), '待评价', '去评价'],
  ['list', createOrder(onCredit, 6, { ...allPaid, is_discuss: 1 }), '已完成', ''],
  ['list', createOrder(otherType, 3), '', ''],
  ['list', createOrder(onCredit, 7), '', ''],

  ['detail', createOrder(onCredit, 1, { deposit_time: 1700000000 }), '已付订金', ''],
  ['detail', createOrder(onCredit, 3), '待收货', '确认收货 维修服务'],
  ['detail', createOrder(reserved, 4), '待付尾款', ''],
  ['detail', createOrder(reserved, 4), '待付尾款', '付尾款', { tab: 99 }],

  ['factory', createOrder(onCredit, 1), '待付定金', '付订金'],
  ['factory', createOrder(onCredit, 3), '待收货', '确认收货 退货/退款'],
  ['factory', createOrder(onCredit, 4), '待付款', '付尾款 付运费'],
  ['factory', createOrder(onCredit, 5, finalPaymentMade), '待评价', '已付尾款 付运费'],
  ['factory', createOrder(onCredit, 4), '待付款', '付尾款 付运费', { tab: 4 }],
  ['factory', createOrder(bySalesman, 3), '待收货', '确认收货 退货/退款'],
  ['factory', createOrder(reserved, 4, { postage: 0 }), '待付款', '付尾款 无运费'],
  ['factory', createOrder(reserved, 5), '待收货', '确认收货 退货/退款'],
  ['factory', createOrder(reserved, 6, allPaid), '待评价', '去评价'],
  ['factory', createOrder(onCredit, 8), '已退款/退货', ''],
])('shows the right status and buttons in the view "%s" for %o', (view, order, label, actions, context) => {
  const actionLabels = getDoorOrderActions(order, view, context).map((action) => doorOrderActionLabels[action])
  // Joining the labels also checks their sequence, and an empty string means that there are no
  // buttons. Dealers see "付运费 已付尾款", whereas the factory view has these two the other way round.
  expect([getDoorOrderStatus(order, view).label, actionLabels.join(' ')]).toEqual([label, actions])
})

test('an order’s status after the delivery depends on when the buyer pays', () => {
  const orders = [
    createOrder(onCredit, 3),
    createOrder(bySalesman, 3),
    createOrder(reserved, 5),
    createOrder(reserved, 3),
    createOrder(otherType, 3),
  ]
  // Credit and salesman orders go from 3 to 4, because the final payment follows the delivery.
  // Reserved doors go from 5 to 6. A reserved order at status 3 or an unknown order type matches
  // neither rule.
  expect(orders.map(findStatusAfterDelivery)).toEqual([4, 4, 6, undefined, undefined])
})

test('calculates the amount of each payment', () => {
  // The deposit, price and requested deposit all differ, so reading the wrong field changes the
  // result.
  const order = createOrder(onCredit, 4, { credit_time: 30, price: 1000, use_deposit: 310 })
  const asDealer = { isDealer: true }
  // Single amounts come back exactly as stored, such as '20.5'. Sums for dealers are formatted
  // with two decimals: 700 + 20.5 gives '720.50', and once the shipping fee is paid, '700.00' is
  // left.
  expect([
    getAmountDue(order, doorPayments.deposit),
    getAmountDue({ ...order, credit_time: 0 }, doorPayments.deposit),
    getAmountDue(order, doorPayments.deposit, { stage: 'request' }),
    getAmountDue(order, doorPayments.finalPayment),
    getAmountDue(order, doorPayments.finalPayment, asDealer),
    getAmountDue({ ...order, postage_time: 1 }, doorPayments.finalPayment, asDealer),
    getAmountDue(order, doorPayments.shippingFee),
  ]).toEqual(['300', 1000, 310, '700', '720.50', '700.00', '20.5'])
})

test('asks for each payment only once', () => {
  const getDuePayments = (order: DoorOrder) => {
    // The names appear in the expected arrays in the sequence of these properties.
    const duePayments = {
      deposit: isPaymentDue(order, doorPayments.deposit),
      rest: isPaymentDue(order, doorPayments.finalPayment),
      restForDealer: isPaymentDue(order, doorPayments.finalPayment, { isDealer: true }),
      freight: isPaymentDue(order, doorPayments.shippingFee),
    }
    return Object.entries(duePayments)
      .filter(([, isDue]) => isDue)
      .map(([payment]) => payment)
  }
  expect(getDuePayments(createOrder(onCredit, 1))).toEqual(['deposit'])
  expect(getDuePayments(createOrder(onCredit, 1, { deposit_time: 1 }))).toEqual([])
  expect(getDuePayments(createOrder(onCredit, 2))).toEqual([])
  expect(getDuePayments(createOrder(onCredit, 3))).toEqual(['rest', 'restForDealer', 'freight'])
  // Once the final payment is made, dealers don't owe it again for the sake of the shipping fee,
  // which is then due on its own.
  expect(getDuePayments(createOrder(onCredit, 6, finalPaymentMade))).toEqual(['freight'])
  expect(getDuePayments(createOrder(onCredit, 6, allPaid))).toEqual([])
  // Status 7 lies outside the range from 3 to 6 in which these payments can be due, although
  // nothing has been paid.
  expect(getDuePayments(createOrder(onCredit, 7))).toEqual([])
})

test('the purchase type depends on the order’s supplier, not on the store that the user visited last', () => {
  // This stored type must not affect the first order, which still has to get '赊账'.
  storage.set('merchant_type', 2)
  const orders = [createOrder(onCredit, 1), createOrder(bySalesman, 1), {}]
  expect(orders.map((order) => getPurchaseTypeLabel(getOrderSupplierType(order)))).toEqual(['赊账', '预定', '预定'])
  // Type 8 and a missing type both fall back to 30, and the string '2' works like a number.
  expect([1, '2', 7, 8, undefined].map(getDoorOrderType)).toEqual([30, 31, 36, 30, 30])
})

test('the order of the tabs depends on how the supplier sells', () => {
  const getTabs = (supplierType?: number, view?: DoorOrderView) =>
    getDoorOrderTabs(supplierType, view).map(({ text, status }) => `${text}${status}`)
  expect(getTabs(2).slice(1, 6)).toEqual(['预定233', '待付订金1', '已付订金2', '待付尾款4', '待收货3'])
  expect(getTabs(3).slice(4, 6)).toEqual(['待付尾款4', '待收货3'])
  // Without a supplier type, the tabs are those for buying on credit, so delivery comes before
  // payment. With type 3, the factory view puts payment first, as the dealers' list does.
  expect(getTabs(undefined, 'factory').slice(4)).toEqual(['待收货3', '待付款4', '待评价99', '已完成6', '退货/退款7'])
  expect(getTabs(3, 'factory').slice(4, 6)).toEqual(['待付款4', '待收货3'])
})
