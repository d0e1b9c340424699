/*
 * Walks through signing in, paying and choosing a delivery time with key presses alone. The
 * helpers build on one search that presses Tab until the wanted element has the focus; pressing
 * and typing then act on that element. The order of the steps matters, because every search starts
 * where the last one ended, and a wait for the focus separates most changes of page or sheet.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPhone } from './browser.ts'

type Role = Parameters<Page['getByRole']>[0]

/** Waits until this has the focus: a screen reader reads it out. */
async function hears(page: Page, name: string) {
  // Compares the text of the focused element as a screen reader user would meet it, not the title
  // of the page.
  const focused = () => page.evaluate(() => (document.activeElement as HTMLElement).innerText.trim())
  await expect.poll(focused, { timeout: 20_000 }).toBe(name)
  // Nobody goes on before he has heard it, and no button takes the second of two quick taps.
  await page.waitForTimeout(700)
}

/** Goes on by the tab key until this has the focus. */
async function reach(page: Page, role: Role, name: string | RegExp) {
  const wanted = page.getByRole(role, { name, exact: true }).filter({ visible: true })
  await wanted.first().waitFor()
  for (let tabs = 0; tabs < 80; tabs++) {
    // Any visible match will do, so two buttons of the same name don't stop the search. Looking
    // comes before pressing, so nothing is skipped if the focus is already there.
    if (await wanted.evaluateAll((all) => all.includes(document.activeElement as HTMLElement))) return
    await page.keyboard.press('Tab')
  }
  throw new Error(`no key leads to ${name}`)
}
async function press(page: Page, role: Role, name: string | RegExp, key = 'Enter') {
  await reach(page, role, name)
  await page.keyboard.press(key)
}
async function type(page: Page, name: RegExp, text: string) {
  await reach(page, 'textbox', name)
  await page.keyboard.type(text)
}

test('who sees nothing and uses keys alone signs in, pays what is in his cart, and finds his way back', async () => {
  const phone = await openPhone()
  const { page } = phone
  await phone.open('pages/tabBar/my/my')
  await press(page, 'button', '登录')
  await hears(page, '登录')
  await type(page, /手机号/, '13800000001')
  await type(page, /密码/, 'qinghe123')
  await press(page, 'checkbox', /我已同意/, 'Space')
  await press(page, 'button', '登录')
  await page.getByRole('alert').getByText('登录成功').waitFor()
  await phone.isAt('pages/tabBar/my/my')

  await press(page, 'button', '收货地址')
  await hears(page, '我的地址')
  await press(page, 'button', '返回')
  await hears(page, '收货地址')

  await press(page, 'button', '购物车')
  await hears(page, '购物车')
  await press(page, 'checkbox', '全选', 'Space')
  await press(page, 'button', '提交订单')
  await hears(page, '确认订单')
  await press(page, 'button', '立即下单')
  await hears(page, '付款')
  // What lies behind is out of reach until the sheet is closed.
  expect(await page.getByRole('button', { name: '立即下单' }).count()).toBe(0)
  for (let tabs = 0; tabs < 12; tabs++) {
    await page.keyboard.press('Tab')
    expect(await page.evaluate(() => document.activeElement?.closest('[aria-hidden=true]'))).toBeNull()
  }
  await page.keyboard.press('Escape')
  await hears(page, '立即下单')
  // No search is needed: the closed sheet has handed the focus back to this button.
  await page.keyboard.press('Enter')
  await press(page, 'button', /^余额/)
  await hears(page, '请输入支付密码')
  for (const digit of '123456') await press(page, 'button', digit)
  await page.getByRole('alert').getByText('支付成功').waitFor()
})

test('arrows turn the wheels of a day and of a time', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page } = phone
  await phone.open('pages/wmall/my/setorder/setorder')
  await press(page, 'button', /^配送时间/)
  await hears(page, '配送时间')
  const year = new Date().getFullYear()
  // One step down takes the wheel from, say, 2026 to 2027, which the last line of the test
  // expects.
  await press(page, 'button', String(year), 'ArrowDown')
  await press(page, 'button', '下一步')
  await reach(page, 'tab', '时间')
  // The wheels lie in a box that scrolls.
  for (const key of ['Tab', 'Tab', 'ArrowUp']) await page.keyboard.press(key)
  const hour = await page.evaluate(() => (document.activeElement as HTMLElement).innerText)
  // The wheel shows bare digits here, such as "09", so the colon is added in the pattern below:
  // "2027-", any text, " 09:".
  expect(hour).toMatch(/^\d\d$/)
  await press(page, 'button', '确认')
  await phone.sees(new RegExp(`${year + 1}-.* ${hour}:`))
})
