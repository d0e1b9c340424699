import { expect, test } from 'vitest'
import { openPhone, type Phone } from './browser.ts'

const handed = (phone: Phone, service: string) =>
  phone.page.evaluate((name) => window.lumaro.getMockCalls(name), service) as Promise<Record<string, unknown>[]>
const answer = (phone: Phone, service: string) =>
  phone.page.evaluate((name) => window.lumaro.setMockResult(name, true), service)

test('a goods goes to WeChat as a link that names the sharer, or as a picture alone; its poster can be kept', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/merchant/commodity/commodity', { id: 2102 })
  for (const service of ['share', 'save']) await answer(phone, service)
  await phone.tap('分享')
  await phone.page.locator('img.poster').waitFor()
  await phone.tap('朋友圈')
  await phone.tap('保存到手机')
  await phone.sees('保存成功')
  const [link] = await handed(phone, 'share')
  expect(link).toMatchObject({
    to: 'moments',
    title: '胚芽米 2.5 公斤',
    url: expect.stringMatching(/distribution_id=\d+/),
  })
  expect((await handed(phone, 'save'))[0]!.size).toBeGreaterThan(10_000)

  await phone.relaunch('pages/merchant/commodity/commodity2', { id: 2102 })
  await phone.tap('分享')
  await phone.page.locator('img.poster').waitFor()
  await phone.tap('微信好友')
  expect(Object.keys((await handed(phone, 'share'))[1]!).sort()).toEqual(['picture', 'to'])
})

test('a poster that could not be drawn is not kept', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/merchant/commodity/commodity', { id: 2102 })
  await phone.page.evaluate(() => (HTMLCanvasElement.prototype.toBlob = (done) => done(null)))
  await phone.tap('分享')
  await phone.tap('保存到手机')
  await phone.sees('保存失败')
  expect(await handed(phone, 'save')).toEqual([])
})
