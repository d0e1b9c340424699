import type { Numeric } from '@/common/numeric'
import type { LeaderRankRow, MembershipRecord, ShareTask } from '@/records/user'

declare module '@/api/replies' {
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
}
