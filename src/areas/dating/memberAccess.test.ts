/*
 * Checks the review label and both permission checks for each pair of statuses.
 */
import { expect, test } from 'vitest'
import { checkPermissionToPost, checkPermissionToViewMembers, getReviewStatusLabel } from './memberAccess'

// Numbers and numeric strings must give the same result, as both rows for status 1 show. With user
// status 1, an approved member can't view others but may post.
test.each([
  // status, user_status, status label, may view other members, may post
  [1, 0, '', true, true],
  ['1', '0', '', true, true],
  [1, 1, '', '你已被禁用,联系客服了解详情', true],
  [0, 0, '未认证,请先实名认证', '你还没认证', '未认证,请先实名认证'],
  [2, 0, '审核不通过', '你未通过审核', '审核不通过'],
  [3, 0, '审核中', '审核中', '审核中'],
  [9, 0, '被禁用', '', '被禁用'],
  [undefined, undefined, '', '', ''],
])(
  'checks the access of a member with status %s and user status %s',
  (status, user_status, label, canView, canPost) => {
    expect(getReviewStatusLabel(status)).toBe(label)
    expect(checkPermissionToViewMembers({ status, user_status })).toBe(canView)
    expect(checkPermissionToPost({ status, user_status })).toBe(canPost)
  },
)
