import { beforeEach, expect, test } from 'vitest'
import { callApi, logIn } from '../../testing.ts'

beforeEach(() => callApi('/standin/reset'))

test('tickets are written off once, by who checks them, and stand in the whole last day of the month', async () => {
  const [guest, checker] = [await logIn('13800000001'), await logIn('13800000004')]
  const { code } = (await callApi('/api/ticketing/getMyDetail', { id: 3 }, guest)).data
  const use = async (token: string, ticketing_id?: number) =>
    (await callApi('/api/ticketing/Write_off', { code, ticketing_id }, token)).msg
  expect([await use(guest, 31), await use(checker), await use(checker, 31), await use(checker, 31)]).toEqual([
    '您不是票务管理员',
    '没有找到这张票',
    '核销成功',
    '这张票已经用过了',
  ])

  const today = new Date().setHours(0, 0, 0, 0) / 1000
  const listed = await callApi('/api/ticketing/admin_ticketing', { time: `${today},${today}`, page: 1 }, checker)
  expect(listed.data.result[0].ticketing.title).toBe('河边摩天轮')
})
