import type { Numeric } from '@/common/numeric'
import type { ConfirmGoodsLine, Offer } from '@/areas/merchants/shops/goods'
import { toYuan } from '@/common/money'
import { OrderKind } from '@/records/orderKind'

/** Canteens for the old. */
const canteens = 344

export const kindOf = ({ coupon_id, classify_two }: { coupon_id?: string; classify_two?: string }): OrderKind => {
  if (coupon_id) return OrderKind.coupon
  return Number(classify_two) === canteens ? OrderKind.meal : OrderKind.goods
}

export type DeliveryMode = '1' | '2'
const modeNames = { 1: '邮寄', 2: '到店' }

/** How an order can reach its buyer, the usual way first. A shop says it with a digit for each. */
export function deliveryModes(kind: OrderKind, takeGoods?: Numeric): [mode: DeliveryMode, name: string][] {
  if (kind === OrderKind.coupon) return [['2', '到店']]
  if (kind === OrderKind.meal) {
    return [
      ['1', '配送'],
      ['2', '到店'],
    ]
  }
  const digits = [...new Set(String(takeGoods ?? '').match(/[12]/g) ?? ['1'])] as DeliveryMode[]
  return digits.map((mode) => [mode, modeNames[mode]])
}

/** All that the buyer has decided. */
export interface Draft {
  order_type: OrderKind
  mode: DeliveryMode
  lines: ConfirmGoodsLine[]
  offer: Offer
  /** After coupons, in cents. */
  reduced: number
  coupon_id?: string
  address_id?: number
  /** When he comes to the canteen: "2026-03-05 11:30". */
  booked?: string
}

/** One line as the server prices it. The price of a flash sale has the coupons taken off. */
export const orderGoods = ({ lines, offer, reduced }: Pick<Draft, 'lines' | 'offer' | 'reduced'>) =>
  lines.map(({ id, norm_id, num, cents }) => ({
    id,
    norm_id: Number(norm_id) ? norm_id : '',
    num,
    money: toYuan(offer === 'flash' ? reduced : cents),
  }))

/** What an order says of its kind, or why it can't be placed. */
export function orderOf(draft: Draft): string | { order_type: OrderKind; [field: string]: unknown } {
  const { order_type, mode, coupon_id, address_id, booked = '' } = draft
  if (order_type === OrderKind.coupon) return { order_type, coupon_id }
  const goods_message = orderGoods(draft)
  if (order_type === OrderKind.goods) return { order_type, address_id, goods_message, canteen_time: '' }

  const time = new Date(`${booked.replaceAll('-', '/')}:00`)
  if (![11, 12].includes(time.getHours())) return '预约时间请选择在11~12点之间'
  if (mode === '1' && !address_id) return '请添加配送地址'
  return {
    order_type,
    canteen_time: String(Math.floor(time.getTime() / 1000)),
    goods_message,
    ...(mode === '1' && { address_id }),
  }
}
