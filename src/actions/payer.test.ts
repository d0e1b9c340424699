/*
 * Walks through the return from WeChat's authorization page: `comeBack` sets the address with a
 * code, and `identifyPayer` exchanges the code for an `openid` if the address also repeats the
 * expected `state`. `isIdentified` lasts as long as the module, so the steps share one test and
 * their order matters.
 */
import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { storage } from '@/common/storage'
import { redirectToWeChatAuth, takeWeChatAuthCode } from '@/platform/weChatBrowser'
import { identifyPayer } from './payer'

/** What WeChat is to say again in its answer. */
function question() {
  // Replaces `location` for a moment, so that the redirect only records its address. The `state`
  // is read from there.
  const replace = vi.fn<(address: string) => void>()
  vi.stubGlobal('location', { href: location.href, replace })
  redirectToWeChatAuth('wx1')
  vi.unstubAllGlobals()
  return /&state=(\w+)#/.exec(replace.mock.calls[0]![0])![1]
}

test("the code with which WeChat's browser comes back names the payer, once; one that somebody wrote into a link doesn't", async () => {
  const exchange = vi
    .spyOn(api.payment, 'getPayOpenid')
    .mockResolvedValue({ code: 1, msg: '', data: { openid: 'payer' } })
  const comeBack = (answer: string) =>
    history.replaceState(null, '', `/?from=chat&${answer}#/pages/doorDupplyChain/kesto?orderNo=5`)
  // The browser isn't WeChat's yet, so even a matching `state` leads to no exchange.
  comeBack(`code=c1&state=${question()}`)
  await identifyPayer()
  expect([exchange.mock.calls.length, storage.get('openid')]).toEqual([0, undefined])

  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 MicroMessenger/8.0')
  // None of these repeats the expected `state`. `question` then starts a new round, so the next
  // code also arrives while an answer is awaited.
  for (const strange of ['code=theirs', 'code=theirs&state=', 'code=theirs&state=1', 'code=']) {
    comeBack(strange)
    await identifyPayer()
    question()
  }
  // The code and `state` are gone from the address, but the page's own `from=chat` stays.
  expect(location.search).toBe('?from=chat')
  comeBack(`code=c2&state=${question()}`)
  await identifyPayer()
  await identifyPayer()
  expect(exchange.mock.calls).toEqual([[{ code: 'c2' }]])
  expect(storage.get('openid')).toBe('payer')
  expect(location.href).toMatch(/\/\?from=chat#\/pages\/doorDupplyChain\/kesto\?orderNo=5$/)
  // Nobody is asked any more, so nothing is an answer.
  comeBack('code=theirs&state=')
  // Calls `takeWeChatAuthCode` directly, since `identifyPayer` would return early once
  // `isIdentified` is true.
  expect(takeWeChatAuthCode()).toBeUndefined()
})
