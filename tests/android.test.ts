import { expect, test } from 'vitest'
import { onAndroid } from './android.ts'
import { openPhone } from './browser.ts'
import { edges } from '../scripts/phone.ts'
import { setFault } from '../server/faults.ts'

test('the back key closes what lies on top: question, scanner, pay sheet, page, and at last the app', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { pressBack, asked } = await onAndroid(phone)
  await phone.open('pages/tabBar/index/index')
  await phone.sees('版本更新')
  await pressBack()
  await phone.page.getByText('版本更新').waitFor({ state: 'hidden' })
  await phone.tap('扫一扫')
  await phone.sees('相册')
  await pressBack()
  await phone.page.getByText('相册').waitFor({ state: 'hidden' })

  await phone.open('pages/publicPage/pay', { merchant_id: 12 })
  for (const key of ['1', '2', '确认']) await phone.tap(key)
  await phone.sees('微信')
  await pressBack()
  await phone.page.getByText('微信').waitFor({ state: 'hidden' })
  await phone.isAt('pages/publicPage/pay')
  await phone.sees('12')

  expect(await asked()).not.toContain('App.exitApp')
  await pressBack()
  await phone.isAt('pages/tabBar/index/index')
  await pressBack()
  await expect.poll(asked).toContain('App.exitApp')
})

test('a new version is offered on the home tab, not over the page to which a notice has led meanwhile', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { tell, pressBack } = await onAndroid(phone)
  let answer = () => {}
  setFault({ path: '/api/index/Edition', delay: new Promise<void>((resolve) => (answer = resolve)) })
  const answered = phone.page.waitForResponse('**/api/index/Edition')
  await phone.page.goto(phone.app)
  await tell('pushNotificationActionPerformed', { notification: { id: '1', data: { payload: '/pages/my/set/set' } } })
  await phone.isAt('pages/my/set/set')
  answer()
  await answered
  await phone.settles()
  await phone.misses('版本更新')
  await pressBack()
  await phone.sees('版本更新')
})

test.each([
  ['white on a coloured title bar', 140, 'DARK'],
  ['dark where an old web view starts below a light strip', 120, 'LIGHT'],
])('clock and battery are %s, and the bar stands below them', async (_, version, style) => {
  const phone = await openPhone()
  const { handed } = await onAndroid(phone)
  const userAgent = `Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/${version}.0.0.0 Mobile`
  await phone.devtools.send('Emulation.setUserAgentOverride', { userAgent })
  await phone.open('pages/merchant/fresh/freshList')
  await expect.poll(async () => (await handed('SystemBars.setStyle')).at(-1)).toEqual({ style, bar: 'StatusBar' })
  const bar = await phone.top.locator('.lm-nav').first().boundingBox()
  expect(bar?.y).toBe(edges.top)
})

test('who signs in reads a pupil’s card, whose password the phone keeps protected', async () => {
  const phone = await openPhone()
  await onAndroid(phone)
  await phone.open('pages/login/login')
  await phone.signIn('13800000001')
  await phone.isAt('pages/tabBar/my/my')
  await phone.open('pages/userModule/school/schoollist', { twoId: 255 })
  await phone.tap('青禾县第一中学')
  await phone.type('账号', '100231')
  await phone.type('密码', '246810')
  await phone.tap('确认')
  await phone.isAt('pages/userModule/school/school')
  await phone.tap('余额')
  await phone.sees('去充值')
})
