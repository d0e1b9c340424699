import { expect, test } from 'vitest'
import { openPhone } from './browser.ts'

test('sends a gift card to a phone number, and adds it to the recipient’s wallet once it is accepted', async () => {
  const giver = await openPhone({ as: '林小满' })
  await giver.open('pages/userModule/gift/index')
  await giver.tap('送礼')
  await giver.isAt('pages/userModule/gift/giftGiving')
  for (const [field, text, errorMessage] of [
    ['请输入收礼人手机号', '12800000004', '请正确输入收礼人电话'],
    ['请输入收礼人手机号', '13800000004', '请正确输入收礼金额'],
    ['请输入收礼金额', '0', '请正确输入收礼金额'],
    ['请输入收礼金额', '35.5', '请输入祝福语'],
    ['请输入祝福语', '路上慢点开', '请输入送礼人姓名'],
  ] as const) {
    await giver.type(field, text)
    await giver.tap('确认')
    await giver.sees(errorMessage)
  }
  await giver.type('请输入送礼人姓名', '小满')
  await giver.tap('确认')
  await giver.sees('您好:')
  await giver.page.locator('.van-popup').getByText('确认').tap()
  await giver.tap('微信')
  await giver.tap('支付')
  await giver.isAt('pages/publicPage/successpay')

  const recipient = await openPhone({ as: '赵大勇' })
  const acceptRequests: string[] = []
  recipient.page.on('request', (request) => request.url().endsWith('/getThird') && acceptRequests.push(request.url()))
  await recipient.open('pages/userModule/gift/index')
  await recipient.tap('收礼')
  await recipient.sees('13800000004')
  await recipient.tap('确认')
  await recipient.tap('立即查看')
  await recipient.sees('路上慢点开')
  await recipient.page
    .getByText('开心收下')
    .evaluate((button) => [1, 2, 3].forEach(() => (button as HTMLElement).click()))
  await recipient.sees('领取成功')
  await recipient.sees('已领取')
  expect(acceptRequests).toHaveLength(1)
  await recipient.tap('立即查看')
  await recipient.tap('去使用')
  await recipient.isAt('pages/my/discount_conpon/discount_conpon')
  await recipient.sees('¥35.50')

  await giver.relaunch('pages/userModule/gift/giftGivingList')
  await giver.page.locator('.lm-card', { hasText: '路上慢点开' }).getByText('已领取').waitFor()
})

test('shows that a gift card is already accepted if the user retries after a lost response', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/userModule/gift/giftList')
  await phone.tap('立即查看')
  await phone.lose()
  await phone.tap('开心收下')
  await phone.sees('可能已经领了，稍后看看')
  await phone.release()
  await phone.tap('开心收下')
  await phone.tap('再办一次')
  await phone.misses('开心收下')
  await phone.page.locator('.van-popup').getByText('已领取').waitFor()
})
