/*
 * Checks what the app brings back after the phone has closed it, and what it must not bring back
 * or repeat. A typical test uses the app on one phone, closes it in the background, and starts a
 * second phone with the storage of the first. The server's data and faults live in the test's
 * process and outlast both phones, so a request can finish after the app has gone. Everything that
 * has to exist when the app's code begins to run, such as the storage, the clock, plugin replies
 * and queued events, is set up before the start.
 */
import { expect, test } from 'vitest'
import { chipSales } from '../server/data/chipSales.ts'
import { getChipNumber } from '../server/data/farm.ts'
import { memberOrders } from '../server/data/memberOrders.ts'
import { findPersonById } from '../server/data/people.ts'
import { setFault } from '../server/faults.ts'
import { completeExternalPayment } from '../server/pay.ts'
import { endSessions, createSession } from '../server/sessions.ts'
import { findLastSms } from '../server/sms.ts'
import { parseUrl } from '../src/runtime/pageUrl.ts'
import { simulateAndroid } from './android.ts'
import { openPhone, type Phone } from './browser.ts'
import { fillInPurchaseOrder, submitDocument } from './purchaseOrder.ts'

/** Moves the app to the background, and gives the app time to save its state. */
async function moveAppToBackground({ page }: Phone) {
  // A page under test isn't hidden by itself, so the test overrides the property on the document
  // and sends the event that browsers send with such a change. The property stays configurable,
  // because defining it a second time on the same document would fail otherwise.
  await page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await page.waitForTimeout(300)
}

/** Closes the app in the background, as phones do to free memory. Returns everything that the phone has stored. */
async function closeAppInBackground(phone: Phone) {
  // The order matters: the app saves its state when it is hidden, and the storage is read after
  // that.
  await moveAppToBackground(phone)
  return closeAppAndGetStorage(phone)
}

/** Closes the app immediately. Returns everything that the phone has stored. */
async function closeAppAndGetStorage(phone: Phone) {
  // Without the `indexedDB` option, Playwright returns just cookies and local storage. The storage
  // has to be read before the phone is closed, because a closed browser context can't be asked any
  // more.
  const phoneStorage = await phone.page.context().storageState({ indexedDB: true })
  await phone.close()
  return phoneStorage
}

/**
 * Makes the app start with deep links. The first link is the one that originally started the app. Android repeats this
 * link whenever it restarts the app. If another app has opened this app again since then, its link comes second.
 */
const queueDeepLinks = ({ page }: Phone, ...links: string[]) =>
  page.addInitScript((urls) => {
    // Init scripts run before the page's own code, so the replies and events are waiting when the
    // app asks for them. The launch link also arrives as an event. With the same link given twice,
    // the app gets one launch link and two events.
    mockAndroid.setPluginReply('App', 'getLaunchUrl', { url: urls[0] })
    for (const url of urls) mockAndroid.queueEvent('appUrlOpen', { url })
  }, links)

/**
 * Follows the return type of the function, so that tests can modify a stored state, for example
 * empty its local storage, with type checks.
 */
type PhoneStorage = Awaited<ReturnType<typeof closeAppInBackground>>

/** Presses the back key while the app is restoring its pages. The app has to ignore the key. */
function pressBackDuringRestore() {
  // Wraps the browser's function and still calls the original, with `history` as its `this`. After
  // each new history entry, the absence of a `.page` element means that no page has been rendered
  // yet, so the key is pressed at a moment when the restored history is incomplete. The function
  // runs inside the browser and can't use variables of this module.
  const { pushState } = history
  history.pushState = (...entry) => {
    pushState.apply(history, entry)
    const isRestoring = !document.querySelector('.page')
    if (isRestoring) mockAndroid.pressBack()
  }
}

/** Opens a phone with the storage of an earlier phone, and sets its clock ahead. Doesn't start the app yet. */
async function openPhoneWithStorage(phoneStorage: PhoneStorage, minutesLater = 1) {
  // No person is given here. Whether somebody is signed in depends on the storage that is copied
  // below.
  const phone = await openPhone()
  const android = await simulateAndroid(phone)
  await phone.page.addInitScript(pressBackDuringRestore)
  await phone.page.context().setStorageState(phoneStorage)
  // Shifts the time that the app reads without running its timers. With 31 minutes, for example,
  // the app sees a time 1,860,000 ms ahead, which is beyond the half hour for which it restores
  // input.
  await phone.page.clock.setSystemTime(Date.now() + minutesLater * 60_000)
  return { ...android, phone }
}

/** Restarts the app some minutes later with the storage of an earlier phone, and with deep links if there are any. */
async function restartApp(phoneStorage: PhoneStorage, minutesLater = 1, ...links: string[]) {
  const restarted = await openPhoneWithStorage(phoneStorage, minutesLater)
  // Links have to be queued before the start. Without links, the launch link isn't set at all, as
  // in a start from the home screen.
  if (links.length) await queueDeepLinks(restarted.phone, ...links)
  await restarted.phone.startApp()
  return restarted
}

/** Creates the event for a tap on a notification. `payload` is the page that the notification opens. */
const createNotificationTap = (id: string, payload = '/pages/my/order/order') => ({
  notification: { id, data: { payload } },
})

/** Makes the app start as if the user had tapped a notification. */
const queueNotificationTap = ({ page }: Phone, ...notification: Parameters<typeof createNotificationTap>) =>
  page.addInitScript(
    (event) => mockAndroid.queueEvent('pushNotificationActionPerformed', event),
    createNotificationTap(...notification),
  )

/**
 * Pages below the top one can contain a field with the same label, so hidden fields are skipped.
 */
const getFieldValue = ({ page }: Phone, label: string) =>
  page.getByLabel(label).filter({ visible: true }).first().inputValue()
const newProductPage = 'pages/appmerchant/index/pdm/pdm_pub1'
/**
 * The picture is contained in the address itself, so it loads without a file or a request.
 */
const tinyPhotoUrl = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'

test('restores a long form, its photo and the previous page, even if the local storage is lost', async () => {
  const originalPhone = await openPhone({ as: '周德海' })
  await simulateAndroid(originalPhone)
  await originalPhone.openPage('pages/appmerchant/index/pdm/index_pdm')
  await originalPhone.openPage(newProductPage)
  await originalPhone.fillIn('商品名称', '新米')
  await originalPhone.fillIn('商品价格', '6')
  await originalPhone.fillIn('商品价格单位', '斤')
  const phoneStorage = await closeAppInBackground(originalPhone)
  // Removes the local storage from the copy. The form and the sign-in then have to come from what
  // else was stored, such as the IndexedDB.
  phoneStorage.origins[0]!.localStorage = []

  const { phone, pressBack, sendEvent } = await restartApp(phoneStorage)
  await phone.expectPage(newProductPage)
  expect(await getFieldValue(phone, '商品名称')).toBe('新米')
  // Android may close an app while the camera is open. Capacitor then hands the photo to the
  // restarted app in this event, because the call that asked for it no longer exists.
  await sendEvent('appRestoredResult', {
    pluginId: 'Camera',
    success: true,
    data: { webPath: tinyPhotoUrl, format: 'gif' },
  })
  await phone.expectText('照片已拍好')
  // The photo doesn't go into the form by itself. The app announces it, and the tap on this field
  // puts it there.
  await phone.tap('添加商品图片')
  await phone.page.locator('.slot', { hasText: '商品图片' }).getByLabel('删除').waitFor()
  await pressBack()
  await phone.tap('离开')
  await phone.expectPage('pages/appmerchant/index/pdm/index_pdm')
})

test('restores a form after two interrupted starts and a start without a network, even if a notification opens a page', async () => {
  const originalPhone = await openPhone({ as: '周德海' })
  await simulateAndroid(originalPhone)
  await originalPhone.openPage('pages/my/set/set')
  await originalPhone.openPage(newProductPage)
  await originalPhone.fillIn('商品名称', '新米')
  // Each start below continues with the storage that the previous one left behind, so damage done
  // by one interrupted start would show up at the end.
  let phoneStorage = await closeAppInBackground(originalPhone)

  // This promise never settles, so a start that asks for the user's data hangs until the phone is
  // closed.
  setFault({ path: '/api/user/userInfo', delay: new Promise(() => {}) })
  // The user leaves the app during two starts: first before its code runs, then while it waits for the server.
  const { phone: firstStart } = await openPhoneWithStorage(phoneStorage)
  // The page counts as hidden before any of the app's code runs. The property can't be redefined
  // here, so `moveAppToBackground` would throw on this phone. That is why the storage is read with
  // `closeAppAndGetStorage`.
  await firstStart.page.addInitScript(() => Object.defineProperty(document, 'visibilityState', { value: 'hidden' }))
  await firstStart.page.goto(firstStart.app)
  await firstStart.page.waitForTimeout(500)
  phoneStorage = await closeAppAndGetStorage(firstStart)
  const { phone: secondStart } = await openPhoneWithStorage(phoneStorage)
  // `goto` waits for the page to load, but not for the app's requests, one of which stays
  // unanswered here.
  await secondStart.page.goto(secondStart.app)
  phoneStorage = await closeAppInBackground(secondStart)

  setFault({ path: '/api/user/userInfo' })
  // The fault for the single path is lifted first, and then the replies to all API requests are
  // lost.
  setFault({ path: '/api/*', lose: true })
  const offline = await openPhoneWithStorage(phoneStorage)
  await offline.phone.page.addInitScript(() => mockAndroid.setPluginReply('Network', 'getStatus', { connected: false }))
  await offline.phone.startApp()
  await offline.phone.expectText('网络异常')
  // The wait for the request begins together with the tap. If it began after the tap, a quick
  // request could be over before anyone listens. The form has to appear although the server still
  // doesn't answer.
  await Promise.all([offline.phone.page.waitForRequest('**/getBatch'), offline.phone.tap('确定')])
  await offline.phone.expectPage(newProductPage)
  expect(await getFieldValue(offline.phone, '商品名称')).toBe('新米')
  phoneStorage = await closeAppInBackground(offline.phone)
  // The browser has logged an error for each request that failed.
  offline.phone.errors.length = 0

  setFault({ path: '/api/*' })
  // The slow reply keeps the start going for a while, with the notification already queued. The
  // notification's page has to end up above the restored form, where the back key leads from one
  // to the other.
  setFault({ path: '/api/user/userInfo', delay: 300 })
  const { phone, pressBack } = await openPhoneWithStorage(phoneStorage)
  await queueNotificationTap(phone, '1')
  await phone.startApp()
  await phone.expectPage('pages/my/order/order')
  await pressBack()
  await phone.expectPage(newProductPage)
  expect(await getFieldValue(phone, '商品名称')).toBe('新米')
})

test('applies a coupon to a payment if the app restarts while the user is choosing the coupon', async () => {
  const originalPhone = await openPhone({ as: '林小满' })
  await simulateAndroid(originalPhone)
  await originalPhone.openPage('pages/publicPage/pay', { merchant_id: 11 })
  await originalPhone.tap('取消')
  await originalPhone.tap('我的优惠券')
  await originalPhone.expectPage('pages/userModule/discountCoupon/choose_coupon')

  // The payment page below the list of coupons is rebuilt too. A choice handed over through a
  // callback in memory would get lost here, so the app needs another way to pass the coupon to the
  // payment.
  const { phone } = await restartApp(await closeAppInBackground(originalPhone))
  await phone.tap('消费满20抵2')
  await phone.tap('确认使用')
  await phone.expectText('满 20 减 2')
})

test('restores the photos and notes of a delivery, but doesn’t show them for another delivery', async () => {
  const originalPhone = await openPhone({ as: '赵大勇' })
  const { setPluginReply } = await simulateAndroid(originalPhone)
  // A photo in the sheet has its own delete button, so the number of these buttons is the number
  // of photos.
  const findPhotos = ({ page }: Phone) => page.locator('.van-popup').getByRole('button', { name: '删除' })
  async function openUploadSheet(phone: Phone, cargo: string) {
    await phone.topPage.locator('.lm-card', { hasText: cargo }).getByText('上传图片或视频').tap()
    await phone.expectText('请输入备注')
  }
  await originalPhone.openPage('pages/my/driverorder/freightDriver')
  await originalPhone.tap('待收货')
  await openUploadSheet(originalPhone, '牛栏门')
  await originalPhone.fillIn('请输入备注', '装好了')
  // The reply of the camera has to be set before the tap on “拍照” asks for a photo.
  await setPluginReply('Camera', 'getPhoto', { webPath: tinyPhotoUrl, format: 'gif' })
  for (const button of ['添加图片', '拍照']) await originalPhone.tap(button)
  await findPhotos(originalPhone).waitFor()

  const { phone } = await restartApp(await closeAppInBackground(originalPhone))
  // The sheet of the other delivery is opened first, when restored input that isn't tied to its
  // delivery would appear in the wrong place. Looking at it must not use up or delete the input of
  // the right one either.
  await openUploadSheet(phone, '烤漆静音门')
  expect([await findPhotos(phone).count(), await getFieldValue(phone, '备注')]).toEqual([0, ''])
  await phone.tap('取消')
  await openUploadSheet(phone, '牛栏门')
  await findPhotos(phone).waitFor()
  expect(await getFieldValue(phone, '备注')).toBe('装好了')
})

test('uses a new address for the order if the phone closed the app while the user was entering the address', async () => {
  const originalPhone = await openPhone({ as: '林小满' })
  await simulateAndroid(originalPhone)
  await originalPhone.openPage('pages/my/integralMall/confirmChange', { id: 2 })
  await originalPhone.tap(/1号楼301/)
  await originalPhone.tap('添加新地址+')
  await originalPhone.fillIn('名称', '乔一')

  // The app is closed with just the name entered, and the rest follows after the restart. Saving
  // has to lead back past the list of addresses to the exchange, with the new address chosen.
  const { phone } = await restartApp(await closeAppInBackground(originalPhone))
  await phone.fillIn('电话', '13900001111')
  await phone.fillIn('详细地址', '新路9号')
  await phone.tap('省市区')
  await phone.tap('确认')
  await phone.tap('确认保存')
  await phone.expectPage('pages/my/integralMall/confirmChange')
  await phone.expectText(/新路9号/)
})

test('keeps the address that the user has chosen if the phone closes the app again before the addresses have loaded', async () => {
  const originalPhone = await openPhone({ as: '林小满' })
  await simulateAndroid(originalPhone)
  await originalPhone.openPage('pages/my/integralMall/confirmChange', { id: 2 })
  await originalPhone.tap(/1号楼301/)
  await originalPhone.tap(/镇中学传达室/)
  await originalPhone.tap('确认')
  await originalPhone.expectNoText(/1号楼301/)
  const phoneStorage = await closeAppInBackground(originalPhone)

  // The list of addresses never arrives, so the second start can't match the saved choice with an
  // address before it is closed as well.
  setFault({ path: '/api/user/getAddressList', delay: new Promise(() => {}) })
  const { phone: restartedPhone } = await openPhoneWithStorage(phoneStorage)
  // The wait begins before the page loads, so that the request can't be missed. Its completion
  // shows that the start got as far as the addresses.
  const addressRequest = restartedPhone.page.waitForRequest('**/api/user/getAddressList', { timeout: 60_000 })
  await restartedPhone.page.goto(restartedPhone.app)
  await addressRequest
  // The app saves its state again while the addresses are missing. If it saved an empty choice
  // now, the last start would fall back to another address.
  const laterStorage = await closeAppInBackground(restartedPhone)
  setFault({ path: '/api/user/getAddressList' })
  const { phone } = await restartApp(laterStorage)
  await phone.expectText(/镇中学传达室/)
})

test('opens an existing cattle sale instead of repeating it if the phone closed the app before the server replied', async () => {
  const salePage = 'pages/buysellcattle/gooddetailpop'
  const originalPhone = await openPhone({ as: '吴春生' })
  await simulateAndroid(originalPhone)
  await originalPhone.openPage(salePage, { id: getChipNumber(120), weight: 570, danjia: 14 })
  await originalPhone.fillIn('请输入姓名', '孟远山')
  await originalPhone.fillIn('请输入电话', '13800000013')
  await originalPhone.fillIn('请输入收货地址', '石桥镇五里坡 7 组')
  // Runs once before and once after the restart. It asks for a new code each time and reads the
  // latest message from the server's records, so no code from the first attempt is used again.
  const confirmWithSmsCode = async (phone: Phone) => {
    await phone.tap('获取验证码')
    await phone.expectText('验证码已发送')
    await phone.fillIn('请输入验证码', findLastSms('13800000003')!.code)
    await phone.tap('确认')
  }
  let sendReply = () => {}
  // Holds the request back before the server has created the sale, as the count shows, which rises
  // after `sendReply()`. The app is closed in between, so it never hears about the success.
  setFault({ path: '/api/niu/makeOrderFromXp', delay: new Promise<void>((resolve) => (sendReply = resolve)) })
  await Promise.all([
    originalPhone.page.waitForRequest('**/api/niu/makeOrderFromXp'),
    confirmWithSmsCode(originalPhone),
  ])
  const phoneStorage = await closeAppInBackground(originalPhone)
  // Counted before the request may continue. The final check expects this number plus one, so a
  // sale repeated after the restart would make it fail.
  const initialSaleCount = chipSales.length
  sendReply()
  await expect.poll(() => chipSales.length).toBe(initialSaleCount + 1)
  setFault({ path: '/api/niu/makeOrderFromXp' })

  const { phone } = await restartApp(phoneStorage)
  await phone.expectPage(salePage)
  await confirmWithSmsCode(phone)
  await phone.tap('去查看')
  await phone.tap('打开收款码')
  await phone.expectPage('pages/buysellcattle/cardshare')
  expect(chipSales).toHaveLength(initialSaleCount + 1)
})

test('after a reload, restores the driver’s name that the user has typed, not the name from the address book', async () => {
  const shipper = await openPhone({ as: '周德海' })
  await shipper.openPage('pages/my/driverorder/createdriverOrder')
  // After its first start, the app waits a few seconds before it begins to save input. After a reload, it begins at
  // once.
  await shipper.page.reload()
  await shipper.tap('通讯录')
  await shipper.tap('赵大勇')
  await shipper.expectPage('pages/my/driverorder/createdriverOrder')
  await shipper.fillIn('推荐司机姓名', '赵师傅')
  // The page received a name from the address book before the user typed over it. If the restored
  // page applied that earlier choice again, it would replace “赵师傅”.
  await shipper.page.reload()
  await shipper.waitUntilLoaded()
  expect(await getFieldValue(shipper, '推荐司机姓名')).toBe('赵师傅')
})

test('asks before repeating a payment if the phone closed the app while the user was paying in WeChat', async () => {
  const originalPhone = await openPhone({ as: '林小满' })
  const { getCalledMethods } = await simulateAndroid(originalPhone)
  await originalPhone.openPage('pages/publicPage/pay', { merchant_id: 12 })
  // Enters an amount of 12, confirms it and chooses WeChat.
  for (const key of ['1', '2', '确认', '微信']) await originalPhone.tap(key)
  await expect.poll(getCalledMethods).toContain('CapacitorWechat.openMiniProgram')

  // 29 minutes is still within the half hour for which the app restores its pages. The amount
  // comes back as well, since the test confirms it without typing it again.
  const { phone } = await restartApp(await closeAppInBackground(originalPhone), 29)
  await phone.expectPage('pages/publicPage/pay')
  await phone.tap('确认')
  await phone.tap('微信')
  await phone.expectText(/的微信支付完成了吗？/)
})

test('links to the order after the user has paid for the cart in WeChat, even if the phone has closed the app since', async () => {
  const originalPhone = await openPhone({ as: '林小满' })
  const { getCallParams, switchToOtherApp, switchBack } = await simulateAndroid(originalPhone)
  await originalPhone.openPage('pages/merchant/place_order/place_order', { id: 11 })
  for (const button of ['立即下单', '微信']) await originalPhone.tap(button)
  const getMiniProgramCalls = () => getCallParams('CapacitorWechat.openMiniProgram')
  await expect.poll(getMiniProgramCalls).toHaveLength(1)
  await switchToOtherApp()
  // The path that the app passes to WeChat carries the details of the payment in its query. The
  // test reads them from the recorded call and completes the payment on the server, as the mini
  // program would, while the app is in the background.
  const [{ path }] = (await getMiniProgramCalls()) as [{ path: string }]
  expect(completeExternalPayment(parseUrl(path).query, findPersonById(101)).code).toBe(1)
  await switchBack()
  await originalPhone.expectText('已付款的请在订单中查看')

  // The hint has already been shown once on the original phone. The restarted app has to offer the
  // link to the order again, from what it has saved.
  const { phone } = await restartApp(await closeAppInBackground(originalPhone))
  await phone.tap('查看订单')
  await phone.expectPage('pages/my/order/order')
  await phone.expectText('红芸豆 1 公斤')
})

test('continues an order that has reserved points after a restart, instead of creating a second order', async () => {
  const originalPhone = await openPhone({ as: '林小满' })
  await simulateAndroid(originalPhone)
  await originalPhone.openPage('pages/Vantel/user/goodsDetail', { goodId: 14 })
  for (const button of ['立即购买', '确认订单', '确认', '支付82']) await originalPhone.tap(button)
  // Counted when the order already exists and waits for the remaining payment of 82. Confirming
  // again after the restart has to lead back to this payment and leave the count unchanged.
  const initialOrderCount = memberOrders.length

  const { phone } = await restartApp(await closeAppInBackground(originalPhone))
  await phone.expectPage('pages/Vantel/user/makeOrder')
  await phone.tap('确认订单')
  await phone.expectText('支付82')
  expect(memberOrders).toHaveLength(initialOrderCount)
})

test('still deducts the chosen pickup card from an order after a restart', async () => {
  const originalPhone = await openPhone({ as: '林小满' })
  await simulateAndroid(originalPhone)
  await originalPhone.openPage('pages/merchant/shop/shop', { id: 11 })
  for (const button of ['选择规格', '10 公斤']) await originalPhone.tap(button)
  // The same label can occur on the page behind the popup. Of the visible buttons, the last one is
  // used here.
  await originalPhone.page.getByLabel('增加').filter({ visible: true }).last().tap()
  await originalPhone.page.getByLabel('关闭').filter({ visible: true }).last().tap()
  for (const button of ['价格确认', '提货券']) await originalPhone.tap(button)
  await originalPhone.page.locator('.van-popup').getByRole('checkbox').first().tap()
  await originalPhone.tap('确定')
  // Compares the whole text of the bar before and after the restart, so the test doesn't depend on
  // a particular price.
  const getAmountDue = ({ topPage }: Phone) => topPage.locator('.lm-bar', { hasText: '合计' }).innerText()
  const amountDue = await getAmountDue(originalPhone)

  const { phone } = await restartApp(await closeAppInBackground(originalPhone))
  await phone.expectPage('pages/merchant/place_order/place_order')
  // Polls, because the deduction may appear some time after the page itself, once the products and
  // the card have loaded.
  await expect.poll(() => getAmountDue(phone)).toBe(amountDue)
})

test('asks before repeating a request that had no reply when the phone closed the app', async () => {
  const originalPhone = await openPhone({ as: '林小满' })
  await simulateAndroid(originalPhone)
  await originalPhone.openPage('pages/my/integralMall/confirmChange', { id: 2 })
  setFault({ path: '/api/Integral/doChange', delay: new Promise(() => {}) })
  // The request has to be on its way before the app is closed. Without waiting for it, the app
  // might have nothing unfinished to remember.
  await Promise.all([originalPhone.page.waitForRequest('**/api/Integral/doChange'), originalPhone.tap('确认兑换')])
  const phoneStorage = await closeAppInBackground(originalPhone)
  // The server answers normally again. The question after the restart therefore comes from the
  // remembered request, not from a new failure.
  setFault({ path: '/api/Integral/doChange' })

  const { phone } = await restartApp(phoneStorage)
  await phone.tap('确认兑换')
  await phone.expectText(/的操作可能已成功/)
})

test('asks before submitting a form again if the phone closed the app while it showed the success message', async () => {
  const originalPhone = await openPhone({ as: '吴春生' })
  await simulateAndroid(originalPhone)
  await originalPhone.openPage('pages/buysellcattle/procurement/procurementForm')
  await fillInPurchaseOrder(originalPhone, 'DJ-09')
  await submitDocument(originalPhone)
  await originalPhone.expectText('创建成功')

  // The server has accepted the form, but the app closes before it leaves the page. The restored
  // form is still filled in, and submitting it again would create a second document.
  const { phone } = await restartApp(await closeAppInBackground(originalPhone))
  await submitDocument(phone)
  await phone.expectText(/的操作可能已成功/)
})

test('still shows that a code was redeemed successfully after a restart', async () => {
  const originalPhone = await openPhone({ as: '林小满' })
  await simulateAndroid(originalPhone)
  // Opening the page is enough to redeem the code. If the restored page simply did its work again,
  // it would send a code that has been used already, so the app has to keep the first result.
  await originalPhone.openPage('pages/coupon', { code: 'QINGHE2026' })
  await originalPhone.expectText('绑定成功')
  const { phone } = await restartApp(await closeAppInBackground(originalPhone))
  await phone.expectText('绑定成功')
})

test('doesn’t return to the previous user’s form if a different user signs in after a restart', async () => {
  const originalPhone = await openPhone({ as: '周德海' })
  await simulateAndroid(originalPhone)
  await originalPhone.startApp()
  // After a reload, the app knows the user from the start.
  await originalPhone.page.reload()
  await originalPhone.openPage(newProductPage)
  await originalPhone.fillIn('商品名称', '新米')
  // Ends the sessions on the server without telling the app. The app finds out when it opens the
  // next page that needs a signed-in user, and shows the sign-in page above the form.
  endSessions(102)
  await originalPhone.openPage('pages/my/set/address/address_detail')
  await originalPhone.expectPage('pages/login/login')

  const { phone } = await restartApp(await closeAppInBackground(originalPhone))
  await phone.expectPage('pages/login/login')
  // A different person signs in here. The app has to show that person's profile tab, not the form
  // that the previous user left open below the sign-in page.
  await phone.signIn('13800000009')
  await phone.expectPage('pages/tabBar/my/my')
})

test('ignores a deep link that Android repeats after a restart, but follows the link if another app opens it again', async () => {
  const link = 'lumaro://wuliuorder=1'
  const originalPhone = await openPhone({ as: '赵大勇' })
  await simulateAndroid(originalPhone)
  await queueDeepLinks(originalPhone, link)
  await originalPhone.startApp()
  await originalPhone.expectPage('pages/my/driverorder/driverorderJD')
  await originalPhone.openPage('pages/my/set/set')

  const phoneStorage = await closeAppInBackground(originalPhone)
  // One link means that Android just repeats the original launch. The app has handled this link
  // before the restart, so it has to stay on the settings page.
  const { phone, pressBack, getCalledMethods } = await restartApp(phoneStorage, 1, link)
  await phone.expectPage('pages/my/set/set')
  // The first check could succeed before the app has dealt with the link. After this pause, the
  // second check also catches a late change of page.
  await phone.page.waitForTimeout(1500)
  await phone.expectPage('pages/my/set/set')
  // This time, another app opens the same link again.
  await (await restartApp(phoneStorage, 1, link, link)).phone.expectPage('pages/my/driverorder/driverorderJD')

  // The link also opens its page again if the user has closed the app with the back key. The app doesn't restore the
  // page on which the user pressed the key.
  await phone.openPage('pages/buysellcattle/cardindex', { cardId: '1' })
  // The back key closes the app here, instead of going back one page. The test waits for the call
  // of `exitApp` before it takes the storage.
  await pressBack()
  await expect.poll(getCalledMethods).toContain('App.exitApp')
  const lastStart = await restartApp(await closeAppInBackground(phone), 1, link)
  await lastStart.phone.expectPage('pages/my/driverorder/driverorderJD')
  // Below the page of the link are the settings, not the page that the user closed with the back
  // key.
  await lastStart.pressBack()
  await lastStart.phone.expectPage('pages/my/set/set')
})

test('keeps the input of a school form if the ID number is invalid or the user cancels the welcome message', async () => {
  const formPage = 'pages/userModule/school/transfer/index1'
  const originalPhone = await openPhone({ as: '林小满' })
  const { pressBack } = await simulateAndroid(originalPhone)
  await originalPhone.openPage(formPage)
  await originalPhone.tap('确定')
  for (const field of ['姓名', '路段/村社', '门牌号']) await originalPhone.fillIn(field, '一')
  // The number has 18 digits and contains a possible date, but the checksum of its first 17 digits
  // requires an X at the end, not a 1.
  await originalPhone.fillIn('身份证号', '110105194912310021')
  // The key moves the focus out of the field, which makes the app check the number.
  await originalPhone.page.keyboard.press('Tab')
  await originalPhone.expectText('你的身份证号码错误，请重新输入')
  // The back key may close just the message. The form below has to stay open with its input.
  await pressBack()
  await originalPhone.expectNoText('你的身份证号码错误，请重新输入')
  await originalPhone.expectPage(formPage)

  const { phone } = await restartApp(await closeAppInBackground(originalPhone))
  // The welcome message appears again after the restart. Cancelling it would leave the form, so
  // the app has to ask first, now that there is input to lose.
  await phone.tap('取消')
  await phone.tap('继续填写')
  await phone.expectPage(formPage)
  expect(await getFieldValue(phone, '姓名')).toBe('一')
})

test('ignores a notification that Android repeats after a restart, but opens a new one with the same target', async () => {
  const originalPhone = await openPhone({ as: '周德海' })
  const { sendEvent } = await simulateAndroid(originalPhone)
  await originalPhone.startApp()
  await sendEvent('pushNotificationActionPerformed', createNotificationTap('1'))
  await originalPhone.expectPage('pages/my/order/order')
  await originalPhone.openPage('pages/my/set/set')
  const phoneStorage = await closeAppInBackground(originalPhone)

  // Both restarts use the same storage, which knows the notification with the ID 1. The ID
  // decides: 1 is a repetition and is ignored, while 2 opens the page although its target is the
  // same.
  const firstRestart = await restartApp(phoneStorage)
  await firstRestart.sendEvent('pushNotificationActionPerformed', createNotificationTap('1'))
  await firstRestart.phone.page.waitForTimeout(1500)
  await firstRestart.phone.expectPage('pages/my/set/set')
  const secondRestart = await restartApp(phoneStorage)
  await secondRestart.sendEvent('pushNotificationActionPerformed', createNotificationTap('2'))
  await secondRestart.phone.expectPage('pages/my/order/order')
})

test('asks before a notification for a tab closes a form with a long text, even while the app is restoring the form', async () => {
  const originalPhone = await openPhone({ as: '周德海' })
  const { sendEvent } = await simulateAndroid(originalPhone)
  const profileTabUrl = '/pages/tabBar/my/my'
  const formPage = 'pages/appmerchant/index/pdm/pdm_pub'
  const findDescription = ({ page }: Phone) => page.getByRole('textbox', { name: '商品详情' })
  await originalPhone.openPage(formPage)
  // The form is still empty at this point, so the notification may close it without a question.
  // The second one arrives after the description has been filled in.
  await sendEvent('pushNotificationActionPerformed', createNotificationTap('1', profileTabUrl))
  await originalPhone.expectPage('pages/tabBar/my/my')
  await originalPhone.openPage(formPage)
  // The description alone is enough input to ask.
  await findDescription(originalPhone).fill('沙地里种的')
  // This page covers the whole app, including its dialogs. So the app has to close it first.
  await originalPhone.openPage('pages/publicPage/web', { url: 'https://outside.test/' })
  await sendEvent('pushNotificationActionPerformed', createNotificationTap('2', profileTabUrl))
  await originalPhone.tap('继续填写')
  await originalPhone.expectPage(formPage)
  await originalPhone.openPage('pages/my/set/set')

  // The form is now below the settings page. The app has to look for input in the whole stack of
  // pages, not just on the top one.
  const { phone, pressBack, ...android } = await openPhoneWithStorage(await closeAppInBackground(originalPhone))
  // Queued before the start, so the notification arrives while the app is still rebuilding its
  // pages.
  await queueNotificationTap(phone, '3', profileTabUrl)
  await phone.startApp()
  await phone.tap('继续填写')
  await phone.expectPage('pages/my/set/set')
  await pressBack()
  // The text is read with `innerText`, since a rich text field is an editable element without a
  // value. Polling gives the editor time to load.
  await expect.poll(() => findDescription(phone).innerText()).toBe('沙地里种的')
  await android.sendEvent('pushNotificationActionPerformed', createNotificationTap('4', profileTabUrl))
  await phone.tap('离开')
  await phone.expectPage('pages/tabBar/my/my')
})

test('asks before leaving a restored form, even while the form is still loading', async () => {
  const formPage = 'pages/recruitment/user/MyInfo'
  const originalPhone = await openPhone({ as: '林小满' })
  await simulateAndroid(originalPhone)
  await originalPhone.openPage(formPage)
  for (const field of ['姓名', '年龄', '工作年限']) await originalPhone.fillIn(field, '30')
  const phoneStorage = await closeAppInBackground(originalPhone)

  // The reply for the résumé never comes, so the form stays in its loading state. The input to be
  // protected is at this point known just from the saved state.
  setFault({ path: '/api/Recruit/getInfoDetail', delay: new Promise(() => {}) })
  const { phone, pressBack } = await openPhoneWithStorage(phoneStorage)
  await phone.page.goto(phone.app)
  await phone.expectPage(formPage)
  await pressBack()
  await phone.expectText('继续填写')
})

test('restores the form below the open scanner on an iPhone, which closes the app without warning', async () => {
  const phone = await openPhone({ as: '周德海' })
  const { pressBack } = await simulateAndroid(phone)
  await phone.openPage(newProductPage)
  await phone.fillIn('商品名称', '新米')
  await phone.openPage('pages/publicPage/scanCode')
  await moveAppToBackground(phone)
  // The app doesn't notice that the phone closes it.
  await phone.page.evaluate(() =>
    addEventListener('visibilitychange', (event) => event.stopImmediatePropagation(), true),
  )
  // Browsers also send `visibilitychange` when a page is unloaded. The listener above catches it
  // on the window in the capture phase, before it gets to the document, so the app can't save once
  // more and has to rely on the state from the background.
  await phone.page.reload()
  await phone.expectPage('pages/publicPage/scanCode')
  await pressBack()
  await phone.expectPage(newProductPage)
  expect(await getFieldValue(phone, '商品名称')).toBe('新米')
})

test('restarts with the user’s input if an update has deleted a button’s code and the user taps the button twice', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page } = phone
  // The code that saves the user's input fails to load once.
  await page.route('**/savedState-*.js', (route) => route.abort(), { times: 1 })
  // An aborted request has no response, so it isn't counted. A count of 1 means that the app has
  // tried again after the failure and now has the code that it needs for saving.
  let loadCount = 0
  page.on('response', (response) => void (response.url().includes('/savedState-') && loadCount++))
  await phone.openPage('pages/wmall/my/setorder/setorder')
  await expect.poll(() => loadCount).toBe(1)
  await phone.topPage.locator('textarea').fill('两斤橘子')
  // An update of the app has deleted the code that this button needs.
  await page.route('**/MockPlaceSheet-*.js', (route) => route.fulfill({ status: 404 }))
  await phone.tap('购买')
  await phone.expectText('网络不太好，请稍后再试')
  // The wait for the reload has to begin before the second tap causes it. The first tap just shows
  // a message, and the second one restarts the app.
  const appReload = page.waitForEvent('load')
  await phone.tap('购买')
  await appReload
  await phone.expectPage('pages/wmall/my/setorder/setorder')
  expect(await phone.topPage.locator('textarea').inputValue()).toBe('两斤橘子')
  // Lifts the block, as if the reloaded app had found the files of the new version. The button has
  // to work again.
  await page.unroute('**/MockPlaceSheet-*.js')
  await phone.tap('购买')
  await phone.tap('青禾县人民广场')
  await phone.expectText('青禾县人民广场')
  // The browser logs an error for each file that it couldn't load.
  phone.errors.length = 0
})

test('doesn’t restore input after half an hour, or after a different user has signed in', async () => {
  const owner = await openPhone({ as: '周德海' })
  await owner.openPage(newProductPage)
  // After its first start, the app waits a few seconds before it begins to save input. After a reload, it begins at
  // once.
  await owner.page.reload()
  await owner.fillIn('商品名称', '新米')
  await owner.page.reload()
  expect(await getFieldValue(owner, '商品名称')).toBe('新米')
  await moveAppToBackground(owner)
  // A different user signs in, in another window of the same browser.
  await owner.page.evaluate((token) => {
    // The local storage holds strings. The token is therefore written as JSON, as the app expects
    // it, and the ID as plain digits.
    Object.assign(localStorage, { token_mobile: JSON.stringify(token), user_id: '111' })
  }, createSession(111))
  await owner.page.reload()
  await owner.expectPage(newProductPage)
  expect(await getFieldValue(owner, '商品名称')).toBe('')

  const merchant = await openPhone({ as: '周德海' })
  await simulateAndroid(merchant)
  await merchant.openPage(newProductPage)
  const phoneStorage = await closeAppInBackground(merchant)
  // At 31 minutes, the half hour is over. The app opens its home tab instead of the saved page,
  // but the user stays signed in.
  const { phone: restartedPhone } = await restartApp(phoneStorage, 31)
  await restartedPhone.expectPage('pages/tabBar/index/index')
  expect(await restartedPhone.isSignedIn()).toBe(true)

  // A different user has signed in, but the saved state on the phone still belongs to the previous user.
  const newUserStorage = { token_mobile: createSession(111), user_id: 111, hidden: Date.now() }
  // Replaces the local storage alone. The rest of the copy, including the IndexedDB with the saved
  // pages, still comes from the merchant, so the two disagree about the user.
  phoneStorage.origins[0]!.localStorage = Object.entries(newUserStorage).map(([name, value]) => ({
    name,
    value: JSON.stringify(value),
  }))
  const { phone: phoneOfNewUser } = await restartApp(phoneStorage)
  await phoneOfNewUser.expectPage('pages/tabBar/index/index')
  expect(await phoneOfNewUser.page.evaluate(() => localStorage.user_id)).toBe('111')
})

test.each([
  ['in an older format', (savedState: string) => savedState.replace(/"format":\d+/, '"format":0')],
  ['without a format number', (savedState: string) => savedState.replace(/"format":\d+,/, '')],
])('keeps the user signed in, but doesn’t restore input that was saved %s', async (_, changeFormat) => {
  const originalPhone = await openPhone({ as: '周德海' })
  await simulateAndroid(originalPhone)
  await originalPhone.openPage(newProductPage)
  await originalPhone.fillIn('商品名称', '新米')
  const phoneStorage = await closeAppInBackground(originalPhone)
  // Without the local storage, the app depends on the state in the rest of the copy, which is the
  // one that the test changes.
  phoneStorage.origins[0]!.localStorage = []
  const storageJson = JSON.stringify(phoneStorage)
  // One of the strings in the storage is the saved state of the app, as JSON.
  const changeStrings = (_key: string, value: unknown) => (typeof value === 'string' ? changeFormat(value) : value)
  // `JSON.parse` passes each value in the storage to the function. Strings go through the
  // replacement, and other values stay as they are.
  const changedStorage = JSON.parse(storageJson, changeStrings) as PhoneStorage
  // Makes sure that the pattern has matched something. If the saved state were written differently
  // one day, the test would otherwise go on with unchanged storage.
  expect(JSON.stringify(changedStorage)).not.toBe(storageJson)

  const { phone } = await restartApp(changedStorage)
  await phone.expectPage('pages/tabBar/index/index')
  expect(await phone.isSignedIn()).toBe(true)
  // Opens the form by hand, to see that the old input doesn't come back later either.
  await phone.openPage(newProductPage)
  expect(await getFieldValue(phone, '商品名称')).toBe('')
})

test.each([
  ['pages/my/set/password/password', '旧密码'],
  ['pages/my/bank/addbank', '验证码'],
  ['pages/userModule/discountCoupon/verificationCode', '核验码'],
] as const)(
  '%s: saves the open page, but not the secret that the user has typed into the field %s',
  async (path, field) => {
    const phone = await openPhone({ as: '周德海' })
    await simulateAndroid(phone)
    await phone.openPage(path)
    const secret = '918273'
    await phone.fillIn(field, secret)
    // Searches the whole copy as text, so it doesn't matter in which part of the storage or under
    // which name a value was saved.
    const storageJson = JSON.stringify(await closeAppInBackground(phone))
    // Proves that the app has saved its state at all. Without this check, the absence of the
    // secret would mean nothing.
    expect(storageJson).toContain(path)
    expect(storageJson).not.toContain(secret)
  },
)
