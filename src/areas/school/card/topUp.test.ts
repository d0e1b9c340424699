/*
 * Checks the validation of top-up amounts and the options that the top-up handler passes to
 * `createPayHandler`. That function is mocked, so no payment starts: `createTopUp` takes the
 * options from the mock's last call and runs their callbacks directly. The card systems are the
 * real ones, chosen by school id and Bashu flag, while each test that reserves a top-up sets the
 * reply of `DLdoPay` itself.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createPayHandler } from '@/actions/payment/createPayHandler'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import { getSchoolCardSystem, type CampusCard } from './cardSystems'
import { createCardTopUpHandler, findTopUpAmountError } from './topUp'

vi.mock('@/actions/payment/createPayHandler', () => ({ createPayHandler: vi.fn() }))
vi.mock('@/common/feedback', async (original) => ({ ...(await original<object>()), toast: vi.fn() }))
// Without this, the reservation made for school 2359 would still be counted in the rows after it,
// which expect no calls.
beforeEach(() => void vi.clearAllMocks())

// The check reads the text, not the number: '1.0' is refused although it equals 1, while '0'
// passes the digit check and fails the minimum.
test.each([
  ['1', ''],
  [1000, ''],
  ['', '请选择充值金额'],
  ['0', '充值金额必须大于1元'],
  ['1.0', '充值金额必须为整数'],
  ['12a', '充值金额必须为整数'],
])('checks the top-up amount %o: %s', (amount, error) => {
  expect(findTopUpAmountError(amount)).toBe(error)
})

/** Returns the payment options and the order for a top-up. Pass null as `cardFields` for a card that isn't loaded. */
function createTopUp(
  schoolId: number,
  usesBashu: boolean,
  pay_type: number,
  cardFields: Partial<CampusCard> | null = {},
) {
  // The user has logged in to a card of another school in the meantime. The top-up must ignore that school.
  storage.set('merchant_id', 7)
  // The typed account and `topUpAccount` differ, so that a test can tell `land_acc` from `acc_no`.
  const card = {
    name: '小雨',
    topUpAccount: 'acc',
    // Allows a top-up at any hour, so the result doesn't depend on when the tests run.
    findTopUpError: () => '',
    login: { schoolId, schoolCode: '101', account: 'typed', password: '' },
    system: getSchoolCardSystem(schoolId, usesBashu),
    ...cardFields,
  }
  createCardTopUpHandler(() => ({
    card: cardFields ? (card as CampusCard) : undefined,
    school: { merchant_name: '小学', pay_type },
    money: 50,
    setReserving: () => {},
  }))
  const options = vi.mocked(createPayHandler).mock.lastCall![0]
  // Despite the cast, `order` is a string when the top-up is refused.
  return { ...options, order: options.order(1) as object, isPaidInApp: (options.weChatInApp as () => boolean)() }
}

const cardSystemPayment = '/api/Pay/SchoolWx_DoPay'
const platformPayment = '/api/index/doPay'
// School 2329 keeps its own system although the Bashu flag is set. School 12 has none, so the flag
// decides, and Bashu requires the mini program even with `pay_type` 1. A row contains `pay_url`
// exactly when it expects the mini program.
test.each([
  [2356, false, 1, { school_type: 1, fueling_id: 2356, land_acc: 'typed', acc_no: 'acc' }],
  [2359, false, 2, { school_type: 2, pay_url: cardSystemPayment }],
  [2329, true, 1, { school_type: 3 }],
  [2313, false, 2, { school_type: 4, pay_url: cardSystemPayment }],
  [12, true, 1, { order_type: 4, school_code: 'acc', pay_url: platformPayment }],
  [12, false, 1, { order_type: 4, shop_id: 12, school_sc_code: '101', school_code: 'acc' }],
  [12, false, 2, { order_type: 4, pay_url: platformPayment }],
])('orders a top-up for school %i (Bashu: %s, pay_type: %i) with %o', async (schoolId, usesBashu, pay_type, fields) => {
  const reservation = vi.spyOn(api.school, 'DLdoPay').mockResolvedValue({ code: 1, msg: '', data: null })
  const { order, isPaidInApp, reserve } = createTopUp(schoolId, usesBashu, pay_type)
  expect(order).toMatchObject({ ...fields, pay_mode: 'pay_url' in fields ? 'wx' : 'app', money: 50 })
  expect(isPaidInApp).toBe(!('pay_url' in fields))
  await reserve!(order)
  expect(reservation).toHaveBeenCalledTimes(schoolId === 2359 ? 1 : 0)
})

test('refuses to top up a missing or blocked card, or without a reservation from the card system', async () => {
  expect(createTopUp(2313, false, 1, null).order).toBe('学生信息有误')
  const blockedCard = { findTopUpError: () => '账户挂失无法充值' }
  expect(createTopUp(2313, false, 1, blockedCard).order).toBe('账户挂失无法充值')

  const { reserve, order } = createTopUp(2359, false, 1)
  const reservation = vi
    .spyOn(api.school, 'DLdoPay')
    .mockResolvedValue({ code: 1, msg: '', data: { data: { recId: 9 } } })
  expect(await reserve!(order)).toEqual({ recid: 9 })
  expect(reservation).toHaveBeenCalledWith({ fueling_id: 2359, use_type: 1, price: 50, idcard: 'acc' })
  // A refused reservation returns undefined, and the server's message stays the last toast.
  reservation.mockResolvedValue({ code: 0, msg: '系统维护', data: null })
  expect(await reserve!(order)).toBeUndefined()
  expect(toast).toHaveBeenLastCalledWith('系统维护')
})
