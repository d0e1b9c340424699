import { flushPromises, mount } from '@vue/test-utils'
import Vant from 'vant'
import { beforeEach, expect, test, vi } from 'vitest'
import { push } from '@/runtime'
import { store } from '@/store'
import AmountKeypad from './AmountKeypad.vue'
import balancePay from './balancePay.vue'
import paywrap from './paywrap.vue'

vi.mock('@/actions/pay', () => ({ $pay: {} }))
vi.mock('@/runtime', async (original) => ({ ...(await original<object>()), push: vi.fn() }))

beforeEach(() => {
  vi.clearAllMocks()
  store.login = true
  store.$patch({ userInfo: { id: 1, balance: '', pay_password: 1 } })
})

const pay = vi.fn<(type: number, password?: string) => Promise<boolean>>(async () => false)

async function open(isBalance: boolean, onDoPayType: (type: number, password?: string) => unknown = pay) {
  // Whoever opens it again finds the rows there.
  const props = { isBalance, money: '12.5', payShow: true, 'onUpdate:payShow': () => {}, onDoPayType }
  const view = mount(paywrap, { props, global: { plugins: [Vant] } })
  const tap = async (text: string) => {
    const target = view.findAll('button, a').find((one) => one.text() === text || one.attributes('aria-label') === text)
    await target!.trigger('click')
    await flushPromises()
  }
  const cells = () => view.findAll('.six .on').length
  return {
    view,
    tap,
    cells,
    type: async (keys: string) => [...keys].reduce((done, key) => done.then(() => tap(key)), Promise.resolve()),
  }
}

test('without the balance there is WeChat alone; its row takes one tap until the payment is over', async () => {
  const { view, tap } = await open(false)
  expect(view.findAll('.lm-row').map((row) => row.text())).toEqual(['微信'])
  let end: (over: boolean) => void = () => {}
  pay.mockImplementation(() => new Promise((resolve) => (end = resolve)))
  await tap('微信')
  await tap('微信')
  expect(pay.mock.calls).toEqual([[1]])
  end(false)
  await flushPromises()
  expect(view.emitted('update:payShow')).toBeUndefined()
  await tap('微信')
  end(true)
  await flushPromises()
  expect(pay).toHaveBeenCalledTimes(2)
  expect(view.emitted('update:payShow')).toEqual([[false]])
})

test('what is submitted is what the cells show', async () => {
  const { view, tap, type, cells } = await open(true)
  await tap('余额¥0')
  expect(view.emitted('update:payShow')).toEqual([[false]])
  await tap('删除')
  await type('120')
  expect(cells()).toBe(3)
  await tap('删除')
  await type('3456')
  expect(pay.mock.calls).toEqual([[4, '123456']])

  // The pad has gone with its digits; what is begun and left is forgotten as well.
  await tap('余额¥0')
  expect(cells()).toBe(0)
  await type('999')
  await view.findAll('[aria-label="关闭"]').at(-1)!.trigger('click')
  await tap('余额¥0')
  await type('000000')
  expect(pay.mock.lastCall).toEqual([4, '000000'])
})

test('where the pad stays, the next password is typed right after a wrong one', async () => {
  pay.mockReset().mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  const { view, tap, type, cells } = await open(true)
  await view.setProps({ keepPadOpen: true })
  await tap('余额¥0')
  await type('111111')
  expect(cells()).toBe(0)
  await type('123456')
  expect(pay.mock.calls).toEqual([
    [4, '111111'],
    [4, '123456'],
  ])
  await flushPromises()
  expect(view.getComponent(balancePay).props('pay_pasd')).toBe(false)
})

test('who has no payment password is led to setting one', async () => {
  store.userInfo.pay_password = 0
  const { view, tap } = await open(true)
  await tap('余额¥0')
  expect(push).toHaveBeenCalledWith('pages/my/set/paypasd/paypasd')
  expect(view.find('.six').exists()).toBe(false)
})

test('what the page refuses is refused before the password is typed', async () => {
  const ready = vi.fn(async () => false)
  const { view, tap } = await open(true, Object.assign(vi.fn(), { canPay: ready }))
  await tap('余额¥0')
  expect(ready).toHaveBeenCalledWith(4)
  expect(view.find('.six').exists()).toBe(false)
})

test('the key that confirms an amount takes one tap until what it asked for is over', async () => {
  let end = () => {}
  const onConfirm = vi.fn(() => new Promise<void>((resolve) => (end = resolve)))
  const key = mount(AmountKeypad, { props: { modelValue: '5', onConfirm } }).get('.confirm')
  await key.trigger('click')
  await key.trigger('click')
  expect(onConfirm).toHaveBeenCalledTimes(1)
  end()
  await flushPromises()
  await key.trigger('click')
  expect(onConfirm).toHaveBeenCalledTimes(2)
})
