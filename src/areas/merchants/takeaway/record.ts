import { parseJson, arrayOrEmpty, toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { toBoughtProduct, type BoughtProduct, type OrderLine, type OrderRecord } from '@/records/order'
import { OrderKind } from '@/records/orderKind'
import type { OrderState } from '@/records/orderState'
import type { AddressRecord } from '@/records/place'
import type { DeliveryState } from '@/records/deliveryState'

/**
 * A takeaway or an errand as the server sends it, to customers, shops and riders alike. Amounts are yuan. The rider is
 * `takefood_user`, as JSON. Of errands `school_data` holds the place, its name and address joined with "|", the weight
 * and the wanted time; their address may stand in `address_data` alone.
 */
export interface TakeawayRecord extends OrderRecord {
  takefood_status?: Numeric
  /** For packaging, and for the rider. */
  takefood_bz?: Numeric
  takefood_ps?: Numeric
  /** When a rider took it. */
  takefood_create_time?: string
  /** When the customer wants his meal. */
  canteen_time?: string
  remarks?: string
  /** Why the customer wants his money back. */
  refund_remarks?: string
  merchant_name?: string
  merchant_address?: string
  merchant_phone?: Numeric
  /** Kilometres to the shop; only in the order that a rider is busy with. */
  merchant_distance?: Numeric | null
  user_address?: AddressRecord | null
  /** The lines of an order that is asked for alone; in lists they are `orderDetails`. */
  order_details?: OrderLine[] | null
}

interface ErrandData {
  to?: { address?: string } | null
  goods?: { weight?: Numeric; send_time?: string } | null
}

/** The order as pages know it. */
export interface TakeawayOrder extends Omit<TakeawayRecord, 'status' | 'takefood_status'> {
  errand: boolean
  status: OrderState
  takefood_status: DeliveryState
  /** Where the rider fetches it. */
  from: { name: string; address: string }
  to?: AddressRecord
  rider?: { name?: string; mobile?: Numeric }
  /** When the customer would like to have it. */
  wanted: string
  /** Of an errand, in kilograms. */
  weight: string
  goods: BoughtProduct[]
}

/**
 * Reads an order when it arrives. Its own page (`whole`) keeps to the address that an errand was ordered with; lists take
 * the one that the server has looked up, where there is one.
 */
export function readTakeaway(record: TakeawayRecord, whole = false): TakeawayOrder {
  const errand = Number(record.order_type) === OrderKind.errand
  const { to, goods } = parseJson<ErrandData>(record.school_data) ?? {}
  const [name = '', address = ''] = errand
    ? toText(to?.address).split('|')
    : [toText(record.merchant_name), toText(record.merchant_address)]
  const addresses = [
    record.user_address || undefined,
    errand ? parseJson<AddressRecord>(record.address_data) : undefined,
  ]
  return {
    ...record,
    errand,
    status: Number(record.status) as OrderState,
    takefood_status: Number(record.takefood_status) as DeliveryState,
    from: { name, address },
    to: (whole ? addresses.toReversed() : addresses).find(Boolean),
    rider: parseJson(record.takefood_user),
    wanted: toText(errand ? goods?.send_time : record.canteen_time),
    weight: toText(goods?.weight),
    goods: arrayOrEmpty(record.order_details ?? record.orderDetails).map(toBoughtProduct),
  }
}

/** What was ordered, in a line; goods that the shop has removed have no name any more. */
export const goodsNames = ({ goods }: TakeawayOrder) =>
  goods
    .map(({ name }) => name)
    .filter(Boolean)
    .join(',')
