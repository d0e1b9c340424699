import { toast } from '@/common/feedback'
import type { Order } from '@/records/order'
import { OrderKind } from '@/records/orderKind'

/** Returns whether the merchant must photograph the guest. Canteens need the photo to prove who ate the meal. */
export const needsGuestPhoto = ({ order_type }: Pick<Order, 'order_type'>) => order_type === OrderKind.meal

/** Returns false if the order needs a photo of the guest but `photo` is empty, and tells the merchant to take one. */
export function validateGuestPhoto(order: Order, photo: string) {
  const isPhotoMissing = needsGuestPhoto(order) && !photo
  if (isPhotoMissing) toast('请记录核验者人像照片')
  return !isPhotoMissing
}
