import { beforeEach, expect, test } from 'vitest'
import { refundOrder } from '../../pay.ts'
import { callApi, logIn } from '../../testing.ts'
import { shopMembers } from '../../data/shopMembers.ts'

beforeEach(() => callApi('/standin/reset'))

test('who registers gets points, and what he wins is handed out once', async () => {
  const [member, owner] = [await logIn('13800000004'), await logIn('13800000002')]
  const shop = { merchant_message_id: 11 }
  const check = async () => (await callApi('/api/merchant_member/checkMember', shop, member)).data
  expect(await check()).toBe(2)
  const person = { merchantId: '11', staffUserId: '0', memberName: '赵大勇', memberBirthday: '1988-02-03' }
  expect((await callApi('/api/merchant_member/applyMember', person, member)).code).toBe(1)
  expect(await check()).toBe(1)
  expect((await callApi('/api/merchant_member/applyMember', person, member)).code).toBe(0)

  const draw = () => callApi('/api/MerchantMember/LotteryDraw', shop, member)
  expect([(await draw()).code, (await draw()).code]).toEqual([1, 1])
  expect((await draw()).msg).toBe('积分不足')

  const won = (await callApi('/api/MerchantMember/getMyPrize', { ...shop, page: 1 }, member)).data
  const redeem = async (token: string) => (await callApi('/api/MerchantMember/doLotteryStatus', won[0], token)).code
  expect([await redeem(member), await redeem(owner), await redeem(owner)]).toEqual([0, 1, 0])
})

test('what a member pays counts at that shop until he gets it back', async () => {
  const [member, owner] = [await logIn('13800000001'), await logIn('13800000002')]
  const card_id = 1
  const seen = async () => {
    const { member_points } = (await callApi('/api/merchant_member/getMyCard', { card_id }, member)).data
    const { moneyMonth, moneyAll } = (
      await callApi('/api/merchant_member/getMemberDetail', { member_id: card_id }, owner)
    ).data
    return [member_points, moneyMonth, moneyAll]
  }
  const before = await seen()
  const order = { type: 1, merchant_id: 11, money: '60.5' }
  const { order_id } = (await callApi('/standin/pay', order, member)).data
  expect(await seen()).toEqual([190, '92.00', '620.00'])
  refundOrder(order_id)
  expect(await seen()).toEqual(before)

  // Some members have no account either.
  const all = () => shopMembers.reduce((sum, { cents }) => sum + cents, 0)
  const sum = all()
  expect((await callApi('/standin/pay', order)).code).toBe(1)
  expect(all()).toBe(sum)
})
