import { BeefOrderStatus, type BeefOrder, type BeefOrderLine } from '../../../src/areas/farm/beefOrders/beefOrder.ts'
import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { animals } from '../../data/farm.ts'
import type { Person } from '../../data/people.ts'
import { beefOrderKind, registerOrderKind, getPaymentMethodName } from '../../pay.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { hoursAgo, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'

/** A beef order, including the fields that the server doesn't send to the app. */
interface StoredBeefOrder extends BeefOrder {
  id: number
  /** ID of the customer. */
  user_id: number
  status: number
  /** Unix time, in seconds, at which the farm sends the order. Set when the customer pays. */
  sendAt?: number
  review?: { stars: number; content: string }
}

const sellingFarmId = 13
/** How long the farm takes to send a paid order. */
const packingTimeInSeconds = 5

/** Creates an order line for a product without variants. */
const createBeefOrderLine = (good_name: string, drawing: string, price: string, good_num: number): BeefOrderLine => ({
  good_name,
  good_img: getPicturePath(drawing, 'red'),
  price,
  good_num,
  specification_id: '',
})
const shank = createBeefOrderLine('牛腱子 500克', 'cut-of-meat', '46.00', 2)
const brisket = createBeefOrderLine('牛腩 1公斤', 'meat-on-bone', '72.00', 1)
const steak = { ...createBeefOrderLine('雪花牛排', 'cut-of-meat', '128.00', 3), specification_id: { price: '128.00' } }
const halfCow = createBeefOrderLine('半头牛，分割好', 'cow', '5000.00', 1)

/** Creates the fields that an order gets when the farm sends it: its tracking number and the animal's chip number. */
function createDeliveryFields(orderId: number) {
  const trackingNumber = `SF26${String(orderId).padStart(8, '0')}`
  // In the sample data, all beef comes from the first animal that was sold.
  const soldAnimal = animals.find((animal) => animal.toInfo)
  return { wuliu_num: trackingNumber, xinpian_num: soldAnimal?.xinpian_num ?? '' }
}

type SampleOrder = Partial<StoredBeefOrder> & {
  id: number
  status: number
  order_price: string
  order_detail: BeefOrderLine[]
  ageInHours: number
}
function createSampleOrder({ ageInHours, ...order }: SampleOrder): StoredBeefOrder {
  const { paid, sent, completed } = BeefOrderStatus
  const isPaid = [paid, sent, completed].some((status) => status === order.status)
  const isSent = order.status === sent || order.status === completed
  const deliveryFields = isSent ? createDeliveryFields(order.id) : { wuliu_num: '', xinpian_num: '' }
  const hoursFromOrderToPayment = 0.2
  return {
    user_id: 101,
    order_type: OrderKind.beef,
    order_number: `NR2612${order.id}`,
    create_at: formatHoursAgo(ageInHours),
    merinfo: { merchant_abbreviation_name: '吴家牛场' },
    third_coupon_info: null,
    pay_time: isPaid ? formatHoursAgo(ageInHours - hoursFromOrderToPayment) : '',
    order_pay_way: isPaid ? '微信' : '',
    ...deliveryFields,
    ...order,
  }
}

const orders = table('beefOrders', (): StoredBeefOrder[] => [
  createSampleOrder({
    id: 880101,
    status: BeefOrderStatus.unpaid,
    ageInHours: 2,
    order_price: '164.00',
    order_detail: [shank, brisket],
  }),
  createSampleOrder({
    id: 880102,
    status: BeefOrderStatus.unpaid,
    ageInHours: 5,
    order_price: '5000.00',
    order_detail: [halfCow],
  }),
  createSampleOrder({
    id: 880103,
    status: BeefOrderStatus.paid,
    ageInHours: 20,
    order_price: '384.00',
    order_detail: [steak],
    // Two days from now. Until then, the order stays paid but unsent.
    sendAt: hoursAgo(-48),
  }),
  createSampleOrder({
    id: 880104,
    status: BeefOrderStatus.sent,
    ageInHours: 50,
    order_price: '92.00',
    order_detail: [shank],
    third_coupon_info: { id: 66120418, coupon_money: '50.00' },
  }),
  createSampleOrder({
    id: 880105,
    status: BeefOrderStatus.completed,
    ageInHours: 300,
    order_price: '72.00',
    order_detail: [brisket],
  }),
  createSampleOrder({
    id: 880106,
    status: BeefOrderStatus.cancelled,
    ageInHours: 420,
    order_price: '128.00',
    order_detail: [{ ...steak, good_num: 1 }],
  }),
])

/** Order statuses that match each filter of the order list. Filter 0 is missing, because it matches all orders. */
const statusesByFilter: Record<number, number[]> = {
  1: [BeefOrderStatus.unpaid],
  2: [BeefOrderStatus.paid, BeefOrderStatus.sent],
  3: [BeefOrderStatus.completed],
  4: [BeefOrderStatus.cancelled],
}

/** Marks paid orders as sent once the farm has had time to pack them. */
function markPackedOrdersAsSent() {
  for (const order of orders) {
    const isReadyToSend = order.status === BeefOrderStatus.paid && (order.sendAt ?? 0) <= nowInSeconds()
    if (isReadyToSend) Object.assign(order, { status: BeefOrderStatus.sent, ...createDeliveryFields(order.id) })
  }
}
/** Finds a customer's order. First marks packed orders as sent, so that the order's status is up to date. */
function findCustomerOrder(orderId: unknown, customer: Person) {
  markPackedOrdersAsSent()
  return orders.find((order) => order.id === Number(orderId) && order.user_id === customer.id)
}
/** Removes the fields that the server doesn't send to the app. */
const removeInternalOrderFields = ({ user_id, sendAt, review, ...order }: StoredBeefOrder): BeefOrder => order

registerOrderKind(beefOrderKind, {
  getPriceOrError({ orderid }, me) {
    const order = findCustomerOrder(orderid, me)
    return order?.status === BeefOrderStatus.unpaid ? toCents(order.order_price) : '订单不用付款'
  },
  onPaid(fields, me) {
    const order = findCustomerOrder(fields.orderid, me)!
    Object.assign(order, {
      status: BeefOrderStatus.paid,
      sendAt: nowInSeconds() + packingTimeInSeconds,
      pay_time: formatTime(nowInSeconds()),
      order_pay_way: getPaymentMethodName({ fields }),
    })
    return order.id
  },
  getShopId: () => sellingFarmId,
})

const createOrderNotFoundReply = () => refuse('没有找到订单')

/** API methods for customers who order beef from a cattle farm. */
export const beefOrderArea: Area = {
  cattel: {
    niuRouOrder: requireLogin(({ page, type }, { me }) => {
      markPackedOrdersAsSent()
      const filter = Number(type)
      const matchesFilter = ({ status }: StoredBeefOrder) => !filter || statusesByFilter[filter]?.includes(status)
      const matchingOrders = orders.filter((order) => order.user_id === me.id && matchesFilter(order))
      return ok(paginate(matchingOrders, page).map(removeInternalOrderFields))
    }),
    orderDetail: requireLogin(({ id }, { me }) => {
      const order = findCustomerOrder(id, me)
      return order ? ok(removeInternalOrderFields(order)) : createOrderNotFoundReply()
    }),
    changeStatus: requireLogin((fields, { me }) => {
      const order = findCustomerOrder(fields.id, me)
      if (!order) return createOrderNotFoundReply()
      const newStatus = Number(fields.status)
      // Customers can only cancel unpaid orders, and can only confirm the delivery of orders that were sent.
      const requiredStatus = {
        [BeefOrderStatus.cancelled]: BeefOrderStatus.unpaid,
        [BeefOrderStatus.completed]: BeefOrderStatus.sent,
      }[newStatus]
      if (order.status !== requiredStatus) return refuse('订单状态已经变了，请刷新')
      order.status = newStatus
      return ok()
    }),
    discuss: requireLogin(({ id, content, discuss_start }, { me }) => {
      const order = findCustomerOrder(id, me)
      if (order?.status !== BeefOrderStatus.completed) return refuse('这个订单不能评价')
      if (order.review) return refuse('已经评价过了')
      const stars = Number(discuss_start)
      const isValidRating = stars >= 1 && stars <= 5
      if (!isValidRating || !content) return refuse('请写下评价')
      order.review = { stars, content: String(content) }
      return ok(null, '评价成功')
    }),
  },
}
