import { expect, test } from 'vitest'
import { callApi, logIn } from '../../testing.ts'
import { getNotices } from '../../data/notices.ts'

test('who has paid for a month leads a group, which is empty yet', async () => {
  await callApi('/standin/reset')
  const token = await logIn('13800000001')
  const code = async () => (await callApi('/api/niu/getShareImg', {}, token)).data.code_url
  const members = () => callApi('/api/user/tuanUser', {}, token)
  expect(await code()).toBeUndefined()
  expect((await members()).msg).toBe('你还不是团长')
  await callApi('/standin/pay', { order_type: 27, total_money: 25, vip_time: 30 * 86_400 }, token)
  expect(await code()).toContain('/qr/')
  expect((await members()).data).toEqual({ list: [], count: 0 })
  expect(getNotices(101, 1)[0]?.url).toBe('/pages/my/servercode/tzactionsheet')
})
