/*
 * Checks the limits of each payment method in the composable alone, then pays through the test
 * server to see that an order can't be paid twice.
 */
import { expect, test, vi } from 'vitest'
import { store } from '@/store'
import { callApi, logIn } from '../../../../server/testing'
import { useBeefOrderActions } from './useBeefOrderActions'

/**
 * `vi.mock` is moved above the imports, so its factory can only use a mock that is hoisted as
 * well. Answering false closes each dialog without a purchase.
 */
const confirm = vi.hoisted(() => vi.fn<(question: { content: string }) => Promise<boolean>>().mockResolvedValue(false))
vi.mock('@/common/feedback', async (actual) => ({ ...(await actual<object>()), showConfirm: confirm }))

const [weChat, balance] = [1, 4] as const

test.each([
  [weChat, '4999.99', undefined],
  [weChat, '5000.00', '订单限额,请购买卡。'],
  [balance, '6000', undefined],
  [balance, '6000.01', '余额不足,请购买卡。'],
])('with payment type %i and a balance of 6000 yuan, an order for %s yuan shows: %s', async (type, price, message) => {
  // Forgets the calls of the previous case, otherwise `lastCall` could still hold its message.
  confirm.mockClear()
  store.userInfo = { balance: '6000.00' }
  const order = { id: 1, order_price: price, status: 1 }
  const { openPaymentSheet, pay } = useBeefOrderActions({ getOrders: () => [order], reload: () => {} })
  openPaymentSheet(order)
  // A balance equal to the price is enough. One cent more is refused with a dialog.
  expect([await pay.canPay(type), confirm.mock.lastCall?.[0].content]).toEqual([!message, message])
})

test.each([
  ['the balance', '/api/NewBornPay/CZ_doPay', { type: 4, password: '123456' }, 880101],
  ['the mini program', '/standin/pay', { type: '1' }, 880102],
])('accepts only one payment for a beef order with %s', async (_method, path, fields, orderid) => {
  const token = await logIn('13800000001')
  const pay = () => callApi(path, { ...fields, orderid, niu_ka: 1 }, token)
  expect((await pay()).msg).toBe('支付成功')
  expect((await callApi('/api/niu/orderDetail', { id: orderid }, token)).data.status).toBe(2)
  // The first payment has set the status to 2, so the same request is now turned down.
  expect((await pay()).msg).toBe('订单不用付款')
})
