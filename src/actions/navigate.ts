import { api } from '@/api'
import { isTab } from '@/runtime/window'
import { openMiniProgram } from '@/platform/wechat'
import { parseUrl, pageUrl, push, pushUrl, switchTab } from '@/runtime'
import { store } from '@/store'

/**
 * Opens whatever menus, ads, push messages and scanned codes name: a page of the app, a WeChat
 * mini program ("mpwx#account#path"), or an outside address, shown within the app.
 */
export function $navTo(target?: string | null, loginNeeded: boolean | 0 | 1 = 0, adId?: number | string) {
  if (adId) void api.user.checkAd({ id: adId })
  if (!target) return
  if (loginNeeded && !store.login) return void push('pages/login/login')
  if (target.startsWith('/')) {
    const { path } = parseUrl(target)
    return void (isTab(path) ? switchTab(path) : pushUrl(target))
  }
  if (target.startsWith('mpwx')) {
    const [, account = '', page = ''] = target.split('#')
    return void openMiniProgram(account, page)
  }
  return void pushUrl(pageUrl('pages/publicPage/web', { url: target }))
}
