import { parseJson, arrayOrEmpty, toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { DeliveryState } from '@/records/deliveryState'
import { orderLineToBoughtProduct, type BoughtProduct, type OrderLine, type OrderRecord } from '@/records/order'
import { OrderKind } from '@/records/orderKind'
import type { OrderState } from '@/records/orderState'
import type { AddressRecord } from '@/records/place'

/**
 * A takeaway or errand as sent by the server. `takefood_user` contains the rider as JSON, and `school_data` contains an
 * errand's pickup place, weight and delivery time. Amounts are in yuan.
 */
export interface TakeawayRecord extends OrderRecord {
  /** Delivery status. */
  takefood_status?: Numeric
  /** Packaging fee. */
  takefood_bz?: Numeric
  /** Delivery fee. */
  takefood_ps?: Numeric
  /** When a rider accepted the order. */
  takefood_create_time?: string
  /** When the customer wants the delivery. Errands have this time in `school_data`. */
  canteen_time?: string
  /** The customer's note. */
  remarks?: string
  /** Why the customer wants a refund. */
  refund_remarks?: string
  merchant_name?: string
  merchant_address?: string
  merchant_phone?: Numeric
  /** Distance from the rider to the shop in kilometres. Only included in the rider's current order. */
  merchant_distance?: Numeric | null
  /** Delivery address. */
  user_address?: AddressRecord | null
  /** The products. Lists of orders contain them in `orderDetails` instead. */
  order_details?: OrderLine[] | null
}

/** Content of an errand's `school_data`. */
interface ErrandData {
  /** Name and address of the pickup place, separated by "|". */
  to?: { address?: string } | null
  /** `send_time` is the delivery time that the customer has chosen. */
  goods?: { weight?: Numeric; send_time?: string } | null
}

/** A takeaway or errand in the form that pages use. */
export interface TakeawayOrder extends Omit<TakeawayRecord, 'status' | 'takefood_status'> {
  isErrand: boolean
  status: OrderState
  takefood_status: DeliveryState
  /** Where the rider picks up the order. For a takeaway, this is the shop. */
  pickupPlace: { name: string; address: string }
  deliveryAddress?: AddressRecord
  rider?: { name?: string; mobile?: Numeric }
  /** When the customer wants the delivery. */
  requestedTime: string
  /** Weight of an errand. Empty for takeaways. */
  weightInKilograms: string
  products: BoughtProduct[]
}

interface ParseOptions {
  /**
   * Use the delivery address in an errand's `address_data`, even if there is also a `user_address`. Pages that show a
   * single order set this option.
   */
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
    products: arrayOrEmpty(record.order_details ?? record.orderDetails).map(orderLineToBoughtProduct),
  }
}

/** Returns the names of the ordered products, separated by commas. Products that the shop has deleted have no name. */
export function joinProductNames({ products }: TakeawayOrder) {
  const names = products.map(({ name }) => name)
  return names.filter(Boolean).join(',')
}
