/*
 * Checks what a merchant sees about money against what the server has stored. The tests read and
 * change the server's shops, payments and withdrawals directly, mostly for shop 11, while the app
 * runs on the phone of 周德海. Amounts on the server are in cents, and `toYuan` turns them into the
 * text on the screen. Because the tests share these records, they compare the number of
 * withdrawals with an initial count instead of a fixed number.
 */
import { expect, test } from 'vitest'
import { findShopById } from '../server/data/shops.ts'
import { getShopBalance, withdrawals } from '../server/data/wallets.ts'
import { payments } from '../server/pay.ts'
import { findLastSms } from '../server/sms.ts'
import { hoursAgo } from '../server/tables.ts'
import { toYuan } from '../src/common/money.ts'
import { OrderKind } from '../src/records/orderKind.ts'
import { openPhone } from './browser.ts'

/** Opens the form for a withdrawal to WeChat and fills it in. Returns a function that submits the form. */
async function openWithdrawalForm() {
  const phone = await openPhone({ as: '周德海' })
  await phone.startApp()
  // A customer has paid since the app loaded the shop, so the wallet has to load the new balance.
  findShopById(11)!.openingBalance += 5_000
  // Read the balance after the payment above has been added. The page must show this sum, which is
  // 5,000 cents higher than what the app loaded at its start.
  const initialBalance = getShopBalance(findShopById(11)!)
  await phone.openPage('pages/appmerchant/index/bankCard/index-wallet', { isMerchants: 1 })
  await phone.expectText(toYuan(initialBalance))
  await phone.tap('提现申请')
  await phone.fillIn('与微信实名认证的一致', '周德海')
  await phone.tap('获取')
  await phone.expectText('发送成功')
  await phone.fillIn('验证码', findLastSms('13800000002')!.code)
  await phone.fillIn('请输入金额', '120.10')
  // Without `exact`, the name would also match longer labels that contain it, such as 提现申请.
  const withdrawButton = phone.page.getByRole('button', { name: '提现', exact: true })
  async function tapWithdraw() {
    // The button is disabled for a moment after each attempt.
    await expect.poll(() => withdrawButton.isEnabled()).toBe(true)
    // `force` skips Playwright's own checks, including the wait for an enabled button, so the poll
    // above has to do that part.
    await withdrawButton.tap({ force: true })
  }
  // The amount of 120.10 yuan is 12,010 cents, and no fee is taken off here. Both values are
  // computed before the first tap, so they stay fixed while the server's data changes.
  return {
    phone,
    tapWithdraw,
    expectedBalance: toYuan(initialBalance - 12010),
    initialWithdrawalCount: withdrawals.length,
  }
}

test('withdraws money to WeChat only once after several taps, and updates the balance and the records', async () => {
  const { phone, tapWithdraw, expectedBalance, initialWithdrawalCount } = await openWithdrawalForm()
  // While the replies are held, the second and third tap happen before the app knows the result of
  // the first.
  await phone.holdResponses()
  for (let tapCount = 0; tapCount < 3; tapCount++) await tapWithdraw()
  await phone.deliverResponses()
  await phone.expectNoText('提现到微信零钱')
  await phone.expectText(expectedBalance)
  // One new withdrawal isn't enough: the list of refused requests must be empty too, so the server
  // didn't have to turn down a repeated one.
  expect([withdrawals.length, phone.refusedRequests]).toEqual([initialWithdrawalCount + 1, []])
  await phone.tap('出账记录')
  await phone.expectText('-¥120.10')
})

test('tells the merchant to check the records if the reply is lost, and requires a new SMS code for another withdrawal', async () => {
  const { phone, tapWithdraw, expectedBalance, initialWithdrawalCount } = await openWithdrawalForm()
  // The request still reaches the server and only its reply is lost, which is why the count below
  // rises by one although the app can't confirm it.
  await phone.dropResponses()
  await tapWithdraw()
  await phone.expectText('可能已提现，请先查看出账记录')
  await phone.deliverResponses()
  await tapWithdraw()
  await phone.expectText('请输入验证码')
  expect(withdrawals.length).toBe(initialWithdrawalCount + 1)
  await phone.tap('重新绑定')
  await phone.expectPage('pages/my/set/set')
  // Coming back has to load the balance again, because the lost reply couldn't tell the app about
  // the withdrawal.
  await phone.page.goBack()
  await phone.expectText(expectedBalance)
})

test('withdraws the whole balance to a bank card, and shows the fee', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/appmerchant/index/balance/newcash', { isMerchants: 1 })
  await phone.tap('提现申请')
  await phone.expectPage('pages/appmerchant/index/balance/cash')
  await phone.expectText('**** **** **** 0018')
  await phone.waitUntilLoaded()
  const initialWithdrawalCount = withdrawals.length
  // Merchants who leave the page while the balance reloads withdraw nothing.
  await phone.holdResponses()
  await phone.tap('提现申请')
  await phone.page.goBack()
  await phone.expectPage('pages/appmerchant/index/balance/newcash')
  // The late reply must not start a withdrawal from the page that was left. Count only after
  // loading has finished, or such a request could still be on its way.
  await phone.deliverResponses()
  await phone.waitUntilLoaded()
  expect(withdrawals.length).toBe(initialWithdrawalCount)
  await phone.tap('提现申请')
  await phone.expectPage('pages/appmerchant/index/balance/cash')
  await phone.waitUntilLoaded()

  // The balance has decreased in the meantime, so the app shows the merchant the new balance before withdrawing it.
  findShopById(11)!.openingBalance -= 1_000
  await phone.tap('提现申请')
  await phone.expectText('余额已变动，请核对后提现')
  await phone.expectText(toYuan(getShopBalance(findShopById(11)!)))
  expect(withdrawals.length).toBe(initialWithdrawalCount)
  // A customer's payment doesn't stop the withdrawal.
  findShopById(11)!.openingBalance += 50_000
  // Compute this before the tap, because the withdrawal empties the balance. The app hasn't shown
  // the extra 500 yuan yet, but withdraws them too: unlike a lower balance, a higher one needs no
  // second look.
  const newBalance = toYuan(getShopBalance(findShopById(11)!))
  await phone.tap('提现申请')
  await phone.expectPage('pages/appmerchant/index/balance/cashsuccess')
  await phone.expectText('¥2.00')
  await phone.expectText(newBalance)
  await phone.expectText('尾号0018')
  expect(withdrawals.length).toBe(initialWithdrawalCount + 1)

  await phone.page.goBack()
  await phone.expectText('可提现金额:0.00')
  await phone.tap('提现申请')
  await phone.expectText('绑定银行卡后提现金额大于2元才可发起提现申请')
  await phone.page.goBack()
  await phone.expectPage('pages/appmerchant/index/balance/newcash')
  await phone.expectText('0.00')
  await phone.tap('提现记录')
  await phone.expectText('银行卡提现')
})

test('keeps the number of a merchant’s bank card if its field is empty when the merchant saves other changes', async () => {
  const shop = findShopById(11)!
  shop.cash_bank_name = '中国农业银行'
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/appmerchant/mine/bank-card')
  await phone.expectText('中国农业银行')
  await phone.tap('保存')
  await phone.expectText('请输入验证码')
  await phone.tap('获取')
  await phone.expectText('发送成功')
  await phone.fillIn('请填写验证码', findLastSms('13800000002')!.code)
  // `shop` is the server's own record, so the last check sees what saving has written. The card
  // number must survive the empty field, while the bank's name is stored as its short code.
  await phone.fillIn('银行卡号', '')
  await phone.tap('企业')
  await phone.tap('保存')
  await phone.expectText('保存成功')
  expect(shop).toMatchObject({ cash_bank_name: 'ABC', cash_card_no: '6228480402564890018', cash_card_type: 2 })
})

test('loads all payments of a busy shop while scrolling, and keeps the position after a visit to another page', async () => {
  const payment = payments.find(({ orderType, shopId }) => shopId === 11 && orderType === OrderKind.outsideTheApp)!
  // The copies are paid 301 to 550 hours ago, an hour apart, so no two of them share a time or a
  // code. With the original, the shop has at least 251 payments, more than the first 100 rows.
  for (let index = 1; index <= 250; index++) {
    payments.push({ ...payment, code: `old-${index}`, cents: 100, paidAt: hoursAgo(300 + index) })
  }
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/appmerchant/index/balance/newcash', { isMerchants: 1 })
  await phone.expectText('入账记录')
  await phone.waitUntilLoaded()
  const paymentRows = phone.topPage.locator('.list .lm-row')
  expect(await paymentRows.count()).toBe(100)

  const scroller = phone.topPage.locator('.scroller')
  // The text is missing until the last payments have loaded, so a short timeout counts as "not
  // yet" instead of failing. It also has to lie within the 812 pixels of the screen: being further
  // down the page isn't enough.
  const isAtEnd = async () => {
    const endOfList = await phone.topPage
      .getByText('没有更多了')
      .boundingBox({ timeout: 100 })
      .catch(() => null)
    const screenHeight = 812
    return Boolean(endOfList && endOfList.y < screenHeight)
  }
  await expect
    .poll(async () => {
      // Each round scrolls to the current end. More rows then load and move the end down, so a
      // single scroll wouldn't reach the last payment.
      await scroller.evaluate((element) => element.scrollTo(0, element.scrollHeight))
      return isAtEnd()
    })
    .toBe(true)
  expect(await paymentRows.count()).toBeGreaterThan(250)

  await phone.openPage('pages/appmerchant/index/balance/cash')
  await phone.page.goBack()
  await phone.expectPage('pages/appmerchant/index/balance/newcash')
  // Nothing scrolls this time, so the end is in view only if the page has kept both its rows and
  // its position.
  await expect.poll(isAtEnd).toBe(true)
})
