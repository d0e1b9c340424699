import type { Numeric } from '@/common/same'
import type { ListedGoods } from '@/records/goods'

/** A kind of help that people order with a few words. */
export interface ServiceKind {
  id?: Numeric
  name?: string
  thumb?: string
}

declare module '@/api/replies' {
  interface Replies {
    'user.Edition': InMsg<string>
    'user.goodsListb': ListedGoods[] | null
    'auto_setOrder.getOrderlist': ServiceKind[] | null
  }
}
