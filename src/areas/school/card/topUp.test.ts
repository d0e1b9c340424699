import { beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { createPayHandler } from '@/actions/createPayHandler'
import { toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import { amountFault, payTopUp } from './topUp'
import { systemOf, type PupilCard } from './systems'

vi.mock('@/actions/createPayHandler', () => ({ createPayHandler: vi.fn() }))
vi.mock('@/common/feedback', async (original) => ({ ...(await original<object>()), toast: vi.fn() }))
beforeEach(() => void vi.clearAllMocks())

test.each([
  ['1', ''],
  [1000, ''],
  ['', '请选择充值金额'],
  ['0', '充值金额必须大于1元'],
  ['1.0', '充值金额必须为整数'],
  ['12a', '充值金额必须为整数'],
])('an amount of %o: %s', (typed, fault) => {
  expect(amountFault(typed)).toBe(fault)
})

/** What a school's card is paid with, and whether in the app. */
function planFor(school: number, bashu: boolean, pay_type: number, known: Partial<PupilCard> | null = {}) {
  // What is signed in elsewhere meanwhile doesn't count.
  storage.set('merchant_id', 7)
  const login = { school, code: '101', account: 'typed', password: '' }
  const card = { name: '小雨', account: 'acc', closed: () => '', login, system: systemOf(school, bashu), ...known }
  const record = { merchant_name: '小学', pay_type }
  payTopUp(() => ({ card: known ? (card as PupilCard) : undefined, school: record, money: 50, reserving: () => {} }))
  const plan = vi.mocked(createPayHandler).mock.lastCall![0]
  return { ...plan, order: plan.order(1), inApp: (plan.weChatInApp as () => boolean)() }
}

const cards = '/api/Pay/SchoolWx_DoPay'
const platform = '/api/index/doPay'
test.each([
  [2356, false, 1, { school_type: 1, fueling_id: 2356, land_acc: 'typed', acc_no: 'acc' }],
  [2359, false, 2, { school_type: 2, pay_url: cards }],
  [2329, true, 1, { school_type: 3 }],
  [2313, false, 2, { school_type: 4, pay_url: cards }],
  [12, true, 1, { order_type: 4, school_code: 'acc', pay_url: platform }],
  [12, false, 1, { order_type: 4, shop_id: 12, school_sc_code: '101', school_code: 'acc' }],
  [12, false, 2, { order_type: 4, pay_url: platform }],
])('school %i, flag %s, way %i: %o', async (school, bashu, way, fields) => {
  const reservation = vi.spyOn(api.school, 'DLdoPay').mockResolvedValue({ code: 1, msg: '', data: null })
  const { order, inApp, reserve } = planFor(school, bashu, way)
  expect(order).toMatchObject({ ...fields, pay_mode: 'pay_url' in fields ? 'wx' : 'app', money: 50 })
  expect(inApp).toBe(!('pay_url' in fields))
  await reserve!(order!)
  expect(reservation).toHaveBeenCalledTimes(school === 2359 ? 1 : 0)
})

test('nothing is paid for a card that is unknown or closed, or without a reservation', async () => {
  expect(planFor(2313, false, 1, null).order).toBeUndefined()
  expect(toast).toHaveBeenLastCalledWith('学生信息有误')
  expect(planFor(2313, false, 1, { closed: () => '账户挂失无法充值' }).order).toBeUndefined()
  expect(toast).toHaveBeenLastCalledWith('账户挂失无法充值')

  const { reserve, order } = planFor(2359, false, 1)
  const ask = vi.spyOn(api.school, 'DLdoPay').mockResolvedValue({ code: 1, msg: '', data: { data: { recId: 9 } } })
  expect(await reserve!(order!)).toEqual({ recid: 9 })
  expect(ask).toHaveBeenCalledWith({ fueling_id: 2359, use_type: 1, price: 50, idcard: 'acc' })
  ask.mockResolvedValue({ code: 0, msg: '系统维护', data: null })
  expect(await reserve!(order!)).toBeUndefined()
  expect(toast).toHaveBeenLastCalledWith('系统维护')
})
