import { getTotalInCentsRoundedDown, toYuan } from '../../src/common/money.ts'
import type { DoorAddress, DoorOrder } from '../../src/records/doorOrder.ts'
import { DoorState } from '../../src/records/doorState.ts'
import { OrderKind } from '../../src/records/orderKind.ts'
import { getPicturePath } from '../pictures/paths.ts'
import { hoursAgo, table, formatHoursAgo } from '../tables.ts'
import { findDoorProduct, findDoorSupplier, findDoorVariant, findShopIdOfBrand } from './doors.ts'

/**
 * A door order and the request that it started as. The API methods for requests and for orders each return a part of
 * this data.
 */
export interface StoredDoorOrder extends DoorOrder {
  /** Id of the order. */
  id: number
  /** Id of the request. Requests are numbered separately, so a request and an unrelated order can have the same id. */
  requestId: number
  /** Id of the user who placed the order. */
  buyer: number
  /** Id of the salesman, if a salesman placed the order for a consumer. */
  salesman?: number
  /** Id of the supplier's shop. */
  shop: number
  /** Id of the supplier's brand. */
  brand: number
  /** Whether the supplier has approved the request. */
  approved: boolean
  status: DoorState
  /** Unix time of the last status change. */
  statusSince: number
  /** The ordered products. `norm` is the variant's id, and `count` is the quantity. */
  lines: { norm: number; count: number; price: number; postage: number }[]
  address_data: DoorAddress
}

const orderTypeOffset = 29
/** Returns the `order_type` for a supplier's orders. Supplier types 1 to 7 have the order types 30 to 36. */
export const getOrderTypeForSupplier = (supplierType: number) => orderTypeOffset + supplierType

export const createDoorOrderLines = (quantities: [variantId: number, quantity: number][]): StoredDoorOrder['lines'] =>
  quantities.map(([variantId, quantity]) => {
    const { price, good_id } = findDoorVariant(variantId)!
    return { norm: variantId, count: quantity, price, postage: findDoorProduct(good_id)!.postage }
  })

/**
 * Calculates the price, deposit, final payment and shipping fee of a new order request. The supplier can change these
 * amounts when reviewing the request. `customDeposit` is the deposit in cents that a salesman has entered. Omit it if
 * the buyer placed the order.
 */
export function calculateDoorOrderAmounts(
  lines: StoredDoorOrder['lines'],
  paymentPeriod: number,
  customDeposit?: number,
) {
  const price = getTotalInCentsRoundedDown(lines.map((line) => [line.price, line.count]))
  const defaultDeposit = getTotalInCentsRoundedDown(
    lines.map(({ norm, count }) => [findDoorVariant(norm)!.start_num, count]),
  )
  const shippingFee = getTotalInCentsRoundedDown(lines.map(({ postage, count }) => [postage, count]))
  // Without a payment period, the buyer pays the full price at once.
  const deposit = paymentPeriod ? (customDeposit ?? defaultDeposit) : price
  const isSalesmanOrder = customDeposit !== undefined

  const amounts = {
    price: toYuan(price),
    deposit: toYuan(deposit),
    small_balance: toYuan(Math.max(0, price - deposit)),
    postage: isSalesmanOrder ? '0.00' : toYuan(shippingFee),
  }
  return {
    ...amounts,
    order_price: amounts.price,
    use_price: amounts.price,
    use_deposit: amounts.deposit,
    use_small_balance: amounts.small_balance,
    use_postage: amounts.postage,
  }
}

const xu = { nickname: '许木匠', phone: '13800000005', address: '青禾县石桥镇', detailed_address: '木器巷 3 号' }
const liang = { nickname: '梁永和', phone: '13800000023', address: '青禾县石桥镇', detailed_address: '物流园 2 号楼' }
const zhou = { nickname: '周德海', phone: '13800000002', address: '青禾县桑溪镇', detailed_address: '老槐树粮油铺' }
const lin = { nickname: '林小满', phone: '13800000001', address: '青禾县桑溪镇', detailed_address: '槐树街 12 号' }

/** Creates an order that the buyer placed `ageInHours` ago and that has reached `status` since then. */
export function createDoorOrder(
  id: number,
  brand: number,
  status: DoorState,
  ageInHours: number,
  quantities: [variantId: number, quantity: number][],
  otherValues: Partial<StoredDoorOrder> = {},
): StoredDoorOrder {
  const shop = findShopIdOfBrand(brand)!
  const { merchant_type, merchant_name, shippingAddresses } = findDoorSupplier(shop)!
  const lines = createDoorOrderLines(quantities)
  const getPaymentTime = (statusAfterPayment: DoorState) =>
    status >= statusAfterPayment ? hoursAgo(ageInHours - 1) : 0
  const finalPaymentTime = getPaymentTime(merchant_type === 2 ? DoorState.reservedSent : DoorState.finished)
  return {
    id,
    requestId: id + 2,
    buyer: 105,
    shop,
    brand,
    approved: status > DoorState.toReview,
    status,
    statusSince: hoursAgo(ageInHours),
    lines,
    merchant_message_id: shop,
    merchant_name,
    order_type: getOrderTypeForSupplier(merchant_type),
    order_number: `QHMM2026120108${id}`,
    is_merchant: 0,
    address_data: xu,
    credit_time: merchant_type === 1 ? 180 : 30,
    ...calculateDoorOrderAmounts(lines, 30),
    create_time: hoursAgo(ageInHours),
    create_at: formatHoursAgo(ageInHours),
    deposit_time: getPaymentTime(DoorState.depositPaid),
    small_balance_time: finalPaymentTime,
    postage_time: finalPaymentTime,
    postage_time_up: hoursAgo(ageInHours - 24 * 30),
    order_pay_way: status > DoorState.depositDue ? '余额' : '',
    order_message: '',
    order_message_img: [],
    jiu: 0,
    repair_status: 0,
    is_discuss: 0,
    merchant_address: status ? shippingAddresses[0] : '',
    merchant_check_img: status ? getPicturePath('memo', 'sand') : '',
    wuliu_img: status > DoorState.depositPaid ? getPicturePath('delivery-truck', 'blue') : '',
    ...otherValues,
  }
}

/**
 * Returns a time more than a century from now. The simulation never changes the status of an order with this
 * `statusSince`.
 */
function getTimeInFarFuture() {
  const hoursFromNow = 1_000_000
  return hoursAgo(-hoursFromNow)
}

export const doorOrders = table('doorDeals', (): StoredDoorOrder[] => [
  createDoorOrder(91001, 3446, DoorState.toReview, 2, [[55010, 4]], {
    buyer: 123,
    address_data: liang,
    order_message: '门套要加厚',
  }),
  createDoorOrder(91002, 3447, DoorState.depositDue, 5, [[55110, 3]]),
  createDoorOrder(91018, 3448, DoorState.toReview, 1, [[55211, 12]], {
    order_message: '要和上次一样的拉丝银',
    statusSince: getTimeInFarFuture(),
  }),
  createDoorOrder(
    91003,
    3448,
    DoorState.depositPaid,
    26,
    [
      [55210, 20],
      [55220, 40],
    ],
    { statusSince: getTimeInFarFuture() },
  ),
  createDoorOrder(91004, 3447, DoorState.depositPaid, 30, [[55110, 6]], { statusSince: getTimeInFarFuture() }),
  createDoorOrder(91005, 3448, DoorState.sent, 52, [[55211, 30]], { jiu: 1 }),
  createDoorOrder(91006, 3447, DoorState.restDue, 80, [[55120, 1]], { repair_status: 3 }),
  createDoorOrder(91007, 3447, DoorState.reservedSent, 100, [[55110, 2]], { repair_status: 1 }),
  createDoorOrder(91008, 3448, DoorState.restDue, 140, [[55210, 12]], { repair_status: 1 }),
  createDoorOrder(91009, 3448, DoorState.finished, 300, [[55220, 60]], { repair_status: 2 }),
  createDoorOrder(91010, 3447, DoorState.finished, 700, [[55120, 1]], { is_discuss: 1, repair_status: 2 }),
  createDoorOrder(91011, 3446, DoorState.depositDue, 3, [[55020, 10]], { buyer: 123, address_data: liang }),
  createDoorOrder(91012, 3446, DoorState.restDue, 200, [[55011, 8]], {
    buyer: 123,
    address_data: liang,
    repair_status: 1,
  }),
  createDoorOrder(91013, 3446, DoorState.depositDue, 4, [[55030, 1]], {
    buyer: 122,
    salesman: 122,
    is_merchant: 1,
    order_type: OrderKind.doorsBySalesman,
    address_data: lin,
    postage: '0.00',
  }),
  createDoorOrder(91014, 3446, DoorState.sent, 60, [[55020, 3]], {
    buyer: 122,
    salesman: 122,
    is_merchant: 1,
    order_type: OrderKind.doorsBySalesman,
    address_data: lin,
    postage: '0.00',
  }),
  // These two orders are recent enough to count towards the factory's income today.
  createDoorOrder(91017, 3446, DoorState.depositPaid, 9, [[55021, 6]], {
    buyer: 102,
    address_data: zhou,
    statusSince: getTimeInFarFuture(),
  }),
  createDoorOrder(91016, 3446, DoorState.finished, 20, [[55030, 2]], {
    buyer: 102,
    address_data: zhou,
    repair_status: 2,
  }),
])
