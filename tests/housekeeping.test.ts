import { expect, test } from 'vitest'
import { serviceOrders } from '../server/data/housekeeping.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { timeP } from '../src/common/time.ts'
import { openPhone, type Phone } from './browser.ts'

const orders = 'pages/userModule/housekeeping/housekeepingOrder'
const card = ({ top }: Phone, text: string) => top.locator('article', { hasText: text })
const order = (id: number) => serviceOrders.find((one) => one.id === id)!

test('a cleaner is booked and paid, comes, is done, and is rated', async () => {
  const buyer = await openPhone({ as: '林小满' })
  await buyer.open('pages/userModule/housekeeping/jzIndex')
  await buyer.tap('擦玻璃')
  await buyer.isAt('pages/userModule/housekeeping/merchantsList')
  await buyer.tap('立即抢购')
  await buyer.isAt('pages/userModule/housekeeping/housekeepingDetails')
  await buyer.tap(/10扇以内/)
  await buyer.tap('预约')
  await buyer.isAt('pages/userModule/housekeeping/placeOrder')
  await buyer.sees('桂姐月嫂')
  await buyer.tap('预约并支付')
  await buyer.sees('请选择服务时间')
  await buyer.tap('上门时间')
  await buyer.tap('下一步')
  await buyer.tap('确认')
  await buyer.tap('预约并支付')
  await buyer.sees('请阅读并确认用户协议')
  await buyer.tap('本人知晓并同意')
  await card(buyer, '桂姐月嫂').getByText('桂姐月嫂').tap()
  await buyer.top.locator('.lm-bar').getByText('¥198.00').waitFor()
  await card(buyer, '放心家政').getByText('放心家政').tap()
  await buyer.tap('预约并支付')
  await buyer.sees('下单成功')
  // Whoever closes this finds the same order again, and pays one cleaner.
  const booked = serviceOrders.length
  await buyer.tap('关闭')
  await buyer.misses('下单成功')
  await buyer.tap('预约并支付')
  await buyer.sees('下单成功')
  expect(serviceOrders).toHaveLength(booked)
  // One that was cancelled meanwhile can't be paid, and makes room for another.
  await buyer.tap('关闭')
  await buyer.misses('下单成功')
  serviceOrders.at(-1)!.status = 0
  await buyer.tap('预约并支付')
  await buyer.tap('立即支付')
  await buyer.tap('微信')
  await buyer.sees('微信小程序')
  await buyer.tap('支付')
  await buyer.isAt('pages/publicPage/successpay')
  const { id, ...placed } = serviceOrders.at(-1)!
  expect(placed).toMatchObject({ status: 2, merchant_id: 29, price: '180.00', specs_name: '10扇以内' })

  const firm = await openPhone({ as: '秦巧云' })
  await firm.open('pages/userModule/housekeeping/serverOrder')
  await card(firm, '擦玻璃').getByText('去服务').tap()
  await firm.sees('是否确认去服务')
  await firm.tap('是')
  await card(firm, '擦玻璃').getByText('服务中').waitFor()
  await card(firm, '擦玻璃').getByText('确认完成').tap()
  await firm.tap('是')
  await card(firm, '擦玻璃').getByText('待用户确认').waitFor()

  await buyer.relaunch(orders)
  await card(buyer, '擦玻璃').getByText('待确认').tap()
  await card(buyer, '擦玻璃').getByText('去评价').tap()
  await buyer.isAt('pages/userModule/housekeeping/evaluation')
  await buyer.tap('收费合理')
  await buyer.type('评价内容', '玻璃亮得像没有')
  await buyer.tap('提交评价')
  await buyer.isAt(orders)
  await card(buyer, '擦玻璃').getByText('已评价').waitFor()
  expect(order(id).status).toBe(6)
  await buyer.relaunch('pages/userModule/housekeeping/housekeepingDetails', { goodId: 104 })
  await buyer.tap('用户评价')
  await buyer.sees('玻璃亮得像没有')
})

test('the money is asked back with a reason, and the firm grants it once the day is over', async () => {
  const buyer = await openPhone({ as: '林小满' })
  await buyer.open(orders)
  await card(buyer, '油烟机拆洗').getByText('申请退款').tap()
  await buyer.isAt('pages/userModule/housekeeping/cancelOrder')
  await buyer.tap('提交')
  await buyer.sees('请填写取消原因')
  await buyer.type('取消原因', '那天不在家')
  await buyer.tap('提交')
  await buyer.isAt(orders)
  await card(buyer, '油烟机拆洗').getByText('退款中').waitFor()

  const { create_time } = order(74002)
  order(74002).create_time = timeP(Date.now() / 1000)
  const firm = await openPhone({ as: '秦巧云' })
  await firm.open('pages/userModule/housekeeping/serverOrder')
  await firm.page.getByRole('tab', { name: '退款申请' }).tap()
  const grant = async () => {
    await card(firm, '油烟机拆洗').getByText('退款申请').tap()
    await firm.sees('同意退款')
    await firm.tap('确定')
  }
  await grant()
  await firm.sees('当日交易订单无法退款!')
  order(74002).create_time = create_time
  await grant()
  await card(firm, '油烟机拆洗').getByText('已退款').waitFor()
  expect(order(74002).status).toBe(8)
})

test.each([
  ['林小满', orders, '取消订单', '/api/Nhome/cancelOrder', '擦玻璃', '已取消'],
  ['林小满', orders, '待确认', '/api/Nhome/userEndOrder', '空调清洗', '去评价'],
  ['秦巧云', 'pages/userModule/housekeeping/serverOrder', '去服务', '/api/Nhome/merchantToOrder', '油烟机', '服务中'],
] as const)(
  '%s on %s: %s is asked for once and shows, though its answer gets lost',
  async (as, page, deed, path, service, state) => {
    const phone = await openPhone({ as })
    await phone.open(page)
    setFault({ path, drop: true })
    await card(phone, service).getByText(deed).tap()
    if (deed === '去服务') await phone.tap('是')
    await card(phone, service).getByText(state).waitFor()
    expect(receivedRequests.filter((call) => call.path === path)).toHaveLength(1)
    phone.errors.length = 0
  },
)
