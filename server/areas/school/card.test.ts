/*
 * Tests campus card top-ups and school fees from request to reply. The first test is one sequence
 * in which the steps depend on each other: reserving, failed attempts, cancelling a loss report,
 * paying, and paying again. The second reads a card's history.
 */
import { expect, test } from 'vitest'
import { nowInSeconds, resetTables } from '../../tables.ts'
import { callApi, logIn } from '../../testing.ts'

test('accepts a reserved top-up once and only for the reserved card, and a fee only in its billing month', async () => {
  resetTables()
  const token = await logIn('13800000001')
  const pay = async (fields: object) => (await callApi('/standin/pay', { ...fields }, token)).msg
  const [usableCard, lostCard] = ['500101201203040012', '500101201109150020']
  const reservation = await callApi('/api/schoolDL/doPay', { idcard: usableCard, price: 20 }, token)
  const recid = reservation.data.data.recId
  const order = { school_type: 2, fueling_id: 2359, acc_no: usableCard, money: 20, recid }
  // The reservation is for 20, so paying 200 with the same `recid` finds no match.
  expect(await pay({ ...order, money: 200 })).toBe('请先预约充值')
  // The loss is checked before the reservation, so the wrong card gets this message first.
  expect(await pay({ ...order, acc_no: lostCard })).toBe('挂失的卡不能充值')
  expect((await callApi('/standin/card', { school: 2359, account: lostCard })).code).toBe(1)
  // With the loss report cancelled, the refusal now comes from the reservation, which belongs to
  // the other card.
  expect(await pay({ ...order, acc_no: lostCard })).toBe('请先预约充值')
  expect(await pay(order)).toBe('支付成功')
  // The successful payment used up the reservation, so an identical request fails.
  expect(await pay(order)).toBe('请先预约充值')

  // This fee is still unpaid but belongs to another billing month. The next one can be paid now,
  // and just once.
  expect(await pay({ order_type: 7, payment_id: 8804 })).toBe('这笔费用现在不能付')
  expect(await pay({ order_type: 7, payment_id: 8802 })).toBe('支付成功')
  expect(await pay({ order_type: 7, payment_id: 8802 })).toBe('这笔费用不用付了')
})

test('dates a top-up to the time of the payment', async () => {
  resetTables()
  // Starts at Unix time 0 to include the card's whole history.
  const period = { start_time: 0, end_time: nowInSeconds() }
  const reply = await callApi('/api/schoolSX/StudentPayDetail', { acc_no: '100231', acc_pwd: '246810', ...period })
  // The oldest transaction is the top-up of the sample card, which took place at 8:05.
  expect(reply.data.OUT[0]).toMatchObject({ TradeMoney: '200.00', HappenTime: expect.stringMatching(/ 08:05$/) })
})
