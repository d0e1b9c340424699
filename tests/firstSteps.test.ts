import { expect, test } from 'vitest'
import { sentSms } from '../server/sms.ts'
import { receivedRequests, resetFaults, setFault } from '../server/faults.ts'
import { openPhone } from './browser.ts'

const lastCode = () => String(sentSms.at(-1)?.code)

test('the home tab invites to browse', async () => {
  const phone = await openPhone()
  await phone.open('pages/tabBar/index/index')
  for (const block of ['扫一扫', '全部分类', '天天上新', 'Lumaro惠选']) await phone.sees(block)
  await phone.settles()
  const pictures = await phone.top
    .locator('img')
    .evaluateAll((all: HTMLImageElement[]) =>
      all.filter((img) => img.loading !== 'lazy' || img.complete).map((img) => img.naturalWidth),
    )
  expect(pictures.length).toBeGreaterThan(10)
  expect(pictures).not.toContain(0)
})

test('a newcomer registers on the way to what he wants, and replaces the password later', async () => {
  const phone = await openPhone()
  await phone.open('pages/infomation/report', { toUid: 102 })
  const words = phone.top.locator('textarea')
  await words.fill('卖假货')
  await phone.tap('提交')
  await phone.isAt('pages/login/login')
  await phone.tap('立即注册')
  await phone.type('请输入手机号码', '13900001234')
  await phone.tap('下一步')
  await phone.sees('请先同意隐私政策')
  await phone.tap('我已同意并阅读')
  await phone.tap('下一步')
  await phone.isAt('pages/login/code')
  await phone.type('请输入验证码', lastCode())
  await phone.tap('下一步')
  await phone.isAt('pages/login/resetpawd')
  await phone.type('请输入密码', 'abc123')
  await phone.type('请再次请输入密码', 'abc123')
  await phone.tap('我已同意并阅读')
  // The account is there, but he doesn't learn of it.
  await phone.lose()
  await phone.tap('确认并登陆')
  await phone.sees('网络不太好，请稍后再试')
  await phone.release()
  await phone.tap('确认并登陆')
  await phone.isAt('pages/tabBar/index/index')
  expect(receivedRequests.some(({ code, fields }) => code === 1 && Object.values(fields).includes('卖假货'))).toBe(true)

  await phone.open('pages/login/login')
  await phone.tap('忘记密码')
  await phone.isAt('pages/login/register')
  await phone.type('请输入手机号码', '13900001234')
  await phone.tap('我已同意并阅读')
  await phone.tap('下一步')
  await phone.isAt('pages/login/code')
  await phone.type('请输入验证码', lastCode())
  await phone.tap('下一步')
  await phone.isAt('pages/login/resetpawd')
  await phone.type('请输入密码', 'neu456')
  await phone.type('请再次请输入密码', 'neu456')
  await phone.tap('确认并登陆')
  await phone.isAt('pages/tabBar/my/my')

  await phone.open('pages/login/login')
  await phone.tap('我已同意并阅读')
  await phone.type('请输入手机号码', '13900001234')
  await phone.type('请输入密码', 'abc123')
  await phone.tap('登录')
  await phone.sees(/密码/)
  await phone.type('请输入密码', 'neu456')
  await phone.tap('登录')
  await phone.isAt('pages/tabBar/my/my')
})

test('a login outlasts a reload, also when the server can’t be reached', async () => {
  const phone = await openPhone({ as: '林小满' })
  setFault({ path: '/api/user/userInfo', drop: true })
  const members = 'pages/third_goods/member_card/memberCenter'
  await phone.open(members)
  await phone.isAt(members)
  await phone.sees('游客')
  resetFaults()
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await phone.sees('林小满')

  // Only the server's word ends it.
  setFault({ path: '/api/user/userInfo', refuse: 'token已过期' })
  await phone.page.reload()
  await phone.isAt('pages/login/login')
  phone.errors.length = 0
})

test('a scanned shop is paid, and the order rated', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/tabBar/index/index')
  await phone.tap('扫一扫')
  await phone.type('码的内容', 'http://town/index/school/index/#/pages/publicPage/pay?merchant_id=12')
  await phone.tap('打开')
  await phone.isAt('pages/publicPage/pay')
  for (const key of ['1', '2', '·', '5']) await phone.tap(key)
  await phone.tap('确认')
  await phone.tap('微信')
  await phone.sees('微信小程序')
  await phone.sees('12.5')
  await phone.tap('支付')
  await phone.isAt('pages/publicPage/successpay')
  await phone.tap('评价')
  await phone.isAt('pages/publicPage/evaluate/evaluate')
  await phone.tap('发表评论')
  await phone.sees('请评级')
  await phone.page.locator('.van-rate__item').nth(3).tap()
  await phone.sees('4.0分')
  await phone.type('请输入你的评论', '手艺好，送得也快')
  await phone.tap('发表评论')
  await phone.sees('评价成功')
})

test('two people chat, and one blocks the other for a while', async () => {
  const her = await openPhone({ as: '林小满' })
  const him = await openPhone({ as: '周德海' })
  await him.open('pages/tabBar/information/information')
  await him.sees('林小满')
  await her.open('pages/tabBar/information/information')
  await her.tap('周德海')
  await her.isAt('pages/infomation/HM-chat')
  await her.settles()
  await her.top.locator('textarea').fill('今天的米还有吗 <b>急</b>')
  await her.tap('发送')
  await her.sees('今天的米还有吗 <b>急</b>')
  await him.sees('今天的米还有吗 <b>急</b>')
  await him.tap('今天的米还有吗 <b>急</b>')
  await him.top.locator('textarea').fill('有，给你留着')
  await him.tap('发送')
  await her.sees('有，给你留着')

  await her.page.getByLabel('表情').tap()
  await her.page.locator('.van-swipe-item img').first().tap()
  await her.tap('发送')
  await expect.poll(() => him.top.locator('.bubble img').count()).toBe(1)

  // A right click opens what a swipe does.
  await him.page.getByLabel('返回').last().tap()
  await him.top.getByText('林小满').click({ button: 'right' })
  await him.tap('拉黑')
  await him.sees('黑名单(1)')
  await her.top.locator('textarea').fill('在吗')
  await her.tap('发送')
  await her.sees('对方已拉黑，无法发送消息')
  await him.tap('黑名单(1)')
  await him.isAt('pages/infomation/black-list')
  await him.top.getByText('林小满').click({ button: 'right' })
  await him.tap('恢复')
  await him.sees('没有拉黑的人')
})

test('news, search, cities, all apps, and pages from outside', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/index/news')
  await phone.tap('桑溪镇新米开仓')
  await phone.isAt('pages/index/newsDetail')

  await phone.open('pages/publicPage/search/search', { type: 1 })
  await phone.type('请输入关键字进行搜索', '米')
  await phone.tap('确认')
  await phone.sees('桑溪镇一季稻')
  await phone.tap('店铺')
  await phone.sees('地址')

  await phone.open('pages/publicPage/city_select')
  await phone.type('请输入城市名称', '成都')
  await phone.tap('成都市')
  await phone.open('pages/allclassifier/allclassifier')
  await phone.settles()

  await phone.open('pages/publicPage/web', { url: `${phone.app}index/index/tiaokuan?a=1&b=2` })
  await expect.poll(() => phone.page.frames().at(-1)?.url()).toContain('?a=1&b=2')
})

test('who is signed in shows, whichever tab came first, also when the first answer about him was lost', async () => {
  for (const tab of ['tabBar/index/index', 'third_goods/cart/cart', 'tabBar/information/information'] as const) {
    const phone = await openPhone({ as: '林小满' })
    setFault({ path: '/api/user/userInfo', drop: true })
    await phone.open(`pages/${tab}`)
    await phone.settles()
    setFault({ path: '/api/user/userInfo' })
    await phone.tap('我的')
    await phone.sees('林小满')
    phone.errors.length = 0
  }
})
