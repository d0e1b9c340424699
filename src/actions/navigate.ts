import { api } from '@/api'
import { openMiniProgram } from '@/platform/wechat'
import { parseUrl, pageUrl, push, pushUrl, switchTab } from '@/runtime'
import { confirmLeaveForTab } from '@/runtime/confirmLeaveForTab'
import { openLoginPage, openLoginAndWait } from '@/runtime/login'
import { isSafeRedirect } from '@/runtime/safeLinks'
import { stack } from '@/runtime/stack'
import { isTab, type TabPath } from '@/runtime/window'
import { store } from '@/store'

/**
 * Opens the target of a menu entry, ad, notification or scanned code. A target is the URL of an app page, a WeChat mini
 * program ("mpwx#account#path"), or a website, which opens inside the app.
 */
export function $navTo(target?: string | null, loginNeeded: boolean | 0 | 1 = 0, adId?: number | string) {
  if (adId) void api.user.checkAd({ id: adId })
  if (!target) return
  if (target === '/pages/login/login') {
    // After the login, the user returns to the current page. On a tab, don't tell the login page where to return. It
    // then opens the profile tab.
    const isOnTab = isTab(stack.top?.path ?? '')
    void (isOnTab ? push('pages/login/login') : openLoginPage())
  } else if (loginNeeded && !store.login) {
    void logInAndNavigate(target)
  } else if (target.startsWith('/')) {
    openTabOrPage(target)
  } else if (target.startsWith('mpwx')) {
    const [, account = '', page = ''] = target.split('#')
    void openMiniProgram(account, page)
  } else {
    void pushUrl(pageUrl('pages/publicPage/web', { url: target }))
  }
}

async function logInAndNavigate(target: string) {
  const isLoggedIn = await openLoginAndWait()
  if (isLoggedIn) $navTo(target)
}

function openTabOrPage(url: string) {
  const { path } = parseUrl(url)
  if (isTab(path)) void openTab(path)
  else void pushUrl(url)
}

/** Opens a tab and closes all other pages. Asks for confirmation first if unsent input would be lost. */
async function openTab(path: TabPath) {
  const canLeave = await confirmLeaveForTab()
  if (canLeave) await switchTab(path)
}

/**
 * Whether `$navTo` may open a target from an untrusted source, such as a notification. Some app pages aren't allowed,
 * such as the login page, which would log the user out. Websites and mini programs are always allowed.
 */
export const isSafeNavigationTarget = (target: string) => !target.startsWith('/') || isSafeRedirect(target)
