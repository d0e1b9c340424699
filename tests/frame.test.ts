/*
 * Tests what surrounds the app's pages: going back, the login page in between, dialogs that
 * protect unsent input, embedding in other websites, and taps that arrive too early. Much of this
 * depends on timing, so the tests delay responses, or answer requests themselves, to make two
 * events overlap in a fixed order. After a page or sheet has opened, the app ignores taps for a
 * moment. A trial tap waits for the end of that moment without tapping anything, which matters
 * before actions that don't wait themselves.
 */
import { readFileSync } from 'node:fs'
import { expect, inject, test } from 'vitest'
import { receivedRequests, setFault } from '../server/faults.ts'
import type { PagePath } from '../src/runtime/pages.ts'
import { openPhone, type Phone } from './browser.ts'
import { sampleQueries } from './samples.ts'

test('lets the user leave the login page during a slow login', async () => {
  const phone = await openPhone()
  await phone.openPage('pages/login/login')
  // Four seconds leave enough time to see the spinner and go back before the response arrives.
  setFault({ path: '/api/user/login', delay: 4000 })
  await phone.fillIn('请输入手机号', '13800000001')
  await phone.fillIn('请输入密码', 'qinghe123')
  await phone.tap('我已同意并阅读')
  const response = phone.page.waitForResponse('**/api/user/login')
  await phone.tap('登录')
  await phone.expectText('加载中')
  await phone.tap('返回')
  await phone.expectPage('pages/tabBar/index/index')
  await phone.expectNoText('加载中')
  // The late response logs the user in, but must not open another page.
  await response
  // If all goes well, nothing happens here, so there is no event to wait for. The fixed time gives
  // a wrongly opened page the chance to appear.
  await phone.page.waitForTimeout(1500)
  await phone.expectPage('pages/tabBar/index/index')
})

test('leaves an external website with a single tap on the back button, even after the user has followed links there', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page } = phone
  // Answers every path of this website with the same page, so both the first page and `/next` work
  // without a network.
  await page.route('https://outside.test/*', (route) =>
    route.fulfill({ contentType: 'text/html;charset=utf-8', body: '<a href="/next">往下看</a>' }),
  )
  await phone.openPage('pages/tabBar/my/my')
  await phone.openPage('pages/index/news')
  await phone.openPage('pages/publicPage/web', { url: 'https://outside.test/' })
  // The app ignores taps for a moment after a page has opened.
  await page.getByLabel('返回').last().tap({ trial: true })
  const nextResponse = page.waitForResponse('https://outside.test/next')
  // Following the link adds an entry to the browser's history. A plain step back would only return
  // to the website's first page, while the app has to leave the website altogether.
  await page.frameLocator('iframe').getByText('往下看').tap()
  await nextResponse
  await phone.tap('返回')
  await phone.expectPage('pages/index/news')
  await phone.tap('返回')
  await phone.expectPage('pages/tabBar/my/my')
  // Pages that were left must also be gone from the document, not just hidden.
  expect(await page.locator('.page').count()).toBe(1)
})

test('stays hidden in a frame if any of the surrounding pages belongs to another website', async () => {
  const { page } = await openPhone()
  // Without its module scripts the app never starts, so only the code in the HTML page itself
  // decides whether anything is shown.
  const appPage = readFileSync(`${inject('built')}/index.html`, 'utf8').replace(/<script type="module".*/g, '')
  const createFrame = (src: string) => `<iframe src="${src}"></iframe>`
  // In the last case the app's own website contains the foreign one, which contains the app.
  // Looking only at the outermost page would miss the foreign page in between.
  const pages: Record<string, string> = {
    'https://app.test/': appPage,
    'https://app.test/own': createFrame('/'),
    'https://foreign.test/': createFrame('https://app.test/'),
    'https://app.test/foreign': createFrame('https://foreign.test/'),
  }
  await page.route(/\.test\//, (route) =>
    route.fulfill({ contentType: 'text/html;charset=utf-8', body: pages[route.request().url()] ?? '' }),
  )
  // The last frame is the innermost one, which contains the app in all three cases.
  const isAppVisible = () => page.frames().at(-1)!.locator('#launch').isVisible()
  for (const [url, shouldShowApp] of [
    ['https://app.test/own', true],
    ['https://foreign.test/', false],
    ['https://app.test/foreign', false],
  ] as const) {
    await page.goto(url)
    // Comparing the addresses too makes sure that the app's page was reached. A frame that failed
    // to load would also be invisible, and would pass the two negative cases.
    expect([url, page.frames().at(-1)!.url(), await isAppVisible()]).toEqual([url, 'https://app.test/', shouldShowApp])
  }
})

test('closes a sheet or a form step when the user presses the browser’s back button, and asks before discarding input', async () => {
  const owner = await openPhone({ as: '周德海' })
  const { page } = owner
  await owner.openPage('pages/appmerchant/index/index2')
  await owner.openPage('pages/appmerchant/index/pdm/pdm_pub1')
  for (const [field, text] of [
    ['商品名称', '新米'],
    ['商品简介', '今年的'],
    ['商品库存', '12'],
  ] as const) {
    await owner.fillIn(field, text)
  }
  await owner.tap('商品类型')
  await owner.expectText('秒杀商品')
  // The first step back only closes the sheet. The second one would leave the form, so the app
  // asks.
  await page.goBack()
  await owner.expectNoText('秒杀商品')
  await page.goBack()
  await owner.tap('继续填写')
  await owner.expectPage('pages/appmerchant/index/pdm/pdm_pub1')
  expect(await page.getByLabel('商品名称').inputValue()).toBe('新米')
  // The app's own back button has to ask the same question. This time the user agrees, and the
  // input is discarded.
  await owner.tap('返回')
  await owner.tap('离开')
  await owner.expectPage('pages/appmerchant/index/index2')

  const newcomer = await openPhone({ as: '13800000006' })
  await newcomer.openPage('pages/userModule/dating/index')
  await newcomer.openPage('pages/userModule/dating/registered')
  await newcomer.tap('男')
  await newcomer.fillIn('姓名', '乔一')
  await newcomer.tap('下一步')
  await newcomer.expectText('完善资料(3/8)')
  // Going from step 3 to step 2 loses nothing, so no question appears and the name is still there.
  await newcomer.page.goBack()
  await newcomer.expectText('完善资料(2/8)')
  expect(await newcomer.page.getByLabel('姓名').inputValue()).toBe('乔一')
})

test('asks before it discards a long text on any page, unless the user has emptied the field or sent the text', async () => {
  const phone = await openPhone({ as: '林小满' })
  // Ten times five characters give a text of 50 characters.
  const longText = '黄豆两斤，'.repeat(10)
  const question = '填好的内容还没有提交，要离开吗？'
  async function openPageAboveProfile(path: PagePath) {
    // Starts again with only the profile tab below the page, so that leaving without a question
    // ends on a known page.
    await phone.relaunch('pages/tabBar/my/my')
    await phone.openPage(path, sampleQueries[path])
  }
  const textAreas: [PagePath, string][] = [
    ['pages/my/order/niuevaluate', '请输入你的评论'],
    ['pages/userModule/talent/mine/feedBack', '有问题反馈给我们...'],
    ['pages/infomation/HM-chat', '说点什么'],
    ['pages/wmall/index/index', '输入想买的商品'],
    ['pages/userModule/dating/dynamic/emotionalDetail', '评论'],
  ]
  for (const [path, placeholder] of textAreas) {
    await openPageAboveProfile(path)
    await phone.fillIn(placeholder, longText)
    await phone.tap('返回')
    await phone.expectText(question)
    await phone.tap('继续填写')
    // The user stays after the question and empties the field, so the second attempt has nothing
    // to protect and must succeed at once.
    await phone.fillIn(placeholder, '')
    await phone.tap('返回')
    await phone.expectPage('pages/tabBar/my/my')
  }

  await openPageAboveProfile('pages/infomation/HM-chat')
  await phone.fillIn('说点什么', longText)
  await phone.tap('发送')
  await phone.tap('返回')
  await phone.expectPage('pages/tabBar/my/my')
  // The errand form contains the text that the user has typed on the previous page.
  await openPageAboveProfile('pages/wmall/index/index')
  await phone.fillIn('输入想买的商品', longText)
  await phone.tap('前往下单')
  await phone.expectPage('pages/wmall/my/setorder/setorder')
  // Neither page asks here: this form received the text from the page before, and that page has
  // already handed it on.
  await phone.tap('返回')
  await phone.expectPage('pages/wmall/index/index')
  await phone.tap('返回')
  await phone.expectPage('pages/tabBar/my/my')
})

test('closes a page’s dialog when the user opens another page, and keeps the other page open', async () => {
  const phone = await openPhone()
  await phone.openPage('pages/userModule/school/transfer/index1')
  // The dialog has to be open before the next page opens, otherwise there would be nothing to
  // close.
  await phone.expectText('取消')
  await phone.openPage('pages/index/news')
  // Closing a dialog can involve a step back in the history. Waiting gives a misdirected step the
  // time to close the news page, which the last check would notice.
  await phone.waitUntilLoaded()
  await phone.expectPage('pages/index/news')
})

test('sends a guest to the login page only once, and doesn’t repeat the refused request when the guest goes back', async () => {
  const guest = await openPhone()
  await guest.openPage('pages/buysellcattle/reservecattle')
  await guest.expectPage('pages/login/login')
  await guest.tap('返回')
  await guest.expectPage('pages/buysellcattle/reservecattle')
  // A second redirect would only follow once the page has loaded again, so the page is checked
  // both before and after.
  await guest.waitUntilLoaded()
  await guest.expectPage('pages/buysellcattle/reservecattle')
  // Counts the requests of the whole test: the one that was refused at the start, and none after
  // the return.
  expect(receivedRequests.filter(({ path }) => path === '/api/information/niuYang')).toHaveLength(1)
})

/**
 * Returns to the app's browser tab, and taps the keys of the visible keypad before the page accepts other taps. Taps
 * whatever covers a key. The page does all this itself, because Playwright would wait until the page accepts taps.
 */
const returnToTabAndTapKeys = ({ page }: Phone, keys: string) =>
  page.evaluate(async (tappedKeys) => {
    // A sheet can have its own keypad above the page's, so the last visible one is used.
    const keypad = [...document.querySelectorAll('.page:not(.away) .keys')].at(-1)!
    // Tells the app that the user is back, which starts the time in which it ignores taps. The
    // taps follow in the same script, before that time is over.
    document.dispatchEvent(new Event('visibilitychange'))
    for (const key of tappedKeys) {
      // One character is enough to find a key, so "确" finds the key "确认".
      const button = [...keypad.children].find(({ textContent }) => textContent!.trim().startsWith(key))!
      const { x, y, width, height } = button.getBoundingClientRect()
      const element = document.elementFromPoint(x + width / 2, y + height / 2)
      if (element instanceof HTMLElement) element.click()
      // Give the page time to update the amount.
      await new Promise((resolve) => setTimeout(resolve))
    }
  }, keys)

test('keeps all digits that a user enters right after returning to the browser tab, but ignores other taps', async () => {
  const phone = await openPhone({ as: '林小满' })
  const getAmount = () => phone.topPage.locator('.amount').innerText()
  let deliverCoupons = () => {}
  // The promise runs its function at once, so `deliverCoupons` already holds the real callback
  // when the page sends its request. The response then waits until the test calls it.
  setFault({ path: '/api/coupon/scanList', delay: new Promise<void>((resolve) => (deliverCoupons = resolve)) })
  await phone.openPage('pages/publicPage/pay', { merchant_id: 12 })
  await phone.expectText('请输入金额')
  await returnToTabAndTapKeys(phone, '120确')
  // The three digits count, but "确" doesn't: the amount is there and no spinner follows.
  expect(await getAmount()).toBe('¥120')
  await phone.expectNoText('加载中')

  // Nothing may change the amount after the user has confirmed it.
  await phone.tap('确认')
  // The confirmation waits for the coupons, which are still held back, so the amount is final
  // while the keypad is still on the page.
  await phone.expectText('加载中')
  await returnToTabAndTapKeys(phone, '123')
  deliverCoupons()
  await phone.expectText('付款')
  // Wait until the sheet has stopped moving.
  await phone.page.getByText('微信', { exact: true }).tap({ trial: true })
  // The payment sheet now lies above the keypad, so these taps land on the sheet. They must
  // neither change the amount nor start a payment.
  await returnToTabAndTapKeys(phone, '1234567890')
  expect(await getAmount()).toBe('¥120')
  await phone.waitUntilLoaded()
  // An empty list shows that no tap has reached the payment in the mini program.
  expect(await phone.page.evaluate(() => window.lumaro.getMockCalls('miniProgram'))).toEqual([])

  await phone.openPage('pages/third_goods/member_card/memberCenter')
  await phone.waitUntilLoaded()
  await phone.tap('关闭')
  await phone.tap('白银会员')
  await phone.tap('开通会员')
  await phone.tap(/^余额/)
  // Wait until the sheet has stopped moving.
  await phone.topPage.locator('.keys').getByText('1', { exact: true }).tap({ trial: true })
  // The payment goes through without a further tap, so all six digits must have counted, although
  // the user has only just returned.
  await returnToTabAndTapKeys(phone, '123456')
  await phone.expectText('支付成功')
})
