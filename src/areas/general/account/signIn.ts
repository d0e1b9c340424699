import { $getMerchant } from '@/actions/user'
import { api, withErrorToast } from '@/api'
import { toast } from '@/common/feedback'
import { backTo, parseUrl, replaceUrl, createPageCheck, switchTab } from '@/runtime'
import { getPageStack } from '@/runtime/browserHistory'
import { returnAfterLogin } from '@/runtime/login'
import { isSafeRedirect } from '@/runtime/safeLinks'
import { store } from '@/store'

interface Credentials {
  mobile: string
  password: string
  openid?: string
}

export interface SignInOptions {
  /** URL of the page to open after the login. By default, the user returns to the page that required the login. */
  targetUrl?: string
  /**
   * Returns whether the user is still on the login page. Pass this if the page has sent another request before the
   * login, because the user may have left the page during that request.
   */
  isStillHere?: () => boolean
}

/** How long the user can read the success message before the next page opens, in ms. */
const readingTime = 1000

/**
 * Returns the URL of the page that required the login, and the URL of the first login page above it. More login pages
 * may be open above that one, for registering or for resetting the password.
 */
function getLoginAndReturnUrls() {
  const openUrls = getPageStack().map(([, url]) => url)
  const isLoginUrl = (url: string) => parseUrl(url).path.startsWith('pages/login/')
  const indexBeforeLogin = openUrls.findLastIndex((url) => !isLoginUrl(url))
  const urlBeforeLogin = openUrls[indexBeforeLogin]
  const firstLoginUrl = openUrls[indexBeforeLogin + 1] ?? ''
  // The URL of the login page contains the page to return to. All other login pages return to the page below them.
  const { path, query } = parseUrl(firstLoginUrl)
  const returnUrl = path === 'pages/login/login' ? query.url : urlBeforeLogin
  return { firstLoginUrl, returnUrl: returnUrl ?? '' }
}

/**
 * Signs the user in, leaves the login page and opens `targetUrl`. By default, opens the page that required the login,
 * or the profile tab if there is none. If the login fails, shows an error message and returns false.
 */
export async function signIn(
  credentials: Credentials,
  { targetUrl = '', isStillHere = createPageCheck() }: SignInOptions = {},
) {
  const reply = await withErrorToast(api.user.login({ ...credentials }), { loading: true })
  if (!reply) return false
  const { data, msg } = reply
  if (!data?.token) {
    toast('登录失败，请稍后再试')
    return false
  }
  const isDifferentUser = store.loginIn({
    ...data,
    user_info: { ...data.user_info, isWholesale: data.isWholesale ? 1 : 0 },
  })
  void $getMerchant()
  toast(msg)
  await new Promise((resolve) => setTimeout(resolve, readingTime))
  // Don't return to a page of the previous user. Its URL may contain their data.
  if (isDifferentUser) return switchTab('pages/tabBar/my/my')
  if (!isStillHere()) return true

  const { firstLoginUrl, returnUrl } = targetUrl ? { firstLoginUrl: '', returnUrl: targetUrl } : getLoginAndReturnUrls()
  // Go back to the page if it's still open. Its URL needs no safety check, because the app has opened it before.
  if (await returnAfterLogin(returnUrl)) return true
  if (returnUrl && isSafeRedirect(returnUrl)) {
    // Close all login pages except the first, then replace the first one with the page to return to.
    if (firstLoginUrl) await backTo(firstLoginUrl)
    if (await replaceUrl(returnUrl)) return true
  }
  return switchTab('pages/tabBar/my/my')
}
