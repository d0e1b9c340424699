/*
 * Runs the app in a browser with the native side of an Android phone simulated, and checks
 * payments, sharing, files, the map, route recording and vouchers. A test decides what a native
 * plugin answers with `setPluginReply`, acts like a user, and then reads the visible text and the
 * recorded plugin calls. The recorded calls add up during a test, so later steps expect a growing
 * number of them or pick them by position. Some tests also read the mock server's data directly,
 * because it lives in the same process. Replies, stored values and routes have to be set before
 * the step that depends on them.
 */
import { expect, test } from 'vitest'
import { acceptsTaps } from '../scripts/phone.ts'
import { doorOrders } from '../server/data/doorOrders.ts'
import { cityVouchers } from '../server/data/valueBuy.ts'
import { receivedRequests } from '../server/faults.ts'
import { findLastSms } from '../server/sms.ts'
import { shiqiaoTown, simulateAndroid } from './android.ts'
import { openPhone, type Phone } from './browser.ts'

/**
 * Makes the app start with address lookups paused for a day. The app does this by itself after a lookup that took too
 * long.
 */
const pauseAddressLookups = ({ page }: Phone) =>
  page.addInitScript(() => {
    // A day in milliseconds: 24 × 60 × 60 × 1000. The script runs before the app's own scripts at
    // every page load, so it has to be added before the app is opened. Local storage only holds
    // strings, hence the conversion.
    const oneDay = 86_400_000
    localStorage.setItem('noAddresses', String(Date.now() + oneDay))
  })

/** Opens a simulated Android phone with the app. */
async function openAndroid(as = '林小满') {
  // `Object.assign` adds the Android functions to the phone object itself and returns that same
  // object, so helpers that expect a plain `Phone` accept the result too.
  const phone = await openPhone({ as })
  return Object.assign(phone, await simulateAndroid(phone))
}

// Goes through three requests for one order: the first is cancelled, the second never gets a
// result, and the third succeeds. Only the second leaves the app unsure, so only then does it have
// to ask before it pays again.
test('lets the user retry a WeChat payment that was cancelled or never returned a result', async () => {
  const phone = await openAndroid()
  // Reads the calls again each time, which lets `expect.poll` wait for a request that the app
  // sends a little later.
  const getPaymentRequests = () => phone.getCallParams('CapacitorWechat.sendPaymentRequest')
  await phone.openPage('pages/my/order/order_detail', { id: 5001 })
  await phone.tap('立即付款')
  await phone.tap('微信')
  await expect.poll(getPaymentRequests).toHaveLength(1)
  const [paymentRequest] = await getPaymentRequests()
  const requiredFields = ['partnerId', 'prepayId', 'nonceStr', 'timeStamp', 'package', 'sign']
  // An empty string counts as missing too, because the expression then returns that falsy string.
  const isFilledIn = (field: string) => typeof paymentRequest![field] === 'string' && paymentRequest![field]
  // Comparing a list of names with an empty list makes a failed test show which fields are
  // missing.
  const missingFields = requiredFields.filter((field) => !isFilledIn(field))
  expect(missingFields).toEqual([])
  // The user cancels this payment. The next one stays pending.
  await phone.setPluginReply('CapacitorWechat', 'sendPaymentRequest', { error: 'User cancelled', code: '-2' })
  await phone.setPluginReply('CapacitorWechat', 'sendPaymentRequest', 'never')

  // The payment methods are still shown after the cancellation, so the user can tap 微信 again
  // without 立即付款, and no question comes first.
  await phone.tap('微信')
  await expect.poll(getPaymentRequests).toHaveLength(2)
  // The user opens WeChat and comes back, but WeChat never reports whether the payment was successful.
  await phone.switchToOtherApp()
  await phone.switchBack()
  // Wait until the payment methods have closed. Otherwise the next taps could still hit the old
  // list.
  await phone.expectNoText('微信')
  await phone.tap('立即付款')
  await phone.tap('微信')
  await phone.expectText(/的微信支付完成了吗？/)
  await phone.tap('继续付款')
  await expect.poll(getPaymentRequests).toHaveLength(3)
  // The third request was sent while the reply was still `never`, so the order can only become
  // paid after this line.
  await phone.setPluginReply('CapacitorWechat', 'sendPaymentRequest', {})
  await phone.expectText('待发货')
})

test('asks before the user retries a payment for which WeChat didn’t open, even on another page with the same order', async () => {
  const phone = await openAndroid()
  await phone.openPage('pages/my/order/order')
  // This payment starts on the list of orders, and the phone never switches to another app. The
  // details page then has to know about that attempt, although it was made elsewhere.
  for (const key of ['立即付款', '微信']) await phone.tap(key)
  await phone.expectNoText('微信')
  await phone.openPage('pages/my/order/order_detail', { id: 5001 })
  for (const key of ['立即付款', '微信', '继续付款']) await phone.tap(key)
  // One request comes from the list and one from 继续付款. Without the question there would be no 继续付款
  // to tap.
  await expect.poll(() => phone.getCallParams('CapacitorWechat.sendPaymentRequest')).toHaveLength(2)
})

test('asks whether a payment in the WeChat mini program was successful, and shows an error if the mini program can’t open', async () => {
  const phone = await openAndroid()
  await phone.openPage('pages/publicPage/pay', { merchant_id: 12 })
  // The keys enter an amount of 12, 确认 opens the payment methods, and 微信 chooses one.
  for (const key of ['1', '2', '确认', '微信']) await phone.tap(key)
  const getOpenedMiniPrograms = () => phone.getCallParams('CapacitorWechat.openMiniProgram')
  await expect
    .poll(getOpenedMiniPrograms)
    .toMatchObject([{ path: expect.stringMatching(/^pages\/pay\/pay\?.*merchant_id=12/) }])
  await phone.switchToOtherApp()
  await phone.switchBack()
  // The amount is still filled in after the return, so 确认 is enough to get back to the payment
  // methods.
  await phone.tap('确认')
  await phone.tap('微信')
  await phone.expectText(/的微信支付完成了吗？/)
  await phone.tap('继续付款')
  await expect.poll(getOpenedMiniPrograms).toHaveLength(2)
  await phone.setPluginReply('CapacitorWechat', 'openMiniProgram', { error: 'Failed to send request to WeChat.' })
  await phone.expectText('微信小程序打开失败')
  // A missing WeChat needs a message of its own. The reply for `openMiniProgram` still is an
  // error, so this also checks that the app doesn't show the general message instead.
  await phone.setPluginReply('CapacitorWechat', 'isInstalled', { installed: false })
  await phone.tap('微信')
  await phone.expectText('手机未安装微信')
})

test('keeps the previews of shared pictures and links small enough for WeChat, and shares a link even without its picture', async () => {
  const phone = await openAndroid()
  await phone.startApp()
  // Replace the shared picture with a very detailed one, whose file is too large for WeChat.
  const photoAsBase64 = await phone.page.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 900, height: 900 })
    const context = canvas.getContext('2d')!
    // JPEG compresses fine, random detail badly, which makes the file large. The squares cover
    // about 60,000 × 144 = 8.6 million pixels, over ten times the 810,000 pixels of the canvas, so
    // hardly any plain area is left.
    for (let squareCount = 0; squareCount < 60_000; squareCount++) {
      context.fillStyle = `hsl(${Math.random() * 90} 60% ${Math.random() * 100}%)`
      context.fillRect(Math.random() * 900, Math.random() * 900, 12, 12)
    }
    // Only the part after the comma is Base64. The result has to be a string, because `evaluate`
    // can't return a Node buffer from the page.
    return canvas.toDataURL('image/jpeg').split(',')[1]!
  })
  const body = Buffer.from(photoAsBase64, 'base64')
  // The route has to exist before the page that loads the picture is opened. The content type is
  // given explicitly because the body is a JPEG although the address ends in `.png`.
  await phone.page.route(/gift\/share\.png/, (route) => route.fulfill({ body, contentType: 'image/jpeg' }))
  /** WeChat's limit for a preview, in bytes. */
  const maxPreviewSize = 65_536
  const getSharedItems = () => phone.getCallParams('CapacitorWechat.share')
  /** Returns the size in bytes of the preview that the WeChat plugin creates from a picture. */
  const getPreviewSize = (pictureUrl: string) =>
    phone.page.evaluate(async (url) => {
      const picture = await createImageBitmap(await (await fetch(url)).blob())
      const canvas = Object.assign(document.createElement('canvas'), { width: picture.width, height: picture.height })
      canvas.getContext('2d')!.drawImage(picture, 0, 0)
      // A data URL of 80,000 characters gives 60,000 bytes, and the limit is reached at about
      // 87,380 characters. The prefix of the URL is counted as well, so the result is slightly too
      // high and the check errs on the strict side.
      const dataUrl = canvas.toDataURL('image/jpeg', 0.9)
      // Every four characters of the data URL contain three bytes.
      return dataUrl.length * 0.75
    }, pictureUrl)

  await phone.openPage('pages/userModule/gift/giftShare', { id: 901 })
  await phone.tap('分享')
  await phone.tap('朋友圈')
  await expect.poll(getSharedItems).toMatchObject([{ type: 'image', scene: 1 }])
  const poster = (await getSharedItems())[0]!.imageUrl as string
  expect(await getPreviewSize(poster)).toBeLessThan(maxPreviewSize)
  // The app must not shrink the poster more than necessary.
  expect(poster.length).toBeGreaterThan(20_000)

  await phone.openPage('pages/groupBuying/groupBuying')
  await phone.tap('分享')
  await phone.tap('微信好友')
  await expect.poll(getSharedItems).toHaveLength(2)
  const link = (await getSharedItems())[1]!
  expect(link).toMatchObject({ type: 'link', scene: 0, link: expect.stringMatching(/^http/) })
  expect(await getPreviewSize(link.thumbUrl as string)).toBeLessThan(maxPreviewSize)

  // The picture of the next link can't be loaded.
  await phone.page.route(/static\/h5\/jie\.png/, (route) => route.abort())
  // The share has to go through with its title even though the request for its picture is aborted.
  await phone.openPage('pages/userModule/loans/loans')
  await phone.tap('分享')
  await phone.tap('微信好友')
  await expect.poll(getSharedItems).toHaveLength(3)
  expect((await getSharedItems())[2]).toMatchObject({ type: 'link', title: '银行为建材家居企业定制金融产品' })
  // The aborted picture is intended, so drop the errors collected so far. Setting the length
  // empties the existing array, so other code that holds it sees the change.
  phone.errors.length = 0
})

test('saves a picture to the app’s own album, and shows an error if the phone can’t save it', async () => {
  const phone = await openAndroid()
  await phone.openPage('pages/groupBuying/groupBuying')
  await phone.tap('分享')
  await phone.tap('保存到手机')
  await phone.expectText('保存成功')
  // `toMatchObject` also compares the length of arrays, so this fails if the picture was saved
  // twice.
  expect(await phone.getCallParams('Media.savePhoto')).toMatchObject([
    { path: expect.stringMatching(/^data:image\/(jpeg|png)/), albumIdentifier: '/media/app/Lumaro' },
  ])
  await phone.setPluginReply('Media', 'savePhoto', { error: 'Error occurred', code: 'argumentError' })
  await phone.tap('保存到手机')
  await phone.expectText('保存失败')
})

test('opens a downloaded document in another app, and shows an error if there is no such app or the download fails', async () => {
  const phone = await openAndroid()
  await phone.startApp()
  await phone.setStoredValues({ whistleDate: { id: 71, user_name: '槐花巷小区党支部', mobile: '13800000002' } })
  await phone.openPage('pages/userModule/community/whistle/appealDetail', { appeal_id: 802 })
  await phone.tap('附件(点击下载)')
  await expect.poll(() => phone.getCallParams('FileOpener.open')).toMatchObject([{ filePath: '/cache/document' }])
  await phone.setPluginReply('FileOpener', 'open', { error: 'Activity not found', code: '8' })
  await phone.tap('附件(点击下载)')
  await phone.expectText('手机上没有能打开这个文件的应用')
  // `FileOpener` still fails at this point. The different message therefore shows that the app
  // reports the failed download and doesn't go on to open the file.
  await phone.setPluginReply('Filesystem', 'downloadFile', { error: 'Error downloading file' })
  await phone.tap('附件(点击下载)')
  await phone.expectText('失败请重新下载')
})

/** Opens a keyboard that covers the page below `visibleHeight`. */
const openKeyboard = ({ page }: Phone, visibleHeight: number) =>
  page.evaluate((value) => {
    // `height` is a read-only getter of the prototype, so define a property on the object itself
    // to hide it. That property can't be changed again: a second call with another height on the
    // same loaded page would throw an error.
    Object.defineProperty(visualViewport, 'height', { value })
    // Overriding the property doesn't notify anyone, so send the event that a real keyboard would
    // cause.
    visualViewport!.dispatchEvent(new Event('resize'))
  }, visibleHeight)

/** An address in the town where the mocked phone is. */
const renminStreet = {
  countryName: '中国',
  administrativeArea: '重庆市',
  locality: '重庆市',
  subLocality: '青禾县',
  thoroughfare: '人民路',
  subThoroughfare: '1号',
  areasOfInterest: ['1号'],
}

test('lets a merchant correct the coordinates of a shop on a map, but only once the address of the pin is visible', async () => {
  const phone = await openAndroid('周德海')
  await phone.openPage('pages/appmerchant/mine/alter-coor')
  // Set this before the map opens, so that its first lookup stays unanswered and the tap on 选这里
  // has to be refused.
  await phone.setPluginReply('NativeGeocoder', 'reverseGeocode', 'never')
  await phone.tap(/^纬度/)
  await phone.tap('选这里')
  await phone.expectText('正在查找地址，请稍候')
  await phone.setPluginReply('NativeGeocoder', 'reverseGeocode', { addresses: [renminStreet] })
  await phone.expectText('重庆市青禾县人民路1号')
  // `page.mouse` acts at once and doesn't wait for the page to be ready, so wait here before
  // dragging.
  await phone.page.waitForFunction(acceptsTaps)
  const map = (await phone.page.locator('.van-popup .leaflet-container').boundingBox())!
  const [centerX, centerY] = [map.x + map.width / 2, map.y + map.height / 2]
  await phone.page.mouse.move(centerX, centerY)
  await phone.page.mouse.down()
  // Dragging the map 100 pixels to the left moves the pin east. At zoom level 17, that is 100 ×
  // 360 / (256 × 2^17) ≈ 0.00107 degrees, from 106.55 to 106.55107. The latitude stays the same
  // because the drag is horizontal.
  await phone.page.mouse.move(centerX - 100, centerY, { steps: 5 })
  await phone.page.mouse.up()
  await phone.tap('选这里')
  await phone.expectText('纬度:29.56,经度:106.55107')
})

test('calculates the fee of an errand from the shop that the user has searched for, and not from the phone’s location', async () => {
  const phone = await openAndroid()
  await phone.openPage('pages/wmall/my/setorder/setorder')
  await phone.setPluginReply('NativeGeocoder', 'reverseGeocode', { addresses: [renminStreet] })
  await phone.tap('商品重量')
  await phone.tap('确认')
  await phone.tap('在哪里买？？')
  // This text is only added to the address of the pin, which is still at the phone's location.
  await phone.fillIn('选填，如门牌号、店名', '石桥镇农资店')
  // With an open keyboard, the question's buttons appear where the user taps. A hasty second tap must not hit them.
  await openKeyboard(phone, 492)
  // If one of the later taps hit a button of the question, the question would be gone and the next
  // line would fail.
  await phone.tapRepeatedly('选这里', { times: 4, pause: 700 })
  await phone.expectText('就选你现在的位置吗？')
  // The back button only closes the question.
  await phone.pressBack()
  await phone.tap('选这里')
  await phone.tap('不是')
  await phone.fillIn('搜索店名或地址', '石桥镇农资店')
  await phone.tap('选这里')
  await phone.expectText(/^没有找到/)

  // The phone only finds the town, so the user has to choose the shop on the map.
  await phone.setPluginReply('NativeGeocoder', 'forwardGeocode', { addresses: [shiqiaoTown] })
  await phone.tap('选这里')
  await phone.expectText('重庆市青禾县石桥镇，请在地图上选择位置')
  // This tap must not accept the centre of the town as the shop. The popup has to stay open,
  // because the next steps use its map.
  await phone.tap('选这里')
  await phone.setPluginReply('NativeGeocoder', 'reverseGeocode', { addresses: [shiqiaoTown] })
  await phone.tapElement(phone.page.locator('.van-popup .i-map-pin-fill'))
  await phone.expectText('重庆市青禾县石桥镇')
  // On this map, a few pixels are hundreds of metres. The app therefore zooms in before the user can choose the place.
  await phone.tap('选这里')
  await phone.expectText('请核对图钉的位置')
  await phone.tap('选这里')
  await phone.expectText('石桥镇农资店')
  // `find` returns the earliest request for the fee. If the app had first asked with the phone's
  // own coordinates, the check below would fail.
  const findFeeRequest = () => receivedRequests.find(({ path }) => path === '/api/take_food/getPtMoney')
  await expect.poll(findFeeRequest).toMatchObject({ fields: { lat: 29.6, lng: 106.67 } })
})

test('asks a user without a location to search for a shop, and doesn’t repeat the name of the shop', async () => {
  const phone = await openAndroid()
  await phone.openPage('pages/wmall/my/setorder/setorder')
  await phone.setPluginReply('Geolocation', 'getCurrentPosition', { error: 'Location services are not enabled' })
  await phone.tap('在哪里买？？')
  await phone.fillIn('选填，如门牌号、店名', '石桥镇农资店')
  await phone.tap('选这里')
  await phone.expectText('请搜索，或在地图上选择位置')
  const shop = { ...shiqiaoTown, thoroughfare: '石桥街', areasOfInterest: ['石桥镇农资店'] }
  await phone.setPluginReply('NativeGeocoder', 'forwardGeocode', { addresses: [shop] })
  await phone.fillIn('搜索店名或地址', '石桥镇农资店。')
  await phone.tap('选这里')
  const getSearches = () => phone.getCallParams('NativeGeocoder.forwardGeocode')
  // The full stop that the user typed after the name must not be part of the search.
  await expect.poll(getSearches).toMatchObject([{ addressString: '石桥镇农资店' }])
  await phone.expectText('重庆市青禾县石桥街石桥镇农资店')
  await phone.tap('选这里')
  await phone.expectText('石桥镇农资店')
})

test('lets the user choose a place by touching the map, but not by zooming or closing the keyboard', async () => {
  const phone = await openAndroid('周德海')
  await phone.openPage('pages/appmerchant/mine/alter-coor')
  await phone.tap(/^纬度/)
  const map = phone.page.locator('.van-popup .leaflet-container')
  await map.waitFor()
  const { x: left, y: top, width, height } = (await map.boundingBox())!
  const [centerX, centerY] = [left + width / 2, top + height / 2]
  // Without any `xs`, the list of points is empty, which is what `touchEnd` needs. The position in
  // `xs` becomes the finger's id, so a finger has to keep its place from one call to the next.
  const touchAt = (timestamp: number | undefined, type: 'touchStart' | 'touchMove' | 'touchEnd', ...xs: number[]) => {
    const touchPoints = xs.map((x, id) => ({ x, y: centerY, id }))
    return phone.devtools.send('Input.dispatchTouchEvent', { type, timestamp, touchPoints })
  }
  const touch = touchAt.bind(undefined, undefined)
  /** Gives the app enough time to look up the address of another point, and returns the number of all lookups. */
  const countAddressLookups = async () => {
    await phone.page.waitForTimeout(600)
    return (await phone.getCallParams('NativeGeocoder.reverseGeocode')).length
  }
  // Opening the map already causes lookups, so remember their number and compare with it later.
  const lookupCount = await countAddressLookups()

  // While the keyboard is open, a swipe and a tap only close it.
  const searchField = phone.page.getByPlaceholder('搜索店名或地址')
  await searchField.fill('老槐树粮油铺')
  await touch('touchStart', centerX)
  await touch('touchMove', centerX - 48)
  await touch('touchEnd')
  await phone.page.waitForFunction(acceptsTaps)
  // The swipe has closed the keyboard, so focus the field again to test the tap separately.
  await searchField.focus()
  await phone.page.touchscreen.tap(centerX + 100, centerY)
  expect(await searchField.evaluate((field) => field === document.activeElement)).toBe(false)
  // Zoom out with two fingers. The first one already moves before the second one touches the map.
  await phone.page.waitForFunction(acceptsTaps)
  await touch('touchStart', centerX - 100)
  await touch('touchMove', centerX - 70)
  await touch('touchStart', centerX - 70, centerX + 80)
  // The distance between the fingers shrinks from 150 to 90 pixels. That is a factor of 0.6, or
  // about −0.74 zoom levels, which the map rounds to one level: from 17 to 16.
  await touch('touchMove', centerX - 10, centerX + 80)
  await touch('touchEnd')
  // The tile addresses contain the zoom level, so this waits until the map has really zoomed out.
  await phone.page.locator('img[src*="/16/"]').first().waitFor()
  expect(await countAddressLookups()).toBe(lookupCount)

  // A double tap counts as one tap. On a busy machine, the second tap could be too late, so set the times of the touches.
  const startTime = (performance.timeOrigin + performance.now()) / 1000
  // The protocol expects seconds since 1970. The taps are 0.1 seconds apart, however slowly the
  // commands arrive.
  for (const timestamp of [startTime, startTime + 0.1]) {
    await touchAt(timestamp, 'touchStart', centerX + 100)
    await touchAt(timestamp, 'touchEnd')
  }
  // While the app ignores taps, two fingers must not zoom the whole page.
  await phone.page.evaluate(() => document.querySelector('#frame')!.classList.add('taps-blocked'))
  await touch('touchStart', centerX - 20, centerX + 20)
  for (const distance of [40, 60, 80, 100]) await touch('touchMove', centerX - distance, centerX + distance)
  await touch('touchEnd')
  expect(await phone.page.evaluate(() => visualViewport!.scale)).toBe(1)
  await phone.page.evaluate(() => document.querySelector('#frame')!.classList.remove('taps-blocked'))
  // The chosen point replaces the search.
  await expect.poll(() => searchField.inputValue()).toBe('')
  await phone.tap('选这里')
  // At zoom level 16, 100 pixels are about 0.00215 degrees, so the point is at 106.55215. Counting
  // the double tap twice, or moving the map with the earlier swipe, would change these digits.
  await phone.expectText(/经度:106\.5521\d$/)
})

test('keeps the address, the text field and the button above the keyboard, even with large text on a small screen', async () => {
  const phone = await openAndroid()
  await phone.startApp()
  await phone.enlargeText()
  const [width, height, keyboardHeight] = [360, 640, 270]
  await phone.page.setViewportSize({ width, height })
  await phone.setPluginReply('NativeGeocoder', 'reverseGeocode', { addresses: [renminStreet] })
  await phone.relaunch('pages/wmall/my/setorder/setorder')
  await phone.tap('在哪里买？？')
  await phone.fillIn('选填，如门牌号、店名', '春风超市')
  await openKeyboard(phone, height - keyboardHeight)
  const findHiddenElements = () =>
    phone.page.locator('.van-popup :is(p[role=status], input, .lm-btn)').evaluateAll((elements) => {
      const isHidden = (element: Element) => {
        const { left, top, bottom } = element.getBoundingClientRect()
        // `elementFromPoint` returns null for a point outside the viewport, and `contains(null)`
        // is false, so such an element counts as covered too.
        const isCovered = !element.contains(document.elementFromPoint(left + 20, (top + bottom) / 2))
        // The keyboard leaves 640 − 270 = 370 pixels, so an element that ends at 380 is hidden
        // even if nothing lies on top of it.
        return isCovered || bottom > visualViewport!.height
      }
      return elements.filter(isHidden).map(({ textContent, ariaLabel }) => ariaLabel || textContent)
    })
  // Only the search field may be out of sight while the user fills in the other field. Once it
  // gets the focus, it has to be visible as well.
  await expect.poll(findHiddenElements).toEqual(['搜索店名或地址'])
  await phone.page.getByPlaceholder('搜索店名或地址').focus()
  expect(await findHiddenElements()).not.toContain('搜索店名或地址')
})

test('records a driver’s route once the driver allows the exact location, and continues after the driver presses back', async () => {
  const phone = await openAndroid('赵大勇')
  await phone.openPage('pages/my/driverorder/trajectories', { id: 7106, orderId: 6012, type: 1 })
  // The driver has only allowed the approximate location, which isn't enough for a route. The app
  // has to send the driver to the settings instead of starting.
  await phone.setPluginReply('Geolocation', 'requestPermissions', { location: 'denied', coarseLocation: 'granted' })
  await phone.tap('开始录轨迹')
  await phone.tap('去设置')
  await expect.poll(phone.getCalledMethods).toContain('NativeSettings.open')
  await phone.setPluginReply('Geolocation', 'requestPermissions', { location: 'granted', coarseLocation: 'granted' })
  await phone.tap('开始录轨迹')
  await phone.expectText('结束轨迹')
  const location = { longitude: 106.55, latitude: 29.56, accuracy: 8, time: Date.now() }
  await phone.setPluginReply('BackgroundGeolocation', 'start', location)
  const getRecordedRoute = () =>
    phone.page.evaluate(() => JSON.parse(localStorage.trajectoriesList ?? '[]') as object[])
  await expect.poll(getRecordedRoute).toMatchObject([{ longitude: 106.55, latitude: 29.56 }])
  // Closing the app would end the recording, so the back key only sends the app to the background.
  await phone.pressBack()
  await phone.expectPage('pages/tabBar/index/index')
  await phone.expectText('版本更新')
  await phone.pressBack()
  // Wait until the dialog has gone. Otherwise the next press could be used up by closing it, and
  // the app wouldn't be minimized.
  await phone.page.getByText('版本更新').waitFor({ state: 'hidden' })
  await phone.pressBack()
  await expect.poll(phone.getCalledMethods).toContain('App.minimizeApp')
  expect(await phone.getCalledMethods()).not.toContain('App.exitApp')
})

test('signs for doors with coordinates while address lookups are paused, but still looks up the address of a feeding', async () => {
  const farmAddress = { administrativeArea: '重庆市', locality: '重庆市', subLocality: '青禾县', areasOfInterest: [] }
  const dealer = await openAndroid('许木匠')
  await pauseAddressLookups(dealer)
  await dealer.openPage('pages/doorDupplyChain/my/orderDetail', { id: 91005, type: 2, status: 99 })
  await dealer.tap('确认收货')
  await dealer.expectText(/^经度:106\.55\d+,纬度:29\.55\d+$/)
  expect(await dealer.getCalledMethods()).not.toContain('NativeGeocoder.reverseGeocode')
  await dealer.tap('获取验证码')
  await dealer.expectText(/5\d秒后重新获取/)
  // Read the text message only after the countdown has appeared, because the code doesn't exist
  // before the app has requested it.
  await dealer.fillIn('请输入验证码', findLastSms('13800000005')!.code)
  await dealer.tap('确定')
  await dealer.expectText('收货成功')
  expect(doorOrders.find(({ id }) => id === 91005)).toMatchObject({ get_address: expect.stringMatching(/^经度/) })

  const farmer = await openAndroid('吴春生')
  // The pause is stored in the browser storage of one phone, so the farmer's phone needs its own.
  await pauseAddressLookups(farmer)
  await farmer.openPage('pages/buysellcattle/feedrecords')
  await farmer.fillIn('本次投放饲料(斤)：', '5')
  await farmer.tap(/提\s交/)
  await expect.poll(farmer.getCalledMethods).toContain('NativeGeocoder.reverseGeocode')
  await farmer.setPluginReply('NativeGeocoder', 'reverseGeocode', { addresses: [farmAddress] })
  await farmer.tap('重新定位')
  await farmer.expectText('重庆市青禾县')
  await farmer.tap('确定')
  await farmer.expectText('喂食成功')
})

test('lets a user win and use a city voucher on a phone without a push service, even while address lookups are paused', async () => {
  const phone = await openAndroid()
  await phone.page.clock.install({ time: new Date('2021-05-02T12:00:00') })
  await pauseAddressLookups(phone)
  await phone.startApp()
  const address = { administrativeArea: '重庆市', locality: '重庆市', areasOfInterest: [] }
  await phone.setPluginReply('NativeGeocoder', 'reverseGeocode', { addresses: [address] })
  await phone.openPage('pages/getcoupon/lottery')
  await phone.tap('立即开奖')
  // Moves the page's clock forward and runs the timers that are due, so the test doesn't have to
  // wait for the draw in real time.
  await phone.page.clock.runFor(10_000)
  await phone.tap('立即领取')
  await phone.page.clock.runFor(15_000)
  await phone.expectText('恭喜您已获得')
  // The server appends new vouchers, so the last one is the one just won. Its id is needed below
  // to recognize it in the payment.
  const { id: voucherId, user_cid: phoneId } = cityVouchers.at(-1)!
  expect(phoneId).toMatch(/^\w{32}$/)
  // The page already knows the city when the user returns to it.
  await phone.switchToOtherApp()
  await phone.switchBack()

  await phone.openPage('pages/publicPage/pay', { merchant_id: 11 })
  await phone.expectText('有可用的优惠券满50减10')
  await phone.tap('取消')
  await phone.expectText('有可用的优惠券满100减50')
  await phone.tap('立即使用')
  // The amount is 120, which is enough for the voucher that takes 50 off from 100.
  for (const key of ['1', '2', '0', '确认', '微信']) await phone.tap(key)
  await expect
    .poll(() => phone.getCallParams('CapacitorWechat.openMiniProgram'))
    .toMatchObject([{ path: expect.stringContaining(`user_coupon_id=${voucherId}`) }])
  // The phone has looked up the city once for the draw and once for the payment.
  expect(await phone.getCallParams('NativeGeocoder.reverseGeocode')).toHaveLength(2)
  // The text of the last toast stays in the document after the toast has disappeared.
  expect(await phone.page.getByText(/^获取定位失败/).allTextContents()).toEqual([])

  // Change the reply only after the checks above, which expect that no location error has been
  // shown so far.
  await phone.setPluginReply('Geolocation', 'getCurrentPosition', {
    error: 'Location is off',
    code: 'OS-PLUG-GLOC-0007',
  })
  await phone.openPage('pages/publicPage/pay', { merchant_id: 12 })
  await phone.expectText('获取定位失败,无法使用抵扣券')
})
