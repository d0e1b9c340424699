import { api } from '@/api'
import { isTab } from '@/runtime/window'
import { openMiniProgram } from '@/platform/wechat'
import { parseUrl, pageUrl, push, pushUrl, switchTab } from '@/runtime'
import { isSafeRedirect } from '@/runtime/safeLinks'
import { openLoginPage, openLoginAndWait } from '@/runtime/login'
import { confirmLeaveForTab, stack } from '@/runtime/stack'
import { store } from '@/store'

/**
 * Opens whatever menus, ads, push messages and scanned codes name: a page of the app, a WeChat
 * mini program ("mpwx#account#path"), or an outside address, shown within the app. A tab closes all pages, so whoever has
 * filled in a long form is asked first.
 */
export function $navTo(target?: string | null, loginNeeded: boolean | 0 | 1 = 0, adId?: number | string) {
  if (adId) void api.user.checkAd({ id: adId })
  if (!target) return
  if (target === '/pages/login/login') {
    // Whoever signs in from a tab, and for nothing else, ends on his own.
    return void (isTab(stack.top?.path ?? '') ? push('pages/login/login') : openLoginPage())
  }
  if (loginNeeded && !store.login) return void openLoginAndWait().then((goesOn) => goesOn && $navTo(target))
  if (target.startsWith('/')) {
    const { path } = parseUrl(target)
    if (!isTab(path)) return void pushUrl(target)
    return void confirmLeaveForTab().then((leaves) => leaves && switchTab(path))
  }
  if (target.startsWith('mpwx')) {
    const [, account = '', page = ''] = target.split('#')
    return void openMiniProgram(account, page)
  }
  return void pushUrl(pageUrl('pages/publicPage/web', { url: target }))
}

/**
 * Whether what somebody else has written, such as a notice, may lead there: not to every page of the app. What lies outside
 * opens as told.
 */
export const isSafeTarget = (target: string) => !target.startsWith('/') || isSafeRedirect(target)
