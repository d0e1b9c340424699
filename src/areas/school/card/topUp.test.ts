import { beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { payFlow } from '@/actions/payFlow'
import { toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import { amountFault, payTopUp } from './topUp'
import type { PupilCard } from './systems'

vi.mock('@/actions/payFlow', () => ({ payFlow: vi.fn() }))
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

const card = { name: '小雨', account: 'acc', closed: () => '' } as unknown as PupilCard
/** What a school's card is paid with, and whether in the app. */
function planFor(merchant_id: number, bashu: number, pay_type: number, known: Partial<PupilCard> | null = {}) {
  storage.set('merchant_id', merchant_id)
  storage.set('bashu', bashu)
  const school = { merchant_name: '小学', pay_type }
  payTopUp(() => ({ card: known ? { ...card, ...known } : undefined, school, money: 50, reserving: () => {} }))
  const plan = vi.mocked(payFlow).mock.lastCall![0]
  return { ...plan, order: plan.order(1), inApp: (plan.weChatInApp as () => boolean)() }
}

const cards = '/api/Pay/SchoolWx_DoPay'
const platform = '/api/index/doPay'
test.each([
  [2356, 0, 1, { school_type: 1, acc_no: 'acc' }],
  [2359, 0, 2, { school_type: 2, pay_url: cards }],
  [2329, 1, 1, { school_type: 3 }],
  [2313, 0, 2, { school_type: 4, pay_url: cards }],
  [12, 1, 1, { order_type: 4, school_code: 'acc', pay_url: platform }],
  [12, 0, 1, { order_type: 4, school_code: 'acc' }],
  [12, 0, 2, { order_type: 4, pay_url: platform }],
])('school %i, flag %i, way %i: %o', (school, bashu, way, fields) => {
  const { order, inApp, reserve } = planFor(school, bashu, way)
  expect(order).toMatchObject({ ...fields, pay_mode: 'pay_url' in fields ? 'wx' : 'app', money: 50 })
  expect(inApp).toBe(!('pay_url' in fields))
  expect(Boolean(reserve)).toBe(school === 2359)
})

test('nothing is paid for a card that is unknown or closed, or without a reservation', async () => {
  expect(planFor(2313, 0, 1, null).order).toBeUndefined()
  expect(toast).toHaveBeenLastCalledWith('学生信息有误')
  expect(planFor(2313, 0, 1, { closed: () => '账户挂失无法充值' }).order).toBeUndefined()
  expect(toast).toHaveBeenLastCalledWith('账户挂失无法充值')

  const { reserve, order } = planFor(2359, 0, 1)
  const ask = vi.spyOn(api.school, 'DLdoPay').mockResolvedValue({ code: 1, msg: '', data: { data: { recId: 9 } } })
  expect(await reserve!(order!)).toEqual({ recid: 9 })
  expect(ask).toHaveBeenCalledWith({ fueling_id: 2359, use_type: 1, price: 50, idcard: 'acc' })
  ask.mockResolvedValue({ code: 0, msg: '系统维护', data: null })
  expect(await reserve!(order!)).toBeUndefined()
  expect(toast).toHaveBeenLastCalledWith('系统维护')
})
