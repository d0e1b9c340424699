/*
 * Plays smart orders through the app's pages on several phones at once, and then checks what the
 * mock server has stored or received. The phones don't know each other: what one does reaches the
 * next through the server's data, so the steps of a job must keep their order, from posting and
 * taking to pricing, paying and rating. Faults are set just before the step that they should
 * disturb, and some last for one request only. `findSmartOrder` shows the stored state of an
 * order, while `receivedRequests` shows what the app really sent.
 */
import { expect, test } from 'vitest'
import { findSmartOrder } from '../server/areas/backOffice/smartOrders.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { endSessions } from '../server/sessions.ts'
import { SmartOrderState } from '../src/records/smartOrderState.ts'
import { findSheetAmount, openPhone } from './browser.ts'

const { taken, paid } = SmartOrderState
/**
 * The customer's and the employee's phones both find the job's card by this text, so no other
 * order in their lists may contain it.
 */
const jobDescription = '把阁楼打扫干净'

test('lets a customer post a job, an employee take the job and set its price, and the customer pay', async () => {
  const customer = await openPhone({ as: '林小满' })
  // The server may return the IDs of the job types as strings.
  setFault({ path: '/api/run_order/getClassify', damage: ['ids'] })
  await customer.openPage('pages/tabBar/capacity/capacity')
  await customer.tap('上门保洁')
  await customer.expectPage('pages/capacity/place_order')
  await customer.fillIn('请输入详细要求与内容', jobDescription)
  // The first attempt has no service time and must be refused. The form keeps the description, as
  // the second attempt doesn't enter it again.
  await customer.tap('确认发布')
  await customer.expectText('请选择服务时间')
  await customer.tap('时间')
  await customer.tap('下一步')
  await customer.tap('确认')
  await customer.tap('确认发布')
  await customer.expectText('下单成功!')
  await customer.tap('关闭')
  await customer.expectPage('pages/tabBar/capacity/capacity')

  // A merchant adds an employee who may take smart orders.
  const merchant = await openPhone({ as: '周德海' })
  await merchant.openPage('pages/appmerchant/index/wfm/index-wfm')
  await merchant.tap('添加员工')
  await merchant.expectPage('pages/appmerchant/index/wfm/add-wfm')
  await merchant.fillIn('昵称', '大勇')
  await merchant.fillIn('账号', '13800000004')
  await merchant.tap('智能订单')
  await merchant.tap('确定')
  await merchant.expectPage('pages/appmerchant/index/wfm/index-wfm')
  await merchant.expectText('大勇')

  // The employee takes the job and sets the price.
  const employee = await openPhone({ as: '赵大勇' })
  await employee.openPage('pages/tabBar/my/my2')
  await employee.tap('员工中心')
  await employee.expectPage('pages/staff/index/index')
  // The merchant has ticked only 智能订单, so the staff page must offer that entry and hide the one
  // for the other permission.
  await employee.expectNoText('会员推广')
  await employee.tap('智能订单')
  await employee.expectPage('pages/staff/smart_order/list')
  // A locator searches again at each use. It therefore still finds the card after the list has
  // changed, and can also tell at the end that the card is gone.
  const job = employee.topPage.locator('.lm-card', { hasText: jobDescription })
  await job.getByText('抢单').tap()
  await employee.tap('确定')
  await job.getByText('设置价格').tap()
  // Confirming without a price must give a hint and leave the dialog open for the real price.
  await employee.tap('确定')
  await employee.expectText('请输入金额')
  await employee.fillIn('请输入价格', '66')
  await employee.tap('确定')
  await employee.expectText('确定金额成功')
  await job.waitFor({ state: 'hidden' })

  // The customer pays for the job and rates it.
  await customer.tap('待支付')
  await customer.expectPage('pages/my/smart_order/smart_order')
  await customer.tap(jobDescription)
  await customer.expectPage('pages/my/smart_order/smart_order_detail')
  // Meanwhile, the customer's login has expired.
  endSessions(101)
  await customer.tap('去付款')
  await customer.tap('微信')
  // After the sign-in, the payment must go on by itself: the test doesn't tap 去付款 or 微信 a second
  // time.
  await customer.signIn('13800000001')
  await customer.expectText('微信支付')
  await customer.tap('支付')
  await customer.expectPage('pages/publicPage/successpay')
  await customer.tap('返回')
  await customer.expectPage('pages/my/smart_order/smart_order')
  await customer.tap('已完成')
  const order = customer.topPage.locator('.lm-card', { hasText: jobDescription })
  await order.getByText('去评价').tap()
  await customer.expectPage('pages/publicPage/evaluate/evaluate')
  await customer.page.locator('.van-rate__item').last().tap()
  await customer.fillIn('请输入你的评论', '角落都擦到了')
  await customer.tap('发表评论')
  await customer.expectPage('pages/my/smart_order/smart_order')
  await order.getByText('已完成').waitFor()

  // The server recognises a price from an employee by the field `is_business`, even if its value is 0.
  const priceRequests = receivedRequests.filter(({ path }) => path === '/api/run_order/talkMoney')
  // The list must hold exactly one pair, so the attempt with the empty price may not have reached
  // the server. `toEqual` also tells 0 from a missing field and from the string '0'.
  expect(priceRequests.map(({ fields }) => [fields.price, fields.is_business])).toEqual([['66', 0]])
})

test('lets a customer set the price of a job in the order list, and pay in the mini program', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/my/smart_order/smart_order', { type: 3 })
  const order = phone.topPage.locator('.lm-card', { hasText: '取药' })
  await order.getByText('设置价格').tap()
  // Zero is refused and 0.01 is accepted, which pins down the lower limit of a price. The dialog
  // stays open after the refusal.
  await phone.fillIn('请输入价格', '0')
  await phone.tap('完成')
  await phone.expectText('请设置正确的价格')
  await phone.fillIn('请输入价格', '0.01')
  await phone.tap('完成')
  await order.getByText('待付款').waitFor()
  // The dialog opens with the price of the other order, and not with the one that was just entered.
  const otherOrder = phone.topPage.locator('.lm-card', { hasText: '洗衣机' })
  await otherOrder.getByText('设置价格').tap()
  expect(await phone.page.getByPlaceholder('请输入价格').inputValue()).toBe('80.00')
  await phone.fillIn('请输入价格', '90')
  await phone.tap('完成')
  await otherOrder.getByText('¥90').waitFor()
  // The customer returns from another app, and the server still returns the old price.
  setFault({ path: '/api/run_order/getRunOrderList', stale: true, times: 1 })
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  // Wait until the card shows the old price again. Without this step, the test could tap the
  // button before the stale reply has arrived, and would then prove nothing about it.
  await otherOrder.getByText('¥80').waitFor()
  await otherOrder.getByText('立即付款').tap()
  // The card says ¥80 and the sheet must say ¥90.00, so the sheet can't simply take over the price
  // from the card. Polling gives the amount time to arrive.
  await expect.poll(() => findSheetAmount(phone, '付款').innerText()).toBe('¥90.00')
  await phone.tap('关闭')
  await order.getByText('立即付款').tap()
  // The sheet was open for the other order a moment ago, and must not keep its ¥90.00.
  await expect.poll(() => findSheetAmount(phone, '付款').innerText()).toBe('¥0.01')
  await phone.tap('微信')
  await phone.expectText('微信小程序')
  await phone.tap('支付')
  await phone.expectPage('pages/publicPage/successpay')
  expect(findSmartOrder(8002)).toMatchObject({ order_price: '0.01', order_status: paid })
  // After a restart, the app reopens this page with its old URL, which still contains the old status.
  await phone.openPage('pages/my/smart_order/smart_order_detail', { id: 8002, type: 1, status: 3 })
  // The text of the current status comes first, so that the missing payment button is checked on a
  // page that has loaded.
  await phone.expectText('待评价')
  await phone.expectNoText('去付款')
})

// The first column only completes the test's title. The last one holds functions, because the
// problem must arise inside the test, after the dialog has opened, and not while this table is
// built.
test.each([
  ['somebody else has already taken the job', '已经被别人抢了', () => (findSmartOrder(8007)!.order_status = taken)],
  ['the reply is lost', '操作可能已成功', () => setFault({ path: '/api/run_order/robOrder', drop: true })],
])('when a merchant takes a job, shows a message and closes the dialog if %s', async (_, message, causeProblem) => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/appmerchant/grap/grap')
  const order = phone.topPage.locator('.lm-card', { hasText: '青贮玉米' })
  await order.getByText('抢单').tap()
  causeProblem()
  await phone.tap('确定')
  await phone.expectText(message)
  await phone.expectNoText('确认抢单')
  // Both cases end with the same status: in the first, the test has set it itself, and in the
  // second, the server has carried out the request although its reply was dropped.
  expect(findSmartOrder(8007)!.order_status).toBe(taken)
  // If the reply was lost, the browser has logged an error.
  phone.errors.length = 0
})

test('changes an existing employee’s account and permissions instead of adding another employee', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/appmerchant/index/wfm/add-wfm', { id: 99 })
  await phone.expectText('没有找到这个员工')
  await phone.expectNoText('确定')

  await phone.openPage('pages/appmerchant/index/wfm/add-wfm', { id: 1 })
  await phone.fillIn('账号', '13900000000')
  await phone.tap('修改')
  await phone.expectText('这个手机号还没有注册')
  await phone.fillIn('账号', '13800000001')
  await phone.tap('修改')
  await phone.expectText('修改员工成功')
  // This is a function because the list of requests grows: each call picks the latest request at
  // that moment.
  const getLastRequest = () => receivedRequests.filter(({ path }) => path === '/api/run_order/addStaff').at(-1)!
  // The ID shows that the app changes employee 1 instead of adding one. The permissions travel as
  // a comma-separated string, here still with both of them.
  expect(getLastRequest().fields).toMatchObject({ id: '1', staff_name: '小满', staff_auth: '1,2' })

  // The form doesn't bring back a permission that the merchant has just removed.
  await phone.openPage('pages/appmerchant/index/wfm/index-wfm')
  // Each round removes one permission, so '1,2' shrinks to a single entry and then to an empty
  // string.
  for (const permission of ['智能订单', '会员推广']) {
    await phone.topPage.locator('article', { hasText: '小满' }).getByText('编辑').tap()
    await phone.tap(permission)
    // The stale reply still contains the permission that this round removes. If the form trusted
    // it when it is opened again, the second round would send that permission back, and the last
    // request wouldn't be empty.
    setFault({ path: '/api/run_order/getStaffDetail', stale: true, times: 1 })
    await phone.tap('修改')
    await phone.expectPage('pages/appmerchant/index/wfm/index-wfm')
  }
  expect(getLastRequest().fields.staff_auth).toBe('')
})
