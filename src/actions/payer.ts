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

/** Who pays, where that isn't the app's own user: somebody with a login and a bill of his own. */
export interface Payer {
  /** Tells him from others; nothing while he isn't signed in. */
  id: () => unknown
  signIn: () => unknown
  /** Where he sees what he has paid, in a word, and that page. */
  statusPageName: string
  statusPage: PageTarget
}

/** The user of the talent portal, who pays a shop from his wallet there. */
export const createTalentPayer = (): Payer => ({
  // Each login has a new token, but whoever may have paid already is to be asked after the next one, too.
  id: () => storage.get('talent_token') && (storage.get('talent_user_account') ?? storage.get('talent_token')),
  signIn: openPortalLoginPage,
  statusPageName: '账单',
  statusPage: 'pages/userModule/talent/consume/mybill',
})

let known = false

/**
 * In WeChat's own browser, finds out who is going to pay. A page that can be paid there calls it when it opens, since
 * the browser leaves for WeChat and comes back; elsewhere it does nothing.
 */
export async function identifyPayer() {
  if (known || !isWeChatBrowser()) return
  const code = takeWeChatAuthCode()
  if (!code) {
    // On an iPhone the page that has asked lies below the one with the answer, and going back there would lead round.
    const isKnown = isWeChatAuthDone() && storage.get('openid')
    // Without an official account the page still shows its order.
    if (!isKnown && settings.officialAccountId) redirectToWeChatAuth(settings.officialAccountId)
    return
  }
  known = true
  const reply = await withErrorToast(api.payment.getPayOpenid({ code }))
  if (!reply || !reply.data?.openid) return
  storage.set('openid', reply.data.openid)
  markWeChatAuthDone()
}
