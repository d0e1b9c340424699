/*
 * Mounts the payment sheet and the amount keypad, taps their buttons as a user would, and checks
 * which payments start and when the sheet closes. The sheet gets its payment handler as a prop, so
 * a test can decide whether and when a payment ends. The store and the mocks are shared, so the
 * user's data and the recorded calls are reset before each test.
 */
import { flushPromises, mount } from '@vue/test-utils'
import Vant from 'vant'
import { beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import type { PayHandler } from '@/actions/payment/createPayHandler'
import { toastIfNoneSince } from '@/common/feedback'
import { push } from '@/runtime'
import { store } from '@/store'
import AmountKeypad from './AmountKeypad.vue'
import balancePay from './balancePay.vue'
import paywrap from './paywrap.vue'

vi.mock('@/actions/payment/pay', () => ({ $pay: {} }))
vi.mock('@/common/feedback', async (original) => ({ ...(await original<object>()), toastIfNoneSince: vi.fn() }))
vi.mock('@/runtime', async (original) => ({ ...(await original<object>()), push: vi.fn() }))

beforeEach(() => {
  // This forgets the recorded calls but keeps implementations, so one that a test sets with
  // `mockImplementation` also applies to later tests until it is replaced or reset.
  vi.clearAllMocks()
  store.login = true
  store.$patch({ userInfo: { id: 1, balance: '', pay_password: 1 } })
})

const pay = vi.fn<(...params: Parameters<PayHandler>) => Promise<boolean>>(async () => false)
/**
 * Reduces each call to the payment type and the password. The default `{}` covers calls without a
 * second argument.
 */
const getPayments = () => pay.mock.calls.map(([type, { password } = {}]) => [type, password])

async function openPaymentSheet(
  isBalance: boolean,
  onDoPayType: InstanceType<typeof paywrap>['$props']['onDoPayType'] = pay,
) {
  // The test never hides the rows, so that it can tap them again after the sheet has closed.
  const props = { isBalance, money: '12.5', payShow: true, 'onUpdate:payShow': () => {}, onDoPayType }
  const sheet = mount(paywrap, { props, global: { plugins: [Vant] } })
  const tap = async (text: string) => {
    const target = sheet
      .findAll('button, a')
      .find((element) => element.text() === text || element.attributes('aria-label') === text)
    // If no element matches, `target` is undefined and the test fails here.
    await target!.trigger('click')
    await flushPromises()
  }
  const typeDigits = async (digits: string) => {
    for (const digit of digits) await tap(digit)
  }
  const countFilledCells = () => sheet.findAll('.six .on').length
  return { sheet, tap, typeDigits, countFilledCells }
}

test('offers only WeChat without the balance, and ignores further taps until the payment has ended', async () => {
  const { sheet, tap } = await openPaymentSheet(false)
  expect(sheet.findAll('.lm-row').map((row) => row.text())).toEqual(['微信'])
  // Holds the resolver of the latest payment, so that the test can keep a payment pending while it
  // taps again.
  let endPayment: (isPaid: boolean) => void = () => {}
  pay.mockImplementation(() => new Promise((resolve) => (endPayment = resolve)))
  await tap('微信')
  await tap('微信')
  expect(getPayments()).toEqual([[1, undefined]])
  endPayment(false)
  await flushPromises()
  // An unpaid result must leave the sheet open and its rows usable for another attempt.
  expect(sheet.emitted('update:payShow')).toBeUndefined()
  await tap('微信')
  endPayment(true)
  await flushPromises()
  expect(pay).toHaveBeenCalledTimes(2)
  expect(sheet.emitted('update:payShow')).toEqual([[false]])
})

test('submits exactly the digits that the keypad shows as entered', async () => {
  const { sheet, tap, typeDigits, countFilledCells } = await openPaymentSheet(true)
  await tap('余额¥0')
  expect(sheet.emitted('update:payShow')).toEqual([[false]])
  // Deleting from an empty keypad must change nothing. Afterwards, 120 becomes 12, and 3456
  // completes 123456, whose sixth digit submits the payment.
  await tap('删除')
  await typeDigits('120')
  expect(countFilledCells()).toBe(3)
  await tap('删除')
  await typeDigits('3456')
  expect(getPayments()).toEqual([[4, '123456']])

  // The keypad forgets its digits after a payment, and also if the user closes it before the last digit.
  await tap('余额¥0')
  expect(countFilledCells()).toBe(0)
  await typeDigits('999')
  // Several elements can have this label. `tap` would choose the first one, but the keypad's
  // button is the last.
  await sheet.findAll('[aria-label="关闭"]').at(-1)!.trigger('click')
  await tap('余额¥0')
  // If the digits 999 were still stored, the payment would start with 999000. The zeros also show
  // that the password stays a string.
  await typeDigits('000000')
  expect(getPayments().at(-1)).toEqual([4, '000000'])
})

test('lets the user correct a wrong password at once if the keypad stays open', async () => {
  // The first password is refused and the second accepted. The reset comes first, because an
  // earlier test has replaced the implementation.
  pay.mockReset().mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  const { sheet, tap, typeDigits, countFilledCells } = await openPaymentSheet(true)
  await sheet.setProps({ keepKeypadOpen: true })
  await tap('余额¥0')
  await typeDigits('111111')
  // The cells must be empty again without another tap on the balance row, or the next digits would
  // be added to the wrong password.
  expect(countFilledCells()).toBe(0)
  await typeDigits('123456')
  expect(getPayments()).toEqual([
    [4, '111111'],
    [4, '123456'],
  ])
  await flushPromises()
  expect(sheet.getComponent(balancePay).props('pay_pasd')).toBe(false)
})

test('opens the page for setting a payment password if the user has none', async () => {
  store.userInfo.pay_password = 0
  const { sheet, tap } = await openPaymentSheet(true)
  await tap('余额¥0')
  expect(push).toHaveBeenCalledWith('pages/my/set/paypasd/paypasd')
  expect(sheet.find('.six').exists()).toBe(false)
})

test('does not ask for the password if the page refuses the payment', async () => {
  const canPay = vi.fn(async () => false)
  // `canPay` is a property of the handler function itself. The sheet calls it with the payment
  // type before it shows the password cells.
  const { sheet, tap } = await openPaymentSheet(true, Object.assign(vi.fn(), { canPay }))
  await tap('余额¥0')
  expect(canPay).toHaveBeenCalledWith(4)
  expect(sheet.find('.six').exists()).toBe(false)
})

test('shows no message about a changed order if the payment itself has marked the order as paid', async () => {
  const orderFingerprint = ref('unpaid order')
  const markOrderAsPaid = async () => {
    // The snapshot changes while the payment is running, just as it would if the order had been
    // changed elsewhere.
    orderFingerprint.value = 'nothing'
    return true
  }
  const getPaymentSnapshot = () => ({ orderFingerprint: orderFingerprint.value, amountInCents: 1250 })
  const { sheet, tap } = await openPaymentSheet(false, Object.assign(markOrderAsPaid, { getPaymentSnapshot }))
  // Closing and reopening the sheet through its prop emits no event, so the payment accounts for
  // the single event below.
  for (const payShow of [false, true]) await sheet.setProps({ payShow })
  await tap('微信')
  expect(sheet.emitted('update:payShow')).toEqual([[false]])
  expect(toastIfNoneSince).not.toHaveBeenCalled()
})

test('ignores further taps on the confirm key of the amount keypad until its handler has finished', async () => {
  let finishHandler = () => {}
  // The keypad stays locked until the promise returned by the handler resolves, not just until the
  // handler has been called.
  const onConfirm = vi.fn(() => new Promise<void>((resolve) => (finishHandler = resolve)))
  const confirmKey = mount(AmountKeypad, { props: { modelValue: '5', onConfirm } }).get('.confirm')
  await confirmKey.trigger('click')
  await confirmKey.trigger('click')
  expect(onConfirm).toHaveBeenCalledTimes(1)
  finishHandler()
  await flushPromises()
  await confirmKey.trigger('click')
  expect(onConfirm).toHaveBeenCalledTimes(2)
})
