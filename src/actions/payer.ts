import { api, withErrorToast } from '@/api'
import { settings } from '@/common/settings'
import { storage } from '@/common/storage'
import {
  redirectToWeChatAuth,
  isWeChatBrowser,
  isWeChatAuthDone,
  markWeChatAuthDone,
  takeWeChatAuthCode,
} from '@/platform/weChatBrowser'
import { openPortalLoginPage } from '@/runtime/login'
import type { PageTarget } from './openOrRefetchPage'

/** An account that pays instead of the app's own user. It has a separate login and separate bills. */
export interface Payer {
  /** Returns a value that identifies the account, or a falsy value if nobody is logged in. */
  id: () => unknown
  openLogin: () => unknown
  /** What the status page shows, such as "账单" (bills). Messages to the user contain this word. */
  statusPageName: string
  /** Page where the payer can check whether a payment was successful. */
  statusPage: PageTarget
}

/** Creates the payer for users of the talent portal, who pay merchants from their wallet there. */
export const createTalentPayer = (): Payer => ({
  id() {
    const token = storage.get('talent_token')
    if (!token) return undefined
    // Prefer the account to the token, which changes with each login. Otherwise the app couldn't warn users about an
    // unconfirmed payment once they have logged in again.
    return storage.get('talent_user_account') ?? token
  },
  openLogin: openPortalLoginPage,
  statusPageName: '账单',
  statusPage: 'pages/userModule/talent/consume/mybill',
})

let isIdentified = false

/**
 * Finds out the `openid` of the user in WeChat's built-in browser, which payments there require. Does nothing in other
 * browsers. Pages must call this function as soon as they open, because it may redirect the browser to WeChat and back.
 */
export async function identifyPayer() {
  if (isIdentified || !isWeChatBrowser()) return
  const authCode = takeWeChatAuthCode()
  if (!authCode) {
    // On iPhones, the page from before the redirect stays in the browser history. If the user goes back to that page,
    // the payer is already known, and another redirect would send the user around in circles.
    const isPayerKnown = isWeChatAuthDone() && storage.get('openid')
    // Without an official account there is no way to identify the user. The page still shows the order.
    if (!isPayerKnown && settings.officialAccountId) redirectToWeChatAuth(settings.officialAccountId)
    return
  }
  isIdentified = true
  const reply = await withErrorToast(api.payment.getPayOpenid({ code: authCode }))
  if (!reply || !reply.data?.openid) return
  storage.set('openid', reply.data.openid)
  markWeChatAuthDone()
}
