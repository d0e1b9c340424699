/*
 * Decides what happens when a user taps an entry: a fixed message, a check of the driver's or
 * merchant's record, or plain navigation. `openEntry` picks the way by comparing the target with
 * known paths. For the two kinds of checks it gives `openRolePage` a request and a function that
 * turns the reply into a message, a page or nothing.
 */
import { api } from '@/api'
import { openRolePage, type RolePage, type RoleRedirect } from '@/actions/openRolePage'
import { toast } from '@/common/feedback'
import { $navTo } from '@/actions/navigate'
import { requireLogin } from '@/actions/requireLogin'
import type { MerchantStatusRecord } from '@/records/merchant'
import type { UserRecord } from '@/records/user'
import { store } from '@/store'

const supplies = '/pages/userModule/community/businessCommittee/guaranteed'
const driver = '/pages/my/driverorder/freightDriver'
const verifying = '正在验证司机身份中..'

/** Drivers are known by the user's own record. */
const forDrivers: RolePage<UserRecord | null> = {
  check: () => api.user.userInfo({}),
  redirect({ code, data }) {
    if (code !== 1) return undefined
    // The store gets the record from every successful reply, whatever the driver status is.
    store.getUserInfo(data)
    const outcomes: Record<number, RoleRedirect> = {
      0: { message: verifying, to: '/pages/my/driverorder/drverorderApply' },
      1: { message: '正在审核中，请耐心等待' },
      2: { to: driver },
    }
    // A missing record or status becomes -1, which has no outcome, so the result is undefined as
    // for a failed reply.
    return outcomes[data?.is_sj ?? -1]
  },
}

const approved = 2
const refused = 3
const forbidden = { message: '暂无权限' }

/** What the user's own shop opens; without one its record is empty. */
const forMerchants: Record<string, (shop: MerchantStatusRecord, to: string) => RoleRedirect> = {
  '/pages/buysellcattle/video/videolist': ({ jiankong_status }, to) =>
    [2, 3].includes(Number(jiankong_status)) ? { to } : forbidden,
  '/pages/my/driverorder/createdriverOrder': ({ status }, to) => {
    // `Number` lets a status of "2" count like 2. An empty record gives NaN, which matches neither
    // status and so leads to the application page.
    if (Number(status) === approved) return { to }
    if (Number(status) === refused) return { message: '申请失败可重新申请' }
    return { to: '/pages/my/merchans_apply/merchans_select' }
  },
  '/pages/merchant/shop/shop?id=4553': (shop, to) => (Object.keys(shop).length ? { to } : forbidden),
}

/** Opens an entry of the home tab's grids. Some ask for more than a sign-in. */
export async function openEntry(target = '') {
  // This comes before the login check, so guests see the message too.
  if (target === supplies) return toast('无疫情爆发，暂无服务')
  if (target === driver) {
    toast(verifying)
    return openRolePage(forDrivers)
  }
  if (!(await requireLogin())) return undefined
  // The whole target must match, including its query: another shop id finds no rule and opens
  // directly.
  const rule = forMerchants[target]
  if (!rule) return $navTo(target)
  return openRolePage<MerchantStatusRecord | null>({
    check: () => api.merchant.Merchant_status({}),
    // The rules destructure the record or list its keys, which would throw on null, so an empty
    // object stands in.
    redirect: ({ code, data }) => (code === 1 ? rule(data || {}, target) : undefined),
  })
}
