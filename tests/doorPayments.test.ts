/*
 * Pays for door orders through simulated phones and checks the result in the server's own order
 * records. The tests and the server share these records, so a test can play the supplier, the
 * factory or a second phone by assigning to an order between two taps. Most of the cases depend on
 * when that assignment happens: after the payment sheet has opened, but before the user chooses
 * how to pay. The expectations then cover both what the phone shows and what the record contains.
 */
import { expect, test } from 'vitest'
import { doorOrders } from '../server/data/doorOrders.ts'
import { findDoorVariant } from '../server/data/doors.ts'
import { findLastSms } from '../server/sms.ts'
import { DoorState } from '../src/records/doorState.ts'
import { choosePicture, expectSameAmountInWeChat, openPhone, type Phone } from './browser.ts'
import { sampleQueries } from './samples.ts'
import { openInWeChatBrowser } from './weChatBrowser.ts'

/** Pays the amount on the open payment page from the balance, and goes back to the order. */
async function payAndGoBack(phone: Phone, amountInYuan: string) {
  await phone.expectPage('pages/doorDupplyChain/buyWood/lijipay')
  await phone.expectText(amountInYuan)
  await phone.tap('立即支付')
  await phone.payWithBalance()
  await phone.expectPage('pages/publicPage/successpay')
  await phone.tap('返回')
}

test('lets a dealer pay the deposit and the final payment of an order, sign for the doors and review them', async () => {
  // This is the object in the server's array, not a copy. Changes made here reach the app, and the
  // expectations below read what the app's requests have stored.
  const order = doorOrders.find(({ id }) => id === 91002)!
  // The dealer has to sign for the delivery with an SMS code.
  order.jiu = 1
  const phone = await openPhone({ as: '许木匠' })
  await phone.openPage('pages/doorDupplyChain/buyWood/orderList', { merchantId: 0, shangjia: 0, current: 1 })
  await phone.tap('支付订金')
  await payAndGoBack(phone, '1404')
  await phone.expectPage('pages/doorDupplyChain/buyWood/orderList')
  await phone.expectNoText('支付订金')
  expect(order.status).toBe(DoorState.depositPaid)

  // Pretend that the factory has finished the doors, so that the final payment is due.
  order.statusSince = 0
  await phone.openPage('pages/doorDupplyChain/my/orderDetail', { id: order.id, type: 2, status: 99 })
  await phone.tap('付尾款')
  await payAndGoBack(phone, '3381')
  // The server may still return the unpaid order for a moment. The app then asks before the dealer pays again.
  const paymentTime = order.small_balance_time
  order.small_balance_time = 0
  // The parameter daifutype selects the payment: 2 asks for the final payment here, while the test
  // of the changed deposit uses 1.
  await phone.openPage('pages/doorDupplyChain/buyWood/lijipay', { id: order.id, type: 2, daifutype: 2 })
  await phone.tap('立即支付')
  await phone.payWithBalance()
  await phone.expectText(/已支付成功/)
  // Restore the payment before the app opens the order, because only a paid order can go on to the
  // delivery.
  order.small_balance_time = paymentTime
  await phone.tap('查看订单')
  await phone.tap('确认收货')
  await phone.tap('确定')
  await phone.expectText('请填写验证码')
  await phone.tap('获取验证码')
  // The pattern accepts 50 to 59 seconds, so it doesn't depend on the exact moment at which the
  // countdown is read.
  await phone.expectText(/5\d秒后重新获取/)
  await choosePicture(phone, '添加图片')
  // Read the code only after the countdown has appeared. Before the request there may be no SMS at
  // all, and reading its code would throw.
  await phone.fillIn('请输入验证码', findLastSms('13800000005')!.code)
  await phone.tap('确定')
  await phone.expectText('收货成功')

  await phone.tap('去评价')
  await phone.fillIn('评语', '门缝很严')
  await phone.tap('发布')
  await phone.expectPage('pages/doorDupplyChain/my/orderDetail')
  await phone.expectText('已完成')
  expect(order).toMatchObject({
    status: DoorState.finished,
    is_discuss: 1,
    discuss_content: '门缝很严',
    get_address: expect.stringContaining('县'),
    get_img: expect.stringContaining('/'),
  })
})

test('tells dealers which customer each of their orders is for', async () => {
  for (const order of doorOrders) order.address_data = { nickname: '万师傅' }
  const phone = await openPhone({ as: '许木匠' })
  // With "as const", the entries keep their literal types. As plain strings, they would leave the
  // page path below unchecked by the compiler.
  for (const list of [
    'buyWood/orderList',
    'buyWood/maodaifudingjin',
    'buyWood/maodaifuweikuan',
    'doorFactorySell/orderList',
  ] as const) {
    await phone.relaunch(`pages/doorDupplyChain/${list}`, { merchantId: 0, shangjia: 0 })
    await phone.expectText('万师傅')
  }
})

test('doesn’t charge the dealer if the supplier has just changed the deposit', async () => {
  const order = doorOrders.find(({ id }) => id === 91002)!
  const phone = await openPhone({ as: '许木匠' })
  await phone.openPage('pages/doorDupplyChain/buyWood/lijipay', { id: order.id, type: 2, daifutype: 1 })
  await phone.tap('立即支付')
  await phone.expectText(/1404/)
  // The sheet already shows 1404 at this point, so the payment starts from an outdated amount.
  order.deposit = '1500.00'
  await phone.payWithBalance()
  await phone.expectText('价格有变动，请核对订单')
  await phone.expectText(/1500/)
  expect(order.status).toBe(DoorState.depositDue)
})

test('shows the new deposit instead of charging it if the supplier has changed it while the payment sheet is open', async () => {
  const phone = await openPhone({ as: '许木匠' })
  const orderForm = 'pages/doorDupplyChain/cart/makeOrder'
  await phone.openPage(orderForm, sampleQueries[orderForm])
  await phone.tap('提交订单')
  await phone.expectText('微信')
  // The text 微信 proves that the sheet is open, so this change comes too late for the amount that
  // the sheet was opened with.
  findDoorVariant(55110)!.start_num = 780
  await phone.tap('微信')
  await phone.expectText('价格有变动，请核对订单')
  // Let the form load the new price first. Otherwise the second submission could still use the old
  // one.
  await phone.waitUntilLoaded()
  await phone.tap('提交订单')
  await expectSameAmountInWeChat(phone)
})

test('takes a deposit only once from two people, even if the final payment has the same amount', async () => {
  const order = doorOrders.find(({ id }) => id === 91013)!
  // With 990 yuan for both payments, comparing amounts can't reveal that the deposit has been
  // paid. Only the state of the order can.
  Object.assign(order, { deposit: '990.00', small_balance: '990.00' })
  const consumer = await openPhone({ as: '林小满' })
  await openInWeChatBrowser(consumer, 'pages/doorDupplyChain/agentSell/orderPay', { id: order.id })
  const returnToApp = () => consumer.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  // Makes the deposit due again, which also undoes the payment of the previous round. The page has
  // to show 待付订金 before the tap, or the sheet could open for the final payment.
  async function openPaymentSheet() {
    Object.assign(order, { deposit_time: 0, status: DoorState.depositDue })
    await returnToApp()
    await consumer.expectText('待付订金')
    await consumer.tap('立即支付')
    await consumer.expectText('微信')
  }
  // Changes only the server's record. The page keeps showing the unpaid deposit until it loads the
  // order again.
  const payDepositOnOtherPhone = () => Object.assign(order, { deposit_time: 1, status: DoorState.depositPaid })

  await openPaymentSheet()
  payDepositOnOtherPhone()
  await consumer.tap('微信')
  await consumer.expectText('订单有变动，请核对后支付')
  await consumer.expectText('待付尾款')
  await consumer.expectNoText('微信')

  // If the page loads the order before the tap, the payment sheet closes.
  await openPaymentSheet()
  payDepositOnOtherPhone()
  await returnToApp()
  await consumer.expectText('待付尾款')
  await consumer.expectNoText('微信')
  expect(order.small_balance_time).toBe(0)
})

test('asks before a salesperson pays the same deposit again while the server hasn’t registered the first payment', async () => {
  const phone = await openPhone({ as: '陆平' })
  const orderForm = 'pages/doorDupplyChain/agentSell/makeOrder'
  await phone.openPage(orderForm, sampleQueries[orderForm])
  await phone.page.getByLabel('订金', { exact: true }).fill('150')
  await phone.tap('请填写您的收货信息')
  await phone.tap(/槐树街/)
  await phone.tap('立即预定')
  await phone.expectText('token')
  await phone.tap('支付')
  await phone.expectText('支付成功')
  // New orders are appended, so the last one is the order that was just paid. Resetting it
  // imitates a server that hasn't registered the payment.
  Object.assign(doorOrders.at(-1)!, { status: DoorState.depositDue, deposit_time: 0 })
  await phone.openPage('pages/doorDupplyChain/agentSell/shenheOrderList', { merchantId: 3446 })
  await phone.tap('支付订金')
  await phone.tap('生成订单')
  await phone.tap('微信')
  await phone.expectText(/已支付成功/)
})

test('doesn’t ask for the final payment again if the deposit turns 12 hours old during the payment', async () => {
  const phone = await openPhone()
  const paymentLink = sampleQueries['pages/doorDupplyChain/kesto']
  await phone.openPage('pages/doorDupplyChain/kesto', paymentLink)
  await phone.tap('立即支付')
  await phone.tap('微信')
  await phone.tap('支付')
  await phone.expectText('支付成功')
  const depositTime = Date.now()
  // Moves only the clock of the page, counted from the deposit. For example, 11.9 hours are
  // 42,840,000 ms.
  const setHoursSinceDeposit = (hours: number) => phone.page.clock.setSystemTime(depositTime + hours * 3_600_000)
  // The factory has finished the doors, so the final payment is due.
  doorOrders.find(({ id }) => id === 91002)!.status = DoorState.restDue
  await setHoursSinceDeposit(11.9)
  await phone.tap('再付一笔')
  await phone.tap('继续付款')
  // The final payment started at 11.9 hours and ends after 12.1, so the 12-hour mark passes while
  // the sheet is open.
  await setHoursSinceDeposit(12.1)
  await phone.tap('微信')
  await phone.tap('支付')
  await phone.expectText('支付成功')
  await phone.expectNoText('立即支付')

  // The order has another payment link, for a different amount that nobody has paid yet.
  await phone.openPage('pages/doorDupplyChain/kesto', { ...paymentLink, money: '3381.00' })
  await phone.waitUntilLoaded()
  await phone.expectText('立即支付')
})
