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

/**
 * Makes the browser behave like that of an iPhone, which doesn't keep the visible content in place if the content above
 * it changes. Call this function before opening a page.
 */
const simulateIphone = ({ page }: Phone) =>
  page.addInitScript(() => {
    const { supports } = CSS
    CSS.supports = (...condition: [string]) => !condition.includes('overflow-anchor') && supports(...condition)
    addEventListener('DOMContentLoaded', () => {
      document.documentElement.appendChild(document.createElement('style')).textContent = '* { overflow-anchor: none }'
    })
  })

const getHeadingTop = async ({ topPage }: Phone, name: string) =>
  Math.round((await topPage.locator('h2', { hasText: name }).boundingBox())!.y)

test('keeps a tapped category at the top while others load, and loads failed categories again', async () => {
  const phone = await openPhone({ as: '林小满' })
  await simulateIphone(phone)
  const restoreServer = await disturbCategories(phone, { slowIds: ['1', '2', '3'], failedIds: ['4', '5', '6'] })
  await phone.openPage('pages/allclassifier/allclassifier')
  const column = phone.topPage.locator('nav').last()
  const getTop = (name: string) => getHeadingTop(phone, name)
  await column.getByText('活动').tap()
  await expect.poll(() => getTop('活动')).toBeLessThan(150)
  // A screen reader continues at the category, and not in the column of categories.
  expect(await phone.page.evaluate(() => document.activeElement?.outerHTML)).toMatch(/^<h2.*活动/)
  await phone.topPage.getByText('加载失败').first().waitFor()
  const topBefore = await getTop('活动')

  restoreServer()
  await phone.expectText('豆制品')
  // Allow for the last pixels of the animated scrolling, which a busy machine may not have finished before.
  await expect.poll(() => getTop('活动')).toBeCloseTo(topBefore, -2)
  // If the animation stops for a moment, the category above is highlighted until the animation ends.
  await expect.poll(() => column.locator('.on').innerText()).toBe('活动')

  // A tap on a failed category loads it again, and the button loads the others.
  await column.getByText('种田养殖').tap()
  await phone.expectText('养牛')
  expect(await phone.topPage.getByText('加载失败').count()).toBe(2)
  await phone.topPage.getByText('重试').first().tap()
  await expect.poll(() => phone.topPage.getByText('加载失败').count()).toBe(0)
  // The browser logs an error for each failed request.
  phone.errors.length = 0
})

test('keeps the visible categories in place on an iPhone while the categories above them load', async () => {
  const phone = await openPhone({ as: '林小满' })
  await simulateIphone(phone)
  const restoreServer = await disturbCategories(phone, { slowIds: ['1', '2', '3'], failedIds: [] })
  await phone.openPage('pages/allclassifier/allclassifier')
  await phone.expectText('养牛')
  await phone.topPage.locator('.scroller').evaluate((scroller) => scroller.scrollBy(0, 900))
  const column = phone.topPage.locator('nav').last()
  await expect.poll(() => column.locator('.on').innerText()).toBe('种田养殖')
  const topBefore = await getHeadingTop(phone, '种田养殖')

  restoreServer()
  await phone.expectText('豆制品')
  await phone.waitUntilLoaded()
  // Allow a few pixels, because the browser rounds scroll positions.
  expect(await getHeadingTop(phone, '种田养殖')).toBeCloseTo(topBefore, -1)
  await expect.poll(() => column.locator('.on').innerText()).toBe('种田养殖')
})
