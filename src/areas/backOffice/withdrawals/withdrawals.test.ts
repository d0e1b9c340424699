import { flushPromises, mount } from '@vue/test-utils'
import Vant from 'vant'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { store } from '@/store'
import { bankFee, incomeOf } from './amounts'
import { walletKinds } from './kinds'
import WithdrawForm from './WithdrawForm.vue'

const toast = vi.hoisted(() => vi.fn())
vi.mock('@/common/feedback', async (original) => ({ ...(await original<object>()), toast, toastSuccess: toast }))

type Kind = keyof typeof walletKinds

async function draw(kind: Kind, wx_name = '老周', typed: object = {}) {
  store.$patch({ merchantKnown: true, userInfo: { id: 102, mobile: '13800000002', wx_name } })
  const props = { kind: walletKinds[kind], isMerchants: '1', balance: '256.80', modelValue: true }
  const form = mount(WithdrawForm, { props, global: { plugins: [Vant], stubs: { teleport: true } } })
  const field = (label: string) =>
    form
      .findAll('label')
      .find((row) => row.text().startsWith(label))!
      .get('input')
  for (const [label, text] of Object.entries({ 真实姓名: '周德海', 验证码: '123456', '¥': '2', ...typed })) {
    await field(label).setValue(text)
  }
  const tap = (text: string) =>
    form
      .findAll('button')
      .find((one) => one.text() === text)!
      .trigger('click')
  return { form, tap, money: () => (field('¥').element as HTMLInputElement).value }
}

const doCash = vi.spyOn(api.merchant, 'doCash')
beforeEach(() => {
  vi.clearAllMocks()
  vi.spyOn(api.merchant, 'getRate').mockResolvedValue({ code: 0, msg: '', data: 0.006 })
  doCash.mockResolvedValue({ code: 1, msg: '', data: null })
})

describe('what a withdrawal to WeChat needs', () => {
  test.each<[Kind, string, object, string]>([
    ['own', '', {}, '点击修改前往用户个人中心绑定提现微信'],
    ['older', '', {}, '点击修改前往用户个人中心绑定提现微信'],
    ['web', '', {}, '提现成功'],
    ['own', '老周', { 真实姓名: '', '¥': '', 验证码: '' }, '请输入提现真实姓名'],
    ['own', '老周', { '¥': '', 验证码: '' }, '请输入大于2元的提现金额'],
    ['own', '老周', { '¥': '1.99' }, '请输入大于2元的提现金额'],
    ['own', '老周', { 验证码: '' }, '请输入验证码'],
    ['own', '老周', { '¥': '2' }, '提现成功'],
    ['own', '老周', { '¥': '300' }, '提现成功'],
    ['own', '老周', { '¥': '300.01' }, '单笔提现金额不可超过300元'],
    ['web', '老周', { '¥': '20000' }, '提现成功'],
    ['web', '老周', { '¥': '20000.5' }, '单笔提现金额不可超过2万元'],
    ['older', '老周', { '¥': '9000' }, '提现成功'],
  ])('%s wallet, WeChat "%s", %o: %s', async (kind, wx_name, typed, words) => {
    const { tap } = await draw(kind, wx_name, typed)
    await tap('提现')
    await flushPromises()
    expect(toast.mock.calls[0]![0]).toBe(words)
    expect(doCash).toHaveBeenCalledTimes(words === '提现成功' ? 1 : 0)
  })

  test.each<[Kind, object]>([
    ['own', { isMerchants: '1', type: 1 }],
    ['web', { isMerchants: '1', type: 2, openid: '' }],
    ['older', {}],
  ])('the %s wallet says whose money it is', async (kind, more) => {
    const { tap } = await draw(kind)
    await tap('提现')
    await flushPromises()
    const typed = { money: '2', name: '周德海', code: '123456', mobile: '13800000002' }
    expect(doCash).toHaveBeenCalledExactlyOnceWith({ ...typed, ...more })
  })

  test('all of a balance fits the largest amount, or the field is empty again', async () => {
    const { form, tap, money } = await draw('own')
    await tap('全部提现')
    expect(money()).toBe('256.80')
    await form.setProps({ balance: '300.01' })
    await tap('全部提现')
    await flushPromises()
    expect(money()).toBe('')
  })
})

test.each([
  [0, 0],
  ['0.01', 1],
  ['40000', 1],
  ['40000.01', 2],
  [80000, 2],
])('the bank takes for ¥%s ¥%s', (yuan, fee) => {
  expect(bankFee(yuan)).toBe(fee)
})

test.each([
  [
    'a voucher’s part is added in cents',
    { order_type: 12, now_money: 10.1, subsidy: '0.2' },
    ['抵扣券支付', '(含券0.2)', '10.30'],
  ],
  ['no voucher, no part', { order_type: '12', now_money: '10.1', subsidy: 0 }, ['抵扣券支付', undefined, '10.10']],
  [
    'another kind by how it was paid',
    { order_type: 7, order_pay_way: '微信支付', now_money: null, order_price: 5 },
    ['微信支付', undefined, '5.00'],
  ],
])('income: %s', (_, row, told) => {
  const { title, number, money } = incomeOf(row)
  expect([title, number, money]).toEqual(told)
})
