/*
 * Adds the parameters and replies of two trace requests to the API's shared interfaces; either
 * reply may be null.
 */
import type { Numeric } from '@/common/numeric'
import type { DoorChipRecord, ProductTrace } from './productTrace'

declare module '@/api/replies' {
  interface Replies {
    'merchant.suyuan': ProductTrace | null
    'door.orderDetailXinpain': DoorChipRecord | null
  }

  interface RequestParams {
    'merchant.suyuan': { id: Numeric }
    'door.orderDetailXinpain': { orderNo: string }
  }
}
