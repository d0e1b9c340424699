/*
 * Follows cards and coupons into the users' wallets, first through a purchase and then through a
 * shared link. In the second test, the link's id passes from the leader's phone to a guest and a
 * neighbour, and the neighbour's claim must show up again on the leader's phone.
 */
import { expect, test } from 'vitest'
import { openPhone } from './browser.ts'

test('a bought card lies in the wallet', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/my/discount_conpon/discount_conpon')
  await phone.tap('臻享卡')
  await phone.tap('购卡')
  await phone.tap('购买')
  // Without an amount, the purchase must stop at the message about the permitted range.
  await phone.sees('购买金额必须1-1000')
  await phone.type('自定义面值', '66.6')
  await phone.tap('购买')
  await phone.tap('微信')
  await phone.tap('支付')
  await phone.sees('支付成功')
  await phone.relaunch('pages/my/discount_conpon/discount_conpon')
  await phone.tap('臻享卡')
  await phone.sees('3张')
  await phone.sees('¥66.60')
})

test('a leader makes a link, and whoever has it claims one coupon', async () => {
  const leader = await openPhone({ as: '周德海' })
  await leader.open('pages/my/servercode/tuanurl')
  await leader.tap('新增分享链接')
  await leader.type('请输入标题', '石桥群')
  await leader.tap('确认')
  await leader.isAt('pages/my/servercode/tuanurl')
  await leader.sees('石桥群')
  // The answer to the share request must be set before the tap that triggers it.
  await leader.page.evaluate(() => window.lumaro.answerWith('share', true))
  await leader.tap('分享')
  const [link] = await leader.page.evaluate(() => window.lumaro.handed('share') as { url: string }[])
  // Extracts the digits after `id=`, so a link ending in `servercode/card?id=12` gives "12".
  const id = /servercode\/card\?id=(\d+)/.exec(link!.url)![1]!

  const guest = await openPhone()
  await guest.open('pages/my/servercode/card', { id })
  await guest.tap('立即领取')
  await guest.isAt('pages/login/login')

  const neighbour = await openPhone({ as: '赵大勇' })
  await neighbour.open('pages/my/servercode/card', { id })
  await neighbour.sees('¥20')
  await neighbour.tap('立即领取')
  await neighbour.tap('去使用')
  await neighbour.isAt('pages/my/discount_conpon/discount_conpon')
  await neighbour.tap('团团券')
  await neighbour.sees('¥20.00')
  // Opening the link again must show the coupon as claimed.
  await neighbour.relaunch('pages/my/servercode/card', { id })
  await neighbour.sees('已领取')

  await leader.tap('已领取')
  await leader.sees('13800000004')
  expect(neighbour.refused).toEqual([])
})
