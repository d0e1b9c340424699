import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { storage } from '@/common/storage'
import { knowPayer } from './payer'

test("the code with which WeChat's browser comes back names the payer, once", async () => {
  const exchange = vi
    .spyOn(api.payment, 'getPayOpenid')
    .mockResolvedValue({ code: 1, msg: '', data: { openid: 'payer' } })
  history.replaceState(null, '', '/?from=chat&code=c1&state=#/pages/doorDupplyChain/kesto?orderNo=5')
  await knowPayer()
  expect([exchange.mock.calls.length, storage.get('openid')]).toEqual([0, undefined])

  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 MicroMessenger/8.0')
  await knowPayer()
  await knowPayer()
  expect(exchange.mock.calls).toEqual([[{ code: 'c1' }]])
  expect(storage.get('openid')).toBe('payer')
  expect(location.href).toMatch(/\/\?from=chat#\/pages\/doorDupplyChain\/kesto\?orderNo=5$/)
})
