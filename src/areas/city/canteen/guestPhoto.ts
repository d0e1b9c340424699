import { toast } from '@/common/feedback'
import type { Order } from '@/records/order'
import { OrderKind } from '@/records/orderKind'

/** Whether the merchant must photograph the guest. Canteens need the photo to prove who has eaten the meal. */
export const needsGuestPhoto = ({ order_type }: Pick<Order, 'order_type'>) => order_type === OrderKind.meal

/** Returns whether the order has a photo of the guest or doesn't need one. Otherwise shows a toast that asks for it. */
export function checkGuestPhoto(order: Order, photo: string) {
  if (!needsGuestPhoto(order) || photo) return true
  toast('请记录核验者人像照片')
  return false
}
