/*
 * Runs the membership, lottery and spending rules through the API, logged in as a member or as the
 * owner of shop 11. The first test goes from registration to draws and prize collection, and the
 * second compares points and spending before a payment, after it and after its refund. Expected
 * values such as 190 points depend on the sample data, so both tests need the reset that runs
 * first.
 */
import { beforeEach, expect, test } from 'vitest'
import { shopMembers } from '../../data/shopMembers.ts'
import { refundOrder } from '../../pay.ts'
import { callApi, logIn } from '../../testing.ts'

// Returning the promise makes Vitest wait for the reset before the test starts.
beforeEach(() => callApi('/standin/reset'))

test('gives new members points for the lottery, and hands out each prize only once', async () => {
  const [member, owner] = [await logIn('13800000004'), await logIn('13800000002')]
  const shop = { merchant_message_id: 11 }
  const checkMembership = async () => (await callApi('/api/merchant_member/checkMember', shop, member)).data
  expect(await checkMembership()).toBe(2)
  const registration = { merchantId: '11', staffUserId: '0', memberName: '赵大勇', memberBirthday: '1988-02-03' }
  expect((await callApi('/api/merchant_member/applyMember', registration, member)).code).toBe(1)
  expect(await checkMembership()).toBe(1)
  expect((await callApi('/api/merchant_member/applyMember', registration, member)).code).toBe(0)

  const draw = () => callApi('/api/MerchantMember/LotteryDraw', shop, member)
  // The 20 points of a new member pay for two draws. The third is refused for lack of points, a
  // check that runs before the daily limit.
  expect([(await draw()).code, (await draw()).code]).toEqual([1, 1])
  expect((await draw()).msg).toBe('积分不足')

  const prizes = (await callApi('/api/MerchantMember/getMyPrize', { ...shop, page: 1 }, member)).data
  const redeem = async (token: string) => (await callApi('/api/MerchantMember/doLotteryStatus', prizes[0], token)).code
  // The member is refused for not being the merchant, the owner succeeds once, and the repeat
  // finds the prize already collected.
  expect([await redeem(member), await redeem(owner), await redeem(owner)]).toEqual([0, 1, 0])
})

test('counts what a member has spent at a shop, and subtracts refunds', async () => {
  const [member, owner] = [await logIn('13800000001'), await logIn('13800000002')]
  // A card's id is the member's id, so the same number serves both requests below.
  const card_id = 1
  const loadPointsAndSpending = async () => {
    const { member_points } = (await callApi('/api/merchant_member/getMyCard', { card_id }, member)).data
    const { moneyMonth, moneyAll } = (
      await callApi('/api/merchant_member/getMemberDetail', { member_id: card_id }, owner)
    ).data
    return [member_points, moneyMonth, moneyAll]
  }
  const before = await loadPointsAndSpending()
  const order = { type: 1, merchant_id: 11, money: '60.5' }
  const { order_id } = (await callApi('/standin/pay', order, member)).data
  expect(await loadPointsAndSpending()).toEqual([190, '92.00', '620.00'])
  refundOrder(order_id)
  expect(await loadPointsAndSpending()).toEqual(before)

  // A payment without a login must not count for the members who have no account.
  const getTotalSpending = () => shopMembers.reduce((sum, { cents }) => sum + cents, 0)
  // The total covers all shop members, so a payment credited to any one of them would change it.
  const totalBefore = getTotalSpending()
  expect((await callApi('/standin/pay', order)).code).toBe(1)
  expect(getTotalSpending()).toBe(totalBefore)
})
