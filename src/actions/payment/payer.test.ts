/*
 * Follows one payer through the return from WeChat, with the server's `openid` exchange mocked.
 * The steps share the address bar, `storage` and the pending request in `payer.ts`, so their order
 * matters.
 */
import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { storage } from '@/common/storage'
import { redirectToWeChatAuth, consumeWeChatAuthCode } from '@/platform/weChatBrowser'
import { identifyPayer, waitForOpenId } from './payer'

/** Starts the redirect to WeChat and returns the `state` that WeChat must send back. */
function startWeChatAuth() {
  const replace = vi.fn<(address: string) => void>()
  // `replace` is a mock, so the redirect doesn't leave the test page, and its address can be read
  // below.
  vi.stubGlobal('location', { href: location.href, replace })
  redirectToWeChatAuth('wx1')
  vi.unstubAllGlobals()
  return /&state=(\w+)#/.exec(replace.mock.calls[0]![0])![1]
}

test('identifies the payer by the code from WeChat, but ignores codes from forged links', async () => {
  const exchange = vi
    .spyOn(api.payment, 'getPayOpenid')
    .mockResolvedValue({ code: 1, msg: '', data: { openid: 'payer' } })
  const returnFromWeChat = (query: string) =>
    history.replaceState(null, '', `/?from=chat&${query}#/pages/doorDupplyChain/kesto?orderNo=5`)
  returnFromWeChat(`code=c1&state=${startWeChatAuth()}`)
  await identifyPayer()
  // Outside WeChat's browser, `identifyPayer` returns before it reads the code, so nothing is sent
  // or stored.
  expect([exchange.mock.calls.length, storage.get('openid')]).toEqual([0, undefined])

  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 MicroMessenger/8.0')
  for (const forgedQuery of ['code=theirs', 'code=theirs&state=', 'code=theirs&state=1', 'code=']) {
    returnFromWeChat(forgedQuery)
    await identifyPayer()
    startWeChatAuth()
  }
  expect(location.search).toBe('?from=chat')
  returnFromWeChat(`code=c2&state=${startWeChatAuth()}`)
  // Not awaited, but `openIdRequest` is set before the first `await` inside, so `waitForOpenId`
  // finds the request still running.
  void identifyPayer()
  // A quick payment waits until the server has identified the payer.
  expect(await waitForOpenId()).toBe('payer')
  // Returns at once because `openIdRequest` is set, so `c2` is exchanged only once.
  await identifyPayer()
  expect(exchange.mock.calls).toEqual([[{ code: 'c2' }]])
  expect(location.href).toMatch(/\/\?from=chat#\/pages\/doorDupplyChain\/kesto\?orderNo=5$/)
  // The payer is known, so the app expects no more codes.
  returnFromWeChat('code=theirs&state=')
  expect(consumeWeChatAuthCode()).toBeUndefined()
})
