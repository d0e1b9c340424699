/*
 * Checks what `$pay` hands to WeChat and which page follows. `setMockResult` decides how the
 * simulated phone answers, and `getMockCalls` gives back what the phone received. `replace` and
 * `replaceUrl` share the mock `opened`, so its last call is the page on which the user ends up,
 * whichever of the two opened it. The mini program tests take the sent path apart again to show
 * that the order survives the query.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setMockResult, getMockCalls } from '@/platform/mockPhone'
import { parseUrl } from '@/runtime/pageUrl'
import { $pay } from './pay'
import { storage } from '@/common/storage'
import { store } from '@/store'

/**
 * Vitest runs `vi.mock` before the imports, so the mock must be hoisted too.
 */
const opened = vi.hoisted(() => vi.fn(async () => true))
vi.mock('@/runtime', async (original) => ({ ...(await original<object>()), replace: opened, replaceUrl: opened }))
beforeEach(() => void opened.mockReset())

// Type 12 keeps `order_id: 88` for the rating, type 1 drops it.
test.each([
  ['a paid code can be rated', [12, undefined, 88], ['pages/publicPage/successpay', { type: 12, order_id: 88 }]],
  ['other kinds cannot', [1, undefined, 88], ['pages/publicPage/successpay', { type: 1, order_id: undefined }]],
  ['the page names its own result', [12, '/pages/my/order/order', 88], ['/pages/my/order/order']],
] as const)('%s', async (_, [type, result, order], page) => {
  setMockResult('weChatPay', { paid: true })
  // `wxpay` picks the fields by name, so `extra` is lost, and turns the text '17' into the number
  // 17.
  const prepared = { timestamp: '17', extra: 1 }
  await $pay.wxpay(prepared, type, result, order)
  expect(opened.mock.lastCall).toEqual(page)
  expect(getMockCalls('weChatPay').at(-1)).toMatchObject({ timestamp: 17 })
  expect(getMockCalls('weChatPay').at(-1)).not.toHaveProperty('extra')
})

test('who cancels stays where he was', async () => {
  setMockResult('weChatPay', { paid: false })
  await $pay.wxpay({})
  expect(opened).not.toHaveBeenCalled()
})

test('the mini program reads the whole order back', async () => {
  storage.set('token_mobile', 'mine')
  store.login = true
  setMockResult('miniProgram', 'paid')
  // An empty array is truthy and becomes '[]'. The empty `spu` skips `JSON.stringify`, which would
  // make it '""', and `none` is left out.
  const order = { goods: [], spu: '', third_address: { name: '李&王' }, remark: 'a=b&c', none: undefined }
  await $pay.appletPay(order)
  const { path } = getMockCalls('miniProgram').at(-1) as { path: string }
  expect(parseUrl(path)).toEqual({
    path: 'pages/pay/pay',
    query: { goods: '[]', spu: '', third_address: '{"name":"李&王"}', remark: 'a=b&c', token: 'mine' },
  })
  expect(order).not.toHaveProperty('token')
})

test('a mini program that does not decode the values can still parse the cart', async () => {
  setMockResult('miniProgram', 'paid')
  // Each character that `encodeReserved` replaces appears here. Splitting at '&' and '=' without
  // decoding therefore still yields whole values, but `label` stays encoded, so the plain check
  // compares only `name`.
  const goods = [{ name: '蜂蜜 "大瓶"', label: '50%&A+B=C?#' }]
  await $pay.appletPay({ goods, merchant_id: 11 })
  const { path } = getMockCalls('miniProgram').at(-1) as { path: string }
  const [, search] = path.split(/[?#]/)
  const plainQuery = Object.fromEntries(search!.split('&').map((pair) => pair.split('='))) as Record<string, string>
  expect(JSON.parse(plainQuery.goods!)).toMatchObject([{ name: '蜂蜜 "大瓶"' }])
  expect(plainQuery.merchant_id).toBe('11')
  expect(JSON.parse(parseUrl(path).query.goods!)).toEqual(goods)
})
