/*
 * Merges the types for redeeming an exchange code into the shared reply and parameter interfaces.
 */
import type { Numeric } from '@/common/numeric'

declare module '@/api/replies' {
  interface Replies {
    'coupon.duihuancode': { coupon_money?: Numeric } | null
  }

  interface RequestParams {
    'coupon.duihuancode': { use_code: string }
  }
}
