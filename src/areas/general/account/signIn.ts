import { api, withErrorToast } from '@/api'
import { toast } from '@/common/feedback'
import { $getMerchant } from '@/actions/user'
import { backTo, parseUrl, replaceUrl, createPageCheck, switchTab } from '@/runtime'
import { isSafeRedirect } from '@/runtime/safeLinks'
import { returnAfterLogin } from '@/runtime/login'
import { getPageStack } from '@/runtime/stack'
import { store } from '@/store'

interface Credentials {
  mobile: string
  password: string
  openid?: string
}

export interface SignInOptions {
  /** URL of the page to open after the login. By default, the user returns to the page that required the login. */
  to?: string
  /** Returns whether the user is still on the login page. Pass this if the page has already waited for a request. */
  isStillHere?: () => boolean
}

const messageDuration = 1000

/**
 * Returns the URL of the first login page that the user opened, and the URL of the page that required the login. The
 * user may have opened several login pages since, to register or to reset the password.
 */
function getLoginAndReturnUrls() {
  const openUrls = getPageStack().map(([, url]) => url)
  const isLoginUrl = (url: string) => parseUrl(url).path.startsWith('pages/login/')
  const firstLoginIndex = openUrls.findLastIndex((url) => !isLoginUrl(url)) + 1
  const firstLoginUrl = openUrls[firstLoginIndex] ?? ''
  const previousUrl = openUrls[firstLoginIndex - 1]
  // The URL of the login page contains the page to return to. The URL of the registration page doesn't.
  const { path, query } = parseUrl(firstLoginUrl)
  const returnUrl = path === 'pages/login/login' ? query.url : previousUrl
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
    toast('登录失败，请稍后再试')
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

  const { firstLoginUrl, returnUrl } = to ? { firstLoginUrl: '', returnUrl: to } : getLoginAndReturnUrls()
  // If the page to return to is still open, go back to it. Its URL is safe, because the app has already opened it.
  if (await returnAfterLogin(returnUrl)) return true
  if (returnUrl && isSafeRedirect(returnUrl)) {
    // Go back to the first login page and replace it.
    if (firstLoginUrl) await backTo(firstLoginUrl)
    if (await replaceUrl(returnUrl)) return true
  }
  return switchTab('pages/tabBar/my/my')
}
