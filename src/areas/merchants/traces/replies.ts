import type { Numeric } from '@/common/numeric'
import type { ChipRecord, ProductTrace } from './trace'

declare module '@/api/replies' {
  interface Replies {
    'merchant.suyuan': ProductTrace | null
    'door.orderDetailXinpain': ChipRecord | null
  }

  interface RequestParams {
    'merchant.suyuan': { id: Numeric }
    'door.orderDetailXinpain': { orderNo: string }
  }
}
