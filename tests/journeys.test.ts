import { expect, test } from 'vitest'
import { findLastSms } from '../server/sms.ts'
import { hoursAgo } from '../server/tables.ts'
import { getChipNumber } from '../server/data/farm.ts'
import { labelText } from '../server/data/meatWorks.ts'
import { orders } from '../server/data/orders.ts'
import { toCents, toYuan } from '../src/common/money.ts'
import { formatTime } from '../src/common/time.ts'
import { choosePicture, openPhone, photoOfCode, scanPhoto, type Phone } from './browser.ts'

/** Somebody who has just opened the app. */
async function atHome(as: string) {
  const phone = await openPhone({ as })
  await phone.open('pages/tabBar/index/index')
  return phone
}
async function goTo(phone: Phone, ...ways: string[]) {
  await phone.relaunch('pages/tabBar/index/index')
  for (const way of ways) await phone.tap(way)
}

const orderNotices = 1
const paymentNotices = 2
/**
 * Taps the notice that tells a person about the next step. Opens the list of notices directly, since on a busy machine the
 * way there from the home tab takes seconds each time.
 */
async function follow(phone: Phone, title: string, id = orderNotices) {
  await phone.relaunch('pages/tabBar/information/notify_list', { id })
  await phone.tap(title)
  await phone.misses(title)
}
const sayYes = (phone: Phone, deed: string) =>
  phone.page.locator('.van-dialog').getByText(deed, { exact: true }).last().tap()

/** Pays in the mini program, which names the sum at its button. */
async function payInWeChat(phone: Phone, sum: string) {
  await phone.tap('微信')
  await phone.sees('微信小程序')
  await phone.page.locator('.lm-bar', { hasText: '支付' }).getByText(sum).waitFor()
  await phone.page.getByRole('button', { name: '支付', exact: true }).last().tap()
}

/** What a shop's first page says that it has, in cents. */
async function purse(shop: Phone) {
  await shop.relaunch('pages/appmerchant/index/index2')
  const row = shop.top.locator('.lm-row', { hasText: '余额' })
  return toCents((await row.innerText()).match(/[\d.]+/)![0])
}

test('goods are bought, shipped, paid for and taken back, with the same sums for both', async () => {
  const [buyer, shop] = [await atHome('何老师'), await atHome('周德海')]
  const before = await purse(shop)
  await goTo(buyer, '全部分类', '活动', '限时秒杀', '红芸豆 1 公斤')
  await buyer.sees('合计:¥9.90')
  await buyer.tap('立即下单')
  await payInWeChat(buyer, '¥9.90')
  await buyer.isAt('pages/publicPage/successpay')

  await goTo(shop, '通知', '订单通知', '有新订单')
  await shop.sees('书院街 8 号教师楼')
  await shop.sees('¥9.90')
  await shop.misses('¥12.50')
  await shop.tap('确认发货')
  await shop.type('请输入物流公司和单号', '中通 ZT88')
  await shop.page.getByRole('dialog').getByText('确认发货').tap()
  await shop.sees('发货成功')
  expect(await purse(shop)).toBe(before)
  await follow(buyer, '商家发货了：中通 ZT88')
  await buyer.sees('¥9.90')
  await buyer.misses('¥12.50')
  await buyer.tap('确认收货')
  await sayYes(buyer, '确认收货')
  await buyer.sees('待评价')

  expect(await purse(shop)).toBe(before + 990)
  await shop.tap('提现')
  await shop.sees(toYuan(before + 990))
  await shop.sees('+¥9.90')
  await goTo(shop, '我的', '企业服务', '产品供应商', '账单明细')
  await shop.sees('¥9.90')
  await follow(buyer, '付款成功 9.90 元', paymentNotices)
  await buyer.sees('老槐树粮油铺')
  await buyer.sees('¥9.90')

  // Nothing can be returned on the day it was bought.
  orders[0]!.create_time = formatTime(hoursAgo(24))
  for (const [answer, said] of [
    ['拒绝退货', '已拒绝'],
    ['同意退货', '已同意'],
  ] as const) {
    await follow(buyer, answer === '拒绝退货' ? '不合适？明天起能退货' : '商家没有同意退货，可以再说说理由')
    await buyer.type('请输入退货理由', '煮不烂')
    await buyer.tap('确认退货')
    await buyer.sees('已发送给商家')
    await follow(shop, '有人想退货，等你答复')
    await shop.sees('煮不烂')
    await shop.tap(answer)
    await shop.sees(said)
  }
  await follow(buyer, '退款 9.90 元', paymentNotices)
  expect(await purse(shop)).toBe(before)
})

test('each notice about a meal calls the next one, until it is at the door', async () => {
  const [buyer, shop, rider] = [await atHome('何老师'), await atHome('罗四妹'), await atHome('赵大勇')]
  await goTo(buyer, '全部分类', '吃饭', '早点', '桑溪早点铺', '价格确认')
  await buyer.tap('配送时间')
  await buyer.tap(String(new Date().getFullYear() + 1))
  await buyer.tap('下一步')
  await buyer.tap('确认')
  await buyer.tap('立即下单')
  // With boxes and the way, which the app leaves to the mini program.
  await payInWeChat(buyer, '¥31.00')
  await buyer.isAt('pages/wmall/my/list/list')
  await buyer.sees('¥31.00')
  const number = `#${orders[0]!.id}`

  await follow(shop, '有新的外卖订单')
  await shop.sees('¥31.00')
  await goTo(rider, '全部分类', '商户和员工', '骑手首页')
  await rider.page.getByRole('switch').tap()
  await rider.sees('修改成功')
  await rider.tap('抢单')
  const card = (phone: Phone) => phone.top.locator('.lm-card', { hasText: number })
  await card(rider).getByText('抢单').tap()
  await sayYes(rider, '抢单')
  await rider.isAt('pages/wmall/wmaller/order_detail/order_detail')
  await follow(shop, '骑手接单了，可以开始做')
  await card(shop).getByText('已做完').tap()
  await shop.sees('已通知骑手尽快取货')
  await follow(rider, '餐做好了，可以去取')
  await rider.sees(number)
  await rider.tap('取货')
  await rider.sees('取货成功')
  await follow(buyer, '骑手取到了，正在送来')
  await buyer.sees('骑手配送中')
  await rider.tap('送达')
  await sayYes(rider, '送达')
  await rider.sees('配送成功')
  await follow(rider, '配送费到账 3.00 元', paymentNotices)
  await follow(buyer, '东西送到了')
  await buyer.sees('已完成')
})

/** The chip reader opens the app by its link. */
async function readChip(phone: Phone, chip: string) {
  await goTo(phone)
  await phone.page.evaluate((link) => window.lumaro.launch(link), `lumaro://chipnub=${chip}`)
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await phone.isAt('pages/buysellcattle/cardindex')
}
const scans = (phone: Phone, text: string) =>
  phone.page.evaluate((code) => window.lumaro.setMockResult('scan', code), text)

/** Slaughterhouse and cutting plant work alike. */
async function work(phone: Phone, role: string, chip: string) {
  await goTo(phone, '我的', '企业服务', role, '创建订单')
  await phone.type('请输入数量', '1')
  await phone.page.getByText('请输入检测机构名称').filter({ visible: true }).last().tap()
  await phone.page.locator('.van-picker__confirm').filter({ visible: true }).tap()
  await phone.tap('创建订单')
  await phone.sees('创建成功')
  await phone.tap('添加芯片')
  await phone.type('请输入芯片编号', chip)
  const found = phone.page.getByRole('button', { name: '选择', exact: true })
  await expect.poll(() => found.count()).toBe(1)
  if (role === '屠宰企业') await phone.type('请输入接牛码', 'JN-7')
  await found.tap()
  await phone.tap('确认添加')
  await phone.sees('添加成功')
  await phone.tap('确认')
  await phone.sees('确认成功')
}

test('an animal is sold, paid, signed for and slaughtered, and its label tells that way', async () => {
  const chip = getChipNumber(120)
  const [seller, buyer] = [await atHome('吴春生'), await atHome('孟远山')]
  await readChip(seller, chip)
  await seller.tap('销售')
  await seller.type('重量(斤)', '570')
  await seller.type('单价(元/斤)', '14.5')
  await seller.tap('立即销售')
  await seller.type('请输入姓名', '孟远山')
  await seller.type('请输入电话', '13800000013')
  await seller.type('请输入收货地址', '石桥镇五里坡 7 组')
  await choosePicture(seller, '添加图片')
  await seller.tap('获取验证码')
  await seller.sees('验证码已发送')
  await seller.type('请输入验证码', findLastSms('13800000003')!.code)
  await seller.tap('确认')
  await seller.isAt('pages/buysellcattle/cardshare')
  await seller.misses('下单成功')
  await goTo(buyer, '扫一扫')
  await scanPhoto(buyer, await photoOfCode(seller))
  await buyer.isAt('pages/buysellcattle/cattleorderpay')
  await buyer.tap('立即支付')
  await payInWeChat(buyer, '¥100.00')
  await buyer.isAt('pages/publicPage/successpay')
  await follow(seller, '收款 100.00 元', paymentNotices)
  await seller.sees('¥100.00')

  await readChip(buyer, chip)
  await buyer.tap('签收')
  await buyer.tap('确认收货')
  await buyer.tap('获取验证码')
  await buyer.sees('验证码已发送')
  await buyer.type('请输入验证码', findLastSms('13800000013')!.code)
  await buyer.tap('确认')
  await buyer.isAt('pages/buysellcattle/servicecenter')

  const [slaughterhouse, plant, eater] = [await atHome('卢大海'), await atHome('韩玉琴'), await atHome('林小满')]
  await work(slaughterhouse, '屠宰企业', chip)
  await readChip(buyer, chip)
  await buyer.tap('销售')
  await buyer.sees('无权限')
  await work(plant, '分割企业', chip)
  await plant.tap('已完成')
  await plant.tap('牛肉绑码')
  await scans(plant, labelText(880_021))
  await plant.tap('单个绑定')
  await plant.sees('绑定成功')

  await scans(eater, labelText(880_021))
  await eater.tap('扫一扫')
  await eater.isAt('pages/buysellcattle/info')
  for (const told of [`${chip}-880021`, '石桥孟家牛场', '桑溪牛羊屠宰点']) await eater.sees(told)
  // Nobody has uploaded a certificate.
  expect(await eater.page.getByText('合格', { exact: true }).count()).toBe(0)
})
