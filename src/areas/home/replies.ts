import type { ListedGoods } from '@/records/goods'

declare module '@/api/replies' {
  interface Replies {
    'user.Edition': InMsg<string>
    'user.goodsListb': ListedGoods[] | null
  }
}
