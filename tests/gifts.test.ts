/*
 * Drives the gift card pages in a phone browser, from the giver's form and payment to the
 * recipient's coupons. The first test uses two phones that share the server's data: the recipient
 * can accept only what the giver has paid for, and the giver's list then shows the new status. The
 * second test stays on one phone and makes responses fail around the acceptance.
 */
import { expect, test } from 'vitest'
import { setFault } from '../server/faults.ts'
import { openPhone } from './browser.ts'

test('sends a gift card to a phone number, and adds the card to the recipient’s coupons once the recipient accepts it', async () => {
  const giver = await openPhone({ as: '林小满' })
  await giver.openPage('pages/userModule/gift/index')
  await giver.tap('送礼')
  await giver.expectPage('pages/userModule/gift/giftGiving')
  // The rows build on each other, because fields keep their text between rounds. Each message
  // names the first field that still fails: once the phone number is corrected, the empty amount
  // is reported, then the amount 0, and 35.5 passes, so the greeting is next.
  for (const [field, text, errorMessage] of [
    ['请输入收礼人手机号', '12800000004', '请正确输入收礼人电话'],
    ['请输入收礼人手机号', '13800000004', '请正确输入收礼金额'],
    ['请输入收礼金额', '0', '请正确输入收礼金额'],
    ['请输入收礼金额', '35.5', '请输入祝福语'],
    ['请输入祝福语', '路上慢点开', '请输入送礼人姓名'],
  ] as const) {
    await giver.fillIn(field, text)
    await giver.tap('确认')
    await giver.expectText(errorMessage)
  }
  await giver.fillIn('请输入送礼人姓名', '小满')
  await giver.tap('确认')
  await giver.expectText('您好:')
  // The form behind the popup has a button with the same label, so the search is limited to the
  // popup.
  await giver.page.locator('.van-popup').getByText('确认').tap()
  await giver.tap('微信')
  await giver.tap('支付')
  await giver.expectPage('pages/publicPage/successpay')

  // The recipient accepts the gift card.
  const recipient = await openPhone({ as: '赵大勇' })
  const acceptRequests: string[] = []
  // Listen before the page opens, so that no acceptance request is missed in the count below.
  recipient.page.on('request', (request) => request.url().endsWith('/getThird') && acceptRequests.push(request.url()))
  await recipient.openPage('pages/userModule/gift/index')
  await recipient.tap('收礼')
  await recipient.expectText('13800000004')
  await recipient.tap('确认')
  await recipient.tap('立即查看')
  await recipient.expectText('路上慢点开')
  // Several quick taps must accept the gift card only once.
  await recipient.page
    .getByText('开心收下')
    .evaluate((button) => [1, 2, 3].forEach(() => (button as HTMLElement).click()))
  await recipient.expectText('领取成功')
  await recipient.expectText('已领取')
  expect(acceptRequests).toHaveLength(1)
  await recipient.tap('立即查看')
  await recipient.tap('去使用')
  await recipient.expectPage('pages/my/discount_conpon/discount_conpon')
  await recipient.expectText('¥35.50')

  await giver.relaunch('pages/userModule/gift/giftGivingList')
  await giver.page.locator('.lm-card', { hasText: '路上慢点开' }).getByText('已领取').waitFor()
})

test('shows that a gift card has already been accepted if the user retries after a lost response, and then accepts another gift card', async () => {
  const phone = await openPhone({ as: '何老师' })
  await phone.openPage('pages/userModule/gift/giftList')
  await phone.tap('立即查看')
  await phone.dropResponses()
  await phone.tap('开心收下')
  await phone.expectText('网络不太好，可能已领取，请先查看礼品列表')
  // Three seconds after the request, the app reloads the list, which would remove the button. Let the reload fail.
  const listPath = '/api/couponMore/thirdCouponList'
  setFault({ path: listPath, refuse: '系统繁忙' })
  await phone.deliverResponses()
  await phone.tap('开心收下')
  // End the list fault before submitting again, since the popup can only change to the accepted
  // state with fresh data.
  setFault({ path: listPath })
  await phone.tap('再次提交')
  await phone.expectNoText('开心收下')
  await phone.page.locator('.van-popup').getByText('已领取').waitFor()

  await phone.tap('关闭')
  await phone.page.locator('.lm-card', { hasText: '未领取' }).getByText('立即查看').tap()
  await phone.tap('开心收下')
  // This passes only if the two accepted cards were the only open ones in the list.
  await phone.expectNoText('未领取')
})
