import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { toast } from '@/common/feedback'
import { $emit } from '@/runtime/events'
import { startReports, stopReports } from './duty'
import { errandOrder, feeQuery, missingIn, type Errand } from './errand'
import { canAskRefund, customerSteps, isForShop, isRunning, riderStep, stageOf } from './flow'
import { packagingFee } from './packaging'
import { goodsNames, readTakeaway, type TakeawayRecord } from './record'
import { useErrandFee } from './useErrandFee'

const { getMoney, loop, position } = vi.hoisted(() => ({ getMoney: vi.fn(), loop: vi.fn(), position: vi.fn() }))
vi.mock('@/api', async (original) => ({ ...(await original<object>()), api: { leg_work: { getMoney, loop } } }))
vi.mock('@/platform/location', () => ({ getCoordinates: position }))
vi.mock('@/common/feedback', () => ({ toast: vi.fn() }))
beforeEach(() => vi.clearAllMocks())

const [meal, errand] = [10, 11]

// What the customer reads in his list and on the order's page, with all that he can do; what the rider reads and can do;
// who else sees it.
test.each([
  [meal, 1, 0, '待支付 cancel pay', '', '', 'nobody'],
  [meal, 2, 1, '未接单 refund', '等待骑手接单 退款', '未接单 grab', 'shop rider'],
  [meal, 2, 2, '待取货', '商家制作中 退款', '制作中', 'shop rider'],
  [meal, 2, 3, '待取货', '骑手取货中 退款', '待取货 fetch', 'shop rider'],
  [meal, 2, 4, '配送中', '骑手配送中 退款', '配送中 deliver', 'shop rider'],
  [meal, 4, 5, '已完成 rate', '已完成 退款', '已完成', 'shop rider'],
  [meal, 5, 5, '已完成', '已完成 退款', '已完成', 'shop rider'],
  [meal, 6, 2, '退款中', '退款申请中', '制作中', 'shop'],
  [meal, 8, 2, '已退款', '退款成功', '制作中', 'shop'],
  [meal, 7, 1, '', '', '未接单 grab', 'nobody'],
  [errand, 2, 1, '未接单 refund', '等待骑手接单', '未接单 grab', 'shop rider'],
  [errand, 2, 2, '待取货', '骑手取货中', '待取货 fetch', 'shop rider'],
  [errand, 2, 3, '待取货', '骑手取货中', '', 'shop rider'],
  [errand, 2, 4, '配送中', '骑手配送中', '配送中 deliver', 'shop rider'],
  [errand, 4, 5, '已完成 rate', '已完成', '已完成', 'shop rider'],
])('order_type %d, status %d, step %d', (order_type, status, takefood_status, inList, inDetail, forRider, others) => {
  const order = readTakeaway({ order_type, status, takefood_status })
  const words = (...all: (string | false | undefined)[]) => all.filter(Boolean).join(' ')
  expect([
    words(stageOf(order, 'list'), ...customerSteps(order)),
    words(stageOf(order, 'detail'), canAskRefund(order) && '退款'),
    words(stageOf(order, 'rider'), riderStep(order)),
    words(isForShop(order) && 'shop', isRunning(order) && 'rider') || 'nobody',
  ]).toEqual([inList, inDetail, forRider, others])
})

test('errands know their address by themselves, meals as the server looked it up', () => {
  const [own, found] = [{ address: '槐树街' }, { address: '人民路' }]
  const record: TakeawayRecord = {
    order_type: errand,
    school_data: JSON.stringify({
      to: { address: '春风超市|人民路1号' },
      goods: { weight: 8, send_time: '2026-12-23 9:00' },
    }),
    address_data: JSON.stringify(own),
    user_address: found,
  }
  expect(readTakeaway(record, true)).toMatchObject({
    from: { name: '春风超市', address: '人民路1号' },
    to: own,
    wanted: '2026-12-23 9:00',
    weight: '8',
  })
  expect(readTakeaway(record).to).toEqual(found)
  expect(readTakeaway({ ...record, user_address: null }).to).toEqual(own)
  expect(readTakeaway({ ...record, order_type: meal, school_data: '' }, true).to).toEqual(found)
  const nameOnly = JSON.stringify({ to: { address: '春风超市' } })
  expect(readTakeaway({ ...record, school_data: nameOnly }).from).toEqual({ name: '春风超市', address: '' })
  expect(readTakeaway({ ...record, school_data: '{' }).from).toEqual({ name: '', address: '' })

  const orderDetails = [{ good_data: { good_name: '豆浆' } }, { good_data: null }, { good_data: { good_name: '油条' } }]
  expect(goodsNames(readTakeaway({ orderDetails }))).toBe('豆浆,油条')
})

test.each([
  ['0.00', 0],
  ['0', 6],
  ['0.0', 6],
  ['1.50', 6],
  [undefined, 6],
])('a shop whose packaging is %j takes ¥%d for three things', (setting, fee) => {
  const line = { cents: 100, norm_id: 0, norm_name: '' }
  expect(
    packagingFee(setting, [
      { ...line, num: 2 },
      { ...line, num: 1 },
    ]),
  ).toBe(fee)
})

const whole: Errand = {
  remark: '买米',
  wishes: [],
  address: { id: 1 },
  place: { name: '春风超市', address: '人民路1号', latitude: 29.5, longitude: 106.5 },
  time: '2026-12-23 09:00',
  weight: 20,
}

test('an errand is sent with its texts joined', () => {
  expect(errandOrder(whole, '9.00')).toMatchObject({
    takefood_address: '春风超市|人民路1号',
    takefood_weight: 20,
    remarks: '买米,',
    address_id: 1,
    money: '9.00',
  })
  expect(errandOrder({ ...whole, wishes: ['联系我', '需要小票'] }, 9).remarks).toBe('买米,联系我,需要小票')
})

test.each<[Partial<Errand>, string | undefined, boolean]>([
  [{}, undefined, true],
  [{ remark: '' }, '请填写备注', true],
  [{ time: '' }, '请选择配送时间', true],
  [{ remark: '', address: undefined }, '请选择收获地址', false],
  [{ place: undefined, time: '' }, '请选择配送时间', false],
  [{ remark: '', address: undefined, place: undefined, time: '', weight: '' }, '请选择商品重量', false],
])('of an errand without %j the last gap is named', (gap, missing, priced) => {
  expect(missingIn({ ...whole, ...gap })).toBe(missing)
  expect(Boolean(feeQuery({ ...whole, ...gap }))).toBe(priced)
})

test('the fee is that of the latest errand, and none while that is being asked', async () => {
  const answers: ((yuan: string) => void)[] = []
  getMoney.mockImplementation(
    () => new Promise((done) => answers.push((data) => done({ code: data ? 1 : 0, msg: '太远了', data }))),
  )
  const form = reactive<Errand>({ ...whole, weight: '' })
  const fee = effectScope().run(() => useErrandFee(form))!
  for (const weight of [6, 7]) {
    form.weight = weight
    await flushPromises()
  }
  answers[1]!('7.00')
  answers[0]!('6.00')
  await flushPromises()
  expect(fee.yuan).toBe('7.00')

  // The same address, moved on the map.
  form.address = { id: 1 }
  await flushPromises()
  expect(fee.yuan).toBe('')
  answers[2]!('')
  await flushPromises()
  expect([fee.yuan, vi.mocked(toast).mock.calls]).toEqual(['', [['太远了']]])
})

test('a rider on duty tells where he is every five minutes, once, until he or his login ends it', async () => {
  vi.useFakeTimers()
  position.mockResolvedValue({ latitude: 29.5, longitude: 106.5 })
  const pass = () => vi.advanceTimersByTimeAsync(300_000)
  startReports()
  startReports()
  expect(loop).not.toHaveBeenCalled()
  await pass()
  expect(loop.mock.calls).toEqual([[{ lat: 29.5, lng: 106.5 }]])
  stopReports()
  await pass()
  startReports()
  $emit('userChanged', undefined)
  await pass()
  expect(loop).toHaveBeenCalledOnce()
  vi.useRealTimers()
})
