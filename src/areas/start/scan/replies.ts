/*
 * Types both the request and the reply of `coupon.duihuancode`.
 */
import type { Numeric } from '@/common/same'

declare module '@/api/replies' {
  interface Replies {
    'coupon.duihuancode': { coupon_money?: Numeric } | null
  }

  interface Asks {
    'coupon.duihuancode': { use_code: string }
  }
}
