/*
 * Drives the app through keyboard, touch and raw browser input, and checks where the focus ends up
 * and what the page then shows. Each test opens its own phone and works on its page. Most steps
 * move the focus with the Tab key and then press a key or type, so they depend on where the
 * previous step left the focus. After a key that opens another page or sheet, the tests usually
 * wait for the focus to arrive there before they go on.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPhone } from './browser.ts'

type Role = Parameters<Page['getByRole']>[0]

/**
 * Runs inside the browser. If nothing has the focus, `activeElement` is normally the body, so the
 * result is the text of the whole page and doesn't equal a short label.
 */
const getFocusedText = (page: Page) => page.evaluate(() => (document.activeElement as HTMLElement).innerText.trim())

/** Waits until the element with this text has the focus. A screen reader reads out the focused element. */
async function waitForFocus(page: Page, text: string) {
  // The app moves the focus some time after the key press, so this polls. The whole trimmed text
  // has to match, not just a part of it.
  await expect.poll(() => getFocusedText(page), { timeout: 20_000 }).toBe(text)
  // Continue like a user who listens to the screen reader first. A faster key press could hit a button that still ignores taps.
  await page.waitForTimeout(700)
}

/** Waits until an element has the focus whose description for screen readers contains this text. */
const expectFocusOn = (page: Page, description: string) =>
  expect.poll(() => page.locator(':focus').ariaSnapshot(), { timeout: 20_000 }).toContain(description)

/** Presses the Tab key until the element with this role and name has the focus. */
async function moveFocusTo(page: Page, role: Role, name: string | RegExp) {
  // `exact` only affects names given as strings; regular expressions match as they are written.
  // The visibility filter drops hidden elements with the same name, which Tab can't reach.
  const matches = page.getByRole(role, { name, exact: true }).filter({ visible: true })
  // `evaluateAll` doesn't wait for elements. Without this line, the loop could press Tab on a page
  // that hasn't shown the element yet.
  await matches.first().waitFor()
  // Checks before it presses, so an element that already has the focus gets no extra Tab. The
  // limit ends the search if the focus never gets there.
  for (let tabCount = 0; tabCount < 80; tabCount++) {
    const hasFocus = await matches.evaluateAll((elements) => elements.includes(document.activeElement as HTMLElement))
    if (hasFocus) return
    await page.keyboard.press('Tab')
  }
  throw new Error(`The Tab key doesn't reach ${name}`)
}
async function focusAndPressKey(page: Page, role: Role, name: string | RegExp, key = 'Enter') {
  await moveFocusTo(page, role, name)
  await page.keyboard.press(key)
}
/**
 * The keyboard types into whatever has the focus, so the field has to be reached first.
 */
async function focusAndType(page: Page, fieldName: RegExp, text: string) {
  await moveFocusTo(page, 'textbox', fieldName)
  await page.keyboard.type(text)
}

test('lets a blind user sign in, pay for the products in the cart and go back with the keyboard alone', async () => {
  const phone = await openPhone()
  const { page } = phone
  await phone.openPage('pages/tabBar/my/my')
  await focusAndPressKey(page, 'button', '登录')
  await waitForFocus(page, '登录')
  await focusAndType(page, /手机号/, '13800000001')
  await focusAndType(page, /密码/, 'qinghe123')
  await focusAndPressKey(page, 'checkbox', /我已同意/, 'Space')
  await focusAndPressKey(page, 'button', '登录')
  await page.getByRole('alert').getByText('登录成功').waitFor()
  await phone.expectPage('pages/tabBar/my/my')

  await focusAndPressKey(page, 'button', '收货地址')
  await waitForFocus(page, '我的地址')
  await focusAndPressKey(page, 'button', '返回')
  // Going back has to return the focus to the button that opened the address page, so that the
  // user continues where they left off.
  await waitForFocus(page, '收货地址')

  await focusAndPressKey(page, 'button', '购物车')
  await waitForFocus(page, '购物车')
  await focusAndPressKey(page, 'checkbox', '全选', 'Space')
  await focusAndPressKey(page, 'button', '提交订单')
  await waitForFocus(page, '确认订单')
  await focusAndPressKey(page, 'button', '立即下单')
  await waitForFocus(page, '付款')
  // The keyboard can't reach the page behind the payment sheet until the sheet is closed.
  expect(await page.getByRole('button', { name: '立即下单' }).count()).toBe(0)
  for (let tabCount = 0; tabCount < 12; tabCount++) {
    await page.keyboard.press('Tab')
    // `closest` also checks the focused element itself. The result is null only if neither it nor
    // an ancestor is hidden from screen readers.
    expect(await page.evaluate(() => document.activeElement?.closest('[aria-hidden=true]'))).toBeNull()
  }
  await page.keyboard.press('Escape')
  await waitForFocus(page, '立即下单')
  // Closing the sheet has put the focus back on the order button, so Enter alone opens the sheet
  // again, without any Tab.
  await page.keyboard.press('Enter')
  await focusAndPressKey(page, 'button', /^余额/)
  await waitForFocus(page, '请输入支付密码')
  // Enters the password on the on-screen keypad, one button per digit. No confirming button
  // follows: the sixth digit has to trigger the payment.
  for (const digit of '123456') await focusAndPressKey(page, 'button', digit)
  await page.getByRole('alert').getByText('支付成功').waitFor()
})

test('doesn’t move the focus after the start, because the user may already be reading the home page', async () => {
  const phone = await openPhone()
  const { page } = phone
  await phone.startApp()
  // This title only exists for screen readers.
  await page.locator('.heard[role=heading]').waitFor({ state: 'attached' })
  // `:focus` doesn't match the body, so zero means that no element has taken the focus. `count`
  // doesn't wait, which is why the title has to exist first.
  expect(await page.locator(':focus').count()).toBe(0)
})

test('moves the focus to the new fields when the user opens the next step of a form', async () => {
  const vet = await openPhone({ as: '苏半夏' })
  await vet.openPage('pages/buysellcattle/doctorcheckdetail', { id: 822 })
  await focusAndPressKey(vet.page, 'button', '去处理')
  // The focus has to leave the pressed button for the first new text, or a blind user wouldn't
  // notice that the form has changed.
  await waitForFocus(vet.page, '处方：')

  const member = await openPhone({ as: '石磊' })
  await member.openPage('pages/userModule/dating/registered')
  await focusAndPressKey(member.page, 'button', '男')
  await waitForFocus(member.page, '你的姓名')
  await member.openPage('pages/userModule/dating/certification')
  await focusAndPressKey(member.page, 'button', '下一步')
  await waitForFocus(member.page, '兴趣爱好')
})

test('moves the focus to the next button if the tapped one disappears, without scrolling', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page, topPage } = phone
  await phone.openPage('pages/third_goods/cart/cart')
  await phone.tap('删除')
  // A checkbox has no inner text, so this compares the role and the name in the accessibility
  // snapshot instead.
  await expectFocusOn(page, 'checkbox "竹浆卷纸 24 卷"')

  await phone.openPage('pages/tabBar/information/information')
  // A right click fires the `contextmenu` event, which makes the delete button available here.
  await topPage.getByText('许木匠').click({ button: 'right' })
  await phone.tap('删除')
  // The closing quote is left out on purpose in the pattern, so the name may continue after these
  // characters.
  await expectFocusOn(page, 'button "周德海')

  // The deleted address only disappears after the user has returned to the list.
  await phone.openPage('pages/my/set/address/address_detail')
  await phone.tap('修改地址')
  await phone.tap('删除地址')
  await expectFocusOn(page, '地址：镇中学传达室"')

  await phone.openPage('pages/my/order/order')
  await topPage.getByRole('article', { name: '何家蜂园' }).getByText('确认收货').tap()
  const getScrollPosition = () => topPage.locator('.scroller').evaluate(({ scrollTop }) => scrollTop)
  // Read while the dialog is open and before the order changes, so that it can be compared with
  // the position after the button has disappeared.
  const initialPosition = await getScrollPosition()
  await page.locator('.van-dialog').getByRole('button', { name: '确认收货' }).tap()
  await expectFocusOn(page, 'button "立即评价"')
  // The second value proves that the list was scrolled at all. At position 0, the first comparison
  // would also succeed if the app jumped to the top.
  expect([await getScrollPosition(), initialPosition > 0]).toEqual([initialPosition, true])
})

test('changes the date and the time in a picker with the arrow keys', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page } = phone
  await phone.openPage('pages/wmall/my/setorder/setorder')
  await focusAndPressKey(page, 'button', /^配送时间/)
  await waitForFocus(page, '配送时间')
  // The earliest delivery time is in ten minutes, which can be next year.
  await moveFocusTo(page, 'button', /^\d{4}年$/)
  // `parseInt` stops at the first character that isn't a digit, so "2026年" becomes 2026.
  const year = Number.parseInt(await getFocusedText(page))
  await page.keyboard.press('ArrowDown')
  await focusAndPressKey(page, 'button', '下一步')
  await moveFocusTo(page, 'tab', '时间')
  // The first Tab moves the focus to the scrollable container of the picker, the second one to the hours.
  for (const key of ['Tab', 'Tab', 'ArrowUp']) await page.keyboard.press(key)
  const hour = await getFocusedText(page)
  expect(hour).toMatch(/^\d\d时$/)
  await focusAndPressKey(page, 'button', '确认')
  // With the year 2026 and the hour "09时", this looks for "2027-", any text, and then " 09:". It
  // proves that both arrow keys changed the order and not just the picker.
  await phone.expectText(new RegExp(`${year + 1}-.* ${hour.replace('时', ':')}`))
})

test('shows the cities of a province as soon as the user has swiped to the province, without animations', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page, devtools } = phone
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await phone.openPage('pages/my/set/address/add_address')
  await phone.tap('省市区')
  const [provinces, cities] = [page.locator('.van-picker-column').first(), page.locator('.van-picker-column').nth(1)]
  // A trial tap waits until the city could be tapped, but doesn't tap it. The picker has then
  // stopped moving, so the coordinates measured next stay correct.
  await cities.getByText('重庆市').tap({ trial: true })
  const { x, y } = (await provinces.boundingBox())!
  const touch = (type: 'touchStart' | 'touchMove', distance: number) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x: x + 20, y: y + 200 - distance }] })
  await touch('touchStart', 0)
  // The distance is subtracted from y, so the finger moves up from y + 200 to y + 160, y + 120 and
  // y + 80, which turns the column to later provinces.
  for (const distance of [40, 80, 120]) await touch('touchMove', distance)
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await expect.poll(() => cities.innerText()).not.toContain('重庆市')
})

test('lets a blind user book a homestay for two days of the next month', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page } = phone
  await phone.openPage('pages/userModule/rural/houselist')
  await focusAndPressKey(page, 'button', /南坡牛场小院/)
  await focusAndPressKey(page, 'button', '申请入住')
  await focusAndPressKey(page, 'button', /^预约时间/)
  await waitForFocus(page, '预约时间')
  const now = new Date()
  // Month 12 rolls over: in December 2026, this gives 1 January 2027, and the label below becomes
  // "2027年1月".
  const nextMonth = new Date(now.getFullYear(), now.getMonth() + 1)
  const yearAndMonth = `${nextMonth.getFullYear()}年${nextMonth.getMonth() + 1}月`
  await focusAndPressKey(page, 'button', '下个月')
  await page.getByRole('status').getByText(yearAndMonth).waitFor()
  // The anchor at the start matters: without it, "1月5日" would also match "11月5日". The dot stands
  // for the character of the weekday.
  const chooseDay = (day: number) =>
    focusAndPressKey(page, 'button', new RegExp(`^${nextMonth.getMonth() + 1}月${day}日星期.$`))
  await chooseDay(5)
  await chooseDay(7)
  // Choosing the 5th and the 7th also marks the 6th, so three days are pressed. The stay counts as
  // two days, as checked at the end.
  expect(await page.getByRole('button', { name: /日星期.$/, pressed: true }).count()).toBe(3)
  await focusAndPressKey(page, 'button', '选好了')
  await focusAndPressKey(page, 'button', '申请入住')
  await phone.expectText('共 2 天')
})

test('returns the focus to the button that opened the menu from which the user opened a page, without animations', async () => {
  const phone = await openPhone({ as: '周德海' })
  const { page } = phone
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await phone.openPage('pages/appmerchant/index/index2')
  await focusAndPressKey(page, 'button', '扫码核销')
  await focusAndPressKey(page, 'button', '优惠券核销')
  await waitForFocus(page, '商品核销')
  await focusAndPressKey(page, 'button', '返回')
  // The menu item that opened the page is gone with its menu, so the focus has to go to the button
  // that opened the menu.
  await waitForFocus(page, '扫码核销')
})

test('shows the slide of a carousel that has the focus, and stays there', async () => {
  const phone = await openPhone()
  const { page } = phone
  await phone.openPage('pages/publicPage/guide2')
  await moveFocusTo(page, 'button', '立即体验')
  // The button is on the last slide. By default, the slide changes every three seconds.
  await page.waitForTimeout(4000)
  // The box is measured relative to the screen. A slide that has moved away would lie left of 0 or
  // beyond the right edge.
  const { x, width } = (await page.getByRole('button', { name: '立即体验' }).boundingBox())!
  expect(x).toBeGreaterThanOrEqual(0)
  expect(x + width).toBeLessThanOrEqual(page.viewportSize()!.width)
})

test('lets a screen reader read the values of a long chart, but only those at the visible labels', async () => {
  const phone = await openPhone({ as: '吴春生' })
  // Load a past day instead of today, which only has a few values in the morning.
  await phone.page.route(/start_time=/, (route) => {
    const url = new URL(route.request().url())
    // Changes the request on its way to the server; the page itself still asks for its own day.
    url.searchParams.set('start_time', '2026-1-5')
    return route.continue({ url: url.href })
  })
  await phone.openPage('pages/buysellcattle/video/yundongjulu', { number: '861002600118' })
  const chart = phone.topPage.locator('.chart')
  await expect.poll(() => chart.ariaSnapshot()).toMatch(/00:00:00 \d+/)
  // Each match is a time followed by a value. More than four would mean that points without a
  // visible label are read out too.
  expect((await chart.ariaSnapshot()).match(/\d+:\d+:\d+ \d+/g)).toHaveLength(4)
})

test('accepts the action key of Android keyboards, although they are still composing the last word', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page, devtools } = phone
  const pressEnter = (windowsVirtualKeyCode: number) =>
    devtools.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', key: 'Enter', windowsVirtualKeyCode })
  async function composeAndPressEnter(fieldName: string, text: string) {
    await phone.tap(fieldName)
    // Leaves the text in composition instead of committing it, with the cursor at its end, as
    // keyboards do while they still suggest words.
    await devtools.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
    // With code 229, the key only confirms a Chinese word.
    await pressEnter(229)
    // The confirming key must not submit or leave the field: it still has the focus and the full
    // text.
    expect(await page.locator(':focus').inputValue()).toBe(text)
    await pressEnter(13)
  }

  await phone.openPage('pages/publicPage/search/search')
  await composeAndPressEnter('请输入关键字进行搜索', 'iPhone')
  await phone.expectText('没有相关商品')
  expect(await page.evaluate(() => localStorage.historyList)).toContain('iPhone')

  await phone.openPage('pages/my/set/address/add_address')
  await composeAndPressEnter('详细地址', 'Block B')
  // This field has nothing to submit. The action key just takes the focus away, which closes the
  // on-screen keyboard, and the composed text has to survive that.
  await expect.poll(() => page.locator(':focus').count()).toBe(0)
  expect(await page.getByLabel('详细地址').inputValue()).toBe('Block B')

  await phone.openPage('pages/userModule/dating/dynamic/emotionalDetail', { id: 851 })
  await composeAndPressEnter('评论', 'hello')
  await phone.expectText('发布成功')
  await phone.expectText('hello')
})
