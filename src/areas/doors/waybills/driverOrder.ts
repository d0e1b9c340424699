import { splitImagePaths } from '@/actions/images'
import { isSameNumber } from '@/common/numeric'
import type { DoorAddress, DoorOrder } from '@/records/doorOrder'
import { DoorState } from '@/records/doorState'
import { OrderKind } from '@/records/orderKind'

/** An order of doors, as the server sends it to the driver. */
export interface DriverOrder extends Omit<DoorOrder, 'address_data' | 'order_message_img'> {
  userAddress?: DoorAddress | null
  /** Photo paths, separated by "|". */
  order_message_img?: string | null
}

/** Converts a driver's order to the format that all other users get. */
export const toDoorOrder = ({ userAddress, order_message_img, ...order }: DriverOrder): DoorOrder => ({
  ...order,
  address_data: userAddress,
  order_message_img: splitImagePaths(order_message_img),
})

/** Returns whether the buyer has received an order, as a label for the driver. */
export function getDeliveryStatusLabel({ order_type, status }: DoorOrder) {
  const isReserved = isSameNumber(order_type, OrderKind.doorsReserved)
  const statusDuringDelivery = isReserved ? DoorState.reservedSent : DoorState.sent
  return Number(status) > statusDuringDelivery ? '已收货' : '未收货'
}

/** A place where dealers can pick up their deliveries. */
export interface PickupPoint {
  id?: number
  /** Name of the contact person. */
  name?: string
  mobile?: string
  address?: string
  longitude?: number | string
  latitude?: number | string
}
