/*
 * Checks on a small screen that fixed bars, calendars and scroll positions don't hide what the
 * user needs. `openLowPhone` sets the size before a page is opened, so the page is laid out for it
 * from the start. The tests then compare the edges of elements as measured in the browser, or read
 * the scroll position, after an action that could move something out of view.
 */
import { expect, test } from 'vitest'
import { openPhone } from './browser.ts'

/** The screen size of older and cheap phones. */
const lowScreen = { width: 375, height: 640 }

async function openLowPhone(nickname: string) {
  const phone = await openPhone({ as: nickname })
  await phone.page.setViewportSize(lowScreen)
  return phone
}

/**
 * Scrolls to the text field that has the focus, but no further than necessary, as browsers do when the keyboard opens.
 * Returns whether the user then sees the field. This function runs in the page.
 */
function scrollToFocusedField() {
  const field = document.activeElement!
  // Aligning the field with the lower edge puts it exactly where a fixed button bar would cover
  // it.
  field.scrollIntoView({ block: 'end' })
  const { x, y, width, height } = field.getBoundingClientRect()
  // `elementFromPoint` returns the topmost element at the centre of the field. If the bar lies
  // over it, that is the bar, and the result is false.
  return document.elementFromPoint(x + width / 2, y + height / 2) === field
}

test('doesn’t cover the text field with the button bar while the keyboard is open', async () => {
  const phone = await openLowPhone('林小满')
  await phone.openPage('pages/my/bank/addbank')
  await phone.topPage.getByPlaceholder('手机验证码').tap()
  const keyboardHeight = 285
  // A smaller viewport stands for the open keyboard: 640 - 285 leaves a height of 355.
  await phone.page.setViewportSize({ ...lowScreen, height: lowScreen.height - keyboardHeight })
  await expect.poll(() => phone.page.evaluate(scrollToFocusedField)).toBe(true)
})

test('keeps a calendar’s arrows in place, and shows the last day of every month above the button', async () => {
  const phone = await openLowPhone('吴春生')
  const { page } = phone
  await phone.openPage('pages/buysellcattle/baseinfo')
  await phone.tap('选择时间')
  const getTop = async (label: string) => (await page.getByLabel(label).last().boundingBox())!.y
  const confirmButton = page.getByRole('button', { name: '选好了' })
  // Equal positions collapse into one entry, so a size of one after twelve taps means that the
  // arrow has never moved.
  const arrowPositions = new Set<number>()
  // Every year has months that span five weeks, and months that span six.
  for (let monthIndex = 0; monthIndex < 12; monthIndex++) {
    await phone.tap('上个月')
    arrowPositions.add(await getTop('上个月'))
    // The last button whose name contains 日星期 is the last day of the month shown.
    const lastDay = (await page
      .getByRole('button', { name: /日星期/ })
      .last()
      .boundingBox())!
    expect(lastDay.y + lastDay.height).toBeLessThanOrEqual((await confirmButton.boundingBox())!.y)
  }
  expect([...arrowPositions]).toHaveLength(1)
})

test('shows the newest posts after the user has changed the tab at the end of a long list', async () => {
  const phone = await openLowPhone('林小满')
  const { topPage } = phone
  await phone.openPage('pages/userModule/samecity/samecity')
  await phone.waitUntilLoaded()
  // More posts may load on reaching the end, which makes the list longer. Each attempt therefore
  // scrolls to the new end until the closing text appears.
  await expect
    .poll(async () => {
      await topPage.locator('.scroller').evaluate((scroller) => scroller.scrollTo(0, scroller.scrollHeight))
      return topPage.getByText('没有更多了').count()
    })
    .toBe(1)
  await phone.tap('本地论坛')
  await phone.waitForContent()
  const tabs = (await topPage.getByRole('tablist').boundingBox())!
  const newestPost = (await topPage.locator('article').first().boundingBox())!
  // If the new tab kept the old scroll position, its first post would lie above the lower edge of
  // the tabs.
  expect(newestPost.y).toBeGreaterThanOrEqual(tabs.y + tabs.height)
})

test('scrolls to the fields when a vet opens the form below the details of an animal', async () => {
  const phone = await openLowPhone('苏半夏')
  await phone.openPage('pages/buysellcattle/doctorcheckdetail', { id: 822 })
  await phone.tap('去处理')
  // The test doesn't scroll by itself, so the field can only be above the bar if the app has
  // scrolled there.
  const lastField = (await phone.topPage.getByLabel('备注：').boundingBox())!
  const buttonBar = (await phone.topPage.locator('.lm-bar').boundingBox())!
  expect(lastField.y + lastField.height).toBeLessThanOrEqual(buttonBar.y)
})

test('starts at the top of the other form when a farmer changes the tab on a phone that is held sideways', async () => {
  const phone = await openLowPhone('吴春生')
  // Swapping the sides gives 640 by 375, which leaves little height for the form, so there is
  // something to scroll.
  await phone.page.setViewportSize({ width: lowScreen.height, height: lowScreen.width })
  await phone.openPage('pages/buysellcattle/jiaoyishichang/addrl')
  await phone.waitUntilLoaded()
  await phone.tap('单头')
  const scroller = phone.topPage.locator('.scroller')
  await scroller.evaluate((element) => element.scrollTo(0, element.scrollHeight))
  await phone.tap('整车')
  expect(await scroller.evaluate((element) => element.scrollTop)).toBe(0)
})
