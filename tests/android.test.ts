import { expect, test } from 'vitest'
import { onAndroid } from './android.ts'
import { openPhone } from './browser.ts'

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
