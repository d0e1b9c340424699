/*
 * Drives the flash sale and points mall pages in a browser, while the server's modules run in the
 * test's own process. A test can therefore act on both sides: it taps through the app, and also
 * reads or changes the server's data, counts the requests that arrived or holds back a reply. A
 * fault has to be in place before the tap that it is meant to affect.
 */
import { expect, test } from 'vitest'
import { findPointsProduct, purchases } from '../server/areas/offers/pointsMall.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { openPhone } from './browser.ts'

test('charges the flash sale price only on the day of the sale, and the regular price on the day before', async () => {
  const phone = await openPhone({ as: '何老师' })
  await phone.openPage('pages/seckill/seckill')
  await phone.tap('沙地胡萝卜 3 斤')
  await phone.expectText('商品已售罄')
  await phone.tap('明日')
  await phone.expectText('带壳花生 1 公斤')
  // On the day before its sale, this product still costs ¥9.90. The next test orders the same
  // product just after midnight and expects ¥7.50.
  expect(await phone.page.locator('.lm-price').first().innerText()).toBe('¥9.90')
  await phone.tap('带壳花生 1 公斤')
  await phone.expectPage('pages/merchant/place_order/place_order')
  await phone.expectText('合计:¥9.90')
  await phone.page.goBack()
  await phone.tap('今日')
  await phone.tap('桑溪蜜橘 5 斤')
  await phone.expectText('合计:¥19.90')
  await phone.tap('立即下单')
  await phone.tap('微信')
  await phone.tap('支付')
  await phone.expectPage('pages/publicPage/successpay')
})

test('starts the next flash sale at midnight for users who are waiting on its page', async () => {
  const phone = await openPhone({ as: '何老师' })
  // The fake clock has to be installed before the sale page opens, so that the page's timers run
  // on it. It starts at 23:59:00, and the 70 seconds of `runFor('01:10')` take it to about
  // 00:00:10.
  await phone.page.clock.install({ time: new Date().setHours(23, 59, 0) })
  await phone.openPage('pages/seckill/wall')
  await phone.openPage('pages/seckill/seckill')
  await phone.tap('明日')
  await phone.expectText('带壳花生 1 公斤')
  await phone.page.clock.runFor('01:10')
  await phone.page.getByRole('tab', { name: '今日', selected: true }).waitFor()
  await phone.tap('带壳花生 1 公斤')
  await phone.expectText('合计:¥7.50')
  // The page below also shows the new products.
  await phone.page.goBack()
  await phone.page.goBack()
  await phone.expectPage('pages/seckill/wall')
  await phone.expectText('带壳花生 1 公斤')
})

test('exchanges points for a product once after a double tap, and redeems the pickup code at the counter', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/my/integralMall/goodsDetails', { id: 7 })
  await phone.tap('立即兑换')
  await phone.tap('线下现场兑换')
  await phone.holdResponses()
  // Both clicks happen in one synchronous call, so no reply and no separate tap can come between
  // them. The replies are still held back, so the second click meets an unfinished exchange.
  await phone.page.getByRole('button', { name: '确认兑换' }).evaluate((button: HTMLElement) => {
    button.click()
    button.click()
  })
  await phone.expectText('请勿重复提交')
  await phone.deliverResponses()
  await phone.expectPage('pages/my/integralMall/successful')
  expect(receivedRequests.filter(({ path }) => path === '/api/Integral/doChange')).toHaveLength(1)
  await phone.tap('确认')
  // The pickup code is still visible after the user has confirmed the arrival of another product.
  await phone.topPage.locator('.lm-card', { hasText: '南坡土蜂蜜' }).getByText('查看详情').tap()
  await phone.tap('确认收货')
  await phone.expectText('收货成功')
  await phone.tap('关闭')
  await phone.tap('查看详情')
  await phone.page.getByAltText('二维码').waitFor()

  const counter = await openPhone({ as: '赵大勇' })
  await counter.openPage('pages/my/integralMall/cancelAfterVerification', { id: purchases[0]!.id })
  await counter.tap('确认核销')
  await counter.expectText('已核销')

  // The list doesn't offer the used code again.
  await phone.tap('关闭')
  await phone.topPage.locator('.lm-card').first().getByText('已收货').waitFor()
  await phone.openPage('pages/my/integralMall/myExchange')
  await phone.page.reload()
  await phone.tap('已收货')
  await phone.expectText('已核销')
})

test('tells the user to check earlier exchanges if the reply to an exchange was lost', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/my/integralMall/confirmChange', { id: 14 })
  await phone.tap('线下现场兑换')
  await phone.dropResponses()
  await phone.tap('确认兑换')
  await phone.expectText('网络不太好，可能已兑换，请先查看“我的兑换”')
})

test('asks users to check the number of points again if it has changed since they opened the page', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/my/integralMall/goodsDetails', { id: 1 })
  await phone.tap('立即兑换')
  await phone.expectPage('pages/my/integralMall/confirmChange')
  await phone.expectText('800')
  // This changes the server's data directly. The open page keeps showing 800 until it asks the
  // server again.
  findPointsProduct(1)!.integral = 850
  // The user returns to the app, and taps the button before the new price has arrived.
  let deliverReply = () => {}
  const path = '/api/Integral/goodsDetails'
  // The promise runs its callback immediately, so `deliverReply` already is the real `resolve`
  // function when the fault is set. The new price stays on its way until the test calls it.
  setFault({ path, delay: new Promise<void>((resolve) => (deliverReply = resolve)) })
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await phone.tap('确认兑换')
  deliverReply()
  await phone.expectText('所需积分已变动，请核对后兑换')
  await phone.expectText('850')
  await phone.tap('确认兑换')
  await phone.expectPage('pages/my/integralMall/successful')
  // One request for two taps: the first tap, made while the page still showed 800, must not have
  // reached the exchange.
  expect(receivedRequests.filter((request) => request.path === '/api/Integral/doChange')).toHaveLength(1)
  // Going back doesn't lead to the same exchange again.
  await phone.page.goBack()
  await phone.expectPage('pages/my/integralMall/goodsDetails')
})
