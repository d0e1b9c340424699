import { api } from '@/api'
import { openRolePage, type RolePage, type RoleRedirect } from '@/actions/openRolePage'
import { toast } from '@/common/feedback'
import { $navTo } from '@/actions/navigate'
import { requireLogin } from '@/actions/requireLogin'
import type { MerchantStatusRecord } from '@/records/merchant'
import type { UserRecord } from '@/records/user'
import { store } from '@/store'

const epidemicSuppliesPage = '/pages/userModule/community/businessCommittee/guaranteed'
const driverPage = '/pages/my/driverorder/freightDriver'
const verifyingDriver = '正在验证司机身份中..'

/** Opens the driver page for approved drivers. Other users get a message or the application form. */
const driverRolePage: RolePage<UserRecord | null> = {
  check: () => api.user.userInfo({}),
  redirect({ code, data }) {
    if (code !== 1) return undefined
    store.getUserInfo(data)
    /** Keyed by `is_sj`, the state of the user's application as a driver. */
    const redirects: Record<number, RoleRedirect> = {
      0: { message: verifyingDriver, to: '/pages/my/driverorder/drverorderApply' },
      1: { message: '正在审核中，请耐心等待' },
      2: { to: driverPage },
    }
    return redirects[data?.is_sj ?? -1]
  },
}

const approved = 2
const refused = 3
const noPermission = { message: '暂无权限' }

/**
 * Pages that only some merchants may open. Each function checks the user's shop, and returns the page to open or an
 * error message. `shop` is an empty object if the user has no shop.
 */
const merchantPages: Record<string, (shop: MerchantStatusRecord, page: string) => RoleRedirect> = {
  '/pages/buysellcattle/video/videolist': ({ jiankong_status: videoPermission }, page) =>
    [2, 3].includes(Number(videoPermission)) ? { to: page } : noPermission,
  '/pages/my/driverorder/createdriverOrder': ({ status }, page) => {
    if (Number(status) === approved) return { to: page }
    if (Number(status) === refused) return { message: '申请失败可重新申请' }
    return { to: '/pages/my/merchans_apply/merchans_select' }
  },
  '/pages/merchant/shop/shop?id=4553': (shop, page) => (Object.keys(shop).length ? { to: page } : noPermission),
}

/** Opens an entry of the service menus. Some pages are only for drivers or merchants, and most require a login. */
export async function openServiceEntry(target = '') {
  if (target === epidemicSuppliesPage) return toast('无疫情爆发，暂无服务')
  if (target === driverPage) {
    toast(verifyingDriver)
    return openRolePage(driverRolePage)
  }
  if (!(await requireLogin())) return undefined
  const checkShop = merchantPages[target]
  if (!checkShop) return $navTo(target)
  return openRolePage<MerchantStatusRecord | null>({
    check: () => api.merchant.Merchant_status({}),
    redirect: ({ code, data }) => (code === 1 ? checkShop(data || {}, target) : undefined),
  })
}
