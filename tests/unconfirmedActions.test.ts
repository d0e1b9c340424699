/*
 * Checks what the app does when an action may have succeeded on the server but the user never saw
 * the result. Most tests make the server carry out a request and lose its reply, then remove the
 * fault and try the same action again. The app must then ask, or lead to a page that shows the
 * outcome, instead of sending the request a second time. The server's request log gives the proof:
 * it must contain exactly one success.
 */
import { expect, test } from 'vitest'
import { mallProducts, claimedProductCoupons } from '../server/data/mall.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { simulateAndroid } from './android.ts'
import { openPhone, type Phone } from './browser.ts'

/** Restarts the app five hours later. By then, it no longer restores the pages that were open. */
async function restartHoursLater({ page }: Phone) {
  // Five hours are 18,000,000 ms. The clock is moved before the reload, so the app already sees
  // the later time when it starts.
  await page.clock.setSystemTime(Date.now() + 5 * 3_600_000)
  await page.reload()
}
/**
 * A request counts as successful by the server's result, even if the reply never reached the
 * phone. Several tests expect exactly 1 for the same path, so the log must start empty for each
 * test.
 */
const countSuccessfulRequests = (requestPath: string) =>
  receivedRequests.filter(({ path, code }) => path === requestPath && code === 1).length

test('asks before repeating an exchange of points whose response was lost hours ago', async () => {
  const phone = await openPhone({ as: '林小满' })
  const path = '/api/Integral/doChange'
  const exchangePoints = async () => {
    await phone.openPage('pages/my/integralMall/confirmChange', { id: 2 })
    await phone.tap('确认兑换')
  }
  setFault({ path, drop: true })
  await exchangePoints()
  await phone.expectText(/可能已/)
  setFault({ path })
  await restartHoursLater(phone)
  // The fault is gone by now, so a repeated request would succeed and raise the count to 2.
  await exchangePoints()
  await phone.expectText(/的操作可能已成功/)
  expect(countSuccessfulRequests(path)).toBe(1)
  // The browser has logged an error for the lost response.
  phone.errors.length = 0
})

test('opens the next page when the user returns, if a notification was opened during the exchange of points', async () => {
  const phone = await openPhone({ as: '林小满' })
  const path = '/api/Integral/doChange'
  let deliverReply = () => {}
  // The reply is held back until the test calls `deliverReply`. The promise runs its callback at
  // once, so the variable already holds the real function when the request arrives.
  setFault({ path, delay: new Promise<void>((resolve) => (deliverReply = resolve)) })
  await phone.openPage('pages/my/integralMall/confirmChange', { id: 2 })
  await phone.tap('确认兑换')
  await phone.openPage('pages/index/newsDetail', { id: 301 })
  deliverReply()
  await expect.poll(() => countSuccessfulRequests(path)).toBe(1)
  await phone.waitUntilLoaded()
  // The late reply must not pull the user away from the news.
  await phone.expectPage('pages/index/newsDetail')
  // Go back after the app has given up opening the next page by itself.
  await phone.expectText('兑换成功')
  await phone.expectNoText('兑换成功')
  await phone.page.goBack()
  // Going back leads to the result and not to the form, where the user could exchange the points
  // again.
  await phone.expectPage('pages/my/integralMall/successful')
})

test('asks before repeating an exchange of points after which the next page failed to load', async () => {
  const phone = await openPhone({ as: '林小满' })
  // Blocks only the script of the next page. The exchange itself goes through, so the error
  // message says nothing about whether the points were spent.
  await phone.page.route('**/successful-*.js', (route) => route.abort())
  await phone.openPage('pages/my/integralMall/confirmChange', { id: 2 })
  await phone.tap('确认兑换')
  await phone.expectText('网络不太好，请稍后再试')
  await phone.expectNoText('网络不太好，请稍后再试')
  await phone.tap('确认兑换')
  await phone.expectText(/的操作可能已成功/)
  expect(countSuccessfulRequests('/api/Integral/doChange')).toBe(1)
  // The browser has logged an error for the file that it couldn't load.
  phone.errors.length = 0
})

test('asks before repeating a payment whose response was lost hours ago, even if the user has paid for another order since', async () => {
  const phone = await openPhone({ as: '林小满' })
  const path = '/api/NewBornPay/CZ_doPay'
  const payTicket = async () => {
    await phone.openPage('pages/ticket/ticketDetail', { id: 1 })
    await phone.tap('立即下单')
    await phone.payWithBalance()
  }
  setFault({ path, drop: true })
  await payTicket()
  await phone.tap('知道了')
  setFault({ path })
  // Opening the success page stands for another finished order. It sends no payment, so the count
  // below stays at 1, but it must not make the app forget the unconfirmed one.
  await phone.openPage('pages/publicPage/successpay')
  await phone.expectText('支付成功')
  await restartHoursLater(phone)
  await payTicket()
  await phone.expectText(/的付款可能已成功/)
  expect(countSuccessfulRequests(path)).toBe(1)
  // The browser has logged an error for the lost response.
  phone.errors.length = 0
})

test('lets the user check whether a code was redeemed after the response was lost', async () => {
  const phone = await openPhone({ as: '林小满' })
  const path = '/api/coupon/duihuancode'
  setFault({ path, drop: true })
  await phone.openPage('pages/coupon', { code: 'QINGHE2026' })
  // Trying again can't tell whether the first attempt redeemed the code, so the app must offer a
  // way to the list of coupons.
  await phone.tap('重试')
  await phone.tap('去查看')
  await phone.expectPage('pages/my/discount_conpon/discount_conpon')
  // The browser has logged an error for the lost response.
  phone.errors.length = 0
})

// Each row describes a form, what to type into its fields, and the page where the user can check
// the result. `as const` keeps the names and paths as literal types instead of plain strings.
test.each([
  {
    as: '吴春生',
    path: '/api/niu/addManager',
    form: 'pages/guanliyuan/addmanager',
    query: { current: 0 },
    input: { 姓名: '田小满', 电话: '13900002222' },
    button: '确认',
    statusPage: 'pages/guanliyuan/manage',
  },
  {
    as: '林小满',
    path: '/api/owner/DistxtAddComment',
    form: 'pages/userModule/community/comment',
    query: { id: 11 },
    input: { 评论: '路灯修好了，谢谢' },
    button: '发布',
    statusPage: 'pages/userModule/community/article',
  },
  {
    as: '林小满',
    path: '/api/love/upQuestion',
    form: 'pages/userModule/dating/dynamic/emotionalRelease',
    query: {},
    input: { '分享当下,晒给懂你的人...': '周末去哪里散步？' },
    button: '发布',
    statusPage: 'pages/userModule/dating/dynamic/emotional',
  },
] as const)(
  'shows the submitted text if the response of $path was lost and the user checks the result',
  async ({ as, path, form, query, input, button, statusPage }) => {
    const phone = await openPhone({ as })
    setFault({ path, drop: true })
    await phone.openPage(form, query)
    for (const [field, text] of Object.entries(input)) await phone.fillIn(field, text)
    await phone.tap(button)
    await phone.expectText(/可能已/)
    setFault({ path })
    // The second tap must bring up the question with 去查看 instead of submitting the same text
    // again.
    await phone.tap(button)
    await phone.tap('去查看')
    await phone.expectPage(statusPage)
    // Looks for the text of the first field, for example 田小满 for the manager, because fields keep
    // the order in which the row lists them.
    await phone.topPage.getByText(Object.values(input)[0]!).first().waitFor()
    expect(countSuccessfulRequests(path)).toBe(1)
    // The browser has logged an error for the lost response.
    phone.errors.length = 0
  },
)

test('asks about the last WeChat payment when the user orders a product again, even if the price has changed since', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { getCallParams, switchToOtherApp, switchBack, pressBack } = await simulateAndroid(phone)
  const coupon = claimedProductCoupons[0]!
  // The coupon refers to the product by its `id`, but the page is opened with its `third_id`, so
  // the product is looked up first.
  const { third_id: productId } = mallProducts.find(({ id }) => id === coupon.goods_id)!
  await phone.openPage('pages/third_goods/goods/goods', { id: productId, type: 1 })
  const placeOrder = async () => {
    await phone.tap('立即购买')
    // Wait for the sheet, because the page has a button with the same name.
    await phone.expectText('请输入商品数量')
    for (const button of ['立即购买', '立即下单', '微信']) await phone.tap(button)
  }
  await placeOrder()
  // Leaving the app is only realistic after it has opened WeChat, so the test waits for that call.
  await expect.poll(() => getCallParams('CapacitorWechat.openMiniProgram')).toHaveLength(1)
  await switchToOtherApp()
  // Without this coupon, the next order costs more.
  coupon.status = 1
  await switchBack()
  await pressBack()
  await phone.expectPage('pages/third_goods/goods/goods')
  await phone.waitUntilLoaded()
  // The product is the same, but the amount is not. The app must still recognise the earlier
  // payment, so it can't rely on comparing prices.
  await placeOrder()
  await phone.expectText(/的微信支付完成了吗？/)
})
