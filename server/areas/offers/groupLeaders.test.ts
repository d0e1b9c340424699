/*
 * Checks, through the API, that a paid month turns an ordinary user into a group leader with no
 * members and sends them a notice.
 */
import { expect, test } from 'vitest'
import { getNotices } from '../../data/notices.ts'
import { callApi, logIn } from '../../testing.ts'

test('makes users who pay for a month the leader of a new, empty group', async () => {
  await callApi('/standin/reset')
  const token = await logIn('13800000001')
  const loadPromotionCode = async () => (await callApi('/api/niu/getShareImg', {}, token)).data.code_url
  const loadMembers = () => callApi('/api/user/tuanUser', {}, token)
  // `getShareImg` answers non-leaders with an empty object, not a refusal.
  expect(await loadPromotionCode()).toBeUndefined()
  expect((await loadMembers()).msg).toBe('你还不是团长')
  await callApi('/standin/pay', { order_type: 27, total_money: 25, vip_time: 30 * 86_400 }, token)
  expect(await loadPromotionCode()).toContain('/qr/')
  // No group is stored for this user, so the empty default group answers.
  expect((await loadMembers()).data).toEqual({ list: [], count: 0 })
  expect(getNotices(101, 1)[0]?.url).toBe('/pages/my/servercode/tzactionsheet')
})
