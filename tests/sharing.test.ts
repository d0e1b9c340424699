import { expect, test } from 'vitest'
import { openPhone, type Phone } from './browser.ts'

/** Returns the parameters of all calls to a mock phone service. */
const getMockCalls = (phone: Phone, service: string) =>
  phone.page.evaluate((name) => window.lumaro.getMockCalls(name), service) as Promise<Record<string, unknown>[]>
/** Makes all calls to a mock phone service succeed. */
const acceptMockCalls = (phone: Phone, service: string) =>
  phone.page.evaluate((name) => window.lumaro.setMockResult(name, true), service)

test('shares a product in WeChat as a link or as a picture, and saves the product’s poster', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/merchant/commodity/commodity', { id: 2102 })
  for (const service of ['share', 'save']) await acceptMockCalls(phone, service)
  await phone.tap('分享')
  await phone.page.locator('img.poster').waitFor()
  await phone.tap('朋友圈')
  await phone.tap('保存到手机')
  await phone.expectText('保存成功')
  const [link] = await getMockCalls(phone, 'share')
  // `distribution_id` identifies the user who has shared the link.
  expect(link).toMatchObject({
    to: 'moments',
    title: '胚芽米 2.5 公斤',
    url: expect.stringMatching(/distribution_id=\d+/),
  })
  expect((await getMockCalls(phone, 'save'))[0]!.size).toBeGreaterThan(10_000)

  await phone.relaunch('pages/merchant/commodity/commodity2', { id: 2102 })
  await phone.tap('分享')
  await phone.page.locator('img.poster').waitFor()
  await phone.tap('微信好友')
  expect(Object.keys((await getMockCalls(phone, 'share'))[1]!).sort()).toEqual(['picture', 'to'])
})

test('shows an error message if the poster can’t be created, and doesn’t save anything', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/merchant/commodity/commodity', { id: 2102 })
  // `toBlob` returns null if the browser can't create the picture.
  await phone.page.evaluate(() => (HTMLCanvasElement.prototype.toBlob = (callback) => callback(null)))
  await phone.tap('分享')
  await phone.tap('保存到手机')
  await phone.expectText('保存失败')
  expect(await getMockCalls(phone, 'save')).toEqual([])
})
