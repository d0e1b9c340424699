/*
 * Hands the app's scanner a blank picture and then one with a QR code through the same file input,
 * and checks the error message for the first and the opened payment page for the second.
 */
import { renderSVG } from 'uqr'
import { test } from 'vitest'
import { openPhone } from './browser.ts'

test('scans a QR code from a picture, and reports a picture without a code', async () => {
  const phone = await openPhone({ as: '林小满' })
  const drawingPage = await phone.page.context().newPage()
  // The file input gets PNG data, so a second browser page draws the SVG and a screenshot of it
  // serves as the file.
  const createPictureFile = async (svg: string) => {
    await drawingPage.setContent(`<body style="margin:0;width:300px">${svg}`)
    return { name: '1.png', mimeType: 'image/png', buffer: await drawingPage.locator('svg').screenshot() }
  }
  const emptyPicture = await createPictureFile('<svg width="300" height="300"></svg>')
  const qrCodePicture = await createPictureFile(
    renderSVG('/pages/publicPage/pay?merchant_id=12#/pages/publicPage/pay?merchant_id=12'),
  )

  await phone.openPage('pages/tabBar/index/index')
  await phone.tap('扫一扫')
  const pictureInput = phone.page.locator('input[type=file]')
  await pictureInput.setInputFiles(emptyPicture)
  await phone.expectText('未识别到二维码')
  await pictureInput.setInputFiles(qrCodePicture)
  await phone.expectPage('pages/publicPage/pay')
})
