import type { Numeric } from '@/common/numeric'
import type { PricedOrderLine, PriceType } from '@/areas/merchants/shops/productPrices'
import { toYuan } from '@/common/money'
import { OrderKind } from '@/records/orderKind'

/** Id of the product category for canteens for elderly people. */
const canteenCategoryId = 344

/** Returns the kind of order that a page's URL parameters describe: a coupon, a canteen meal or products. */
export function getOrderKind({ coupon_id, classify_two }: { coupon_id?: string; classify_two?: string }): OrderKind {
  if (coupon_id) return OrderKind.coupon
  return Number(classify_two) === canteenCategoryId ? OrderKind.meal : OrderKind.goods
}

/** How the buyer receives an order. 1: delivery, 2: pickup in the shop. */
export type DeliveryMode = '1' | '2'
type DeliveryOption = [mode: DeliveryMode, label: string]
const productDeliveryLabels = { 1: '邮寄', 2: '到店' }

/**
 * Returns the delivery modes that the buyer can choose from. The first one is the default. `takeGoods` contains one
 * digit for each mode that the shop offers, such as "21".
 */
export function getDeliveryOptions(kind: OrderKind, takeGoods?: Numeric): DeliveryOption[] {
  if (kind === OrderKind.coupon) return [['2', '到店']]
  if (kind === OrderKind.meal) {
    return [
      ['1', '配送'],
      ['2', '到店'],
    ]
  }
  const offeredModes = String(takeGoods ?? '').match(/[12]/g) ?? ['1']
  const uniqueModes = [...new Set(offeredModes)] as DeliveryMode[]
  return uniqueModes.map((mode) => [mode, productDeliveryLabels[mode]])
}

/** Everything that the buyer has chosen on the order page. */
export interface OrderDraft {
  order_type: OrderKind
  deliveryMode: DeliveryMode
  lines: PricedOrderLine[]
  priceType: PriceType
  /** Price after coupons, in cents. */
  totalAfterCouponsInCents: number
  coupon_id?: string
  address_id?: number
  /** Time at which the buyer will eat in the canteen, such as "2026-03-05 11:30". */
  canteenTime?: string
}

/**
 * Converts order lines to request fields. A flash sale order contains a single product, and the server expects its
 * price after coupons.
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

type OrderParams = { order_type: OrderKind; [field: string]: unknown }

/** Returns the request fields for an order, or an error message if the buyer has to change something first. */
export function createOrderParamsOrError(draft: OrderDraft): OrderParams | string {
  const { order_type, coupon_id, address_id } = draft
  if (order_type === OrderKind.coupon) return { order_type, coupon_id }
  if (order_type === OrderKind.meal) return createMealOrderParamsOrError(draft)
  return { order_type, address_id, goods_message: toOrderedProductParams(draft), canteen_time: '' }
}

function createMealOrderParamsOrError(draft: OrderDraft): OrderParams | string {
  const { order_type, deliveryMode, address_id, canteenTime = '' } = draft
  // iPhones can't parse a date with "-" if it includes a time.
  const date = new Date(`${canteenTime.replaceAll('-', '/')}:00`)
  const isDuringLunch = canteenTime !== '' && [11, 12].includes(date.getHours())
  if (!isDuringLunch) return '预约时间请选择在11~12点之间'

  const isDelivery = deliveryMode === '1'
  if (isDelivery && !address_id) return '请添加配送地址'
  return {
    order_type,
    canteen_time: String(Math.floor(date.getTime() / 1000)),
    goods_message: toOrderedProductParams(draft),
    ...(isDelivery && { address_id }),
  }
}
