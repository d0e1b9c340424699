import { storage } from '@/common/storage'
import { $emit, back, onShow, parseUrl, replaceUrl } from '@/runtime'
import { isSafeRedirect } from '@/runtime/safeLinks'
import { returnAfterLogin, openPortalLoginPage } from '@/runtime/login'
import { getHistoryEntries } from '@/runtime/stack'

/**
 * Opens the talent portal's login page whenever the current page is shown to a user who isn't logged in to the portal. If
 * the user returns without logging in, the current page closes.
 */
export function requirePortalLoginOnShow() {
  let hasOpenedLoginPage = false
  onShow(() => {
    // The home tab ends the portal login, so the token may be missing even if the user has logged in before.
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

/**
 * Saves the token of a login to the talent portal, and returns to the page that required the login. Returns false if the
 * user opened the login page directly.
 */
export async function completePortalLogin(token: string) {
  storage.set('talent_token', token)
  $emit('portalSignedIn', undefined)

  // The login page may not be the current page, because users who reset their password log in on another page.
  const openPages = getHistoryEntries().map(([, url]) => parseUrl(url))
  const loginPage = openPages.findLast(({ path }) => path.endsWith('talent/signIn/signIn'))
  const returnUrl = loginPage?.query.url
  if (!returnUrl) return false

  // If the page is still open, go back to it, which keeps the user's input. Otherwise open it again, but only if its URL is
  // safe, because the URL may come from a link.
  const hasReturned = await returnAfterLogin(returnUrl)
  return hasReturned || (isSafeRedirect(returnUrl) && (await replaceUrl(returnUrl)))
}
