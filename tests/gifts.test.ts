import { expect, test } from 'vitest'
import { openPhone } from './browser.ts'

test('a gift card goes to a phone number, and once accepted lies in the wallet of whoever got it', async () => {
  const giver = await openPhone({ as: '林小满' })
  await giver.open('pages/userModule/gift/index')
  await giver.tap('送礼')
  await giver.isAt('pages/userModule/gift/giftGiving')
  for (const [field, text, complaint] of [
    ['请输入收礼人手机号', '12800000004', '请正确输入收礼人电话'],
    ['请输入收礼人手机号', '13800000004', '请正确输入收礼金额'],
    ['请输入收礼金额', '0', '请正确输入收礼金额'],
    ['请输入收礼金额', '35.5', '请输入祝福语'],
    ['请输入祝福语', '路上慢点开', '请输入送礼人姓名'],
  ] as const) {
    await giver.type(field, text)
    await giver.tap('确认')
    await giver.sees(complaint)
  }
  await giver.type('请输入送礼人姓名', '小满')
  await giver.tap('确认')
  await giver.sees('您好:')
  await giver.page.locator('.van-popup').getByText('确认').tap()
  await giver.tap('微信')
  await giver.tap('支付')
  await giver.isAt('pages/publicPage/successpay')

  const driver = await openPhone({ as: '赵大勇' })
  const accepted: string[] = []
  driver.page.on('request', (request) => request.url().endsWith('/getThird') && accepted.push(request.url()))
  await driver.open('pages/userModule/gift/index')
  await driver.tap('收礼')
  await driver.sees('13800000004')
  await driver.tap('确认')
  await driver.tap('立即查看')
  await driver.sees('路上慢点开')
  await driver.page.getByText('开心收下').evaluate((button) => [1, 2, 3].forEach(() => (button as HTMLElement).click()))
  await driver.sees('领取成功')
  await driver.sees('已领取')
  expect(accepted).toHaveLength(1)
  await driver.tap('立即查看')
  await driver.tap('去使用')
  await driver.isAt('pages/my/discount_conpon/discount_conpon')
  await driver.sees('¥35.50')

  await giver.relaunch('pages/userModule/gift/giftGivingList')
  await giver.page.locator('.lm-card', { hasText: '路上慢点开' }).getByText('已领取').waitFor()
})

test('whoever lost the answer when he accepted a gift card learns that he has it', async () => {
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
