/*
 * Provokes moments in which a request may have worked although its user saw no result: the answer
 * is dropped, the next page fails to load, or the user leaves for WeChat. The user then tries the
 * same thing again, and the app has to ask about the first attempt instead of quietly repeating
 * it. The server runs in the same process, so the tests set faults and read the recorded requests
 * directly. Where they count, a deed has to be answered with success exactly once over both
 * attempts.
 */
import { expect, test } from 'vitest'
import { receivedRequests, setFault } from '../server/faults.ts'
import { mallGoods, singleCoupons } from '../server/data/mall.ts'
import { onAndroid } from './android.ts'
import { openPhone, type Phone } from './browser.ts'

/** The app starts anew, long after it has forgotten where its user was. */
async function startHoursLater({ page }: Phone) {
  // Five hours are 5 × 3,600,000 ms. The reload throws away what the app held in memory but keeps
  // the browser's storage, so a question after this rests on what was stored.
  await page.clock.setSystemTime(Date.now() + 5 * 3_600_000)
  await page.reload()
}
const answered = (wanted: string) => receivedRequests.filter(({ path, code }) => path === wanted && code === 1).length

test('a deed without an answer is asked about hours later', async () => {
  const phone = await openPhone({ as: '林小满' })
  const path = '/api/Integral/doChange'
  const exchange = async () => {
    await phone.open('pages/my/integralMall/confirmChange', { id: 2 })
    await phone.tap('确认兑换')
  }
  setFault({ path, drop: true })
  await exchange()
  await phone.sees(/可能已经/)
  // Setting the path again without `drop` lets answers through. From here on a second exchange
  // could succeed, so the count of 1 below shows that the question held it back.
  setFault({ path })
  await startHoursLater(phone)
  await exchange()
  await phone.sees(/那次可能已经办好了/)
  expect(answered(path)).toBe(1)
  // The afterEach hook in tests/each.ts expects the errors of all phones to be empty. The errors
  // provoked on purpose have to be removed here, or the test would fail after its last step.
  phone.errors.length = 0
})

test('so is one that has worked while the next page didn’t come', async () => {
  const phone = await openPhone({ as: '林小满' })
  // Aborts the script of the result page. The exchange itself still reaches the server and
  // succeeds, which is why one answered request is expected although the user reads about a bad
  // network.
  await phone.page.route('**/successful-*.js', (route) => route.abort())
  await phone.open('pages/my/integralMall/confirmChange', { id: 2 })
  await phone.tap('确认兑换')
  await phone.sees('网络不太好，请稍后再试')
  await phone.misses('网络不太好，请稍后再试')
  await phone.tap('确认兑换')
  await phone.sees(/那次可能已经办好了/)
  expect(answered('/api/Integral/doChange')).toBe(1)
  phone.errors.length = 0
})

test('so is a payment, also after the result page of another order', async () => {
  const phone = await openPhone({ as: '林小满' })
  const path = '/api/NewBornPay/CZ_doPay'
  const payTicket = async () => {
    await phone.open('pages/ticket/ticketDetail', { id: 1 })
    await phone.tap('立即下单')
    await phone.payFromBalance()
  }
  setFault({ path, drop: true })
  await payTicket()
  await phone.tap('知道了')
  setFault({ path })
  // This result page belongs to another payment. Showing it must not make the app forget the one
  // that is still without an answer.
  await phone.open('pages/publicPage/successpay')
  await phone.sees('支付成功')
  await startHoursLater(phone)
  await payTicket()
  await phone.sees('上一笔可能已经付过了')
  expect(answered(path)).toBe(1)
  phone.errors.length = 0
})

test('who would rather look whether his code was exchanged comes to his coupons', async () => {
  const phone = await openPhone({ as: '林小满' })
  const path = '/api/coupon/duihuancode'
  setFault({ path, drop: true })
  await phone.open('pages/coupon', { code: 'QINGHE2026' })
  // Opening the page with a code already sends it, without a tap. The retry is therefore the
  // second attempt, and brings up the question.
  await phone.tap('重试')
  await phone.tap('先看看')
  await phone.isAt('pages/my/discount_conpon/discount_conpon')
  phone.errors.length = 0
})

test.each([
  {
    as: '吴春生',
    path: '/api/niu/addManager',
    form: 'pages/guanliyuan/addmanager',
    query: { current: 0 },
    typed: { 姓名: '田小满', 电话: '13900002222' },
    button: '确认',
    leadsTo: 'pages/guanliyuan/manage',
  },
  {
    as: '林小满',
    path: '/api/owner/DistxtAddComment',
    form: 'pages/userModule/community/comment',
    query: { id: 11 },
    typed: { 评论: '路灯修好了，谢谢' },
    button: '发布',
    leadsTo: 'pages/userModule/community/article',
  },
  {
    as: '林小满',
    path: '/api/love/upQuestion',
    form: 'pages/userModule/dating/dynamic/emotionalRelease',
    query: {},
    typed: { '分享当下,晒给懂你的人...': '周末去哪里散步？' },
    button: '发布',
    leadsTo: 'pages/userModule/dating/dynamic/emotional',
  },
] as const)(
  'who looks after $path finds what he has sent',
  async ({ as, path, form, query, typed, button, leadsTo }) => {
    const phone = await openPhone({ as })
    setFault({ path, drop: true })
    await phone.open(form, query)
    for (const [field, text] of Object.entries(typed)) await phone.type(field, text)
    await phone.tap(button)
    await phone.sees(/可能已经/)
    setFault({ path })
    // The form is still filled in, so the same button sends the same content again. The app has to
    // ask first, and the count below stays at 1.
    await phone.tap(button)
    await phone.tap('先看看')
    await phone.isAt(leadsTo)
    // Looks for the first typed value, such as the name but not the phone number in the first
    // case. It may occur more than once on the page, hence `first()`.
    await phone.top.getByText(Object.values(typed)[0]!).first().waitFor()
    expect(answered(path)).toBe(1)
    phone.errors.length = 0
  },
)

test('who has paid for goods in WeChat with their own coupon is asked when he buys them again without it', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { handed, leave, comeBack, pressBack } = await onAndroid(phone)
  const coupon = singleCoupons[0]!
  const { third_id: id } = mallGoods.find((one) => one.id === coupon.goods_id)!
  await phone.open('pages/third_goods/goods/goods', { id, type: 1 })
  await phone.tap('立即购买')
  // The sheet has a button of the same name, and is still open for who comes back.
  await phone.sees('请输入商品数量')
  // Begins with the sheet already open, so it can run again unchanged after the return from
  // WeChat. The tap that opens the sheet has to stay outside.
  const buy = async () => {
    for (const button of ['立即购买', '立即下单', '微信']) await phone.tap(button)
  }
  await buy()
  // The handover happens some time after the last tap. Leaving the app earlier would test a
  // purchase that never got to WeChat.
  await expect.poll(() => handed('CapacitorWechat.openMiniProgram')).toHaveLength(1)
  await leave()
  // Marks the coupon as used on the server while the app is in the background, as a finished
  // payment would. The second purchase then differs from the first by its missing coupon, and the
  // question has to come all the same.
  coupon.used = true
  await comeBack()
  await pressBack()
  await phone.isAt('pages/third_goods/goods/goods')
  await phone.settles()
  await buy()
  await phone.sees(/在微信付好了吗？/)
})
