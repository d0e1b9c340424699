import { api } from '@/api'
import { isTab, type TabPath } from '@/runtime/window'
import { openMiniProgram } from '@/platform/wechat'
import { parseUrl, pageUrl, push, pushUrl, switchTab } from '@/runtime'
import { isSafeRedirect } from '@/runtime/safeLinks'
import { openLoginPage, openLoginAndWait } from '@/runtime/login'
import { confirmLeaveForTab, stack } from '@/runtime/stack'
import { store } from '@/store'

/**
 * Opens the target of a menu entry, ad, notification or scanned code. A target is a page of the app, a WeChat mini
 * program ("mpwx#account#path"), or the URL of a website, which opens inside the app.
 */
export function $navTo(target?: string | null, loginNeeded: boolean | 0 | 1 = 0, adId?: number | string) {
  if (adId) void api.user.checkAd({ id: adId })
  if (!target) return
  if (target === '/pages/login/login') {
    openLoginFromLink()
  } else if (loginNeeded && !store.login) {
    void navigateAfterLogin(target)
  } else if (target.startsWith('/')) {
    openAppPage(target)
  } else if (target.startsWith('mpwx')) {
    const [, account = '', page = ''] = target.split('#')
    void openMiniProgram(account, page)
  } else {
    void pushUrl(pageUrl('pages/publicPage/web', { url: target }))
  }
}

function openLoginFromLink() {
  const isOnTab = isTab(stack.top?.path ?? '')
  // If the login starts on a tab, open the user's profile tab afterwards instead of returning.
  if (isOnTab) void push('pages/login/login')
  else void openLoginPage()
}

async function navigateAfterLogin(target: string) {
  const isLoggedIn = await openLoginAndWait()
  if (isLoggedIn) $navTo(target)
}

function openAppPage(url: string) {
  const { path } = parseUrl(url)
  if (isTab(path)) void openTab(path)
  else void pushUrl(url)
}

/** Opens a tab, which closes all other pages. Asks for confirmation first if unsent input would be lost. */
async function openTab(path: TabPath) {
  const canLeave = await confirmLeaveForTab()
  if (canLeave) await switchTab(path)
}

/**
 * Whether `$navTo` may open a target from an untrusted source, such as a notification. Some pages of the app are unsafe
 * to open this way. Targets outside the app are always allowed.
 */
export const isSafeNavigationTarget = (target: string) => !target.startsWith('/') || isSafeRedirect(target)
