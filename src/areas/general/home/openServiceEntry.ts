import { $navTo } from '@/actions/navigate'
import { openRolePage, type RolePage, type RoleRedirect } from '@/actions/openRolePage'
import { requireLogin } from '@/actions/requireLogin'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import type { MerchantStatusRecord } from '@/records/merchant'
import type { UserRecord } from '@/records/user'
import { store } from '@/store'

const epidemicSuppliesPage = '/pages/userModule/community/businessCommittee/guaranteed'
const driverPage = '/pages/my/driverorder/freightDriver'
const verifyingDriver = '正在验证司机身份中..'

/** Opens the driver page for approved drivers. Other users see a message or the application form. */
const driverRolePage: RolePage<UserRecord | null> = {
  check: () => api.user.userInfo({}),
  redirect({ code, data }) {
    if (code !== 1) return undefined
    store.getUserInfo(data)
    if (data?.is_sj === undefined) return undefined
    /** Actions for each value of `is_sj`, the status of the user's application to become a driver. */
    const redirects: Record<number, RoleRedirect> = {
      0: { message: verifyingDriver, to: '/pages/my/driverorder/drverorderApply' },
      1: { message: '正在审核中，请耐心等待' },
      2: { to: driverPage },
    }
    return redirects[data.is_sj]
  },
}

// Statuses of an application to become a merchant.
const approved = 2
const refused = 3
const noPermission = { message: '暂无权限' }

/**
 * Pages that only some merchants may open. Each function returns the page if the merchant may open it, or else an error
 * message or another page. `application` is empty if the user has never applied to become a merchant.
 */
const merchantPages: Record<string, (application: MerchantStatusRecord, page: string) => RoleRedirect> = {
  '/pages/buysellcattle/video/videolist': ({ jiankong_status: monitoring }, page) => {
    // 2 and 3 mean that the merchant's trucks or farms have cameras.
    const hasCameras = [2, 3].includes(Number(monitoring))
    return hasCameras ? { to: page } : noPermission
  },
  '/pages/my/driverorder/createdriverOrder': ({ status }, page) => {
    if (Number(status) === approved) return { to: page }
    if (Number(status) === refused) return { message: '申请失败可重新申请' }
    return { to: '/pages/my/merchans_apply/merchans_select' }
  },
  '/pages/merchant/shop/shop?id=4553': (application, page) => {
    const hasApplied = Object.keys(application).length > 0
    return hasApplied ? { to: page } : noPermission
  },
}

/** Opens the page of a service menu entry. Most pages require a login, and some are only for drivers or merchants. */
export async function openServiceEntry(url = '') {
  if (url === epidemicSuppliesPage) return toast('无疫情爆发，暂无服务')
  if (url === driverPage) {
    toast(verifyingDriver)
    return openRolePage(driverRolePage)
  }
  if (!(await requireLogin())) return undefined
  const checkMerchant = merchantPages[url]
  if (!checkMerchant) return $navTo(url)
  return openRolePage<MerchantStatusRecord | null>({
    check: () => api.merchant.Merchant_status({}),
    redirect: ({ code, data }) => (code === 1 ? checkMerchant(data || {}, url) : undefined),
  })
}
