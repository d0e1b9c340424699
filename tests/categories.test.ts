import { expect, test } from 'vitest'
import { openPhone, type Phone } from './browser.ts'

/**
 * Delays or fails the requests for the subcategories of some categories. Returns a function that answers the delayed
 * requests, and lets all later ones succeed.
 */
async function disturbCategories({ page }: Phone, { slowIds, failedIds }: { slowIds: string[]; failedIds: string[] }) {
  let restoreServer = () => {}
  const restored = new Promise<void>((resolve) => (restoreServer = resolve))
  let isDisturbed = true
  await page.route('**/classify/getClassify', async (route) => {
    const categoryId = /classify_id\D*(\d+)/.exec(route.request().postData() ?? '')?.[1] ?? ''
    if (isDisturbed && failedIds.includes(categoryId)) return route.abort()
    if (slowIds.includes(categoryId)) await restored
    return route.continue()
  })
  return () => {
    isDisturbed = false
    restoreServer()
  }
}

test('keeps a tapped category at the top while others load, and loads failed categories again', async () => {
  const phone = await openPhone({ as: '林小满' })
  const restoreServer = await disturbCategories(phone, { slowIds: ['1', '2', '3'], failedIds: ['4', '5', '6'] })
  await phone.openPage('pages/allclassifier/allclassifier')
  // Behave like an iPhone, which doesn't keep the visible content in place if the content above it changes.
  await phone.page.addStyleTag({ content: '* { overflow-anchor: none }' })
  const column = phone.topPage.locator('nav').last()
  const getTop = async (name: string) =>
    Math.round((await phone.topPage.locator('h2', { hasText: name }).boundingBox())!.y)
  await column.getByText('活动').tap()
  await expect.poll(() => getTop('活动')).toBeLessThan(150)
  await phone.topPage.getByText('加载失败').first().waitFor()
  const topBefore = await getTop('活动')

  restoreServer()
  await phone.expectText('豆制品')
  await expect.poll(() => getTop('活动')).toBe(topBefore)
  expect(await column.locator('.on').innerText()).toBe('活动')

  // A tap on a failed category loads it again, and the button loads the others.
  await column.getByText('种田养殖').tap()
  await phone.expectText('养牛')
  expect(await phone.topPage.getByText('加载失败').count()).toBe(2)
  await phone.topPage.getByText('重试').first().tap()
  await expect.poll(() => phone.topPage.getByText('加载失败').count()).toBe(0)
  // The browser logs an error for each failed request.
  phone.errors.length = 0
})
