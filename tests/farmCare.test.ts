import { expect, test } from 'vitest'
import { feedOrders } from '../server/areas/farm/feeding.ts'
import { feedings } from '../server/data/feedings.ts'
import { setFault } from '../server/faults.ts'
import type { FeedingEntry } from '../src/records/cattle.ts'
import { openPhone, type Phone } from './browser.ts'

/** Chooses the day of a feeding in the calendar. */
async function chooseFeedingDay(phone: Phone, { create_at }: FeedingEntry) {
  const [date] = create_at!.split(' ')
  const [, month, day] = date!.split('-').map(Number)
  // As soon as the feedings have loaded, the day's name also says that there was one: 3月5日，已喂养.
  const dayLabel = new RegExp(`^${month}月${day}日(，|$)`)
  while (!(await phone.page.getByLabel(dayLabel).count())) await phone.tap('上个月')
  await phone.tap(dayLabel)
}

test('records a feeding with the farmer’s current location, and shows old feedings in the calendar', async () => {
  const phone = await openPhone({ as: '吴春生' })
  await phone.openPage('pages/buysellcattle/feedrecords')
  await phone.fillIn('本次投放饲料(斤)：', '0.9')
  await phone.tap('提 交')
  await phone.expectText('饲料斤数不低于1斤')
  await phone.fillIn('本次投放饲料(斤)：', '96.5')
  // Fill in all amounts, as farmers do. The dialog then gets taller than the screen.
  await phone.fillIn('本次投放干草(斤)：', '40')
  await phone.fillIn('本次投放青储(斤)：', '30')
  await phone.fillIn('不健康牛数量(头)：', '2')
  await phone.tap('提 交')
  await phone.expectText(/青禾县人民广场/)
  await phone.fillIn('备注', '加了盐砖')
  setFault({ path: '/api/niu/touwei', refuse: '暂时无法办理', times: 1 })
  await phone.tap('确定')
  await phone.expectText('暂时无法办理')
  // The dialog is still open, so the farmer can try again.
  await phone.tap('确定')
  await phone.expectText('喂食成功')
  expect(feedings.at(-1)).toMatchObject({ siliao: '96.5', gancao: '40', descc: '加了盐砖' })

  // The app must not use the location of the previous feeding if it can't find the current one.
  const feedingCount = feedings.length
  await phone.page.evaluate('lumaro.loseLocation()')
  await phone.expectNoText('备注')
  await phone.fillIn('本次投放饲料(斤)：', '90')
  await phone.tap('提 交')
  await phone.tap('确定')
  await phone.expectText('获取位置失败,请检查手机位置权限是否打开')
  expect(feedings.length).toBe(feedingCount)

  await phone.relaunch('pages/buysellcattle/touliaorecords')
  await phone.expectText('加了盐砖')
  // The page stays open overnight.
  await phone.page.clock.setSystemTime(Date.now() + 24 * 3_600_000)
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await phone.expectText('0次')
  const oldestFeeding = feedings[0]!
  await chooseFeedingDay(phone, oldestFeeding)
  await phone.expectText(`喂养时间 ${oldestFeeding.create_at}`)
  await phone.expectNoText('加了盐砖')
})

test('doesn’t say that there were no feedings on a day if the server has returned an error for it', async () => {
  const phone = await openPhone({ as: '吴春生' })
  await phone.openPage('pages/buysellcattle/touliaorecords')
  // The number of feedings today depends on the time of day.
  await phone.expectText(/\d次/)
  setFault({ path: '/api/niu/touweiList', refuse: '系统繁忙' })
  await chooseFeedingDay(phone, feedings[0]!)
  await phone.expectText('–次')
  setFault({ path: '/api/niu/touweiList' })
  await phone.tap('重试')
  await phone.expectText(/喂养时间/)
})

test('lets a vet call the farm and treat a sick animal once, and shows the prescription to the farmer', async () => {
  const [vet, secondPhone] = await Promise.all([openPhone({ as: '苏半夏' }), openPhone({ as: '苏半夏' })])
  await vet.openPage('pages/buysellcattle/doctorcheck')
  await vet.tap('咳嗽，体温 40.1℃')
  await vet.expectPage('pages/buysellcattle/doctorcheckdetail')
  await vet.page.evaluate(() => window.lumaro.setMockResult('call', null))
  await vet.tap('13800000003')
  expect(await vet.page.evaluate(() => window.lumaro.getMockCalls('call'))).toEqual(['13800000003'])

  // A notification can open the case without the list.
  await secondPhone.openPage('pages/buysellcattle/doctorcheckdetail', { id: 822 })
  for (const phone of [vet, secondPhone]) {
    await phone.tap('去处理')
    await phone.fillIn('处方：', '氟苯尼考')
  }
  // The server still returns the treated case for a while.
  setFault({ path: '/api/niu/docHealthList', stale: true })
  await vet.tap('提交')
  await vet.expectPage('pages/buysellcattle/doctorcheck')
  await vet.waitUntilLoaded()
  await vet.expectText('左肩蹭破，有脓')
  await vet.expectNoText('咳嗽，体温 40.1℃')
  await secondPhone.tap('提交')
  await secondPhone.expectText('这头牛已经处理过了')
  await secondPhone.expectNoText('去处理')

  // The vet has gone back to the list, which is still the only open page, and treats the next animal.
  await vet.tap('左肩蹭破，有脓')
  await vet.tap('去处理')
  await vet.tap('提交')
  await vet.expectPage('pages/buysellcattle/doctorcheck')
  expect(await vet.page.evaluate(() => history.state.stack.length)).toBe(1)

  const farmer = await openPhone({ as: '吴春生' })
  await farmer.openPage('pages/buysellcattle/merchantnicklist')
  await farmer.tap('已处理信息')
  await farmer.tap('咳嗽，体温 40.1℃')
  await farmer.expectText('氟苯尼考')
})

test('refuses WeChat payments above the limit, and lets a farmer change a feed order’s address before paying', async () => {
  const phone = await openPhone({ as: '吴春生' })
  await phone.openPage('pages/buysellcattle/siliaoorderlist')
  const findOrderCard = (shopName: string) => phone.page.locator('article', { hasText: shopName })
  await findOrderCard('县粮站饲料部').getByText('继续付款').tap()
  await phone.tap('微信')
  await phone.expectText('微信金额超额，请联系客服')
  await phone.tap('关闭')

  await findOrderCard('春生饲料店').getByText('修改地址').tap()
  await phone.tap(/后院仓库/)
  await phone.expectText('修改成功')
  // Only this order has the new address. The other two keep theirs.
  expect(feedOrders.map(({ order_address }) => order_address)).toEqual([22, 22, 21])
  await findOrderCard('春生饲料店').getByText('继续付款').tap()
  await phone.tap('微信')
  await phone.expectText('token')
  await phone.tap('支付')
  await phone.expectText('支付成功')
  await phone.tap('返回')
  await phone.expectNoText('春生饲料店')
})
