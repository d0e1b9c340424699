/*
 * Checks in a browser that an action repeated by quick taps, or after a lost response, doesn't
 * take effect twice. Faults set for a path before a tap decide how the server answers it, and the
 * requests that the server has recorded show how often the action was really sent. The tests that
 * count requests use different paths, so their numbers don't mix.
 */
import { expect, test } from 'vitest'
import { receivedRequests, setFault } from '../server/faults.ts'
import { openPhone } from './browser.ts'

const countRequests = (path: string) => receivedRequests.filter((request) => request.path === path).length

test('sends a message once if the user taps several times quickly, even if the response arrives between the taps', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/merchant/members/beingPushed', { isBirthday: 2 })
  await phone.fillIn('请输入标题', '新米到了')
  await phone.fillIn('请输入内容', '今年的新米，来尝尝')
  const path = '/api/merchant_member/sendMemberMsg'
  // The answer takes 150 ms and the taps come 250 ms apart, at about 0, 250, 500 and 750 ms. The
  // first answer is therefore back before the second tap, so a button that is blocked only while
  // its request is pending would send again.
  setFault({ path, delay: 150 })
  await phone.page.getByRole('button', { name: '确认发送' }).evaluate(async (button: HTMLElement) => {
    for (let tapCount = 0; tapCount < 4; tapCount++) {
      button.click()
      await new Promise((resolve) => setTimeout(resolve, 250))
    }
  })
  await phone.expectText('发送成功')
  expect(countRequests(path)).toBe(1)
  await phone.tap('确认发送')
  // A later, deliberate tap must still send a second message. The count is polled because the
  // request may reach the server after the tap has returned.
  await expect.poll(() => countRequests(path)).toBe(2)
})

test('shows an order as redeemed if the first response was lost and the server refuses the second attempt', async () => {
  const staff = await openPhone({ as: '赵大勇' })
  await staff.openPage('pages/my/integralMall/cancelAfterVerification', { id: 5 })
  await staff.expectText('确认核销')
  setFault({ path: '/api/Integral/sureOrder', drop: true })
  setFault({ path: '/api/Integral/orderDetails', drop: true })
  await staff.tap('确认核销')
  await staff.expectText('操作可能已成功')
  // Wait until the page has tried to reload the order, which fails as well.
  await staff.waitUntilLoaded()
  // A fault without drop replaces the earlier one, so the second attempt gets an answer.
  setFault({ path: '/api/Integral/sureOrder' })
  setFault({ path: '/api/Integral/orderDetails' })
  await staff.tap('确认核销')
  await staff.tap('再次提交')
  await staff.expectText(/不能核销（上次操作可能已成功/)
  await staff.expectText('已核销')
  // The browser has logged an error for each lost response.
  staff.errors.length = 0
})

test('deletes only one address after two quick taps, although the next address has moved up to the same position', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/my/driverorder/address-list', { type: 1 })
  const deleteButtons = phone.page.getByRole('button', { name: '删除', exact: true })
  await phone.expectText('删除')
  const initialCount = await deleteButtons.count()
  // With a single address, the second tap would have no button to hit.
  expect(initialCount).toBeGreaterThan(1)
  // The page triggers both taps itself, because Playwright may be too slow on a busy machine.
  await deleteButtons.first().evaluate(async (button: HTMLElement) => {
    const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
    const list = button.closest('.list')!
    button.click()
    while (button.isConnected) await wait(20)
    await wait(700)
    // The first button in the list now belongs to the next address.
    list.querySelector<HTMLElement>('.lm-acts button')!.click()
  })
  await phone.waitUntilLoaded()
  expect([await deleteButtons.count(), countRequests('/api/door/getUserDel')]).toEqual([initialCount - 1, 1])
})

test('lets the user check whether a review was submitted after a lost response, instead of submitting it twice', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/publicPage/evaluate/evaluate', { id: 5001 })
  const path = '/api/order/AddOrderDiscuss'
  setFault({ path, drop: true })
  await phone.page.locator('.van-rate__item').last().tap()
  await phone.fillIn('请输入你的评论', '米很香')
  await phone.tap('发表评论')
  await phone.expectText(/请先查看“我的评价”/)
  setFault({ path })
  await phone.tap('发表评论')
  await phone.tap('去查看')
  await phone.expectPage('pages/my/evaluation/evaluation')
  // The dropped request counts as one, so the second tap on 发表评论 may only offer 去查看 and send
  // nothing.
  expect(countRequests(path)).toBe(1)
  // The browser has logged an error for each lost response.
  phone.errors.length = 0
})
