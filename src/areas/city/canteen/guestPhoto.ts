import { toast } from '@/common/feedback'
import type { Order } from '@/records/order'
import { OrderKind } from '@/records/orderKind'

/** Returns whether the merchant must photograph the guest. Canteens need the photo to prove who ate the meal. */
export const needsGuestPhoto = ({ order_type }: Pick<Order, 'order_type'>) => order_type === OrderKind.meal

/** Returns false and asks the merchant for a photo of the guest if the order needs one and `photo` is empty. */
export function requireGuestPhoto(order: Order, photo: string) {
  const isPhotoMissing = needsGuestPhoto(order) && !photo
  if (isPhotoMissing) toast('请记录核验者人像照片')
  return !isPhotoMissing
}
