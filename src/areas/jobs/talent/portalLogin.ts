import { storage } from '@/common/storage'
import { $emit, back, backTo, onShow, parseUrl, replaceUrl } from '@/runtime'
import { getPageStack } from '@/runtime/browserHistory'
import { returnAfterLogin, openPortalLoginPage } from '@/runtime/login'
import { discardHiddenPages } from '@/runtime/navigation'
import { isSafeRedirect } from '@/runtime/safeLinks'

declare module '@/common/storage' {
  interface Stored {
    /**
     * The account used for the last successful login to the talent portal. Unlike `talent_user_account`, it isn't
     * deleted if a login fails or if the user logs out.
     */
    lastTalentAccount: string
  }
}

/**
 * Opens the talent portal's login page whenever the current page is shown to a user who isn't logged in to the portal.
 * Closes the current page if the user returns from the login page without logging in.
 */
export function requireTalentPortalLogin() {
  let hasOpenedLoginPage = false
  onShow(() => {
    // Check this whenever the page is shown, because opening the home tab logs the user out of the portal.
    const isLoggedIn = Boolean(storage.get('talent_token'))
    if (isLoggedIn) {
      hasOpenedLoginPage = false
      return undefined
    }
    if (hasOpenedLoginPage) return back()
    hasOpenedLoginPage = true
    return openPortalLoginPage()
  })
}

/** Returns whether the previous login to the portal used a different account. */
function isOtherThanPreviousAccount(account: string) {
  const previousAccount = storage.get('lastTalentAccount')
  return previousAccount !== undefined && previousAccount !== account
}

/**
 * Saves the token after a login to the talent portal, and opens the page that required the login. Returns false if no
 * page required it, so that the caller can open another page.
 */
export async function saveTalentTokenAndGoBack(token: string, account: string) {
  const trimmedAccount = account.trim()
  const isOtherAccount = isOtherThanPreviousAccount(trimmedAccount)
  storage.set('lastTalentAccount', trimmedAccount)
  // The hidden pages may contain the previous user's input.
  if (isOtherAccount) discardHiddenPages()
  storage.set('talent_token', token)
  $emit('portalSignedIn', undefined)

  // The login page's URL contains the URL of the page that required the login. Other pages may be open above the login
  // page, because users can also log in after setting a new password.
  const openPages = getPageStack().map(([, url]) => parseUrl(url))
  const loginPage = openPages.findLast(({ path }) => path.endsWith('talent/signIn/signIn'))
  const returnUrl = loginPage?.query.url
  if (!returnUrl) return false

  // If the page is still open, go back to it. `returnAfterLogin` also continues the action that required the login.
  // Don't continue the previous user's action, because the app would run it for the new account.
  const hasReturned = await (isOtherAccount ? backTo(returnUrl) : returnAfterLogin(returnUrl))
  if (hasReturned) return true
  // The URL may come from a link outside the app, so check it before opening it.
  if (!isSafeRedirect(returnUrl)) return false
  return replaceUrl(returnUrl)
}
