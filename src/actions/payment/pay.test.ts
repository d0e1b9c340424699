/*
 * Runs the `$pay` methods against a mock phone: `setMockResult` decides how WeChat or the mini
 * program answers, and `getMockCalls` shows what was sent to it. Navigation goes to one shared
 * mock, so the tests can tell which page follows a payment.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/common/storage'
import { setMockResult, getMockCalls } from '@/platform/mockPhone'
import { parseUrl } from '@/runtime/pageUrl'
import { store } from '@/store'
import { $pay } from './pay'

/**
 * `vi.mock` is moved above the imports, so its factory can only use a variable that is hoisted
 * too. The result `true` means that the page has opened; otherwise, `openPageAfterPayment` could
 * continue to the result page.
 */
const openPage = vi.hoisted(() => vi.fn(async () => true))
vi.mock('@/runtime', async (original) => ({ ...(await original<object>()), replace: openPage, replaceUrl: openPage }))
// The tests share this mock, and the cancellation test needs a call list without earlier payments.
beforeEach(() => void openPage.mockReset())

test.each([
  [
    'lets users rate a scan-to-pay order',
    [12, undefined, 88],
    ['pages/publicPage/successpay', { type: 12, order_id: 88 }],
  ],
  [
    'offers no rating for other orders',
    [1, undefined, 88],
    ['pages/publicPage/successpay', { type: 1, order_id: undefined }],
  ],
  ['opens the page that was passed as `next`', [12, '/pages/my/order/order', 88], ['/pages/my/order/order']],
] as const)('%s after the payment', async (_, [orderKind, next, orderId], openedPage) => {
  setMockResult('weChatPay', { paid: true })
  const prepared = { timestamp: '17', extra: 1 }
  await $pay.wxpay(prepared, orderKind, next, orderId)
  expect(openPage.mock.lastCall).toEqual(openedPage)
  expect(getMockCalls('weChatPay').at(-1)).toMatchObject({ timestamp: 17 })
  expect(getMockCalls('weChatPay').at(-1)).not.toHaveProperty('extra')
})

test('stays on the page if the user cancels the payment', async () => {
  setMockResult('weChatPay', { paid: false })
  // An empty order still counts as an order, so the call reaches WeChat instead of ending with the
  // error toast.
  await $pay.wxpay({})
  expect(openPage).not.toHaveBeenCalled()
})

test('passes the complete order and the token to the mini program', async () => {
  storage.set('token_mobile', 'mine')
  store.login = true
  setMockResult('miniProgram', 'paid')
  // Covers each way to write a value: an empty array is truthy and becomes '[]', an empty `spu`
  // stays empty instead of turning into '""', and undefined fields are dropped.
  const order = {
    goods: [],
    single_coupon: [7],
    spu: '',
    third_address: { name: '李&王' },
    remark: 'a=b&c',
    none: undefined,
  }
  await $pay.appletPay(order)
  const { path } = getMockCalls('miniProgram').at(-1) as { path: string }
  expect(parseUrl(path)).toEqual({
    path: 'pages/pay/pay',
    query: {
      goods: '[]',
      single_coupon: '[7]',
      spu: '',
      third_address: '{"name":"李&王"}',
      remark: 'a=b&c',
      token: 'mine',
    },
  })
  expect(order).not.toHaveProperty('token')
})

test('lets the mini program parse the cart without decoding the query', async () => {
  setMockResult('miniProgram', 'paid')
  const goods = [{ name: '蜂蜜 "大瓶"', label: '50%&A+B=C?#' }]
  await $pay.appletPay({ goods, merchant_id: 11 })
  const { path } = getMockCalls('miniProgram').at(-1) as { path: string }
  const [, search] = path.split(/[?#]/)
  // Splitting at '&' and '=' works because those characters are escaped inside values. `label` is
  // left out of the next check, since it still reads '50%25%26A…' here.
  const plainQuery = Object.fromEntries(search!.split('&').map((pair) => pair.split('='))) as Record<string, string>
  expect(JSON.parse(plainQuery.goods!)).toMatchObject([{ name: '蜂蜜 "大瓶"' }])
  expect(plainQuery.merchant_id).toBe('11')
  expect(JSON.parse(parseUrl(path).query.goods!)).toEqual(goods)
})
