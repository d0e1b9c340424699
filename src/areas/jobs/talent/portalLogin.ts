import { storage } from '@/common/storage'
import { $emit, back, onShow, parseUrl, replaceUrl } from '@/runtime'
import { isSafeRedirect } from '@/runtime/safeLinks'
import { returnAfterLogin, openPortalLoginPage } from '@/runtime/login'
import { getPageStack } from '@/runtime/stack'

/**
 * Makes a page accessible only with a login to the talent portal. Without one, the portal's login page opens as soon as
 * the page is shown. If the user returns without logging in, the page closes.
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
 * Saves the token of a login to the talent portal, and returns to the page that required the login. Returns false if no
 * page required it.
 */
export async function completePortalLogin(token: string) {
  storage.set('talent_token', token)
  $emit('portalSignedIn', undefined)

  // The login page isn't always the current page, because users can also log in after resetting their password.
  const openPages = getPageStack().map(([, url]) => parseUrl(url))
  const loginPage = openPages.findLast(({ path }) => path.endsWith('talent/signIn/signIn'))
  const returnUrl = loginPage?.query.url
  if (!returnUrl) return false

  // If the page that required the login is still open, go back to it, which keeps the user's input. Otherwise open it,
  // but only if its URL is safe, because a link may have provided the URL.
  const hasReturned = await returnAfterLogin(returnUrl)
  return hasReturned || (isSafeRedirect(returnUrl) && (await replaceUrl(returnUrl)))
}
