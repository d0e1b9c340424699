import { renderSVG } from 'uqr'
import { test } from 'vitest'
import { openPhone } from './browser.ts'

test('a code is read from a picture, and a picture without one says so', async () => {
  const phone = await openPhone({ as: '林小满' })
  const drawing = await phone.page.context().newPage()
  const draw = async (svg: string) => {
    await drawing.setContent(`<body style="margin:0;width:300px">${svg}`)
    return { name: '1.png', mimeType: 'image/png', buffer: await drawing.locator('svg').screenshot() }
  }
  const blank = await draw('<svg width="300" height="300"></svg>')
  const code = await draw(renderSVG('/pages/publicPage/pay?merchant_id=12#/pages/publicPage/pay?merchant_id=12'))

  await phone.open('pages/tabBar/index/index')
  await phone.tap('扫一扫')
  const album = phone.page.locator('input[type=file]')
  await album.setInputFiles(blank)
  await phone.sees('图里没有找到二维码')
  await album.setInputFiles(code)
  await phone.isAt('pages/publicPage/pay')
})
