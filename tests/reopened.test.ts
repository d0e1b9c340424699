import { expect, test } from 'vitest'
import { completeExternalPayment } from '../server/pay.ts'
import { memberOrders } from '../server/data/memberOrders.ts'
import { findPersonById } from '../server/data/people.ts'
import { endSessions, createSession } from '../server/sessions.ts'
import { findLastSms } from '../server/sms.ts'
import { setFault } from '../server/faults.ts'
import { sales } from '../server/data/chipSales.ts'
import { getChipNumber } from '../server/data/farm.ts'
import { parseUrl } from '../src/runtime/pageUrl.ts'
import { onAndroid, type Played } from './android.ts'
import { openPhone, type Phone } from './browser.ts'
import { fillOrder, sendDocument } from './purchaseOrder.ts'

async function goToBack({ page }: Phone) {
  await page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await page.waitForTimeout(300)
}

/** The phone closes the app in the back. Gives back what lies on its disk. */
async function closeInBack(phone: Phone) {
  await goToBack(phone)
  return close(phone)
}

async function close(phone: Phone) {
  const disk = await phone.page.context().storageState({ indexedDB: true })
  await phone.close()
  return disk
}

/**
 * The link with which another app starts this one; the phone names it again whenever it starts the app by itself, and
 * behind it the one that opens the app then.
 */
const startBy = ({ page }: Phone, ...links: string[]) =>
  page.addInitScript((links) => {
    const { played } = window as unknown as { played: Played }
    played.answer('App', 'getLaunchUrl', { url: links[0] })
    for (const url of links) played.keep('appUrlOpen', { url })
  }, links)

type Disk = Awaited<ReturnType<typeof closeInBack>>

/** The back key does nothing while pages are put back. */
function pressBackEarly() {
  const { pushState } = history
  history.pushState = (...entry) => {
    pushState.apply(history, entry)
    if (!document.querySelector('.page')) (window as unknown as { played: Played }).played.pressBack()
  }
}

/** The same phone so many minutes later, before the app starts anew. */
async function takeAgain(disk: Disk, minutes = 1) {
  const phone = await openPhone()
  const android = await onAndroid(phone)
  await phone.page.addInitScript(pressBackEarly)
  await phone.page.context().setStorageState(disk)
  await phone.page.clock.setSystemTime(Date.now() + minutes * 60_000)
  return { ...android, phone }
}

async function openAnew(disk: Disk, minutes = 1, ...links: string[]) {
  const again = await takeAgain(disk, minutes)
  if (links.length) await startBy(again.phone, ...links)
  await again.phone.start()
  return again
}

const notice = (id: string, payload = '/pages/my/order/order') => ({ notification: { id, data: { payload } } })

/** A notice that was tapped while the app didn't run. */
const startByNotice = ({ page }: Phone, ...told: Parameters<typeof notice>) =>
  page.addInitScript(
    (tapped) => (window as unknown as { played: Played }).played.keep('pushNotificationActionPerformed', tapped),
    notice(...told),
  )

const valueOf = ({ page }: Phone, label: string) =>
  page.getByLabel(label).filter({ visible: true }).first().inputValue()
const newGoods = 'pages/appmerchant/index/pdm/pdm_pub1'
const dot = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'

test('a long form is there again with its photo and the page below, even if the login had not reached the disk', async () => {
  const before = await openPhone({ as: '周德海' })
  await onAndroid(before)
  await before.open('pages/appmerchant/index/pdm/index_pdm')
  await before.open(newGoods)
  await before.type('商品名称', '新米')
  await before.type('商品价格', '6')
  await before.type('商品价格单位', '斤')
  const disk = await closeInBack(before)
  disk.origins[0]!.localStorage = []

  const { phone, pressBack, tell } = await openAnew(disk)
  await phone.isAt(newGoods)
  expect(await valueOf(phone, '商品名称')).toBe('新米')
  await tell('appRestoredResult', { pluginId: 'Camera', success: true, data: { webPath: dot, format: 'gif' } })
  await phone.sees('照片拍好了')
  await phone.tap('添加商品图片')
  await phone.page.locator('.slot', { hasText: '商品图片' }).getByLabel('删除').waitFor()
  await pressBack()
  await phone.tap('离开')
  await phone.isAt('pages/appmerchant/index/pdm/index_pdm')
})

test('a form outlives a start that is broken off, or has no network, and stands below the notice that starts the app then', async () => {
  const before = await openPhone({ as: '周德海' })
  await onAndroid(before)
  await before.open('pages/my/set/set')
  await before.open(newGoods)
  await before.type('商品名称', '新米')
  let disk = await closeInBack(before)

  setFault({ path: '/api/user/userInfo', delay: new Promise(() => {}) })
  // Left before the app's own code runs, then while it waits for the server.
  const { phone: early } = await takeAgain(disk)
  await early.page.addInitScript(() => Object.defineProperty(document, 'visibilityState', { value: 'hidden' }))
  await early.page.goto(early.app)
  await early.page.waitForTimeout(500)
  disk = await close(early)
  const { phone: starting } = await takeAgain(disk)
  await starting.page.goto(starting.app)
  disk = await closeInBack(starting)

  setFault({ path: '/api/user/userInfo' })
  setFault({ path: '/api/*', lose: true })
  const far = await takeAgain(disk)
  await far.phone.page.addInitScript(() =>
    (window as unknown as { played: Played }).played.answer('Network', 'getStatus', { connected: false }),
  )
  await far.phone.start()
  await far.phone.sees('网络异常')
  await Promise.all([far.phone.page.waitForRequest('**/getBatch'), far.phone.tap('确定')])
  await far.phone.isAt(newGoods)
  expect(await valueOf(far.phone, '商品名称')).toBe('新米')
  disk = await closeInBack(far.phone)
  far.phone.errors.length = 0

  setFault({ path: '/api/*' })
  setFault({ path: '/api/user/userInfo', delay: 300 })
  const { phone, pressBack } = await takeAgain(disk)
  await startByNotice(phone, '1')
  await phone.start()
  await phone.isAt('pages/my/order/order')
  await pressBack()
  await phone.isAt(newGoods)
  expect(await valueOf(phone, '商品名称')).toBe('新米')
})

test('a coupon that is chosen after the app has started anew is taken off', async () => {
  const before = await openPhone({ as: '林小满' })
  await onAndroid(before)
  await before.open('pages/publicPage/pay', { merchant_id: 11 })
  await before.tap('取消')
  await before.tap('我的优惠券')
  await before.isAt('pages/userModule/discountCoupon/choose_coupon')

  const { phone } = await openAnew(await closeInBack(before))
  await phone.tap('消费满20抵2')
  await phone.tap('确认使用')
  await phone.sees('满 20 减 2')
})

test('photos of a load are there again when their sheet opens, but not in that of another load', async () => {
  const before = await openPhone({ as: '赵大勇' })
  const { answer } = await onAndroid(before)
  const photos = ({ page }: Phone) => page.locator('.van-popup').getByRole('button', { name: '删除' })
  async function openFor(phone: Phone, goods: string) {
    await phone.top.locator('.lm-card', { hasText: goods }).getByText('上传图片或视频').tap()
    await phone.sees('请输入备注')
  }
  await before.open('pages/my/driverorder/freightDriver')
  await before.tap('待收货')
  await openFor(before, '牛栏门')
  await before.type('请输入备注', '装好了')
  await answer('Camera', 'getPhoto', { webPath: dot, format: 'gif' })
  for (const button of ['添加图片', '拍照']) await before.tap(button)
  await photos(before).waitFor()

  const { phone } = await openAnew(await closeInBack(before))
  await openFor(phone, '烤漆静音门')
  expect([await photos(phone).count(), await valueOf(phone, '备注')]).toEqual([0, ''])
  await phone.tap('取消')
  await openFor(phone, '牛栏门')
  await photos(phone).waitFor()
  expect(await valueOf(phone, '备注')).toBe('装好了')
})

test('an order goes to the address that was being added when the phone closed the app', async () => {
  const before = await openPhone({ as: '林小满' })
  await onAndroid(before)
  await before.open('pages/my/integralMall/confirmChange', { id: 2 })
  await before.tap(/槐树街/)
  await before.tap('添加新地址+')
  await before.type('名称', '乔一')

  const { phone } = await openAnew(await closeInBack(before))
  await phone.type('电话', '13900001111')
  await phone.type('详细地址', '新路9号')
  await phone.tap('省市区')
  await phone.tap('确认')
  await phone.tap('确认保存')
  await phone.isAt('pages/my/integralMall/confirmChange')
  await phone.sees(/新路9号/)
})

test('an order goes to the chosen address though the phone closes the app again before the addresses have come', async () => {
  const before = await openPhone({ as: '林小满' })
  await onAndroid(before)
  await before.open('pages/my/integralMall/confirmChange', { id: 2 })
  await before.tap(/槐树街/)
  await before.tap(/镇中学传达室/)
  await before.tap('确认')
  await before.misses(/槐树街/)
  const disk = await closeInBack(before)

  setFault({ path: '/api/user/getAddressList', delay: new Promise(() => {}) })
  const { phone: waiting } = await takeAgain(disk)
  const asked = waiting.page.waitForRequest('**/api/user/getAddressList', { timeout: 60_000 })
  await waiting.page.goto(waiting.app)
  await asked
  const later = await closeInBack(waiting)
  setFault({ path: '/api/user/getAddressList' })
  const { phone } = await openAnew(later)
  await phone.sees(/镇中学传达室/)
})

test('a farmer whose sale got its answer after the phone had closed the app finds it, with the code for the payment', async () => {
  const sale = 'pages/buysellcattle/gooddetailpop'
  const before = await openPhone({ as: '吴春生' })
  await onAndroid(before)
  await before.open(sale, { id: getChipNumber(120), weight: 570, danjia: 14 })
  await before.type('请输入姓名', '孟远山')
  await before.type('请输入电话', '13800000013')
  await before.type('请输入收货地址', '石桥镇五里坡 7 组')
  const prove = async (phone: Phone) => {
    await phone.tap('获取验证码')
    await phone.sees('验证码已发送')
    await phone.type('请输入验证码', findLastSms('13800000003')!.code)
    await phone.tap('确认')
  }
  let arrive = () => {}
  setFault({ path: '/api/niu/makeOrderFromXp', delay: new Promise<void>((done) => (arrive = done)) })
  await Promise.all([before.page.waitForRequest('**/api/niu/makeOrderFromXp'), prove(before)])
  const disk = await closeInBack(before)
  const made = sales.length
  arrive()
  await expect.poll(() => sales.length).toBe(made + 1)
  setFault({ path: '/api/niu/makeOrderFromXp' })

  const { phone } = await openAnew(disk)
  await phone.isAt(sale)
  await prove(phone)
  await phone.tap('先看看')
  await phone.tap('打开付款码')
  await phone.isAt('pages/buysellcattle/cardshare')
  expect(sales).toHaveLength(made + 1)
})

test('a name that was typed over one from the address book stays', async () => {
  const shipper = await openPhone({ as: '周德海' })
  await shipper.open('pages/my/driverorder/createdriverOrder')
  // A browser looks after it at once when there may be something to find, else a little later.
  await shipper.page.reload()
  await shipper.tap('通讯录')
  await shipper.tap('赵大勇')
  await shipper.isAt('pages/my/driverorder/createdriverOrder')
  await shipper.type('推荐司机姓名', '赵师傅')
  await shipper.page.reload()
  await shipper.settles()
  expect(await valueOf(shipper, '推荐司机姓名')).toBe('赵师傅')
})

test('who was paying in WeChat is asked before he pays the same again', async () => {
  const before = await openPhone({ as: '林小满' })
  const { asked } = await onAndroid(before)
  await before.open('pages/publicPage/pay', { merchant_id: 12 })
  for (const key of ['1', '2', '确认', '微信']) await before.tap(key)
  await expect.poll(asked).toContain('CapacitorWechat.openMiniProgram')

  const { phone } = await openAnew(await closeInBack(before), 29)
  await phone.isAt('pages/publicPage/pay')
  await phone.tap('确认')
  await phone.tap('微信')
  await phone.sees(/在微信付好了吗？/)
})

test('who has paid a shop’s cart in WeChat finds the way to his order, also after the phone has closed the app', async () => {
  const before = await openPhone({ as: '林小满' })
  const { handed, leave, comeBack } = await onAndroid(before)
  await before.open('pages/merchant/place_order/place_order', { id: 11 })
  for (const button of ['立即下单', '微信']) await before.tap(button)
  const opened = () => handed('CapacitorWechat.openMiniProgram')
  await expect.poll(opened).toHaveLength(1)
  await leave()
  const [{ path }] = (await opened()) as [{ path: string }]
  expect(completeExternalPayment(parseUrl(path).query, findPersonById(101)).code).toBe(1)
  await comeBack()
  await before.sees('付过款的在订单里')

  const { phone } = await openAnew(await closeInBack(before))
  await phone.tap('看订单')
  await phone.isAt('pages/my/order/order')
  await phone.sees('红芸豆 1 公斤')
})

test('whose points are held by an order finds it again after a time in WeChat, and makes no second one', async () => {
  const before = await openPhone({ as: '林小满' })
  await onAndroid(before)
  await before.open('pages/Vantel/user/goodsDetail', { goodId: 14 })
  for (const button of ['立即购买', '确认订单', '确认', '支付82']) await before.tap(button)
  const made = memberOrders.length

  const { phone } = await openAnew(await closeInBack(before))
  await phone.isAt('pages/Vantel/user/makeOrder')
  await phone.tap('确认订单')
  await phone.sees('支付82')
  expect(memberOrders).toHaveLength(made)
})

test('a voucher that was taken off an order still is', async () => {
  const before = await openPhone({ as: '林小满' })
  await onAndroid(before)
  await before.open('pages/merchant/shop/shop', { id: 11 })
  for (const button of ['选择规格', '10 公斤']) await before.tap(button)
  await before.page.getByLabel('增加').filter({ visible: true }).last().tap()
  await before.page.getByLabel('关闭').filter({ visible: true }).last().tap()
  for (const button of ['价格确认', '提货券']) await before.tap(button)
  await before.page.locator('.van-popup').getByRole('checkbox').first().tap()
  await before.tap('确定')
  const due = ({ top }: Phone) => top.locator('.lm-bar', { hasText: '合计' }).innerText()
  const sum = await due(before)

  const { phone } = await openAnew(await closeInBack(before))
  await phone.isAt('pages/merchant/place_order/place_order')
  await expect.poll(() => due(phone)).toBe(sum)
})

test('what was on its way when the phone closed the app is done again only if the user says so', async () => {
  const before = await openPhone({ as: '林小满' })
  await onAndroid(before)
  await before.open('pages/my/integralMall/confirmChange', { id: 2 })
  setFault({ path: '/api/Integral/doChange', delay: new Promise(() => {}) })
  await Promise.all([before.page.waitForRequest('**/api/Integral/doChange'), before.tap('确认兑换')])
  const disk = await closeInBack(before)
  setFault({ path: '/api/Integral/doChange' })

  const { phone } = await openAnew(disk)
  await phone.tap('确认兑换')
  await phone.sees(/那次可能已经办好了/)
})

test('what was done while its success still waits for a tap is not done again without a question', async () => {
  const before = await openPhone({ as: '吴春生' })
  await onAndroid(before)
  await before.open('pages/buysellcattle/procurement/procurementForm')
  await fillOrder(before, 'DJ-09')
  await sendDocument(before)
  await before.sees('创建成功')

  const { phone } = await openAnew(await closeInBack(before))
  await sendDocument(phone)
  await phone.sees(/那次可能已经办好了/)
})

test('who comes back to a code that he has exchanged isn’t told that it was used', async () => {
  const before = await openPhone({ as: '林小满' })
  await onAndroid(before)
  await before.open('pages/coupon', { code: 'QINGHE2026' })
  await before.sees('绑定成功')
  const { phone } = await openAnew(await closeInBack(before))
  await phone.sees('绑定成功')
})

test('whoever signs in on the login page that was left begins on his own, not on the form of the one before', async () => {
  const before = await openPhone({ as: '周德海' })
  await onAndroid(before)
  await before.start()
  // From now on the phone knows him when the app starts.
  await before.page.reload()
  await before.open(newGoods)
  await before.type('商品名称', '新米')
  endSessions(102)
  await before.open('pages/my/set/address/address_detail')
  await before.isAt('pages/login/login')

  const { phone } = await openAnew(await closeInBack(before))
  await phone.isAt('pages/login/login')
  await phone.signIn('13800000009')
  await phone.isAt('pages/tabBar/my/my')
})

test('the link that has started the app leads nowhere when the phone starts it again by itself', async () => {
  const link = 'lumaro://wuliuorder=1'
  const before = await openPhone({ as: '赵大勇' })
  await onAndroid(before)
  await startBy(before, link)
  await before.start()
  await before.isAt('pages/my/driverorder/driverorderJD')
  await before.open('pages/my/set/set')

  const disk = await closeInBack(before)
  const { phone, pressBack, asked } = await openAnew(disk, 1, link)
  await phone.isAt('pages/my/set/set')
  await phone.page.waitForTimeout(1500)
  await phone.isAt('pages/my/set/set')
  // Another app has opened it by the same link once more.
  await (await openAnew(disk, 1, link, link)).phone.isAt('pages/my/driverorder/driverorderJD')

  // So it has when its user had closed the app himself, which doesn't come back to where it closes again.
  await phone.open('pages/buysellcattle/cardindex', { cardId: '1' })
  await pressBack()
  await expect.poll(asked).toContain('App.exitApp')
  const after = await openAnew(await closeInBack(phone), 1, link)
  await after.phone.isAt('pages/my/driverorder/driverorderJD')
  await after.pressBack()
  await after.phone.isAt('pages/my/set/set')
})

test('neither a wrong number nor the greeting of a form for school throws away what was typed', async () => {
  const form = 'pages/userModule/school/transfer/index1'
  const before = await openPhone({ as: '林小满' })
  const { pressBack } = await onAndroid(before)
  await before.open(form)
  await before.tap('确定')
  for (const field of ['姓名', '路段/村社', '门牌号']) await before.type(field, '一')
  await before.type('身份证号', '110105194912310021')
  await before.page.keyboard.press('Tab')
  await before.sees('你的身份证号码错误，请重新输入')
  await pressBack()
  await before.misses('你的身份证号码错误，请重新输入')
  await before.isAt(form)

  const { phone } = await openAnew(await closeInBack(before))
  await phone.tap('取消')
  await phone.tap('继续填写')
  await phone.isAt(form)
  expect(await valueOf(phone, '姓名')).toBe('一')
})

test('the notice that has started the app leads nowhere then either, but the next one with the same target does', async () => {
  const before = await openPhone({ as: '周德海' })
  const { tell } = await onAndroid(before)
  await before.start()
  await tell('pushNotificationActionPerformed', notice('1'))
  await before.isAt('pages/my/order/order')
  await before.open('pages/my/set/set')
  const disk = await closeInBack(before)

  const again = await openAnew(disk)
  await again.tell('pushNotificationActionPerformed', notice('1'))
  await again.phone.page.waitForTimeout(1500)
  await again.phone.isAt('pages/my/set/set')
  const next = await openAnew(disk)
  await next.tell('pushNotificationActionPerformed', notice('2'))
  await next.phone.isAt('pages/my/order/order')
})

test('a notice that names a tab asks before it closes a long form, also one that is just coming back', async () => {
  const before = await openPhone({ as: '周德海' })
  const { tell } = await onAndroid(before)
  const mine = '/pages/tabBar/my/my'
  await before.open(newGoods)
  await tell('pushNotificationActionPerformed', notice('1', mine))
  await before.isAt('pages/tabBar/my/my')
  await before.open(newGoods)
  for (const field of ['商品名称', '商品简介', '商品库存']) await before.type(field, '12')
  // It covers the whole app, and what that asks.
  await before.open('pages/publicPage/web', { url: 'https://outside.test/' })
  await tell('pushNotificationActionPerformed', notice('2', mine))
  await before.tap('继续填写')
  await before.isAt(newGoods)
  await before.open('pages/my/set/set')

  const { phone, pressBack, ...again } = await takeAgain(await closeInBack(before))
  await startByNotice(phone, '3', mine)
  await phone.start()
  await phone.tap('继续填写')
  await phone.isAt('pages/my/set/set')
  await pressBack()
  expect(await valueOf(phone, '商品名称')).toBe('12')
  await again.tell('pushNotificationActionPerformed', notice('4', mine))
  await phone.tap('离开')
  await phone.isAt('pages/tabBar/my/my')
})

test('who goes back from a form that has come back is asked even while it still loads', async () => {
  const form = 'pages/recruitment/user/MyInfo'
  const before = await openPhone({ as: '林小满' })
  await onAndroid(before)
  await before.open(form)
  for (const field of ['姓名', '年龄', '工作年限']) await before.type(field, '30')
  const disk = await closeInBack(before)

  setFault({ path: '/api/Recruit/getInfoDetail', delay: new Promise(() => {}) })
  const { phone, pressBack } = await takeAgain(disk)
  await phone.page.goto(phone.app)
  await phone.isAt(form)
  await pressBack()
  await phone.sees('继续填写')
})

test('an iPhone, which comes back with the scanner still on top, has kept what was typed below', async () => {
  const phone = await openPhone({ as: '周德海' })
  const { pressBack } = await onAndroid(phone)
  await phone.open(newGoods)
  await phone.type('商品名称', '新米')
  await phone.open('pages/publicPage/scanCode')
  await goToBack(phone)
  // The app learns nothing of its end.
  await phone.page.evaluate(() =>
    addEventListener('visibilitychange', (event) => event.stopImmediatePropagation(), true),
  )
  await phone.page.reload()
  await phone.isAt('pages/publicPage/scanCode')
  await pressBack()
  await phone.isAt(newGoods)
  expect(await valueOf(phone, '商品名称')).toBe('新米')
})

test('what a tap fetches is gone after a new build: the second time the app starts anew, with what was typed', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page } = phone
  // The file that sees to what is typed gets lost once.
  await page.route('**/savedState-*.js', (route) => route.abort(), { times: 1 })
  let fetched = 0
  page.on('response', (response) => void (response.url().includes('/savedState-') && fetched++))
  await phone.open('pages/wmall/my/setorder/setorder')
  await expect.poll(() => fetched).toBe(1)
  await phone.top.locator('textarea').fill('两斤橘子')
  await page.route('**/MockPlaceSheet-*.js', (route) => route.fulfill({ status: 404 }))
  await phone.tap('购买')
  await phone.sees('网络不太好，请稍后再试')
  const starts = page.waitForEvent('load')
  await phone.tap('购买')
  await starts
  await phone.isAt('pages/wmall/my/setorder/setorder')
  expect(await phone.top.locator('textarea').inputValue()).toBe('两斤橘子')
  await page.unroute('**/MockPlaceSheet-*.js')
  await phone.tap('购买')
  await phone.tap('青禾县人民广场')
  await phone.sees('青禾县人民广场')
  // The browser itself reports what it could not load.
  phone.errors.length = 0
})

test('nothing comes back after half an hour, nor for somebody else', async () => {
  const owner = await openPhone({ as: '周德海' })
  await owner.open(newGoods)
  // A browser looks after it at once when there may be something to find, else a little later.
  await owner.page.reload()
  await owner.type('商品名称', '新米')
  await owner.page.reload()
  expect(await valueOf(owner, '商品名称')).toBe('新米')
  await goToBack(owner)
  // Another window of the same browser.
  await owner.page.evaluate((token) => {
    Object.assign(localStorage, { token_mobile: JSON.stringify(token), user_id: '111' })
  }, createSession(111))
  await owner.page.reload()
  await owner.isAt(newGoods)
  expect(await valueOf(owner, '商品名称')).toBe('')

  const late = await openPhone({ as: '周德海' })
  await onAndroid(late)
  await late.open(newGoods)
  const disk = await closeInBack(late)
  const { phone: opened } = await openAnew(disk, 31)
  await opened.isAt('pages/tabBar/index/index')
  expect(await opened.isSignedIn()).toBe(true)

  // The phone's database has taken nothing since, and somebody else has signed in.
  const next = { token_mobile: createSession(111), user_id: 111, hidden: Date.now() }
  disk.origins[0]!.localStorage = Object.entries(next).map(([name, value]) => ({ name, value: JSON.stringify(value) }))
  const { phone: passedOn } = await openAnew(disk)
  await passedOn.isAt('pages/tabBar/index/index')
  expect(await passedOn.page.evaluate(() => localStorage.user_id)).toBe('111')
})

test.each([
  ['another', (text: string) => text.replace('"format":1', '"format":0')],
  ['no', (text: string) => text.replace('"format":1,', '')],
])('restores the login but no unsent input that was saved with %s format number', async (_, changeFormat) => {
  const before = await openPhone({ as: '周德海' })
  await onAndroid(before)
  await before.open(newGoods)
  await before.type('商品名称', '新米')
  const saved = await closeInBack(before)
  saved.origins[0]!.localStorage = []
  const text = JSON.stringify(saved)
  // The saved state is JSON text within the JSON of the disk.
  const changed = JSON.stringify(
    JSON.parse(text, (_, value) => (typeof value === 'string' ? changeFormat(value) : value)),
  )
  expect(changed).not.toBe(text)

  const { phone } = await openAnew(JSON.parse(changed) as Disk)
  await phone.isAt('pages/tabBar/index/index')
  expect(await phone.isSignedIn()).toBe(true)
  await phone.open(newGoods)
  expect(await valueOf(phone, '商品名称')).toBe('')
})

test.each([
  ['pages/my/set/password/password', '旧密码'],
  ['pages/my/bank/addbank', '验证码'],
  ['pages/userModule/discountCoupon/verificationCode', '核验码'],
] as const)('on %s the %s is never written down', async (path, field) => {
  const phone = await openPhone({ as: '周德海' })
  await onAndroid(phone)
  await phone.open(path)
  await phone.type(field, '918273')
  const disk = JSON.stringify(await closeInBack(phone))
  expect([disk.includes(path), disk.includes('918273')]).toEqual([true, false])
})
