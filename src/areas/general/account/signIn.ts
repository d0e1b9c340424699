import { api, withErrorToast } from '@/api'
import { toast } from '@/common/feedback'
import { $getMerchant } from '@/actions/user'
import { backTo, parseUrl, replaceUrl, createPageCheck, switchTab } from '@/runtime'
import { isSafeRedirect } from '@/runtime/safeLinks'
import { returnAfterLogin } from '@/runtime/login'
import { getHistoryEntries } from '@/runtime/stack'
import { store } from '@/store'

interface Credentials {
  mobile: string
  password: string
  openid?: string
}

export interface SignInOptions {
  /** URL of the page to open after the login. By default, the user returns to the page that required the login. */
  to?: string
  /** Tells whether the user is still on the login page. Pass it if that page has already waited for other requests. */
  isStillHere?: () => boolean
}

const messageDuration = 1000

/**
 * Returns the URL of the first login page that the user opened, and the URL of the page that required the login. The
 * user may have opened several login pages since, to register or to reset the password.
 */
function getLoginOrigin() {
  const urls = getHistoryEntries().map(([, url]) => url)
  const indexBeforeLogin = urls.findLastIndex((url) => !parseUrl(url).path.startsWith('pages/login/'))
  const firstLoginUrl = urls[indexBeforeLogin + 1] ?? ''
  const { path, query } = parseUrl(firstLoginUrl)
  const returnUrl = path === 'pages/login/login' ? query.url : urls[indexBeforeLogin]
  return { firstLoginUrl, returnUrl: returnUrl ?? '' }
}

/**
 * Signs the user in, then opens the page `to`, the page that required the login, or else the profile tab. If the login
 * fails, shows the error message, stays on the login page and returns false.
 */
export async function signIn(
  credentials: Credentials,
  { to = '', isStillHere = createPageCheck() }: SignInOptions = {},
) {
  const reply = await withErrorToast(api.user.login({ ...credentials }), { loading: true })
  if (!reply) return false
  const { data, msg } = reply
  if (!data?.token) {
    toast('没有登录成功，请稍后再试')
    return false
  }
  const isDifferentUser = store.loginIn({
    ...data,
    user_info: { ...data.user_info, isWholesale: data.isWholesale ? 1 : 0 },
  })
  void $getMerchant()
  toast(msg)
  await new Promise((resolve) => setTimeout(resolve, messageDuration))
  // Don't return to a page of the previous user. Its URL may contain their data.
  if (isDifferentUser) return switchTab('pages/tabBar/my/my')
  if (!isStillHere()) return true

  const { firstLoginUrl, returnUrl } = to ? { firstLoginUrl: '', returnUrl: to } : getLoginOrigin()
  // If the page is still open below the login pages, go back to it. Its URL needs no check, since the app opened the page.
  if (await returnAfterLogin(returnUrl)) return true
  if (returnUrl && isSafeRedirect(returnUrl)) {
    // Close all login pages but the first, and replace that one.
    if (firstLoginUrl) await backTo(firstLoginUrl)
    if (await replaceUrl(returnUrl)) return true
  }
  return switchTab('pages/tabBar/my/my')
}
