import { splitImages } from '@/actions/images'
import { isSameNumber } from '@/common/numeric'
import type { DoorAddress, DoorOrder } from '@/records/doorOrder'
import { DoorState } from '@/records/doorState'
import { OrderKind } from '@/records/orderKind'

/** An order of doors as its driver gets it. */
export interface DriverOrder extends Omit<DoorOrder, 'address_data' | 'order_message_img'> {
  userAddress?: DoorAddress | null
  /** Joined with "|". */
  order_message_img?: string | null
}

/** The same as everybody else has it. */
export const toDoorOrder = ({ userAddress, order_message_img, ...order }: DriverOrder): DoorOrder => ({
  ...order,
  address_data: userAddress,
  order_message_img: splitImages(order_message_img),
})

/** Received means: past the state in which such goods travel. */
export const getDeliveryStatusLabel = ({ order_type, status }: DoorOrder) =>
  Number(status) > (isSameNumber(order_type, OrderKind.doorsReserved) ? DoorState.reservedSent : DoorState.sent)
    ? '已收货'
    : '未收货'

/** Where goods can be fetched. */
export interface PickupPoint {
  id?: number
  /** Whom to ask there. */
  name?: string
  mobile?: string
  address?: string
  longitude?: number | string
  latitude?: number | string
}
