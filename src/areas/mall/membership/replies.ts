/*
 * Adds the membership endpoints and the payment for a term to the shared API types by declaration
 * merging. It has no effect at runtime.
 */
import type { Numeric } from '@/common/numeric'
import type { OrderKind } from '@/records/orderKind'
import type { LeaderRankRow, MembershipRecord, ShareTask } from '@/records/user'

declare module '@/api/replies' {
  // The empty string and null are part of the types, so callers must check a reply before reading
  // its fields.
  interface Replies {
    'third_goods.handleGetMemberStatus': MembershipRecord | '' | null
    'third_goods.handleGetTeamMaster': { end_time?: number | string } | '' | null
    'third_goods.handleGetTeamRank': LeaderRankRow[] | null
    /** `nowNum` is the number of people that the user has invited. */
    'couponMore.taskList': { list?: ShareTask[] | null; nowNum?: number | string } | null
  }

  interface RequestParams {
    'user.getHead': { end_time: Numeric }
    'couponMore.shareMakeData': { task_id: Numeric }
  }

  interface PaymentParams {
    /**
     * `createPlanPayHandler` builds an order of this shape for both kinds.
     */
    membership: {
      order_type: typeof OrderKind.membership | typeof OrderKind.groupLeader
      total_money: Numeric
      money: Numeric
      user_id: Numeric
      /** Duration in seconds. */
      vip_time: number
      pay_mode: string
    }
  }
}
