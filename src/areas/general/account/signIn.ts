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

const readingTime = 1000

/**
 * Where he wanted to go when the first of the login pages opened: he may have gone through several, to register or for a
 * new password. `first` is the address of that page.
 */
function origin() {
  const pages = getHistoryEntries().map(([, url]) => url)
  const at = pages.findLastIndex((url) => !parseUrl(url).path.startsWith('pages/login/'))
  const first = pages[at + 1] ?? ''
  const { path, query } = parseUrl(first)
  return { first, url: (path === 'pages/login/login' ? query.url : pages[at]) ?? '' }
}

/**
 * Signs in and leads to `to`, or back to where the login was needed, or to the mine tab. A refusal is shown and the page
 * stays. Gives back whether he is signed in.
 */
export async function signIn(credentials: Credentials, { to = '', here = createPageCheck() } = {}) {
  const reply = await withErrorToast(api.user.login({ ...credentials }), { loading: true })
  if (!reply) return false
  const { data, msg } = reply
  if (!data?.token) {
    toast('没有登录成功，请稍后再试')
    return false
  }
  const isAnother = store.loginIn({ ...data, user_info: { ...data.user_info, isWholesale: data.isWholesale ? 1 : 0 } })
  void $getMerchant()
  toast(msg)
  await new Promise((resolve) => setTimeout(resolve, readingTime))
  // Addresses, too, may hold what the one before was about to do.
  if (isAnother) return switchTab('pages/tabBar/my/my')
  // Whoever has left the page in the meantime is not sent anywhere.
  if (!here()) return true
  const { first, url } = to ? { first: '', url: to } : origin()
  // A page that waits below was opened by the app, and has what he typed.
  if (await returnAfterLogin(url)) return true
  if (url && isSafeRedirect(url)) {
    if (first) await backTo(first)
    if (await replaceUrl(url)) return true
  }
  return switchTab('pages/tabBar/my/my')
}
