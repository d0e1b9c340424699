import { expect, test } from 'vitest'
import { safeAreaInsets } from '../scripts/phone.ts'
import { setFault } from '../server/faults.ts'
import { simulateAndroid } from './android.ts'
import { openPhone } from './browser.ts'

test('closes one dialog, sheet or page with each press of the back key, and finally the app', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { pressBack, getCalledMethods } = await simulateAndroid(phone)
  await phone.openPage('pages/tabBar/index/index')
  await phone.expectText('版本更新')
  await pressBack()
  await phone.page.getByText('版本更新').waitFor({ state: 'hidden' })
  await phone.tap('扫一扫')
  await phone.expectText('相册')
  await pressBack()
  await phone.page.getByText('相册').waitFor({ state: 'hidden' })

  await phone.openPage('pages/publicPage/pay', { merchant_id: 12 })
  for (const key of ['1', '2', '确认']) await phone.tap(key)
  await phone.expectText('微信')
  await pressBack()
  await phone.page.getByText('微信').waitFor({ state: 'hidden' })
  await phone.expectPage('pages/publicPage/pay')
  // The page still shows the amount that the user has entered.
  await phone.expectText('12')

  expect(await getCalledMethods()).not.toContain('App.exitApp')
  await pressBack()
  await phone.expectPage('pages/tabBar/index/index')
  await pressBack()
  await expect.poll(getCalledMethods).toContain('App.exitApp')
})

test('offers an app update on the home tab, but not on a page that the user has opened from a notification', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { sendEvent, pressBack } = await simulateAndroid(phone)
  let sendVersionReply = () => {}
  setFault({ path: '/api/index/Edition', delay: new Promise<void>((resolve) => (sendVersionReply = resolve)) })
  const versionResponse = phone.page.waitForResponse('**/api/index/Edition')
  await phone.page.goto(phone.app)
  await sendEvent('pushNotificationActionPerformed', {
    notification: { id: '1', data: { payload: '/pages/my/set/set' } },
  })
  await phone.expectPage('pages/my/set/set')
  sendVersionReply()
  await versionResponse
  await phone.waitUntilLoaded()
  await phone.expectNoText('版本更新')
  await pressBack()
  await phone.expectText('版本更新')
})

test.each([
  // These styles name the background, so `DARK` means white text.
  ['white text in the status bar if the page extends behind it', 140, 'DARK'],
  ['dark text in the status bar if the page starts below it', 120, 'LIGHT'],
])('shows %s, and keeps the title bar below the status bar', async (_, chromeVersion, style) => {
  const phone = await openPhone()
  const { getCallParams } = await simulateAndroid(phone)
  const userAgent = `Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/${chromeVersion}.0.0.0 Mobile`
  await phone.devtools.send('Emulation.setUserAgentOverride', { userAgent })
  await phone.openPage('pages/merchant/fresh/freshList')
  await expect
    .poll(async () => (await getCallParams('SystemBars.setStyle')).at(-1))
    .toEqual({ style, bar: 'StatusBar' })
  const titleBar = await phone.topPage.locator('.lm-nav').first().boundingBox()
  expect(titleBar?.y).toBe(safeAreaInsets.top)
})

test('saves a campus card’s password in the phone’s encrypted storage, and uses it to show the balance', async () => {
  const phone = await openPhone()
  await simulateAndroid(phone)
  await phone.openPage('pages/login/login')
  await phone.signIn('13800000001')
  await phone.expectPage('pages/tabBar/my/my')
  await phone.openPage('pages/userModule/school/schoollist', { twoId: 255 })
  await phone.tap('青禾县第一中学')
  await phone.fillIn('账号', '100231')
  await phone.fillIn('密码', '246810')
  await phone.tap('确认')
  await phone.expectPage('pages/userModule/school/school')
  await phone.tap('余额')
  await phone.expectText('去充值')
})
