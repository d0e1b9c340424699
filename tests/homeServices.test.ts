/*
 * Plays residents, a homestay host and a canteen worker on simulated phones, and checks both what
 * the screens show and what ends up in the server's data. The tests import the server's arrays
 * directly, so they can read a new order or shift a timestamp without going through the app. A
 * typical path creates an order as a guest, takes its code from the order data, and redeems it as
 * another user on a second phone. Faults set with setFault change, refuse or drop responses of one
 * path, and those without a times limit stay until the same path is set again without options.
 */
import { expect, test } from 'vitest'
import { laundryOrders } from '../server/areas/city/laundry.ts'
import { mealSubsidyApplications } from '../server/data/mealSubsidyApplications.ts'
import { orders } from '../server/data/orders.ts'
import { ballots } from '../server/data/restaurants.ts'
import { setFault } from '../server/faults.ts'
import { findLastSms } from '../server/sms.ts'
import { OrderKind } from '../src/records/orderKind.ts'
import { OrderState } from '../src/records/orderState.ts'
import { choosePicture, openPhone, recordAnnouncements, type Phone } from './browser.ts'
import { choosePickerValues, chooseLunchTomorrow } from './pickers.ts'

/**
 * Starts with the choice of payment method, so the caller must already have the payment sheet
 * open. Waiting for the mini program to appear and then to vanish keeps the caller's next step
 * from acting on the wrong screen.
 */
async function payInWeChat(phone: Phone) {
  await phone.tap('微信')
  await phone.expectText('微信小程序')
  await phone.tap('支付')
  await phone.expectNoText('微信小程序')
}

/** Returns the end of an order's redemption code, which guests can read out instead of showing the QR code. */
const getShortCode = ({ code }: (typeof orders)[number]) => String(code).slice(-8)

// Both rows run the same steps and end on the same bill page; only the query page differs. The gas
// row, for example, opens category 630, taps the company, and later reloads the bill with
// merchant_id 6301 and house_number 60018.
test.each([
  ['water', 345, '青禾县自来水公司', 3451, '880018', 'pages/userModule/waterRate/waterQuery'],
  ['gas', 630, '青禾燃气', 6301, '60018', 'pages/userModule/fuelGas/fuelGas'],
] as const)(
  'finds the %s bill for an account number, and shows that nothing is due after the payment',
  async (_, categoryId, company, companyId, accountNumber, queryPage) => {
    const phone = await openPhone({ as: '林小满' })
    await phone.openPage('pages/userModule/school/schoollist', { oneId: '', twoId: categoryId })
    await phone.tap(company)
    await phone.expectPage(queryPage)
    // Two spaces have to count as no input, so the app asks for a number. The entry 1 passes that
    // check and gets the answer that no such account exists.
    await phone.fillIn('输入户号/卡号', '  ')
    await phone.tap('查询')
    await phone.expectText('请输入户号/卡号')
    await phone.fillIn('输入户号/卡号', '1')
    await phone.tap('查询')
    await phone.expectText('没有查到这个户号')
    await phone.fillIn('输入户号/卡号', accountNumber)
    // The recording starts after the two failed searches, because the expected list holds exactly
    // one announcement, the one for the account that was found.
    const getAnnouncements = await recordAnnouncements(phone)
    await phone.tap('查询')
    await phone.expectText('去缴费')
    // The account appears above the button, where a screen reader wouldn't notice it.
    await expect.poll(getAnnouncements).toEqual([expect.stringContaining('已找到')])
    // The button opens the bill on the screen, even if the user has already typed another number.
    await phone.fillIn('输入户号/卡号', '1')
    await phone.tap('去缴费')
    await phone.expectPage('pages/userModule/waterRate/waterDetail')
    await phone.tap('立即缴费')
    await payInWeChat(phone)
    // Opening the bill afresh from its two parameters makes the page load the amount due again, so
    // the result doesn't depend on what the screen showed right after the payment.
    await phone.relaunch('pages/userModule/waterRate/waterDetail', {
      merchant_id: companyId,
      house_number: accountNumber,
    })
    await phone.expectText('用户无欠费')
    await phone.expectNoText('立即缴费')
  },
)

test('lets a guest book a homestay for two nights, and the host redeem the booking only once', async () => {
  const guest = await openPhone({ as: '林小满' })
  await guest.openPage('pages/userModule/rural/houselist')
  await guest.tap('南坡牛场小院')
  await guest.tap('申请入住')
  await guest.expectText('请选择入住时间')
  await guest.tap('预约时间')
  // The button for the next month is found by its label or, failing that, as the third action in
  // the calendar's header. If both match, first() picks one, since Playwright refuses to tap an
  // ambiguous locator. Days in the next month are in the future whatever today's date is.
  await guest.page.getByLabel('下个月').or(guest.page.locator('.van-calendar__header-action').nth(2)).first().tap()
  // Locators are evaluated on each use, so this one also serves the arrival calendar further down.
  // The visibility filter leaves out days of a calendar that is closed.
  const days = guest.page.locator('.van-calendar__day').filter({ visible: true })
  await days.getByText('10', { exact: true }).tap()
  // Staying from the 10th to the 12th makes two nights, which the order page shows as 共 2 天 and
  // the finished order charges as 336.00 in total.
  await days.getByText('12', { exact: true }).tap()
  await guest.expectText('离店')
  await guest.tap('选好了')
  // Only one response gets the altered total_fee. The order page therefore starts with a price
  // that differs from the one fetched later, and the first complete payment attempt has to stop
  // and ask the guest to check the order.
  setFault({ path: '/api/garden/getGardenDetail', damage: ['newer'], fields: ['total_fee'], times: 1 })
  await guest.tap('申请入住')
  await guest.expectPage('pages/userModule/rural/horderdetail')
  await guest.expectText('共 2 天')
  // This tap and the next one come before the form is complete. The form has to stay open so that
  // the guest can go on filling it in.
  await guest.tap('确认付款')
  await guest.fillIn('请填写至少一人姓名', '林小满')
  await guest.tap('确认付款')
  await guest.tap('入住人数')
  await choosePickerValues(guest, '2人')
  await guest.page.locator('.van-picker__confirm').filter({ visible: true }).tap()
  await guest.fillIn('联系电话', '13800000001')
  await guest.tap('到店时间')
  await days.getByText('10', { exact: true }).tap()
  // The characters & and = would turn the end of the note into a separate money parameter if the
  // app joined it into a query string without escaping. The checks below expect the whole note and
  // an unchanged price.
  await guest.fillIn('备注', '晚到&money=1')
  await guest.tap('确认付款')
  await guest.tap('微信')
  await guest.expectText('价格有变动，请核对订单')
  // Without a times limit, the refusal lasts until the path is set again without options. While
  // the price can't be checked, the payment must not go ahead.
  setFault({ path: '/api/garden/getGardenDetail', refuse: '系统繁忙' })
  await guest.tap('确认付款')
  await guest.tap('微信')
  await guest.expectText('系统繁忙')
  setFault({ path: '/api/garden/getGardenDetail' })
  // The helper begins by tapping 微信, without another tap on 确认付款, so the payment sheet has to be
  // still open after the refusal.
  await payInWeChat(guest)
  // New orders are at the front of the array. This is the server's own object, so the status
  // changes below take effect for the app.
  const order = orders[0]!
  expect(order).toMatchObject({ order_type: OrderKind.homestay, order_price: '336.00', status: OrderState.sent })
  // The server may register the payment some seconds later. The app then asks before the guest pays again.
  order.status = OrderState.unpaid
  await guest.relaunch('pages/my/order/order', { status: 0 })
  await guest.tap('立即付款')
  await guest.tap('微信')
  await guest.expectText('已支付成功')
  order.status = OrderState.sent
  await guest.relaunch('pages/my/order/order', { status: 0 })
  await guest.tap(order.order_number)
  await guest.expectPage('pages/userModule/rural/affirmorder')
  // The note also names the homestay, because the host may have several of the same type.
  await guest.expectText('南坡牛场小院，晚到&money=1')
  await guest.expectText(getShortCode(order))

  // The host receives a notification, and redeems the booking with its code.
  const host = await openPhone({ as: '吴春生' })
  await host.openPage('pages/tabBar/information/notify_list', { id: 1 })
  await host.tap('有人订房')
  // The order stores its booking details as JSON text. Reading the arrival date from there avoids
  // working out which month the calendar showed.
  const arrivalDate = String(JSON.parse(String(order.school_data)).expect_time)
  for (const text of [arrivalDate, '2人', '13800000001', '南坡牛场小院，晚到&money=1']) await host.expectText(text)
  await host.openPage('pages/userModule/filialDining/verificationCode')
  const codeField = '请输入订单核销码下的核验码'
  await host.fillIn(codeField, getShortCode(order))
  const getAnnouncements = await recordAnnouncements(host)
  await host.tap('查询')
  await host.expectText('待核销')
  await host.expectText(arrivalDate)
  await host.tap('确认核销')
  await host.expectText('成功核销')
  // Searching for a redeemed code still finds the booking, now marked 已核销. Confirming it once more
  // must be refused instead of redeeming it twice.
  await host.fillIn(codeField, getShortCode(order))
  await host.tap('查询')
  await host.expectText('已核销')
  await expect.poll(getAnnouncements).toEqual(['田园民宿，林小满，2人', '田园民宿，林小满，2人，已核销'])
  // The message about the previous redemption disappears early, because it would cover the next booking.
  await host.page.getByText('成功核销').waitFor({ state: 'hidden', timeout: 3000 })
  await host.tap('确认核销')
  await host.expectText('这个订单已经核销过了')
})

test('lets a guest correct a rejected subsidy application and order lunch, and the canteen hand out the meal with a photo', async () => {
  const guest = await openPhone({ as: '周德海' })
  await guest.openPage('pages/userModule/filialDining/certification')
  await guest.expectText('身份证反面反光，看不清有效期，请重新拍')
  await guest.tap('获取')
  await guest.expectText('发送成功')
  // The code exists only once the server has handled the request, which is why the test waits for
  // 发送成功 first.
  await guest.fillIn('请输入验证码', findLastSms('13800000002')!.code)
  await guest.tap('审核失败：修改后点击重新提交审核')
  await guest.expectText('审核中')
  await guest.expectNoText('请输入验证码')
  // Pretend that a minute has passed, so that the new application is approved.
  mealSubsidyApplications.at(-1)!.submittedAt -= 60

  // Order two lunches for tomorrow.
  await guest.openPage('pages/merchant/shop/shop', { id: 27 })
  await guest.expectText('两荤一素午饭')
  // Waiting for the badge after each tap, first 1 and then 2, makes sure that the cart has
  // registered one meal before the next is added.
  for (const count of ['1', '2']) {
    await guest.topPage.getByLabel('增加').first().tap()
    await guest.topPage.locator('.lm-bar .lm-badge').getByText(count, { exact: true }).waitFor()
  }
  await guest.tap('价格确认')
  await guest.expectPage('pages/merchant/place_order/place_order')
  await guest.expectText('已认证:实际支付会减去补贴金额')
  await guest.tap('到店')
  await guest.tap('预约时间')
  await guest.tap('下一步')
  await chooseLunchTomorrow(guest)
  await guest.tap('确认')
  await guest.tap('立即下单')
  await payInWeChat(guest)
  const order = orders[0]!
  expect(order).toMatchObject({ order_type: OrderKind.meal, status: OrderState.sent })

  // The canteen scans the guest's code, and has to take a photo before handing out the meal.
  const canteen = await openPhone({ as: '向春兰' })
  await canteen.openPage('pages/tabBar/information/notify_list', { id: 1 })
  await canteen.tap('有人订餐')
  await canteen.expectText(/到店，13800000002/)
  await canteen.openPage('pages/userModule/filialDining/verificationCode')
  // The content of the QR code is the text parameter of the image's URL. The base address only
  // matters if code_url is relative, because the URL constructor rejects a relative address
  // without one.
  const scannedText = new URL(String(order.code_url), 'http://localhost').searchParams.get('text')
  // The scan result has to be in place before the tap on 扫码核销, which starts the scan.
  await canteen.page.evaluate((code) => window.lumaro.setMockResult('scan', code), scannedText)
  await canteen.tap('扫码核销')
  await canteen.expectPage('pages/userModule/filialDining/saomaVerification')
  await canteen.expectText('两荤一素午饭')
  // The first confirmation has no photo and must be refused. The button 更换 then shows that the
  // photo has been added, so the second confirmation can go through.
  await canteen.tap('确认核销')
  await canteen.expectText('请记录核验者人像照片')
  await choosePicture(canteen, '添加图片')
  await canteen.page.getByRole('button', { name: '更换' }).waitFor()
  await canteen.tap('确认核销')
  await canteen.expectPage('pages/userModule/filialDining/verificationCode')
  await canteen.expectText('成功核销')
  expect(order.status).toBe(OrderState.received)
})

test('shows that the canteen has handed out a meal, and keeps the photo, even if the response is lost', async () => {
  const canteen = await openPhone({ as: '向春兰' })
  await canteen.openPage('pages/userModule/filialDining/verificationCode')
  const enterCodeAndSearch = async () => {
    // The order is looked up by its id because this test uses an existing meal order instead of
    // placing one.
    await canteen.fillIn('请输入订单核销码下的核验码', getShortCode(orders.find(({ id }) => id === 5011)!))
    await canteen.tap('查询')
  }
  await enterCodeAndSearch()
  await canteen.expectText('两荤一素午饭')
  await canteen.expectNoText('已核销')
  await choosePicture(canteen, '添加图片')
  const photo = canteen.page.getByRole('button', { name: '更换' })
  await photo.waitFor()
  // The server carries out the redemption but its response never arrives. The app has to find out
  // by itself that the meal has been handed out.
  setFault({ path: '/api/order/Canteen_code', drop: true })
  await canteen.tap('确认核销')
  await canteen.expectText('已核销')
  // count() doesn't wait, so it relies on the preceding check for 已核销 to know that the page has
  // settled.
  expect(await photo.count()).toBe(1)
  // Each entered code may belong to another guest, so the photo is gone.
  await canteen.fillIn('请输入订单核销码下的核验码', '')
  await enterCodeAndSearch()
  await canteen.expectText('已核销')
  expect(await photo.count()).toBe(0)
  // The lost response leaves expected errors in this list. Setting the length to 0 empties the
  // same array instead of replacing it.
  canteen.errors.length = 0
})

test('reduces the number of votes to the limit, and submits the votes only after another tap', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/userModule/vote/index')
  await phone.expectText('326票')
  const counts = phone.page.getByLabel('数量')
  // The entries 8 and 5 add up to 13, over the limit of 10. The app keeps the 8 and lowers the
  // second field to 2, and no ballot may exist until the user taps again.
  await counts.nth(0).fill('8')
  await counts.nth(1).fill('5')
  await phone.tap('投票')
  await phone.expectText('每次最多10票')
  expect(await counts.nth(1).inputValue()).toBe('2')
  expect(ballots).toEqual([])
  // The selector only matches while the button is enabled, so Playwright waits until it accepts
  // taps again. Afterwards the first count rises from 326 to 334, by the 8 votes.
  await phone.page.locator('[aria-disabled=false]', { hasText: '投票' }).tap()
  await phone.expectText('投票成功')
  await phone.expectText('334票')
  await phone.expectText('300票')
  expect(await counts.nth(0).inputValue()).toBe('0')
})

test('lets a user book a single pickup for several kinds of laundry', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/userModule/laundry/index')
  await phone.tap('衣服')
  // The cart is still empty, so no pickup can be booked yet. The shirt then brings the estimate to
  // ¥9.90, and the shoes raise it by ¥22.00 to ¥31.90.
  await phone.tap('预约取件')
  await phone.expectText('购物车为空')
  await phone.tap('衬衫')
  await phone.expectText('¥9.90')
  await phone.expectText('请等待小哥上门确认价格并付款')
  await phone.tap('鞋包')
  await phone.tap('运动鞋')
  await phone.expectText('¥31.90')
  await phone.tap('预约取件')
  await phone.expectPage('pages/userModule/laundry/makeOrder')
  await phone.topPage.getByLabel('增加').first().tap()
  await phone.topPage.locator('.stepper').getByText('2', { exact: true }).waitFor()
  await phone.tap('立即预约')
  // The page and its dialog have a button with the same text, so the search is limited to the
  // dialog.
  await phone.page.locator('.van-dialog').getByText('立即预约').tap()
  await phone.expectPage('pages/userModule/laundry/laundryClassification')
  await phone.expectNoText('预估价格')
  // The outer list has one entry, which proves that both kinds went into a single order: two of
  // item 102, raised on the order page, and one of item 201.
  expect(laundryOrders.map(({ goods }) => goods)).toEqual([
    [
      { clean_id: 102, sum: 2 },
      { clean_id: 201, sum: 1 },
    ],
  ])

  setFault({ path: '/api/clean/carList', refuse: '今天不取件' })
  await phone.relaunch('pages/userModule/laundry/makeOrder')
  await phone.expectText('今天不取件')
})
