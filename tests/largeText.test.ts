import { expect, test } from 'vitest'
import { acceptsTaps } from '../scripts/phone.ts'
import { openPhone, type Phone } from './browser.ts'

/**
 * Returns the names of all buttons and fields that the user can't tap, because they extend beyond the screen or
 * something covers them. Checks the open dialog if there is one, and otherwise the page.
 */
async function findUnreachableControls({ page }: Phone) {
  // While the app ignores taps, `elementFromPoint` finds no element of the app, so covered controls would go unnoticed.
  await page.waitForFunction(acceptsTaps)
  return page.evaluate(() => {
    // Move all elements to their final positions. Don't wait for the animations, because those of covered pages never
    // end. Endless animations can't be finished, so skip them.
    const animations = document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    for (const animation of animations) animation.finish()
    const dialogs = [...document.querySelectorAll('.van-popup[role=dialog]')]
    const openDialog = dialogs.findLast((dialog) => dialog.checkVisibility())
    const container = openDialog ?? document.querySelector('[data-page]:not(.away)')!
    const controls = [
      ...container.querySelectorAll<HTMLElement>('button, input, textarea, [role=button], [role=checkbox]'),
    ]
    const visibleControls = controls.filter((control) => control.checkVisibility({ visibilityProperty: true }))
    // Skip carousels and tabs. They may extend beyond the screen, because the user can scroll them sideways.
    const checkedControls = visibleControls.filter((control) => !control.closest('.van-swipe, .tabs, nav'))
    const isUnreachable = (control: HTMLElement) => {
      control.scrollIntoView({ block: 'center', inline: 'nearest', behavior: 'instant' })
      const { left, right, top, bottom } = control.getBoundingClientRect()
      const isOutsideScreen = left < 0 || right > innerWidth
      const hitElement = document.elementFromPoint((left + right) / 2, (top + bottom) / 2)
      const isCovered = !(control.contains(hitElement) || hitElement?.contains(control))
      return isOutsideScreen || isCovered
    }
    const getName = (control: HTMLElement) => control.innerText || control.ariaLabel || control.className
    return checkedControls.filter(isUnreachable).map(getName)
  })
}

test('keeps all buttons and fields within reach at double text size, from the login to the payment in the mall', async () => {
  const phone = await openPhone()
  await phone.startApp()
  await phone.enlargeText()
  await phone.relaunch('pages/login/login')
  expect(await findUnreachableControls(phone)).toEqual([])
  await phone.fillIn('请输入手机号码', '13800000001')
  await phone.fillIn('请输入密码', 'qinghe123')
  await phone.tap('我已同意并阅读')
  await phone.tap('登录')
  await phone.expectPage('pages/tabBar/my/my')

  await phone.relaunch('pages/third_goods/goods/goods', { id: 885001, type: 1 })
  expect(await findUnreachableControls(phone)).toEqual([])
  await phone.tap('加入购物车')
  await phone.waitUntilLoaded()
  expect(await findUnreachableControls(phone)).toEqual([])
  await phone.page.locator('.van-popup').getByText('加入购物车').last().tap()
  await phone.tap('去结算')
  await phone.expectPage('pages/third_goods/cart/cart')
  await phone.tap('全选')
  expect(await findUnreachableControls(phone)).toEqual([])
  await phone.tap('提交订单')
  await phone.expectPage('pages/third_goods/confirm_order/confirm_order')
  await phone.waitUntilLoaded()
  expect(await findUnreachableControls(phone)).toEqual([])
  await phone.tap('立即下单')
  await phone.expectText(/余额/)
  expect(await findUnreachableControls(phone)).toEqual([])
})

test('shows names, times and phone numbers in full at double text size', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.startApp()
  await phone.enlargeText()
  /** Returns the texts that extend beyond their element. */
  const findCutTexts = (selector: string) =>
    phone.topPage.locator(selector).evaluateAll((elements) => {
      const isCut = (element: Element) => {
        const text = document.createRange()
        text.selectNodeContents(element)
        const { right, bottom } = element.getBoundingClientRect()
        const textBox = text.getBoundingClientRect()
        return textBox.right > right + 2 || textBox.bottom > bottom + 2
      }
      return elements.filter(isCut).map(({ textContent }) => textContent)
    })
  const pages = [
    ['pages/allclassifier/allclassifier', {}, '消费券预约', '.lm-menu span, nav span'],
    ['pages/tabBar/information/information', {}, '许木匠', 'time'],
    ['pages/userModule/community/businessCommittee/propertyList', { shop_id: 1 }, '电话', '.lm-reach span'],
    ['pages/merchant/members/integralDraw', { merchant_message_id: 11 }, '开始', '.wheel button'],
  ] as const
  for (const [path, query, text, selector] of pages) {
    await phone.relaunch(path, query)
    await phone.expectText(text)
    expect(await phone.topPage.locator(selector).count()).toBeGreaterThan(0)
    expect(await findCutTexts(selector)).toEqual([])
  }
})

test('shows 今天 below the number of the day in the calendar at double text size', async () => {
  const phone = await openPhone({ as: '吴春生' })
  await phone.startApp()
  await phone.enlargeText()
  await phone.relaunch('pages/buysellcattle/transport')
  await phone.tap('发货时间')
  const label = phone.page.getByText('今天', { exact: true })
  const gapBelowNumber = await label.evaluate((element) => {
    const number = document.createRange()
    number.selectNode(element.previousSibling!)
    return element.getBoundingClientRect().top - number.getBoundingClientRect().bottom
  })
  // The number's box ends a few pixels below its digits.
  expect(gapBelowNumber).toBeGreaterThan(-5)
})

test('shows icons in the high-contrast mode of Windows, which removes the colours of all backgrounds', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.page.emulateMedia({ forcedColors: 'active' })
  await phone.openPage('pages/tabBar/my/my')
  const icon = phone.topPage.locator('.i').first()
  const getColor = (name: 'color' | 'backgroundColor') =>
    icon.evaluate((element, key) => getComputedStyle(element)[key], name)
  expect(await getColor('backgroundColor')).toBe(await getColor('color'))
})
