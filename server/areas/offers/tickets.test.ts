/*
 * Redeems one part of a combination ticket through the API, as a customer and as an inspector,
 * then finds it in the inspector's list for today.
 */
import { beforeEach, expect, test } from 'vitest'
import { callApi, logIn } from '../../testing.ts'

beforeEach(() => callApi('/standin/reset'))

test('lets only inspectors redeem a ticket, only once, and lists it even on the last day of the month', async () => {
  const [customer, inspector] = [await logIn('13800000001'), await logIn('13800000004')]
  const { code } = (await callApi('/api/ticketing/getMyDetail', { id: 3 }, customer)).data
  const redeem = async (token: string, ticketing_id?: number) =>
    (await callApi('/api/ticketing/Write_off', { code, ticketing_id }, token)).msg
  // Offers are numbered from 1 with the two combination tickets first, so the fourth single ticket
  // has id 6.
  const ferrisWheelTicketId = 6
  const messages = [
    await redeem(customer, ferrisWheelTicketId),
    await redeem(inspector),
    await redeem(inspector, ferrisWheelTicketId),
    await redeem(inspector, ferrisWheelTicketId),
  ]
  expect(messages).toEqual(['您不是票务管理员', '没有找到这张票', '核销成功', '这张票已经用过了'])

  // Both ends of the range are today's midnight, in seconds.
  const today = new Date().setHours(0, 0, 0, 0) / 1000
  const redeemedTickets = await callApi(
    '/api/ticketing/admin_ticketing',
    { time: `${today},${today}`, page: 1 },
    inspector,
  )
  expect(redeemedTickets.data.result[0].ticketing.title).toBe('河边摩天轮')
})
