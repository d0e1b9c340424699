import type { ChipRecord, ProductTrace } from './trace'

declare module '@/api/replies' {
  interface Replies {
    'merchant.suyuan': ProductTrace | null
    'door.orderDetailXinpain': ChipRecord | null
  }
}
