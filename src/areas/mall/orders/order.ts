import { mallSums } from '@/areas/mall/home/goods'
import type { CartCoupon, MallGoodsLine } from '@/records/mall'
import { toText } from '@/common/coerce'
import { toCents, toYuan } from '@/common/money'
import { OrderKind } from '@/records/orderKind'
import type { AddressRecord } from '@/records/place'
import type { PlatformCoupon } from '@/records/coupon'
import { isSupplied, wantedOf } from './suppliers'

/** What an order consists of; `supplied` is the suppliers' freight in cents. */
export interface MallOrder {
  lines: MallGoodsLine[]
  supplied: number
  coupon?: PlatformCoupon
  card?: PlatformCoupon
  cartCoupons?: CartCoupon[]
}

/** What an order costs and what comes off, in cents. The server works out the charge itself. */
export function orderAmounts({ lines, supplied, coupon, card, cartCoupons = [] }: MallOrder) {
  const { goods, saving, freight: own, allowance } = mallSums(lines)
  const freight = own + supplied
  const sum = (amounts: unknown[]) => amounts.reduce<number>((total, one) => total + toCents(one as string), 0)
  const bought = lines.filter((line) => line.single_coupon).map((line) => line.single_coupon_money)
  /** Of coupons for just one goods: those that a line brought, else those found for the cart. */
  const single = sum(bought) || sum(cartCoupons.map((one) => one.coupon_money))
  /** What a pickup card may still pay. */
  const rest = goods + freight - saving - toCents(coupon?.coupon_money)
  const due = Math.max(0, rest - single - toCents(card?.coupon_money))
  return { goods, freight, saving, allowance, single, rest, due }
}

interface Buyer {
  id?: number
  address: AddressRecord
  /** Who shared the goods with him. */
  sharer?: string
  resale: boolean
}

/** The fields that a mall order is paid with. */
export function orderFields(order: MallOrder, { id, address, sharer, resale }: Buyer) {
  const { lines, coupon, card, cartCoupons = [] } = order
  const { goods, freight, single } = orderAmounts(order)
  const money = toYuan(goods + freight)
  const [province, city, county] = toText(address.address).split('/')
  const merchants = lines.map((line) => line.merchant_id).filter(Boolean)
  const bought = lines.find((line) => line.single_coupon)?.single_coupon
  return {
    total_money: money,
    money,
    user_id: id,
    address_id: address.id,
    order_type: OrderKind.mall,
    third_address: {
      consignee: address.nickname,
      phone: address.phone,
      province: address.province ?? province,
      city: address.city ?? city,
      area: address.county ?? county,
      street: address.address,
      description: address.detailed_address,
    },
    goods: lines,
    spu: wantedOf(lines),
    transport: freight / 100,
    goods_type: lines.some(isSupplied) ? 1 : 2,
    pay_mode: 'app',
    ...(sharer && { share_user_id: sharer }),
    ...(coupon && { user_coupon_id: coupon.id }),
    ...(card && { user_third_coupon_id: card.id }),
    ...(resale && { is_sell: 1 }),
    ...(single && { single_coupon: bought ? [bought] : cartCoupons.map((one) => one.id) }),
    ...(merchants.length && { merchant_id: merchants.join(',') }),
  }
}
