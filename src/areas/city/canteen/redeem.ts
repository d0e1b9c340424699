import { toast } from '@/common/feedback'
import type { Order } from '@/records/order'
import { OrderKind } from '@/records/orderKind'

/** The canteen proves by his photo who has eaten. */
export const needsPhoto = ({ order_type }: Pick<Order, 'order_type'>) => order_type === OrderKind.meal

/** Whether the order can be written off; says what is missing. */
export function isReady(order: Order, photo: string) {
  if (!needsPhoto(order) || photo) return true
  toast('请记录核验者人像照片')
  return false
}
