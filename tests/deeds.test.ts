/*
 * Checks that repeated taps and lost answers don't make the server do something twice or the page
 * report something untrue. Each test sets a fault on a path, acts as a user, and uses `sent` to
 * count what reached the server. A fault stays until the path is set again without it.
 */
import { expect, test } from 'vitest'
import { receivedRequests, setFault } from '../server/faults.ts'
import { openPhone } from './browser.ts'

const sent = (path: string) => receivedRequests.filter((call) => call.path === path).length

test('a burst of taps sends once, though the page stays and its answer comes between them', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.open('pages/merchant/members/beingPushed', { isBirthday: 2 })
  await phone.type('请输入标题', '新米到了')
  await phone.type('请输入内容', '今年的新米，来尝尝')
  const path = '/api/merchant_member/sendMemberMsg'
  setFault({ path, delay: 150 })
  // The clicks run inside the page to keep their spacing at 250 ms. With an answer after 150 ms,
  // each later click finds the previous request already answered.
  await phone.page.getByRole('button', { name: '确认发送' }).evaluate(async (button: HTMLElement) => {
    for (let taps = 0; taps < 4; taps++) {
      button.click()
      await new Promise((done) => setTimeout(done, 250))
    }
  })
  await phone.sees('发送成功')
  expect(sent(path)).toBe(1)
  // The block on repeated taps must end, so a deliberate later tap sends a second message.
  await phone.tap('确认发送')
  await expect.poll(() => sent(path)).toBe(2)
})

test('what was done though its answer got lost shows as done, and no refusal denies it', async () => {
  const counter = await openPhone({ as: '赵大勇' })
  await counter.open('pages/my/integralMall/cancelAfterVerification', { id: 5 })
  await counter.sees('确认核销')
  setFault({ path: '/api/Integral/sureOrder', drop: true })
  // With this answer lost too, the page can't find out the order's state by loading it again.
  setFault({ path: '/api/Integral/orderDetails', drop: true })
  await counter.tap('确认核销')
  await counter.sees('可能已经办好了')
  // The page has asked anew, in vain, before the answers come again.
  await counter.settles()
  setFault({ path: '/api/Integral/sureOrder' })
  setFault({ path: '/api/Integral/orderDetails' })
  await counter.tap('确认核销')
  await counter.tap('再办一次')
  await counter.sees(/不能核销（刚才没有收到答复/)
  await counter.sees('已核销')
  // The dropped answers were intended, so the errors they caused are discarded.
  counter.errors.length = 0
})

test('a second tap, slow as it may be, deletes no other address that has moved up to its place', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.open('pages/my/driverorder/address-list', { type: 1 })
  const buttons = phone.page.getByRole('button', { name: '删除', exact: true })
  await phone.sees('删除')
  const before = await buttons.count()
  // With a single address, none could move up into the deleted one's place.
  expect(before).toBeGreaterThan(1)
  await buttons.first().tap()
  await expect.poll(() => buttons.count()).toBe(before - 1)
  await phone.page.waitForTimeout(600)
  // `force` skips Playwright's checks, so the tap is made even if the button isn't ready for it.
  await buttons.first().tap({ force: true })
  await phone.settles()
  expect([await buttons.count(), sent('/api/door/getUserDel')]).toEqual([before - 1, 1])
})

test('whoever got no answer to his review finds it by 先看看, and doesn’t write it twice', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/publicPage/evaluate/evaluate', { id: 5001 })
  const path = '/api/order/AddOrderDiscuss'
  setFault({ path, drop: true })
  await phone.page.locator('.van-rate__item').last().tap()
  await phone.type('请输入你的评论', '米很香')
  await phone.tap('发表评论')
  await phone.sees(/先看看我的评价/)
  setFault({ path })
  await phone.tap('发表评论')
  await phone.tap('先看看')
  await phone.isAt('pages/my/evaluation/evaluation')
  // The second tap on “发表评论” only offered a choice; it sent nothing.
  expect(sent(path)).toBe(1)
  phone.errors.length = 0
})
