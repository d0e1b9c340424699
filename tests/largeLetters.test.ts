import { expect, test } from 'vitest'
import { takesTaps } from '../scripts/phone.ts'
import { openPhone, type Phone } from './browser.ts'

/** Buttons and fields of the page, and of what lies over it, that reach beyond the screen or lie under something else. */
async function outOfReach({ page }: Phone) {
  // Until then every place belongs to what lies below the app, and nothing seems covered.
  await page.waitForFunction(takesTaps)
  return page.evaluate(() => {
    // What still slides in stands elsewhere. What a covered page moves would never end by itself.
    const moving = document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    for (const one of moving) one.finish()
    const box = [...document.querySelectorAll('.van-popup[role=dialog]')].findLast((one) => one.checkVisibility())
    const place = box ?? document.querySelector('[data-page]:not(.away)')!
    const parts = [...place.querySelectorAll<HTMLElement>('button, input, textarea, [role=button], [role=checkbox]')]
    return parts
      .filter((part) => part.checkVisibility({ visibilityProperty: true }) && !part.closest('.van-swipe, .tabs, nav'))
      .filter((part) => {
        part.scrollIntoView({ block: 'center', inline: 'nearest', behavior: 'instant' })
        const { left, right, top, bottom } = part.getBoundingClientRect()
        const hit = document.elementFromPoint((left + right) / 2, (top + bottom) / 2)
        return left < 0 || right > innerWidth || !(part.contains(hit) || hit?.contains(part))
      })
      .map((part) => part.innerText || part.ariaLabel || part.className)
  })
}

test('whoever needs letters twice as large signs in, and buys in the mall', async () => {
  const phone = await openPhone()
  await phone.start()
  await phone.enlargeLetters()
  await phone.relaunch('pages/login/login')
  expect(await outOfReach(phone)).toEqual([])
  await phone.type('请输入手机号码', '13800000001')
  await phone.type('请输入密码', 'qinghe123')
  await phone.tap('我已同意并阅读')
  await phone.tap('登录')
  await phone.isAt('pages/tabBar/my/my')

  await phone.relaunch('pages/third_goods/goods/goods', { id: 885001, type: 1 })
  expect(await outOfReach(phone)).toEqual([])
  await phone.tap('加入购物车')
  await phone.settles()
  expect(await outOfReach(phone)).toEqual([])
  await phone.page.locator('.van-popup').getByText('加入购物车').last().tap()
  await phone.tap('去结算')
  await phone.isAt('pages/third_goods/cart/cart')
  await phone.tap('全选')
  expect(await outOfReach(phone)).toEqual([])
  await phone.tap('提交订单')
  await phone.isAt('pages/third_goods/confirm_order/confirm_order')
  await phone.settles()
  expect(await outOfReach(phone)).toEqual([])
  await phone.tap('立即下单')
  await phone.sees(/余额/)
  expect(await outOfReach(phone)).toEqual([])
})
