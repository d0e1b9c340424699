import { expect, test } from 'vitest'
import { deals } from '../server/areas/doors/orders.ts'
import { findLastSms } from '../server/sms.ts'
import { vouchers } from '../server/data/valueBuy.ts'
import { onAndroid } from './android.ts'
import { openPhone, type Phone } from './browser.ts'

/** Starts the app as if an address lookup had just taken too long. */
const pauseAddressLookups = ({ page }: Phone) =>
  page.addInitScript(() => localStorage.setItem('noAddresses', String(Date.now() + 86_400_000)))

/** The app on an Android phone. */
async function openAndroid(as = '林小满') {
  const phone = await openPhone({ as })
  return Object.assign(phone, await onAndroid(phone))
}

test('WeChat takes an order: given up, then nobody tells, then paid', async () => {
  const phone = await openAndroid()
  const sent = () => phone.handed('CapacitorWechat.sendPaymentRequest')
  await phone.open('pages/my/order/order_detail', { id: 5001 })
  await phone.tap('立即付款')
  await phone.tap('微信')
  await expect.poll(sent).toHaveLength(1)
  const [order] = await sent()
  const fields = ['partnerId', 'prepayId', 'nonceStr', 'timeStamp', 'package', 'sign']
  expect(fields.filter((field) => !(typeof order![field] === 'string' && order![field]))).toEqual([])
  await phone.answer('CapacitorWechat', 'sendPaymentRequest', { refuses: 'User cancelled', code: '-2' })
  await phone.answer('CapacitorWechat', 'sendPaymentRequest', 'never')

  await phone.tap('微信')
  await expect.poll(sent).toHaveLength(2)
  await phone.leave()
  await phone.comeBack()
  await phone.misses('微信')
  await phone.tap('立即付款')
  await phone.tap('微信')
  await phone.sees(/在微信付好了吗？/)
  await phone.tap('继续付款')
  await expect.poll(sent).toHaveLength(3)
  await phone.answer('CapacitorWechat', 'sendPaymentRequest', {})
  await phone.sees('待发货')
})

test('who doesn’t let his phone open WeChat can pay all the same afterwards', async () => {
  const phone = await openAndroid()
  await phone.open('pages/my/order/order_detail', { id: 5001 })
  for (const key of ['立即付款', '微信']) await phone.tap(key)
  await phone.misses('微信')
  for (const key of ['立即付款', '微信', '继续付款']) await phone.tap(key)
  await expect.poll(() => phone.handed('CapacitorWechat.sendPaymentRequest')).toHaveLength(2)
})

test('a mini program from which nobody comes back doesn’t hold the app; without WeChat one learns why', async () => {
  const phone = await openAndroid()
  await phone.open('pages/publicPage/pay', { merchant_id: 12 })
  for (const key of ['1', '2', '确认', '微信']) await phone.tap(key)
  const opened = () => phone.handed('CapacitorWechat.openMiniProgram')
  await expect.poll(opened).toMatchObject([{ path: expect.stringMatching(/^pages\/pay\/pay\?.*merchant_id=12/) }])
  await phone.leave()
  await phone.comeBack()
  await phone.tap('确认')
  await phone.tap('微信')
  await phone.sees(/在微信付好了吗？/)
  await phone.tap('继续付款')
  await expect.poll(opened).toHaveLength(2)
  await phone.answer('CapacitorWechat', 'openMiniProgram', { refuses: 'Failed to send request to WeChat.' })
  await phone.sees('微信小程序打开失败')
  await phone.answer('CapacitorWechat', 'isInstalled', { installed: false })
  await phone.tap('微信')
  await phone.sees('手机上没有安装微信')
})

test('a link and a poster with a photo are small enough for WeChat, and a link goes without a lost picture', async () => {
  const phone = await openAndroid()
  await phone.start()
  const photo = await phone.page.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 900, height: 900 })
    const pen = canvas.getContext('2d')!
    for (let at = 0; at < 60_000; at++) {
      pen.fillStyle = `hsl(${Math.random() * 90} 60% ${Math.random() * 100}%)`
      pen.fillRect(Math.random() * 900, Math.random() * 900, 12, 12)
    }
    return canvas.toDataURL('image/jpeg').split(',')[1]!
  })
  const body = Buffer.from(photo, 'base64')
  await phone.page.route(/gift\/share\.png/, (route) => route.fulfill({ body, contentType: 'image/jpeg' }))
  const shared = () => phone.handed('CapacitorWechat.share')
  /** Bytes of the preview that the plugin makes of a picture. */
  const previewOf = (address: string) =>
    phone.page.evaluate(async (address) => {
      const picture = await createImageBitmap(await (await fetch(address)).blob())
      const canvas = Object.assign(document.createElement('canvas'), { width: picture.width, height: picture.height })
      canvas.getContext('2d')!.drawImage(picture, 0, 0)
      return canvas.toDataURL('image/jpeg', 0.9).length * 0.75
    }, address)

  await phone.open('pages/userModule/gift/giftShare', { id: 901 })
  await phone.tap('分享')
  await phone.tap('朋友圈')
  await expect.poll(shared).toMatchObject([{ type: 'image', scene: 1 }])
  const poster = (await shared())[0]!.imageUrl as string
  expect(await previewOf(poster)).toBeLessThan(65_536)
  expect(poster.length).toBeGreaterThan(20_000)

  await phone.open('pages/groupBuying/groupBuying')
  await phone.tap('分享')
  await phone.tap('微信好友')
  await expect.poll(shared).toHaveLength(2)
  const link = (await shared())[1]!
  expect(link).toMatchObject({ type: 'link', scene: 0, link: expect.stringMatching(/^http/) })
  expect(await previewOf(link.thumbUrl as string)).toBeLessThan(65_536)

  await phone.page.route(/static\/h5\/jie\.png/, (route) => route.abort())
  await phone.open('pages/userModule/loans/loans')
  await phone.tap('分享')
  await phone.tap('微信好友')
  await expect.poll(shared).toHaveLength(3)
  expect((await shared())[2]).toMatchObject({ type: 'link', title: '银行为建材家居企业定制金融产品' })
  phone.errors.length = 0
})

test('a picture goes into the app’s own album, and who refuses that hears that it isn’t there', async () => {
  const phone = await openAndroid()
  await phone.open('pages/groupBuying/groupBuying')
  await phone.tap('分享')
  await phone.tap('保存到手机')
  await phone.sees('保存成功')
  expect(await phone.handed('Media.savePhoto')).toMatchObject([
    { path: expect.stringMatching(/^data:image\/(jpeg|png)/), albumIdentifier: '/media/app/Lumaro' },
  ])
  await phone.answer('Media', 'savePhoto', { refuses: 'Error occurred', code: 'argumentError' })
  await phone.tap('保存到手机')
  await phone.sees('保存失败')
})

test('a document that no app opens, or that doesn’t come, says so', async () => {
  const phone = await openAndroid()
  await phone.start()
  await phone.keep({ whistleDate: { id: 71, user_name: '槐花巷小区党支部', mobile: '13800000002' } })
  await phone.open('pages/userModule/community/whistle/appealDetail', { appeal_id: 802 })
  await phone.tap('附件(点击下载)')
  await expect.poll(() => phone.handed('FileOpener.open')).toMatchObject([{ filePath: '/cache/document' }])
  await phone.answer('FileOpener', 'open', { refuses: 'Activity not found', code: '8' })
  await phone.tap('附件(点击下载)')
  await phone.sees('手机上没有能打开这个文件的应用')
  await phone.answer('Filesystem', 'downloadFile', { refuses: 'Error downloading file' })
  await phone.tap('附件(点击下载)')
  await phone.sees('失败请重新下载')
})

test('a place is chosen by pushing the map below its pin, with the phone’s address', async () => {
  const phone = await openAndroid('周德海')
  await phone.open('pages/appmerchant/mine/alter-coor')
  const street = { thoroughfare: '人民路', subThoroughfare: '1号', areasOfInterest: ['1号'] }
  const city = { countryName: '中国', administrativeArea: '重庆市', locality: '重庆市', subLocality: '青禾县' }
  await phone.answer('NativeGeocoder', 'reverseGeocode', { addresses: [{ ...city, ...street }] })
  await phone.tap(/^纬度/)
  const address = phone.page.getByPlaceholder('请输入地址')
  await expect.poll(() => address.inputValue()).toBe('重庆市青禾县人民路1号')
  // What has just opened takes no taps yet.
  await phone.page.locator('#frame:not([style*="pointer-events: none"])').waitFor()
  const map = (await phone.page.locator('.van-popup .map').boundingBox())!
  const [x, y] = [map.x + map.width / 2, map.y + map.height / 2]
  await phone.page.mouse.move(x, y)
  await phone.page.mouse.down()
  await phone.page.mouse.move(x - 100, y, { steps: 5 })
  await phone.page.mouse.up()
  await phone.tap('选这里')
  await phone.sees('纬度:29.56,经度:106.55107')
})

test('a driver who first refuses his exact position is led to the settings, and his way is recorded afterwards', async () => {
  const phone = await openAndroid('赵大勇')
  await phone.open('pages/my/driverorder/trajectories', { id: 7106, orderId: 6012, type: 1 })
  await phone.answer('Geolocation', 'requestPermissions', { location: 'denied', coarseLocation: 'granted' })
  await phone.tap('开始录轨迹')
  await phone.tap('去设置')
  await expect.poll(phone.asked).toContain('NativeSettings.open')
  await phone.answer('Geolocation', 'requestPermissions', { location: 'granted', coarseLocation: 'granted' })
  await phone.tap('开始录轨迹')
  await phone.sees('结束轨迹')
  const fix = { longitude: 106.55, latitude: 29.56, accuracy: 8, time: Date.now() }
  await phone.answer('BackgroundGeolocation', 'start', fix)
  const kept = () => phone.page.evaluate(() => JSON.parse(localStorage.trajectoriesList ?? '[]') as object[])
  await expect.poll(kept).toMatchObject([{ longitude: 106.55, latitude: 29.56 }])
  // It would end with the app.
  await phone.pressBack()
  await phone.isAt('pages/tabBar/index/index')
  await phone.sees('版本更新')
  await phone.pressBack()
  await phone.page.getByText('版本更新').waitFor({ state: 'hidden' })
  await phone.pressBack()
  await expect.poll(phone.asked).toContain('App.minimizeApp')
  expect(await phone.asked()).not.toContain('App.exitApp')
})

test('a dealer signs with coordinates while address lookups are paused, and a farmer’s feeding still gets its address', async () => {
  const address = { administrativeArea: '重庆市', locality: '重庆市', subLocality: '青禾县', areasOfInterest: [] }
  const dealer = await openAndroid('许木匠')
  await pauseAddressLookups(dealer)
  await dealer.open('pages/doorDupplyChain/my/orderDetail', { id: 91005, type: 2, status: 99 })
  await dealer.tap('确认收货')
  await dealer.sees(/^经度:106\.55\d+,纬度:29\.55\d+$/)
  expect(await dealer.asked()).not.toContain('NativeGeocoder.reverseGeocode')
  await dealer.tap('获取验证码')
  await dealer.sees(/5\d秒后重新获取/)
  await dealer.type('请输入验证码', findLastSms('13800000005')!.code)
  await dealer.tap('确定')
  await dealer.sees('收货成功')
  expect(deals.find(({ id }) => id === 91005)).toMatchObject({ get_address: expect.stringMatching(/^经度/) })

  const farmer = await openAndroid('吴春生')
  await pauseAddressLookups(farmer)
  await farmer.open('pages/buysellcattle/feedrecords')
  await farmer.type('本次投放饲料(斤)：', '5')
  await farmer.tap(/提\s交/)
  await expect.poll(farmer.asked).toContain('NativeGeocoder.reverseGeocode')
  await farmer.answer('NativeGeocoder', 'reverseGeocode', { addresses: [address] })
  await farmer.tap('重新定位')
  await farmer.sees('重庆市青禾县')
  await farmer.tap('确定')
  await farmer.sees('喂食成功')
})

test('a phone without a push service draws a voucher of the city and pays with it, even if address lookups are paused', async () => {
  const phone = await openAndroid()
  await phone.page.clock.install({ time: new Date('2021-05-02T12:00:00') })
  await pauseAddressLookups(phone)
  await phone.start()
  const address = { administrativeArea: '重庆市', locality: '重庆市', areasOfInterest: [] }
  await phone.answer('NativeGeocoder', 'reverseGeocode', { addresses: [address] })
  await phone.open('pages/getcoupon/lottery')
  await phone.tap('立即开奖')
  await phone.page.clock.runFor(10_000)
  await phone.tap('立即领取')
  await phone.page.clock.runFor(15_000)
  await phone.sees('恭喜您已获得')
  const { id, user_cid } = vouchers.at(-1)!
  expect(user_cid).toMatch(/^\w{32}$/)

  await phone.open('pages/publicPage/pay', { merchant_id: 11 })
  await phone.sees('有可用的优惠券满50减10')
  await phone.tap('取消')
  await phone.sees('有可用的优惠券满100减50')
  await phone.tap('立即使用')
  for (const key of ['1', '2', '0', '确认', '微信']) await phone.tap(key)
  await expect
    .poll(() => phone.handed('CapacitorWechat.openMiniProgram'))
    .toMatchObject([{ path: expect.stringContaining(`user_coupon_id=${id}`) }])
})
