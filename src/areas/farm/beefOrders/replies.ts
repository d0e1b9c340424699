import type { BeefOrder } from './beefOrder'

declare module '@/api/replies' {
  interface Replies {
    'cattel.niuRouOrder': BeefOrder[] | null
    'cattel.orderDetail': BeefOrder | null
    'cattel.changeStatus': null
    'cattel.discuss': null
  }
}
