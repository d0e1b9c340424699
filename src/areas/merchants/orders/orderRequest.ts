import type { PricedOrderLine, PriceType } from '@/areas/merchants/shops/productPrices'
import { parseChinaTimeToSeconds } from '@/common/chinaTime'
import { toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import { OrderKind } from '@/records/orderKind'

/** Category id of canteens for elderly people. */
const canteenCategoryId = 344

/** Determines from the order page's URL parameters whether the user orders a coupon, a canteen meal or products. */
export function getOrderKindFromQuery(query: { coupon_id?: string; classify_two?: Numeric }) {
  if (query.coupon_id) return OrderKind.coupon
  const isCanteen = Number(query.classify_two) === canteenCategoryId
  return isCanteen ? OrderKind.meal : OrderKind.goods
}

/** How the buyer receives an order. The server uses the same values. */
export const DeliveryMode = { delivery: '1', pickup: '2' } as const
export type DeliveryMode = (typeof DeliveryMode)[keyof typeof DeliveryMode]
type DeliveryOption = [mode: DeliveryMode, label: string]
const productDeliveryLabels = { [DeliveryMode.delivery]: '邮寄', [DeliveryMode.pickup]: '到店' }

/**
 * Returns the delivery modes that the buyer can choose from. The first one is the default. `takeGoods` contains a digit
 * for each mode that the shop offers: "21" means pickup or delivery.
 */
export function getDeliveryOptions(kind: OrderKind, takeGoods?: Numeric): DeliveryOption[] {
  if (kind === OrderKind.coupon) return [[DeliveryMode.pickup, '到店']]
  if (kind === OrderKind.meal) {
    return [
      [DeliveryMode.delivery, '配送'],
      [DeliveryMode.pickup, '到店'],
    ]
  }
  const offeredModes = String(takeGoods ?? '').match(/[12]/g) ?? [DeliveryMode.delivery]
  const uniqueModes = [...new Set(offeredModes)] as DeliveryMode[]
  return uniqueModes.map((mode) => [mode, productDeliveryLabels[mode]])
}

/** Everything that the buyer has chosen on the order page. */
export interface OrderDraft {
  order_type: ReturnType<typeof getOrderKindFromQuery>
  deliveryMode: DeliveryMode
  lines: PricedOrderLine[]
  priceType: PriceType
  /** Price of the order after coupons. */
  totalAfterCouponsInCents: number
  coupon_id?: string
  address_id?: number
  /** When the buyer wants to eat in the canteen, such as "2026-03-05 11:30". */
  canteenTime?: string
}

/**
 * Converts order lines to the products in an order request. The server expects the unit price of each product. In a
 * flash sale order, which contains a single product, it expects the total after coupons instead.
 */
export const toOrderedProductParams = ({
  lines,
  priceType,
  totalAfterCouponsInCents,
}: Pick<OrderDraft, 'lines' | 'priceType' | 'totalAfterCouponsInCents'>) =>
  lines.map(({ id, norm_id, num, cents }) => ({
    id,
    norm_id: Number(norm_id) ? norm_id : '',
    num,
    money: toYuan(priceType === 'flash' ? totalAfterCouponsInCents : cents),
  }))

/** Returns the order's request params, or an error message if the buyer has to change something first. */
export function createOrderParamsOrError(draft: OrderDraft) {
  const { order_type, coupon_id, address_id } = draft
  if (order_type === OrderKind.coupon) return { order_type, coupon_id }
  if (order_type === OrderKind.meal) return createMealOrderParamsOrError(draft)
  return { order_type, address_id, goods_message: toOrderedProductParams(draft), canteen_time: '' }
}

/** Canteens only accept orders for lunch, from 11:00 to 12:59. */
export const lunchHours = { first: 11, last: 12 }

function createMealOrderParamsOrError(draft: OrderDraft) {
  const { deliveryMode, address_id, canteenTime = '' } = draft
  // Read the hour from the text, because it is the time at the canteen, not on the phone.
  const [day, time = ''] = canteenTime.split(' ')
  const hour = Number(time.slice(0, 2))
  const isDuringLunch = hour >= lunchHours.first && hour <= lunchHours.last
  if (!isDuringLunch) return '预约时间请选择在11~12点之间'
  // The form may have stayed open since the buyer chose the time.
  const lunchEndInSeconds = parseChinaTimeToSeconds(`${day} ${lunchHours.last + 1}:00`)
  if (Date.now() >= lunchEndInSeconds * 1000) return '预约时间已过，请重新选择'

  const isDelivery = deliveryMode === DeliveryMode.delivery
  if (isDelivery && !address_id) return '请添加配送地址'
  return {
    order_type: OrderKind.meal,
    canteen_time: String(parseChinaTimeToSeconds(canteenTime)),
    goods_message: toOrderedProductParams(draft),
    ...(isDelivery && { address_id }),
  }
}
