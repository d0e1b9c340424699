/*
 * Plays through orders, repairs, applications and refunds by calling the API as the people
 * involved, and then checks what the others are told. `callApiAs` and `payInWeChat` carry out the
 * steps without a browser; `expectNotices` opens a phone for each recipient, taps the notice and
 * looks at the page behind it. The steps build on the state that earlier ones left in the mock
 * server, so their order matters. Some tests also read or change the server's records directly
 * where an ID or a payment is needed.
 */
import { expect, test } from 'vitest'
import { repairs } from '../server/areas/doors/repair.ts'
import { findUnexpiredFee } from '../server/data/fees.ts'
import { freightOrders } from '../server/data/freight.ts'
import { createTokenForUser } from '../server/sessions.ts'
import { callApi } from '../server/testing.ts'
import { ApplicationStatus } from '../src/areas/jobs/recruitment/jobApplications.ts'
import { OrderKind } from '../src/records/orderKind.ts'
import { openPhone } from './browser.ts'

/** Calls an API method as this user, without opening the app. Returns the data of the reply. */
async function callApiAs(nickname: string, path: string, fields: Record<string, unknown>) {
  const reply = await callApi(`/api/${path}`, fields, createTokenForUser(nickname))
  // The message names the user and the method, because a test makes many similar calls and a bare
  // mismatch wouldn't tell which one was refused.
  expect(reply, `${nickname}: ${path}`).toMatchObject({ code: 1 })
  return reply.data
}

/** Pays for an order in the mock of the operator's WeChat mini program. */
const payInWeChat = (nickname: string, order: Record<string, unknown>) =>
  callApi('/standin/pay', { ...order, type: 1 }, createTokenForUser(nickname))

const orderNoticeType = 1
const paymentNoticeType = 2
type ExpectedNotice = [nickname: string, notice: string, expectedText: string | RegExp, noticeType?: number]

/** Checks that each user has received a notice, and that tapping the notice opens a page with the expected text. */
async function expectNotices(expectedNotices: ExpectedNotice[]) {
  // An entry with three elements is looked up in the list of order notices. Notices about money
  // need `paymentNoticeType` as the fourth element.
  for (const [nickname, notice, expectedText, noticeType = orderNoticeType] of expectedNotices) {
    const phone = await openPhone({ as: nickname })
    await phone.openPage('pages/tabBar/information/notify_list', { id: noticeType })
    await phone.tap(notice)
    await phone.expectText(expectedText)
    // Each entry opens a phone of its own, even for the same user, so it is closed before the next
    // one starts.
    await phone.page.context().close()
  }
}

test('notifies a company about a job application, and the applicant about a cancelled interview', async () => {
  await callApiAs('林小满', 'Recruit/DeliveryResume', { position_id: 7201 })
  const applications = await callApiAs('周德海', 'Recruit/getAllResumeByCompanyIdStatus', { status: 1, page: 1 })
  // The company invites the applicant to an interview, and then rejects the application. The same API method does both.
  const { invited, unsuitable } = ApplicationStatus
  // The order of the two statuses matters: the applicant can only be told about a cancelled
  // interview after an invitation.
  for (const status of [invited, unsuitable]) {
    await callApiAs('周德海', 'Recruit/refuseResume', { relationship_id: applications[0].id, status })
  }
  await expectNotices([
    ['周德海', '有人投了简历', '邀请面试'],
    ['林小满', '公司取消了你的面试', '打电话'],
  ])
})

test('notifies the customer and the service provider about each price that the other suggests, and about the payment', async () => {
  const [cleaningJobId, errandId] = [8001, 8002]
  const cleaningJobDescription = '两室一厅，擦窗户、洗油烟机，家里有只猫'
  const errandDescription = '到镇卫生院取药，单子放在门口鞋柜上'
  await callApiAs('何老师', 'run_order/robOrder', { orderid: cleaningJobId })
  await expectNotices([['林小满', '有店接了你的单，商量好价格就能付款', '设置价格']])
  // The server recognises a price from the service provider by the field `is_business`.
  await callApiAs('何老师', 'run_order/talkMoney', { orderid: cleaningJobId, price: '90', is_business: 0 })
  await expectNotices([['林小满', '接单的店报价 90.00 元，等你付款', '去付款']])
  // Without `is_business` the price counts as the customer's. This 85 is the amount that the
  // provider's notice must show, not the 90 suggested before.
  await callApiAs('林小满', 'run_order/talkMoney', { orderid: cleaningJobId, price: '85' })
  await callApiAs('林小满', 'run_order/talkMoney', { orderid: errandId, price: '15' })
  await expectNotices([
    ['何老师', '客户定了价 85.00 元', cleaningJobDescription],
    ['周德海', '客户定了价 15.00 元', errandDescription],
  ])
  for (const orderid of [cleaningJobId, errandId]) {
    // `payInWeChat` doesn't check the reply, so a refused payment shows up only as a missing
    // notice below.
    await payInWeChat('林小满', { order_type: OrderKind.smartOrder, orderid })
  }
  const paymentNotice = '客户付款了，按约好的时间上门'
  await expectNotices([
    ['何老师', paymentNotice, cleaningJobDescription],
    ['周德海', paymentNotice, errandDescription],
  ])
})

test('notifies the driver and the shipper about each step of a freight order up to the payment', async () => {
  // This is the server's own record, not a copy, so it shows what the following steps write to it.
  const order = freightOrders.find(({ id }) => id === 7102)!
  const { orderId: serviceFeeId } = await callApiAs('赵大勇', 'door/sjJiedan', { id: 7102 })
  // The driver pays the service fee.
  findUnexpiredFee(serviceFeeId)!.status = 2
  // The reply is ignored; the call is made for its effect on the server. The fee was marked as
  // paid directly in the data, so no payment request has announced it.
  await callApiAs('赵大勇', 'door/zizhuOrderDetail', { id: 7102 })
  await expectNotices([['周德海', '司机付了服务费，等你定运费', '修改技术服务费和运费']])
  await callApiAs('周德海', 'door/upOrderInfoFromMer', { id: 7102, shiji_postage: '500', jishufei: '25' })
  await expectNotices([['赵大勇', '发货方定了运费，等你确认', '确认运费']])
  await callApiAs('赵大勇', 'door/sjQueren', { id: 7102 })
  // The driver also cancels another order.
  await callApiAs('赵大勇', 'newBornPay/selfOrderRefund', { id: 7105 })
  await expectNotices([
    ['周德海', '司机取消了，货运单重新等人接', '万国兴'],
    ['周德海', '司机确认了运费，等你付款', '支付运费'],
  ])
  // The payment ID is read only now, after the freight charge has been set and confirmed, so that
  // it is the current one.
  await payInWeChat('周德海', { orderid: order.shiji_postage_pay_orderid })
  await expectNotices([['赵大勇', '收款 500.00 元', '1375.20元', paymentNoticeType]])
  const { order: income } = await callApiAs('赵大勇', 'account/AccountList', { page: 1, type: 1, isMerchants: 2 })
  // The newest entry has to come first. Its amount is the 500 that the shipper entered, formatted
  // with two decimals.
  expect(income[0]).toMatchObject({ order_pay_way: '微信收款', now_money: '500.00' })
})

test('notifies the customer, the sales manager and the repairer about door orders and repairs', async () => {
  const goodsInfo = JSON.stringify([{ norm_id: 55010, good_num: 2 }])
  const { door_order_id: id } = await callApiAs('许木匠', 'door/createOrder', {
    goodsInfo,
    address_id: 41,
    credit_time: 30,
  })
  await expectNotices([['沈国梁', '有订单等你审核', '去审核']])
  // The deposit and the balance add up to the price: 400 + 1600 = 2000, with no postage on top.
  const approvedTerms = {
    use_price: '2000',
    use_deposit: '400',
    use_small_balance: '1600',
    use_postage: '0',
    credit_time: 30,
  }
  await callApiAs('沈国梁', 'door/updateCheckOrder', { id, ...approvedTerms })
  await expectNotices([['许木匠', '订单审核通过了，等你付款', '付订金']])

  // This supplier has no managers in the sample data, so the order is approved automatically.
  const unmanagedGoodsInfo = JSON.stringify([{ norm_id: 55110, good_num: 1 }])
  await callApiAs('许木匠', 'door/createOrder', { goodsInfo: unmanagedGoodsInfo, address_id: 41, credit_time: 30 })
  const getReviewStatus = async () =>
    (await callApiAs('许木匠', 'door/myCheckOrder', { merchant_message_id: 3447 }))[0].status
  // This check must directly follow the creation of the order. Anything slow in between, such as
  // opening a phone, could let the automatic approval happen first, and the status would already
  // be 1.
  expect(await getReviewStatus()).toBe(0)
  await expect.poll(getReviewStatus).toBe(1)

  const booking = { repair_descc: '护墙板起翘', repair_time: '2026-12-30', repair_timeb: '9:00-11:00', repair_img: 'a' }
  await callApiAs('许木匠', 'doorRepair/makeOrder', {
    ...booking,
    order_id: 91006,
    repair_address: '木器巷 3 号',
    merchant_message_id: 301,
  })
  // The refusal and the completion use two other repairs, so the new booking stays open and can
  // still be accepted below.
  await callApiAs('石磊', 'doorRepair/refuseOrder', { id: 92006 })
  await callApiAs('石磊', 'doorRepair/repairOrderOk', { id: 92005, price: '60', end_img: 'a' })
  await expectNotices([
    ['石磊', '有人约你上门维修', '接单'],
    ['许木匠', '维修师傅接不了这单，换一家试试', '重新下单'],
    ['许木匠', '修好了，等你付款', '去支付'],
  ])
  // The booking made above is the last entry in `repairs`. It is accepted only after the notices
  // have been checked, because the first one must open a page that still offers to accept it.
  await callApiAs('石磊', 'doorRepair/acceptOrder', { id: repairs.at(-1)!.id })
  await expectNotices([['许木匠', '维修师傅接单了，会按时上门', '护墙板起翘']])
})

test('notifies a shop member about a coupon that the shop has sent', async () => {
  await callApiAs('周德海', 'merchant_member/sendMemberOne', {
    member_id: 1,
    content: '生日快乐',
    is_shop: 1,
    shopTicketId: 731,
  })
  await expectNotices([['林小满', '店里送了你一张券', '去使用']])
})

test('notifies the customer and the cleaning company about a finished job and a refund', async () => {
  await callApiAs('秦巧云', 'Nhome/merchantToOrder', { orderid: 74003, status: 4 })
  await expectNotices([['林小满', '家政做完了，等你确认', '待确认']])
  await callApiAs('林小满', 'Nhome/refundOrder', { orderid: 74002, refund_desc: '那天不在家' })
  await expectNotices([['秦巧云', '有人想退家政的钱，等你答复', '普通油烟机/油烟机拆洗']])
  await callApiAs('秦巧云', 'NewBornPay/CZ_refund', { out_trade_no: 'JZ20261274002' })
  // The refund is a payment notice, unlike the request for it, so it is looked up in the other
  // list.
  await expectNotices([['林小满', '退款 128.00 元', '¥128.00', paymentNoticeType]])
})
