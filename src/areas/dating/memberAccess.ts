import { requireLogin } from '@/actions/requireLogin'
import { toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import type { DatingMember } from '@/records/dating'
import { push } from '@/runtime'
import { ownProfile, waitForOwnProfile } from './ownProfile'

interface ReviewStatus {
  /** Label on the member's own page, and the error message if the member tries to write a post. */
  label: string
  /** Error message when the member tries to open another member's profile. */
  viewError?: string
}

const approved = 1
const unapprovedStatuses: Record<Numeric, ReviewStatus> = {
  0: { label: '未认证,请先实名认证', viewError: '你还没认证' },
  2: { label: '审核不通过', viewError: '你未通过审核' },
  3: { label: '审核中', viewError: '审核中' },
  9: { label: '被禁用' },
}

/** Returns a label for the review status of a dating profile, or an empty string for approved profiles. */
export function getReviewStatusLabel(status: Numeric | undefined) {
  const unapprovedStatus = unapprovedStatuses[status ?? '']
  return unapprovedStatus?.label ?? ''
}

/**
 * Returns true if a member may view other members' profiles, otherwise an error message. If the operator has disabled
 * the member (status 9), the message is empty.
 */
export function checkPermissionToViewMembers({ status, user_status }: DatingMember): true | string {
  const isApproved = Number(status) === approved
  if (!isApproved) return unapprovedStatuses[status ?? '']?.viewError ?? ''
  const isSuspended = Number(user_status) !== 0
  return isSuspended ? '你已被禁用,联系客服了解详情' : true
}

/**
 * Returns true if a member may write posts, otherwise an error message. Suspended members may still write posts,
 * although they can't view other members.
 */
export function checkPermissionToPost({ status }: DatingMember): true | string {
  const isApproved = Number(status) === approved
  return isApproved ? true : getReviewStatusLabel(status)
}

/**
 * Runs an action if the signed-in member has permission for it. Otherwise shows the error message from
 * `checkPermission`.
 */
async function runIfMemberHasPermission(
  checkPermission: (member: DatingMember) => true | string,
  action: () => unknown,
) {
  if (!(await requireLogin())) return undefined
  await waitForOwnProfile()
  const permissionOrError = checkPermission(ownProfile.value)
  return permissionOrError === true ? action() : toast(permissionOrError)
}

/** Opens a member's profile page. If the signed-in user may not view other members, shows the reason instead. */
export const openMemberProfile = (id: Numeric | undefined) =>
  runIfMemberHasPermission(checkPermissionToViewMembers, () => push('pages/userModule/dating/my/myInfo', { id }))

/** Opens the form for a new post. If the signed-in user may not write posts, shows the reason instead. */
export const openDatingPostForm = () =>
  runIfMemberHasPermission(checkPermissionToPost, () => push('pages/userModule/dating/dynamic/release'))
