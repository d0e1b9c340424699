import { expect, test } from 'vitest'
import { getChipNumber } from '../server/data/farm.ts'
import { getBeefLabelUrl, meatOrders } from '../server/data/meatPlants.ts'
import { orders } from '../server/data/orders.ts'
import { findLastSms } from '../server/sms.ts'
import { hoursAgo } from '../server/tables.ts'
import { toCents, toYuan } from '../src/common/money.ts'
import { formatTime } from '../src/common/time.ts'
import { choosePicture, openPhone, photographQrCode, scanPhoto, type Phone } from './browser.ts'

/** Signs a user in and opens the home page. */
async function openHomePage(nickname: string) {
  const phone = await openPhone({ as: nickname })
  await phone.openPage('pages/tabBar/index/index')
  return phone
}
/** Opens the home page and taps one button after the other. */
async function tapFromHomePage(phone: Phone, ...buttons: string[]) {
  await phone.relaunch('pages/tabBar/index/index')
  for (const button of buttons) await phone.tap(button)
}

const orderNoticeType = 1
const paymentNoticeType = 2
/**
 * Opens the list of notices, taps the notice with this title, and waits until another page covers the list. Skips the
 * home page, because on a busy machine the detour takes several seconds.
 */
async function openNotice(phone: Phone, title: string, noticeType = orderNoticeType) {
  await phone.relaunch('pages/tabBar/information/notify_list', { id: noticeType })
  await phone.tap(title)
  await phone.expectNoText(title)
}
/** Taps a button of the open dialog. */
const tapDialogButton = (phone: Phone, buttonText: string) =>
  phone.page.locator('.van-dialog').getByText(buttonText, { exact: true }).last().tap()

/** Pays in the mock mini program, which has to show this amount beside its payment button. */
async function payInWeChat(phone: Phone, amount: string) {
  await phone.tap('微信')
  await phone.expectText('微信小程序')
  await phone.page.locator('.lm-bar', { hasText: '支付' }).getByText(amount).waitFor()
  await phone.page.getByRole('button', { name: '支付', exact: true }).last().tap()
}

/** Opens the merchant's home page and returns the balance that it shows, in cents. */
async function readMerchantBalance(merchant: Phone) {
  await merchant.relaunch('pages/appmerchant/index/index2')
  const balanceRow = merchant.topPage.locator('.lm-row', { hasText: '余额' })
  const [balanceInYuan] = (await balanceRow.innerText()).match(/[\d.]+/)!
  return toCents(balanceInYuan)
}

test('ships and refunds a product, and shows the buyer and the merchant the same amounts', async () => {
  const [buyer, merchant] = [await openHomePage('何老师'), await openHomePage('周德海')]
  const initialBalance = await readMerchantBalance(merchant)
  // The buyer orders a product for its flash sale price.
  await tapFromHomePage(buyer, '全部分类', '活动', '限时秒杀', '红芸豆 1 公斤')
  await buyer.expectText('合计:¥9.90')
  await buyer.tap('立即下单')
  await payInWeChat(buyer, '¥9.90')
  await buyer.expectPage('pages/publicPage/successpay')

  // The merchant ships the product.
  await tapFromHomePage(merchant, '通知', '订单通知', '有新订单')
  await merchant.expectText('书院街 8 号教师楼')
  await merchant.expectText('¥9.90')
  await merchant.expectNoText('¥12.50')
  await merchant.tap('确认发货')
  await merchant.fillIn('请输入物流公司和单号', '中通 ZT88')
  await merchant.page.getByRole('dialog').getByText('确认发货').tap()
  await merchant.expectText('发货成功')
  expect(await readMerchantBalance(merchant)).toBe(initialBalance)
  await openNotice(buyer, '商家发货了：中通 ZT88')
  await buyer.expectText('¥9.90')
  await buyer.expectNoText('¥12.50')
  await buyer.tap('确认收货')
  await tapDialogButton(buyer, '确认收货')
  await buyer.expectText('待评价')

  // The merchant gets the money as soon as the buyer has confirmed the delivery.
  expect(await readMerchantBalance(merchant)).toBe(initialBalance + 990)
  await merchant.tap('提现')
  await merchant.expectText(toYuan(initialBalance + 990))
  await merchant.expectText('+¥9.90')
  await tapFromHomePage(merchant, '我的', '企业服务', '产品供应商', '账单明细')
  await merchant.expectText('¥9.90')
  await openNotice(buyer, '付款成功 9.90 元', paymentNoticeType)
  await buyer.expectText('老槐树粮油铺')
  await buyer.expectText('¥9.90')

  // Products can't be returned on the day of purchase, so pretend that the order is from yesterday.
  orders[0]!.create_time = formatTime(hoursAgo(24))
  // The merchant refuses the first request to return the product, and accepts the second one.
  for (const [noticeForBuyer, reason, decision, result] of [
    ['不合适？明天起能退货', '不好吃', '拒绝退货', '已拒绝'],
    ['商家没有同意退货，可以再说说理由', '煮不烂', '同意退货', '已同意'],
  ] as const) {
    await openNotice(buyer, noticeForBuyer)
    await buyer.fillIn('请输入退货理由', reason)
    await buyer.tap('确认退货')
    await buyer.expectText('已发送给商家')
    await openNotice(merchant, '有人想退货，等你答复')
    await merchant.expectText(reason)
    await merchant.tap(decision)
    await merchant.expectText(result)
  }
  await openNotice(buyer, '退款 9.90 元', paymentNoticeType)
  await expect.poll(() => readMerchantBalance(merchant)).toBe(initialBalance)
})

test('notifies the buyer, the shop and the rider about each step of a takeaway order', async () => {
  const [buyer, shop, rider] = [
    await openHomePage('何老师'),
    await openHomePage('罗四妹'),
    await openHomePage('赵大勇'),
  ]
  await tapFromHomePage(buyer, '全部分类', '吃饭', '早点', '桑溪早点铺', '价格确认')
  await buyer.tap('配送时间')
  await buyer.tap(String(new Date().getFullYear() + 1))
  await buyer.tap('下一步')
  await buyer.tap('确认')
  await buyer.tap('立即下单')
  // The app only tells the mini program the price of the meal. The mini program adds the packaging and delivery fees.
  await payInWeChat(buyer, '¥31.00')
  await buyer.expectPage('pages/wmall/my/list/list')
  await buyer.expectText('¥31.00')
  const orderNumber = `#${orders[0]!.id}`

  // The rider accepts the order, and the shop prepares the meal.
  await openNotice(shop, '有新的外卖订单')
  await shop.expectText('¥31.00')
  await tapFromHomePage(rider, '全部分类', '商户和员工', '骑手首页')
  await rider.page.getByRole('switch').tap()
  await rider.expectText('修改成功')
  await rider.tap('抢单')
  const findOrderCard = (phone: Phone) => phone.topPage.locator('.lm-card', { hasText: orderNumber })
  await findOrderCard(rider).getByText('抢单').tap()
  await tapDialogButton(rider, '抢单')
  await rider.expectPage('pages/wmall/wmaller/order_detail/order_detail')
  await openNotice(shop, '骑手接单了，可以开始做')
  await findOrderCard(shop).getByText('已做完').tap()
  await shop.expectText('已通知骑手尽快取货')
  await openNotice(rider, '餐做好了，可以去取')
  await rider.expectText(orderNumber)
  await rider.tap('取货')
  await rider.expectText('取货成功')
  await openNotice(buyer, '骑手取到了，正在送来')
  await buyer.expectText('骑手配送中')
  await rider.topPage.getByRole('button', { name: '送达', exact: true }).tap()
  await tapDialogButton(rider, '送达')
  await rider.expectText('配送成功')
  await openNotice(rider, '配送费到账 3.00 元', paymentNoticeType)
  await openNotice(buyer, '东西送到了')
  await buyer.expectText('已完成')
})

/** Opens the page of an animal by scanning its chip. The chip reader starts the app with a deep link. */
async function scanCattleChip(phone: Phone, chipNumber: string) {
  await phone.relaunch('pages/tabBar/index/index')
  await phone.page.evaluate((link) => window.lumaro.launch(link), `lumaro://chipnub=${chipNumber}`)
  // The app opens the link when the user returns to the app.
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await phone.expectPage('pages/buysellcattle/cardindex')
}
/** Sets the text that the phone's scanner will return. */
const setScanResult = (phone: Phone, text: string) =>
  phone.page.evaluate((code) => window.lumaro.setMockResult('scan', code), text)

/** Creates and confirms an order for one animal. Slaughterhouses and cutting plants use the same steps. */
async function processAnimal(phone: Phone, role: string, chipNumber: string) {
  await tapFromHomePage(phone, '我的', '企业服务', role, '创建订单')
  await phone.fillIn('请输入数量', '1')
  await phone.page.getByText('请输入检测机构名称').filter({ visible: true }).last().tap()
  await phone.page.locator('.van-picker__confirm').filter({ visible: true }).tap()
  await phone.tap('创建订单')
  await phone.expectText('创建成功')
  await phone.expectText(meatOrders.at(-1)!.order_num!)
  await phone.tap('添加芯片')
  await phone.fillIn('请输入芯片编号', chipNumber)
  const selectButton = phone.page.getByRole('button', { name: '选择', exact: true })
  await expect.poll(() => selectButton.count()).toBe(1)
  if (role === '屠宰企业') await phone.fillIn('请输入接牛码', 'JN-7')
  await selectButton.tap()
  await phone.tap('确认添加')
  await phone.expectText('添加成功')
  await phone.tap('确认')
  await phone.expectText('确认成功')
}

test('tracks an animal from its sale to the beef label, which names the farm and the slaughterhouse', async () => {
  const chipNumber = getChipNumber(120)
  const labelNumber = 880_021
  const [seller, buyer] = [await openHomePage('吴春生'), await openHomePage('孟远山')]
  // A farmer sells the animal, and the buyer pays.
  await scanCattleChip(seller, chipNumber)
  await seller.tap('销售')
  await seller.fillIn('重量(斤)', '570')
  await seller.fillIn('单价(元/斤)', '14.5')
  await seller.tap('立即销售')
  await seller.fillIn('请输入姓名', '孟远山')
  await seller.fillIn('请输入电话', '13800000013')
  await seller.fillIn('请输入收货地址', '石桥镇五里坡 7 组')
  await choosePicture(seller, '添加图片')
  await seller.tap('获取验证码')
  await seller.expectText('验证码已发送')
  await seller.fillIn('请输入验证码', findLastSms('13800000003')!.code)
  await seller.tap('确认')
  await seller.expectPage('pages/buysellcattle/cardshare')
  await seller.expectNoText('下单成功')
  await tapFromHomePage(buyer, '扫一扫')
  await scanPhoto(buyer, await photographQrCode(seller))
  await buyer.expectPage('pages/buysellcattle/cattleorderpay')
  await buyer.tap('立即支付')
  await payInWeChat(buyer, '¥100.00')
  await buyer.expectPage('pages/publicPage/successpay')
  await openNotice(seller, '收款 100.00 元', paymentNoticeType)
  await seller.expectText('¥100.00')

  // The buyer confirms the delivery with an SMS code.
  await scanCattleChip(buyer, chipNumber)
  await buyer.tap('签收')
  await buyer.tap('确认收货')
  await buyer.tap('获取验证码')
  await buyer.expectText('验证码已发送')
  await buyer.fillIn('请输入验证码', findLastSms('13800000013')!.code)
  await buyer.tap('确认')
  await buyer.expectPage('pages/buysellcattle/servicecenter')

  // The animal is slaughtered and cut, and the beef gets a label.
  const [slaughterhouse, cuttingPlant, consumer] = [
    await openHomePage('卢大海'),
    await openHomePage('韩玉琴'),
    await openHomePage('林小满'),
  ]
  await processAnimal(slaughterhouse, '屠宰企业', chipNumber)
  // From now on, the buyer can't sell the animal.
  await scanCattleChip(buyer, chipNumber)
  await buyer.tap('销售')
  await buyer.expectText('无权限')
  await processAnimal(cuttingPlant, '分割企业', chipNumber)
  await cuttingPlant.tap('已完成')
  await cuttingPlant.tap('牛肉绑码')
  await setScanResult(cuttingPlant, getBeefLabelUrl(labelNumber))
  await cuttingPlant.tap('单个绑定')
  await cuttingPlant.expectText('绑定成功')

  // A consumer scans the label.
  await setScanResult(consumer, getBeefLabelUrl(labelNumber))
  await consumer.tap('扫一扫')
  await consumer.expectPage('pages/buysellcattle/info')
  for (const text of [`${chipNumber}-${labelNumber}`, '石桥孟家牛场', '桑溪牛羊屠宰点']) {
    await consumer.expectText(text)
  }
  // The page must not claim that the beef has passed an inspection, because nobody has uploaded a certificate.
  expect(await consumer.page.getByText('合格', { exact: true }).count()).toBe(0)
})
