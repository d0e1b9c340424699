import { expect, test } from 'vitest'
import { payments } from '../server/pay.ts'
import { findLastSms } from '../server/sms.ts'
import { findShopById } from '../server/data/shops.ts'
import { getShopBalance, withdrawals } from '../server/data/wallets.ts'
import { hoursAgo } from '../server/tables.ts'
import { toYuan } from '../src/common/money.ts'
import { OrderKind } from '../src/records/orderKind.ts'
import { openPhone } from './browser.ts'

async function openWallet() {
  const phone = await openPhone({ as: '周德海' })
  await phone.start()
  // Somebody has paid since the app has asked for the shop.
  findShopById(11)!.opening += 5_000
  const before = getShopBalance(findShopById(11)!)
  await phone.open('pages/appmerchant/index/bankCard/index-wallet', { isMerchants: 1 })
  await phone.sees(toYuan(before))
  await phone.tap('提现申请')
  await phone.type('与微信实名认证的一致', '周德海')
  await phone.tap('获取')
  await phone.sees('发送成功')
  await phone.type('验证码', findLastSms('13800000002')!.code)
  await phone.type('请输入金额', '120.10')
  const button = phone.page.getByRole('button', { name: '提现', exact: true })
  async function withdraw() {
    // Right after an answer it takes no tap.
    await expect.poll(() => button.isEnabled()).toBe(true)
    await button.tap({ force: true })
  }
  return { phone, withdraw, after: toYuan(before - 12010), known: withdrawals.length }
}

test('a merchant withdraws to WeChat: once, however often he taps, and sees it in balance and records', async () => {
  const { phone, withdraw, after, known } = await openWallet()
  await phone.hold()
  for (let tap = 0; tap < 3; tap++) await withdraw()
  await phone.release()
  await phone.misses('提现到微信零钱')
  await phone.sees(after)
  expect([withdrawals.length, phone.refused]).toEqual([known + 1, []])
  await phone.tap('出账记录')
  await phone.sees('-¥120.10')
})

test('whoever got no answer is told to look, and can’t withdraw again by a tap', async () => {
  const { phone, withdraw, after, known } = await openWallet()
  await phone.lose()
  await withdraw()
  await phone.sees('可能已经提现了，先看看出账记录')
  await phone.release()
  await withdraw()
  await phone.sees('请输入验证码')
  expect(withdrawals.length).toBe(known + 1)
  await phone.tap('重新绑定')
  await phone.isAt('pages/my/set/set')
  await phone.page.goBack()
  await phone.sees(after)
})

test('a merchant withdraws the whole balance to his bank card, and reads the fee', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.open('pages/appmerchant/index/balance/newcash', { isMerchants: 1 })
  await phone.tap('提现申请')
  await phone.isAt('pages/appmerchant/index/balance/cash')
  await phone.sees('**** **** **** 0018')
  await phone.settles()
  const all = withdrawals.length
  // A customer has paid in the meantime: the owner reads first what goes out.
  findShopById(11)!.opening += 50_000
  await phone.tap('提现申请')
  await phone.sees('余额刚刚变了，请看过再提现')
  const purse = toYuan(getShopBalance(findShopById(11)!))
  await phone.sees(purse)
  expect(withdrawals.length).toBe(all)
  await phone.tap('提现申请')
  await phone.isAt('pages/appmerchant/index/balance/cashsuccess')
  await phone.sees('¥2.00')
  await phone.sees(purse)
  await phone.sees('尾号0018')
  expect(withdrawals.length).toBe(all + 1)

  await phone.page.goBack()
  await phone.sees('可提现金额:0.00')
  await phone.tap('提现申请')
  await phone.sees('绑定银行卡后提现金额大于2元才可发起提现申请')
  await phone.page.goBack()
  await phone.isAt('pages/appmerchant/index/balance/newcash')
  await phone.sees('0.00')
  await phone.tap('提现记录')
  await phone.sees('银行卡提现')
})

test('the payout card keeps what wasn’t changed; the code goes to the phone that is named', async () => {
  const shop = findShopById(11)!
  shop.cash_bank_name = '中国农业银行'
  const phone = await openPhone({ as: '周德海' })
  await phone.open('pages/appmerchant/mine/bank-card')
  await phone.sees('中国农业银行')
  await phone.tap('保存')
  await phone.sees('请输入验证码')
  await phone.tap('获取')
  await phone.sees('发送成功')
  await phone.type('请填写验证码', findLastSms('13800000002')!.code)
  await phone.type('银行卡号', '')
  await phone.tap('企业')
  await phone.tap('保存')
  await phone.sees('保存成功')
  expect(shop).toMatchObject({ cash_bank_name: 'ABC', cash_card_no: '6228480402564890018', cash_card_type: 2 })
})

test('a busy shop can scroll to its first payment, and is still there after a look at another page', async () => {
  const payment = payments.find(({ orderType, shopId }) => shopId === 11 && orderType === OrderKind.outsideTheApp)!
  for (let n = 1; n <= 250; n++) payments.push({ ...payment, code: `old-${n}`, cents: 100, paidAt: hoursAgo(300 + n) })
  const phone = await openPhone({ as: '周德海' })
  await phone.open('pages/appmerchant/index/balance/newcash', { isMerchants: 1 })
  await phone.sees('入账记录')
  await phone.settles()
  const rows = phone.top.locator('.list .lm-row')
  expect(await rows.count()).toBe(100)

  const scroller = phone.top.locator('.scroller')
  const isAtEnd = async () => {
    const end = await phone.top
      .getByText('没有更多了')
      .boundingBox({ timeout: 100 })
      .catch(() => null)
    return Boolean(end && end.y < 812)
  }
  await expect
    .poll(async () => {
      await scroller.evaluate((box) => box.scrollTo(0, box.scrollHeight))
      return isAtEnd()
    })
    .toBe(true)
  expect(await rows.count()).toBeGreaterThan(250)

  await phone.open('pages/appmerchant/index/balance/cash')
  await phone.page.goBack()
  await phone.isAt('pages/appmerchant/index/balance/newcash')
  await expect.poll(isAtEnd).toBe(true)
})
