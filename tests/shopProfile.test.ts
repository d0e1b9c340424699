/*
 * Checks how a merchant edits the location, picture and documents of a shop. Each test changes the
 * shop through the app and then compares the result with the row of shop 11 on the server. The row
 * is read again after saving, because the app's success message alone doesn't show what was
 * stored.
 */
import { expect, test } from 'vitest'
import { acceptsTaps } from '../scripts/phone.ts'
import { findShopById } from '../server/data/shops.ts'
import { setFault } from '../server/faults.ts'
import type { MerchantStatusRecord } from '../src/records/merchant.ts'
import { choosePicture, openPhone } from './browser.ts'

test('changes a shop’s location when the merchant taps the map, but not when the merchant drags the map', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/appmerchant/mine/alter-coor')
  await phone.expectText('纬度:29.5487,经度:106.5566')

  const map = phone.page.locator('.map')
  const { x, y } = (await map.boundingBox())!
  const marker = map.locator('.i-map-pin-fill')
  const markerBefore = (await marker.boundingBox())!
  const { mouse } = phone.page
  // Raw mouse events, unlike a locator's `tap`, don't wait until the page can react to them.
  await phone.page.waitForFunction(acceptsTaps)
  await mouse.move(x + 100, y + 200)
  await mouse.down()
  await mouse.move(x + 160, y + 230, { steps: 4 })
  await mouse.up()
  const markerAfter = (await marker.boundingBox())!
  // The mouse moves 60 pixels to the right, in four steps of 15. The marker has to follow the map
  // for more than 40 of them.
  expect(markerAfter.x - markerBefore.x).toBeGreaterThan(40)
  // If the drag counted as a tap, the search for a place would open.
  await phone.expectNoText('搜索地点')

  await map.tap({ position: { x: 50, y: 50 } })
  await phone.tap('槐花巷小区')
  await phone.expectText('纬度:29.563,经度:106.556')
  await phone.tap('保存')
  await phone.expectText('保存成功')
  expect(findShopById(11)).toMatchObject({ latitude: '29.563', longitude: '106.556' })
})

test('shows the new picture of a shop as soon as it is saved', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/appmerchant/mine/businessInformation')
  await phone.tap('形象缩略图')
  await choosePicture(phone, '相册图片')
  await phone.expectText('保存成功')
  // The file name is read only after the success message, so it is the name of the new picture.
  await phone.page.locator(`img[src*="${findShopById(11)!.merchant_img}"]`).waitFor()
})

test('keeps all documents of a shop if they only load at the second attempt, and after some are saved', async () => {
  const getDocuments = () => findShopById(11)!.intoa as MerchantStatusRecord
  // Without a copy, a change that saving makes to this object would also change the expected
  // value, and the comparison below would always pass.
  const originalDocuments = structuredClone(getDocuments())
  expect(originalDocuments).toMatchObject({ door_first_img: expect.stringContaining('/') })
  setFault({ path: '/api/merchant/getMerchant', refuse: '系统繁忙' })
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/appmerchant/mine/mine-nvq', { isZg: 2 })
  await phone.expectText('系统繁忙')
  // A fault without any effect replaces the refusal for this path, so the retry gets a normal
  // reply.
  setFault({ path: '/api/merchant/getMerchant' })
  await phone.tap('重试')
  // Nothing has been edited, so saving must send back each document as it was loaded.
  await phone.tap('确认修改')
  await phone.expectText('修改成功')
  expect(getDocuments()).toEqual(originalDocuments)
  // Another form still contains its own document. If the form were empty, saving it would delete the document.
  await phone.openPage('pages/appmerchant/mine/mine-nvq', { isZg: 1 })
  await phone.topPage.locator(`img[src*="${getDocuments().business_license_img}"]`).waitFor()
})
