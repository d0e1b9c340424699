import { submit } from '@/actions/submit'
import { api } from '@/api'
import type { Numeric } from '@/common/numeric'
import type { MemberDetails } from '../replies'

interface RelationChange {
  /** Code that the API expects for this change. */
  status: number
  successMessage: string
  /** New values for the other member's record. */
  changedFlags: Pick<MemberDetails, 'is_follow' | 'is_dark'>
}

export type RelationAction = 'follow' | 'unfollow' | 'block' | 'unblock'

const relationChanges: Record<RelationAction, RelationChange> = {
  follow: { status: 1, successMessage: '关注成功', changedFlags: { is_follow: 1 } },
  unfollow: { status: 2, successMessage: '取消关注', changedFlags: { is_follow: 0 } },
  block: { status: 3, successMessage: '拉黑成功', changedFlags: { is_dark: 1 } },
  unblock: { status: 4, successMessage: '取消拉黑', changedFlags: { is_dark: 0 } },
}

/** IDs of the members whose follow or block status is being changed. */
const pendingMemberIds = new Set<string>()

/**
 * Follows, unfollows, blocks or unblocks a member. Returns the changed fields of the member's record, or undefined if
 * the change fails.
 */
export async function changeMemberRelation(
  memberId: Numeric | undefined,
  action: RelationAction,
  successMessage?: string,
) {
  const change = relationChanges[action]
  const call = () => api.love.loveUserrelation({ usered_id: memberId, status: change.status })
  const pendingId = String(memberId)
  if (pendingMemberIds.has(pendingId)) return undefined
  pendingMemberIds.add(pendingId)
  try {
    const reply = await submit({ call, successMessage: successMessage ?? change.successMessage })
    return reply ? change.changedFlags : undefined
  } finally {
    // The "follow" button has just turned into "unfollow". Ignore a second quick tap, which would undo the change.
    setTimeout(() => pendingMemberIds.delete(pendingId), 500)
  }
}
