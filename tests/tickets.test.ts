/*
 * Plays visitors and gate staff on simulated phones that work against one test server, so that a
 * purchase or redemption on one phone must become visible on the other. The tests also reach into
 * the server's data: they change the price of an offer while a page is open, and read the list of
 * payments to prove what was charged. Within a test the order of steps matters, since a ticket has
 * to be bought before its QR code can be photographed and scanned.
 */
import { expect, test } from 'vitest'
import { findTicketOffer, tickets } from '../server/areas/offers/tickets.ts'
import { payments } from '../server/pay.ts'
import { openPhone, photographQrCode, scanPhoto } from './browser.ts'

test('sells a combination ticket, redeems one of its tickets at the gate, and shows the redemption to both sides', async () => {
  const visitor = await openPhone({ as: '林小满' })
  await visitor.openPage('pages/ticket/ticket')
  await visitor.fillIn('请输入名称进行搜索', '亲子周末')
  await visitor.expectNoText('古城一日套票')
  await visitor.tap('亲子周末套票')
  await visitor.tap('立即下单')
  await visitor.payWithBalance()
  await visitor.expectText('购买成功，可在我的订单查看')
  await visitor.tap('返回')
  await visitor.expectPage('pages/ticket/ticketDetail')
  await visitor.page.goBack()
  await visitor.tap('我的订单')
  await visitor.tap('查看详情')
  await visitor.expectPage('pages/ticket/comboDetail')
  await visitor.tap('待使用')
  // The code is photographed once and scanned twice below, so the second scan presents exactly the
  // same ticket.
  const ticketCode = await photographQrCode(visitor)

  // The staff at the gate redeem one of the tickets. A ticket can't be redeemed twice.
  const gate = await openPhone({ as: '赵大勇' })
  await gate.openPage('pages/ticket/ticket')
  await gate.tap('核销记录')
  const scanTicket = async () => {
    await gate.tap('扫码核销')
    await scanPhoto(gate, ticketCode)
    await gate.expectPage('pages/ticket/tickethx')
  }
  await scanTicket()
  await gate.tap('确认核销')
  await gate.expectText('成功核销')
  await gate.tap('返回')
  await gate.expectPage('pages/ticket/merchantRecord')
  // The second scan must still open the ticket, but show it as redeemed and offer no button to
  // redeem it.
  await scanTicket()
  await gate.expectText('已核销')
  await gate.expectNoText('确认核销')
  // The visitor's phone learns of the redemption by going back, without a restart of the app.
  await visitor.page.goBack()
  await visitor.expectText('已使用')
  await gate.relaunch('pages/ticket/merchantRecord')
  // The pattern is anchored to the start of the text, and the topmost match counts as the latest,
  // so this also checks that new records come first.
  const latestRecord = gate.page.getByText(/^核销了/).first()
  expect(await latestRecord.innerText()).toBe('核销了牛场亲子票')

  await visitor.relaunch('pages/ticket/ticket')
  // Only inspectors can open the list of redeemed tickets.
  expect(await visitor.page.getByLabel('核销记录').count()).toBe(0)
  // The server refuses the request `is_admin` because visitors don't belong to the staff. It accepts all others.
  const otherRefusedRequests = visitor.refusedRequests.filter((request) => !request.includes('is_admin'))
  expect(otherRefusedRequests).toEqual([])
})

test('shows a new ticket price when the user returns to the app, and never charges a price that the user has not seen', async () => {
  const visitor = await openPhone({ as: '林小满' })
  const offer = findTicketOffer(1)!
  await visitor.openPage('pages/ticket/ticketDetail', { id: 1 })
  await visitor.expectText('¥75.00')
  offer.price = '85.00'
  // The event imitates a return to the app. The page must react to it by loading the offer again,
  // because nothing else tells it about the new price.
  await visitor.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await visitor.expectText('¥85.00')

  // The refused attempt is measured against this count, not against zero, so earlier payments
  // don't matter.
  const paymentCount = payments.length
  await visitor.tap('立即下单')
  // The price rises between the order and the payment. The user has agreed to 85.00, so the
  // payment must fail and the page must show 95.00. Only the second order, placed with that price
  // in view, is charged: 95.00 yuan, stored as 9500 cents.
  offer.price = '95.00'
  await visitor.payWithBalance()
  await visitor.expectText('价格有变动，请核对订单')
  await visitor.expectText('¥95.00')
  expect(payments).toHaveLength(paymentCount)
  await visitor.tap('立即下单')
  await visitor.payWithBalance()
  await visitor.expectText('购买成功，可在我的订单查看')
  expect(payments.at(-1)!.cents).toBe(9500)
})

test('refuses a QR code with the number of another visitor’s ticket, and asks before redeeming an old QR code', async () => {
  const gate = await openPhone({ as: '赵大勇' })
  await gate.openPage('pages/ticket/tickethx', { id: 2, code: 'QHP1234567' })
  await gate.expectText('未找到该二维码对应的票')
  await gate.expectNoText('确认核销')
  // The QR codes of older app versions contain only the number.
  await gate.openPage('pages/ticket/tickethx', { id: 2 })
  await gate.tap('确认核销')
  await gate.expectText(/旧版二维码可能是伪造的/)
  // Declining must leave the ticket unredeemed.
  await gate.tap('再想想')
  await gate.expectText('待核销')
})

test('checks whether a ticket was redeemed if the reply is lost, instead of redeeming it again', async () => {
  // The visitor buys a package that includes the ticket 15 twice.
  const visitor = await openPhone({ as: '林小满' })
  await visitor.openPage('pages/ticket/ticketDetail', { id: 2 })
  await visitor.tap('立即下单')
  await visitor.payWithBalance()
  await visitor.expectText('购买成功，可在我的订单查看')
  const gate = await openPhone({ as: '赵大勇' })
  // Covers a ticket addressed by its id alone, and one inside a package, which also needs
  // `destroyid`. Neither link has a `code`, so the app asks in a dialog before it redeems.
  for (const ticket of [{ id: 2 }, { id: tickets[0]!.id, destroyid: 15 }]) {
    await gate.openPage('pages/ticket/tickethx', ticket)
    await gate.expectText('待核销')
    await gate.dropResponses()
    await gate.tap('确认核销')
    // The button in the dialog has the same label as the one on the page, so the search is limited
    // to the dialog.
    await gate.page.locator('.van-dialog').getByText('确认核销').tap()
    await gate.expectText('重试')
    await gate.expectNoText('确认核销')
    await gate.deliverResponses()
    // The server has redeemed the ticket although its reply was lost. Trying again must therefore
    // only fetch the status, which is already 已核销.
    await gate.tap('重试')
    await gate.expectText('已核销')
    await gate.expectNoText('确认核销')
  }
})

test('shows the user’s tickets after a guest has signed in', async () => {
  const phone = await openPhone()
  await phone.openPage('pages/ticket/ticket')
  await phone.tap('我的订单')
  await phone.expectPage('pages/login/login')
  // A guest who backs out of the login can still browse the offers.
  await phone.page.goBack()
  await phone.expectText('亲子周末套票')
  await phone.tap('我的订单')
  await phone.signIn('13800000001')
  await phone.expectPage('pages/ticket/ticket')
  await phone.expectText('查看详情')
})
