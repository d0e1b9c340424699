import { submit } from '@/actions/submit'
import { api } from '@/api'
import type { Numeric } from '@/common/numeric'
import type { MemberDetails } from '../replies'

interface RelationChange {
  /** The API's code for the change. */
  status: number
  successMessage: string
  /** The other member's flags after the change. They say whether the user follows or has blocked that member. */
  changedFlags: Pick<MemberDetails, 'is_follow' | 'is_dark'>
}

export type RelationAction = 'follow' | 'unfollow' | 'block' | 'unblock'

const relationChanges: Record<RelationAction, RelationChange> = {
  follow: { status: 1, successMessage: '关注成功', changedFlags: { is_follow: 1 } },
  unfollow: { status: 2, successMessage: '取消关注', changedFlags: { is_follow: 0 } },
  block: { status: 3, successMessage: '拉黑成功', changedFlags: { is_dark: 1 } },
  unblock: { status: 4, successMessage: '取消拉黑', changedFlags: { is_dark: 0 } },
}

/** IDs of the members for whom a request to follow, unfollow, block or unblock is pending. */
const pendingMemberIds = new Set<string>()

/**
 * Follows, unfollows, blocks or unblocks a member. Returns the member's new flags, or undefined if the request fails or
 * an earlier request for this member is still pending.
 */
export async function changeMemberRelation(
  memberId: Numeric | undefined,
  action: RelationAction,
  successMessage?: string,
) {
  const change = relationChanges[action]
  const pendingId = String(memberId)
  if (pendingMemberIds.has(pendingId)) return undefined
  pendingMemberIds.add(pendingId)
  try {
    const call = () => api.love.loveUserrelation({ usered_id: memberId, status: change.status })
    const reply = await submit({ call, successMessage: successMessage ?? change.successMessage })
    return reply ? change.changedFlags : undefined
  } finally {
    // After the change, the button does the opposite. Ignore taps for a moment, so that an impatient user
    // doesn't undo the change.
    setTimeout(() => pendingMemberIds.delete(pendingId), 500)
  }
}
