import { api, withErrorToast } from '@/api'
import { settings } from '@/common/settings'
import { storage } from '@/common/storage'
import {
  redirectToWeChatAuth,
  isWeChatBrowser,
  isWeChatAuthDone,
  markWeChatAuthDone,
  consumeWeChatAuthCode,
} from '@/platform/weChatBrowser'
import { openPortalLoginPage } from '@/runtime/login'
import type { PageTarget } from '../openOrRefetchPage'

/** An account that pays in place of the signed-in user. It has its own login and its own bills. */
export interface Payer {
  /** Returns a value that identifies the account, or a falsy value if nobody is logged in. */
  id: () => unknown
  openLogin: () => unknown
  /** Name of the status page in messages to the user, such as "账单" (bills). */
  statusPageName: string
  /** Page where the payer can check whether a payment has succeeded. */
  statusPage: PageTarget
}

/** Creates the payer for users of the talent portal, who pay merchants from their talent portal wallet. */
export const createTalentPayer = (): Payer => ({
  id() {
    const token = storage.get('talent_token')
    if (!token) return undefined
    // Prefer the account name, because the token changes with each login. The app must recognize the payer after a new
    // login, to warn about unconfirmed payments.
    return storage.get('lastTalentAccount') ?? token
  },
  openLogin: openPortalLoginPage,
  statusPageName: '账单',
  statusPage: 'pages/userModule/talent/consume/mybill',
})

/** The request that exchanges WeChat's code for the payer's `openid`. Undefined until WeChat has sent a code. */
let openIdRequest: Promise<void> | undefined

async function loadAndStoreOpenId(authCode: string) {
  const reply = await withErrorToast(api.payment.getPayOpenid({ code: authCode }))
  if (!reply || !reply.data?.openid) return
  storage.set('openid', reply.data.openid)
  markWeChatAuthDone()
}

/**
 * Gets the user's `openid` from WeChat, which payments in WeChat's built-in browser require. Does nothing in other
 * browsers. Pages must call this function as soon as they open, because it may redirect the browser to WeChat and back.
 */
export async function identifyPayer() {
  if (openIdRequest || !isWeChatBrowser()) return
  const authCode = consumeWeChatAuthCode()
  if (!authCode) {
    // On iPhones, the browser history still contains the page from before the redirect. Don't redirect again if the
    // user goes back to that page. Otherwise, the user could never go back any further.
    const isPayerKnown = isWeChatAuthDone() && storage.get('openid')
    // Without an official WeChat account, the operator can't identify the user, so the page only shows the order.
    if (!isPayerKnown && settings.officialAccountId) redirectToWeChatAuth(settings.officialAccountId)
    return
  }
  openIdRequest = loadAndStoreOpenId(authCode)
  await openIdRequest
}

/**
 * Returns the payer's `openid`. Waits for the server if `identifyPayer` has only just asked for it. If there is no
 * `openid`, for example because the request has failed, opens WeChat's authorisation page again. The page then closes,
 * so the returned text is empty.
 */
export async function waitForOpenId() {
  await openIdRequest
  const openId = storage.get('openid')
  if (openId) return openId
  openIdRequest = undefined
  await identifyPayer()
  return ''
}
