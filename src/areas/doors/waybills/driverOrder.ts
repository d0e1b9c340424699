import { splitImagePaths } from '@/actions/images'
import { isSameNumber } from '@/common/numeric'
import type { DoorAddress, DoorOrder } from '@/records/doorOrder'
import { DoorState } from '@/records/doorState'
import { OrderKind } from '@/records/orderKind'
import type { OrderStatus } from '@/records/orderStatus'

/** A door order in the format that the server uses for drivers. */
export interface DriverOrder extends Omit<DoorOrder, 'address_data' | 'order_message_img'> {
  userAddress?: DoorAddress | null
  /** Photo paths, separated by "|". */
  order_message_img?: string | null
}

/** Converts an order from the drivers' format to the format that the server uses for all other users. */
export const toDoorOrder = ({ userAddress, order_message_img, ...order }: DriverOrder): DoorOrder => ({
  ...order,
  address_data: userAddress,
  order_message_img: splitImagePaths(order_message_img),
})

/**
 * Returns the status that shows drivers whether the buyer has received an order. Reserved doors have a separate status
 * code while they are on their way.
 */
export function getDeliveryStatus({ order_type, status }: DoorOrder): OrderStatus {
  const isReserved = isSameNumber(order_type, OrderKind.doorsReserved)
  const statusDuringDelivery = isReserved ? DoorState.reservedSent : DoorState.sent
  const isDelivered = Number(status) > statusDuringDelivery
  return isDelivered ? { label: '已收货', progress: 'over' } : { label: '未收货', progress: 'active' }
}

/** A pickup point where dealers can collect their deliveries. */
export interface PickupPoint {
  id?: number
  /** Name of the contact person. */
  name?: string
  mobile?: string
  address?: string
  longitude?: number | string
  latitude?: number | string
}
