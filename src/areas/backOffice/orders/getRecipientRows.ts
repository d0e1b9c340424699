import { formatAddress } from '@/common/formatAddress'
import { getCodeLabel } from '@/common/labels'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { Order } from '@/records/order'
import { OrderKind } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'
import type { AddressRecord } from '@/records/place'

const productlessOrderLabels = {
  [OrderKind.coupon]: '优惠券',
  [OrderKind.schoolCard]: '学校充值',
  [OrderKind.schoolFee]: '缴费',
  [OrderKind.homestay]: '田园民宿',
}

/** Returns the title of an order without products, such as a coupon or a school fee. Returns '' for other orders. */
export function getProductlessOrderTitle(order: Order) {
  const label = getCodeLabel(productlessOrderLabels, order.order_type)
  const coupon = order.order_type === OrderKind.coupon ? (order.coupon ?? order.couponlog?.coupon) : undefined
  return coupon?.coupon_title ? `${label}：${coupon.coupon_title}` : label
}

/** Returns the recipient's full address, followed by the name of the residential community. */
export function formatRecipientAddress({ address, detailed_address, area }: AddressRecord) {
  const fullAddress = formatAddress(address, detailed_address)
  return area ? `${fullAddress}(${area})` : fullAddress
}

/**
 * Whether the shop still has to ship an order or hand out a meal. A paid canteen meal has the status "sent" until the
 * canteen hands it out.
 */
const isShippingPending = ({ status, order_type }: Order) =>
  status === OrderState.paid || (order_type === OrderKind.meal && status === OrderState.sent)

/** Returns the rows about the recipient. They include the address and the note until the shop has shipped the order. */
export function getRecipientRows(order: Order): KeyValueRow[] {
  const address = order.address_data
  const contactRows: KeyValueRow[] = [
    ['收货人', address?.nickname],
    ['电话', address?.phone, 'call'],
  ]
  if (!isShippingPending(order)) return contactRows
  return [...contactRows, ['收货地址', address && formatRecipientAddress(address)], ['备注', order.order_message]]
}
