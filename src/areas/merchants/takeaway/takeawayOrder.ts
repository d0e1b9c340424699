import { parseJson, arrayOrEmpty, toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { DeliveryState } from '@/records/deliveryState'
import { getProductName, toBoughtProduct, type BoughtProduct, type OrderLine, type OrderRecord } from '@/records/order'
import { OrderKind } from '@/records/orderKind'
import type { OrderState } from '@/records/orderState'
import type { AddressRecord } from '@/records/place'

/**
 * A takeaway or errand in the server's format. `takefood_user` contains the rider as JSON. Despite its name,
 * `school_data` contains the details of an errand. Amounts are in yuan.
 */
export interface TakeawayRecord extends OrderRecord {
  /** The delivery status: a `DeliveryState`. */
  takefood_status?: Numeric
  /** Packaging fee. */
  takefood_bz?: Numeric
  /** Delivery fee. */
  takefood_ps?: Numeric
  /** When a rider accepted the order. */
  takefood_create_time?: string
  /** When the customer wants a takeaway to be delivered. For errands, this time is in `school_data`. */
  canteen_time?: string
  /** The customer's note. */
  remarks?: string
  /** The customer's reason for the refund. */
  refund_remarks?: string
  merchant_name?: string
  merchant_address?: string
  merchant_phone?: Numeric
  /** Distance from the rider to the shop in kilometres. Only the rider's current order has this field. */
  merchant_distance?: Numeric | null
  /** Delivery address. */
  user_address?: AddressRecord | null
  /** The products. In the order lists of customers and shops, they are in `orderDetails` instead. */
  order_details?: OrderLine[] | null
}

/** The details of an errand, from its `school_data`. */
interface ErrandData {
  /** Name and address of the pickup place, separated by "|". */
  to?: { address?: string } | null
  /** `send_time` is when the customer wants the delivery. */
  goods?: { weight?: Numeric; send_time?: string } | null
}

/** A takeaway or errand in the format that pages use. */
export interface TakeawayOrder extends Omit<TakeawayRecord, 'status' | 'takefood_status'> {
  isErrand: boolean
  status: OrderState
  takefood_status: DeliveryState
  /** Place where the rider picks up the order. For a takeaway, this is the shop. */
  pickupPlace: { name: string; address: string }
  deliveryAddress?: AddressRecord
  rider?: { name?: string; mobile?: Numeric }
  /** When the customer wants the delivery. */
  requestedTime: string
  /** Weight of an errand. Empty for a takeaway. */
  weightInKilograms: string
  products: BoughtProduct[]
}

interface ParseOptions {
  /** If an errand has two delivery addresses, use `address_data` instead of `user_address`. */
  preferAddressData?: boolean
}

/** Converts an order from the server's format to the format that pages use. */
export function parseTakeawayOrder(
  record: TakeawayRecord,
  { preferAddressData = false }: ParseOptions = {},
): TakeawayOrder {
  const isErrand = Number(record.order_type) === OrderKind.errand
  const errandData = parseJson<ErrandData>(record.school_data)
  const [errandPlaceName = '', errandPlaceAddress = ''] = toText(errandData?.to?.address).split('|')
  const shop = { name: toText(record.merchant_name), address: toText(record.merchant_address) }

  const userAddress = record.user_address || undefined
  const addressData = isErrand ? parseJson<AddressRecord>(record.address_data) : undefined

  return {
    ...record,
    isErrand,
    status: Number(record.status) as OrderState,
    takefood_status: Number(record.takefood_status) as DeliveryState,
    pickupPlace: isErrand ? { name: errandPlaceName, address: errandPlaceAddress } : shop,
    deliveryAddress: preferAddressData ? (addressData ?? userAddress) : (userAddress ?? addressData),
    rider: parseJson(record.takefood_user),
    requestedTime: toText(isErrand ? errandData?.goods?.send_time : record.canteen_time),
    weightInKilograms: toText(errandData?.goods?.weight),
    products: arrayOrEmpty(record.order_details ?? record.orderDetails).map(toOrderedDish),
  }
}

/** Converts an order line to a product. Includes deleted dishes, which the kitchen still has to prepare. */
const toOrderedDish = (line: OrderLine): BoughtProduct => ({
  ...toBoughtProduct(line),
  name: getProductName(line, OrderKind.takeaway),
})

/** Returns what the kitchen has to prepare, such as "豆浆油条 x2,牛肉粉(大份)". */
export const formatOrderedDishes = ({ products }: TakeawayOrder) =>
  products
    .map(({ name, option: variant, num: quantity }) => {
      const variantText = variant ? `(${variant})` : ''
      const quantityText = Number(quantity) > 1 ? ` x${quantity}` : ''
      return `${name}${variantText}${quantityText}`
    })
    .join(',')
