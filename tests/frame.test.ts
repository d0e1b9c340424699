import { expect, test } from 'vitest'
import { setSwitch } from '../server/switches.ts'
import { openPhone } from './browser.ts'

test('a request that hangs locks nobody in', async () => {
  const phone = await openPhone()
  await phone.open('pages/login/login')
  setSwitch({ path: '/api/user/login', delay: 4000 })
  await phone.type('请输入手机号', '13800000001')
  await phone.type('请输入密码', 'qinghe123')
  await phone.tap('我已同意并阅读')
  const answer = phone.page.waitForResponse('**/api/user/login')
  await phone.tap('登录')
  await phone.sees('加载中')
  await phone.tap('返回')
  await phone.isAt('pages/tabBar/index/index')
  await phone.misses('加载中')
  // The late answer signs in, but leads nobody away.
  await answer
  await phone.page.waitForTimeout(1500)
  await phone.isAt('pages/tabBar/index/index')
})

test('an outside page is left with one step back, however far it has moved on', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page } = phone
  await page.route('https://outside.test/*', (route) =>
    route.fulfill({ contentType: 'text/html;charset=utf-8', body: '<a href="/next">往下看</a>' }),
  )
  await phone.open('pages/tabBar/my/my')
  await phone.open('pages/index/news')
  await phone.open('pages/publicPage/web', { url: 'https://outside.test/' })
  // Nothing takes a tap right after a page has come up.
  await page.getByLabel('返回').last().click({ trial: true })
  const moved = page.waitForResponse('https://outside.test/next')
  await page.frameLocator('iframe').getByText('往下看').tap()
  await moved
  await phone.tap('返回')
  await phone.isAt('pages/index/news')
  await phone.tap('返回')
  await phone.isAt('pages/tabBar/my/my')
  expect(await page.locator('.page').count()).toBe(1)
})
