/*
 * Mounts the real withdrawal form and taps its buttons, while the bank fee and the income rows are
 * tested by calling their functions directly. `renderForm` puts a user into the shared store, then
 * mounts and fills in the form for one of the `walletKinds`. Requests and toasts are mocked, so
 * the tests read the outcome from the first toast, the `doCash` calls or the amount field.
 */
import { flushPromises, mount } from '@vue/test-utils'
import Vant from 'vant'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { store } from '@/store'
import { getBankWithdrawalFee, toIncomeRow } from './accountLog'
import { walletKinds } from './walletKinds'
import WithdrawalForm from './WithdrawalForm.vue'

/**
 * Vitest moves `vi.mock` above the imports, so its factory can only use a mock that is hoisted
 * too. Success and error messages share this mock.
 */
const toast = vi.hoisted(() => vi.fn())
vi.mock('@/common/feedback', async (original) => ({ ...(await original<object>()), toast, toastSuccess: toast }))

type WalletName = keyof typeof walletKinds

async function renderForm(walletName: WalletName, wx_name = '老周', input: object = {}) {
  store.$patch({ merchantKnown: true, userInfo: { id: 102, mobile: '13800000002', wx_name } })
  const props = { kind: walletKinds[walletName], isMerchants: '1', balance: '256.80', modelValue: true }
  // The stub keeps teleported content inside `form`, where `findAll` can reach it.
  const form = mount(WithdrawalForm, { props, global: { plugins: [Vant], stubs: { teleport: true } } })
  const getInput = (label: string) =>
    form
      .findAll('label')
      .find((row) => row.text().startsWith(label))!
      .get('input')
  // `input` overrides these valid defaults by label, so a case only names the fields it changes.
  for (const [label, text] of Object.entries({ 真实姓名: '周德海', 验证码: '123456', '¥': '2', ...input })) {
    await getInput(label).setValue(text)
  }
  const tapButton = (text: string) =>
    form
      .findAll('button')
      .find((button) => button.text() === text)!
      .trigger('click')
  const getAmount = () => (getInput('¥').element as HTMLInputElement).value
  return { form, tapButton, getAmount }
}

const doCash = vi.spyOn(api.merchant, 'doCash')
beforeEach(() => {
  // Otherwise `toast.mock.calls[0]` could be a message from an earlier test.
  vi.clearAllMocks()
  vi.spyOn(api.merchant, 'getRate').mockResolvedValue({ code: 0, msg: '', data: 0.006 })
  doCash.mockResolvedValue({ code: 1, msg: '', data: null })
})

describe('withdrawals to WeChat', () => {
  // The rows with several empty fields fix the order of the checks: name, amount, code. Limits are
  // tested from both sides: 1.99 fails and 2 passes, 300 passes and 300.01 fails. The old wallet
  // has no `maxAmount`, so 9000 passes.
  test.each<[wallet: WalletName, wx_name: string, input: object, message: string]>([
    ['app', '', {}, '点击修改前往用户个人中心绑定提现微信'],
    ['old', '', {}, '点击修改前往用户个人中心绑定提现微信'],
    ['web', '', {}, '提现成功'],
    ['app', '老周', { 真实姓名: '', '¥': '', 验证码: '' }, '请输入提现真实姓名'],
    ['app', '老周', { '¥': '', 验证码: '' }, '请输入大于2元的提现金额'],
    ['app', '老周', { '¥': '1.99' }, '请输入大于2元的提现金额'],
    ['app', '老周', { 验证码: '' }, '请输入验证码'],
    ['app', '老周', { '¥': '2' }, '提现成功'],
    ['app', '老周', { '¥': '300' }, '提现成功'],
    ['app', '老周', { '¥': '300.01' }, '单笔提现金额不可超过300元'],
    ['web', '老周', { '¥': '20000' }, '提现成功'],
    ['web', '老周', { '¥': '20000.5' }, '单笔提现金额不可超过2万元'],
    ['old', '老周', { '¥': '9000' }, '提现成功'],
  ])('validates the input (%s wallet, WeChat name "%s", %o): %s', async (walletName, wx_name, input, message) => {
    const { tapButton } = await renderForm(walletName, wx_name, input)
    await tapButton('提现')
    await flushPromises()
    expect(toast.mock.calls[0]![0]).toBe(message)
    expect(doCash).toHaveBeenCalledTimes(message === '提现成功' ? 1 : 0)
  })

  test.each<[wallet: WalletName, extraParams: object]>([
    ['app', { isMerchants: '1', type: 1 }],
    ['web', { isMerchants: '1', type: 2, openid: '' }],
    ['old', {}],
  ])('tells the server from which wallet to withdraw (%s wallet)', async (walletName, extraParams) => {
    const { tapButton } = await renderForm(walletName)
    await tapButton('提现')
    await flushPromises()
    const formValues = { money: '2', name: '周德海', code: '123456', mobile: '13800000002' }
    expect(doCash).toHaveBeenCalledExactlyOnceWith({ ...formValues, ...extraParams })
  })

  test('clears the amount if the user chooses the whole balance and it exceeds the limit', async () => {
    const { form, tapButton, getAmount } = await renderForm('app')
    await tapButton('全部提现')
    expect(getAmount()).toBe('256.80')
    // This is one cent above the app wallet's limit of 300, while 256.80 was below it and stayed.
    await form.setProps({ balance: '300.01' })
    await tapButton('全部提现')
    await flushPromises()
    expect(getAmount()).toBe('')
  })
})

// 40000.01 yuan are 4000001 cents. Divided by 4000000 and rounded up, that makes two transfers of
// 1 yuan each.
test.each([
  [0, 0],
  ['0.01', 1],
  ['40000', 1],
  ['40000.01', 2],
  [80000, 2],
])('calculates the bank fee: a withdrawal of ¥%s costs ¥%s', (yuan, fee) => {
  expect(getBankWithdrawalFee(yuan)).toBe(fee)
})

// In the first case, 1010 cents plus a voucher of 20 make 10.30. In the last, `now_money` is null,
// so `order_price` counts.
test.each([
  [
    'the price plus the city voucher’s part',
    { order_type: 12, now_money: 10.1, subsidy: '0.2' },
    ['抵扣券支付', '(含券0.2)', '10.30'],
  ],
  [
    'only the price if there was no city voucher',
    { order_type: '12', now_money: '10.1', subsidy: 0 },
    ['抵扣券支付', undefined, '10.10'],
  ],
  [
    'the payment method as title of other order types',
    { order_type: 7, order_pay_way: '微信支付', now_money: null, order_price: 5 },
    ['微信支付', undefined, '5.00'],
  ],
])('shows income with %s', (_case, record, expectedTexts) => {
  const { title, subtitle, money } = toIncomeRow(record)
  expect([title, subtitle, money]).toEqual(expectedTexts)
})
