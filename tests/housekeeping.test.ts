/*
 * Takes household service orders through payment, service, completion, rating, cancellation and
 * refund, with the buyer and the company on separate phones. The tests compare the card of an
 * order on the screen with its row in serviceOrders, and edit rows directly to imitate events such
 * as a cancellation elsewhere. The final table repeats three status changes with a dropped
 * response, where the app must show the new status without sending the request twice.
 */
import { expect, test } from 'vitest'
import { serviceOrders } from '../server/data/housekeeping.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { ServiceOrderStatus } from '../src/areas/city/housekeeping/serviceOrderStatus.ts'
import { timeP } from '../src/common/time.ts'
import { findSheetAmount, openPhone, type Phone } from './browser.ts'
import { chooseAddress } from './pickers.ts'

const buyerOrdersPage = 'pages/userModule/housekeeping/housekeepingOrder'
const companyOrdersPage = 'pages/userModule/housekeeping/serverOrder'

/**
 * Searching only the top page leaves out cards on pages that it covers. The text has to be
 * specific enough to match a single card.
 */
const findOrderCard = ({ topPage }: Phone, text: string) => topPage.locator('article', { hasText: text })
/**
 * Returns the server's own row, so assigning to its fields changes what the app loads next.
 */
const getOrder = (orderId: number) => serviceOrders.find(({ id }) => id === orderId)!

test('lets a buyer choose a company for a service and pay, the company carry it out, and the buyer review it', async () => {
  const buyer = await openPhone({ as: '林小满' })
  await buyer.openPage('pages/userModule/housekeeping/jzIndex')
  await buyer.tap('老人陪护')
  await buyer.expectPage('pages/userModule/housekeeping/merchantsList')
  await buyer.tap('立即抢购')
  await buyer.expectPage('pages/userModule/housekeeping/housekeepingDetails')
  await buyer.tap(/一天/)
  // One response gets an altered real_price. The first tap on 预约并支付 therefore reports a price
  // change, and the second gets as far as asking for the missing service time.
  setFault({ path: '/api/Nhome/getMerchant', damage: ['newer'], fields: ['real_price'], times: 1 })
  await buyer.tap('预约')
  await buyer.expectPage('pages/userModule/housekeeping/placeOrder')
  await chooseAddress(buyer, '镇中学传达室')
  await buyer.tap('预约并支付')
  await buyer.expectText('价格有变动，请核对订单')
  await buyer.tap('预约并支付')
  await buyer.expectText('请选择服务时间')
  await buyer.tap('上门时间')
  await buyer.tap('下一步')
  await buyer.tap('确认')
  await buyer.tap('预约并支付')
  await buyer.expectText('请阅读并确认用户协议')
  await buyer.tap('本人知晓并同意')
  // The page has preselected a cheaper company.
  await buyer.topPage.locator('.lm-bar').getByText('¥160.00').waitFor()
  // Choosing this company raises the total from ¥160.00 to ¥176.00. The payment sheet and the paid
  // order must carry the same amount, and merchant_id 29 confirms the choice.
  await findOrderCard(buyer, '放心家政').getByText('放心家政').tap()
  await buyer.topPage.locator('.lm-bar').getByText('¥176.00').waitFor()
  await buyer.tap('预约并支付')
  await buyer.expectText('下单成功')
  // After closing this dialog, the same button opens the existing order instead of creating another one.
  const orderCount = serviceOrders.length
  await buyer.tap('关闭')
  await buyer.expectNoText('下单成功')
  await buyer.tap('预约并支付')
  await buyer.expectText('下单成功')
  // The length is the same as before the dialog was closed, so the second tap has reused the
  // unpaid order.
  expect(serviceOrders).toHaveLength(orderCount)
  // An order that has been cancelled meanwhile can't be paid, so the app creates a new one.
  await buyer.tap('关闭')
  await buyer.expectNoText('下单成功')
  // Changing the row directly imitates a cancellation that the open page doesn't know about.
  serviceOrders.at(-1)!.status = ServiceOrderStatus.cancelled
  await buyer.tap('预约并支付')
  await buyer.tap('立即支付')
  expect(await findSheetAmount(buyer, '付款').innerText()).toBe('¥176.00')
  await buyer.tap('微信')
  await buyer.expectText('微信小程序')
  await buyer.tap('支付')
  await buyer.expectPage('pages/publicPage/successpay')
  // The replacement order is now the last one. Reading it only after the payment keeps the
  // cancelled order out of the checks.
  const paidOrder = serviceOrders.at(-1)!
  expect(paidOrder).toMatchObject({
    status: ServiceOrderStatus.paid,
    merchant_id: 29,
    price: '176.00',
    specs_name: '一天',
    detailed_address: expect.stringContaining('镇中学传达室'),
  })

  // The company carries out the order.
  const company = await openPhone({ as: '秦巧云' })
  await company.openPage(companyOrdersPage)
  await findOrderCard(company, '老人陪护').getByText('去服务').tap()
  await company.expectText('是否确认去服务')
  await company.tap('是')
  await findOrderCard(company, '老人陪护').getByText('服务中').waitFor()
  await findOrderCard(company, '老人陪护').getByText('确认完成').tap()
  await company.tap('是')
  await findOrderCard(company, '老人陪护').getByText('待用户确认').waitFor()

  // The buyer confirms that the order is complete, and reviews the company.
  await buyer.relaunch(buyerOrdersPage)
  // Until then, the buyer can still ask for a refund.
  await findOrderCard(buyer, '老人陪护').getByText('申请退款').waitFor()
  // The status 待确认 is also the button with which the buyer confirms. Only then does the card offer
  // 去评价.
  await findOrderCard(buyer, '老人陪护').getByText('待确认').tap()
  await findOrderCard(buyer, '老人陪护').getByText('去评价').tap()
  await buyer.expectPage('pages/userModule/housekeeping/evaluation')
  await buyer.tap('收费合理')
  await buyer.fillIn('评价内容', '陪我妈散了步，还念了报纸')
  await buyer.tap('提交评价')
  await buyer.expectPage(buyerOrdersPage)
  await findOrderCard(buyer, '老人陪护').getByText('已评价').waitFor()
  expect(getOrder(paidOrder.id).status).toBe(ServiceOrderStatus.reviewed)
  // Opening the service again shows that the comment has reached its public page, not just the
  // buyer's own order.
  await buyer.relaunch('pages/userModule/housekeeping/housekeepingDetails', { goodId: 114 })
  await buyer.tap('用户评价')
  await buyer.expectText('陪我妈散了步，还念了报纸')
})

test('lets a buyer request a refund with a reason, and the company grant the refund from the day after the order', async () => {
  const buyer = await openPhone({ as: '林小满' })
  await buyer.openPage(buyerOrdersPage)
  await findOrderCard(buyer, '油烟机拆洗').getByText('申请退款').tap()
  await buyer.expectPage('pages/userModule/housekeeping/cancelOrder')
  // The form appears after the order has loaded. Its first field then has the focus.
  await buyer.topPage.locator('textarea:focus').waitFor()
  // The empty form must be refused, because the company needs a reason with the request.
  await buyer.tap('提交')
  await buyer.expectText('请填写取消原因')
  await buyer.fillIn('取消原因', '那天不在家')
  await buyer.tap('提交')
  await buyer.expectPage(buyerOrdersPage)
  await findOrderCard(buyer, '油烟机拆洗').getByText('退款中').waitFor()

  // Pretend that the buyer has placed the order today.
  const { create_time: originalTime } = getOrder(74002)
  // The rule against refunds on the day of the order depends on create_time, so moving it to now
  // makes the first attempt fail.
  getOrder(74002).create_time = timeP(Date.now() / 1000)
  const company = await openPhone({ as: '秦巧云' })
  await company.openPage(companyOrdersPage)
  await company.page.getByRole('tab', { name: '退款申请' }).tap()
  // Runs the same steps twice: the first attempt is refused for an order from today, and the
  // second succeeds once the earlier date is back.
  const grantRefund = async () => {
    await findOrderCard(company, '油烟机拆洗').getByText('退款申请').tap()
    await company.expectText('同意退款')
    await company.tap('确定')
  }
  await grantRefund()
  await company.expectText('当日交易订单无法退款!')
  getOrder(74002).create_time = originalTime
  await grantRefund()
  await findOrderCard(company, '油烟机拆洗').getByText('已退款').waitFor()
  expect(getOrder(74002).status).toBe(ServiceOrderStatus.refunded)
})

// Each row names the button, the text expected afterwards, the user, the page, the request path
// and the service. For example, 取消订单 on the window cleaning order must lead to 已取消.
test.each([
  ['取消订单', '已取消', '林小满', buyerOrdersPage, '/api/Nhome/cancelOrder', '擦玻璃'],
  ['待确认', '去评价', '林小满', buyerOrdersPage, '/api/Nhome/userEndOrder', '空调清洗'],
  ['去服务', '服务中', '秦巧云', companyOrdersPage, '/api/Nhome/merchantToOrder', '油烟机'],
] as const)(
  'submits “%s” only once and then shows the new status “%s”, even if the response is lost',
  async (button, expectedText, as, page, path, service) => {
    const phone = await openPhone({ as })
    await phone.openPage(page)
    // The server makes the change but the response is lost, so the new status can't come from the
    // reply to this request.
    setFault({ path, drop: true })
    await findOrderCard(phone, service).getByText(button).tap()
    // Of these three buttons, only this one opens a dialog that has to be confirmed.
    if (button === '去服务') await phone.tap('是')
    await findOrderCard(phone, service).getByText(expectedText).waitFor()
    // A second request would mean that the app had repeated the action instead of checking the
    // order's status.
    expect(receivedRequests.filter((request) => request.path === path)).toHaveLength(1)
    phone.errors.length = 0
  },
)
