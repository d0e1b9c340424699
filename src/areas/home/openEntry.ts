import { api } from '@/api'
import { toast } from '@/common/feedback'
import { $navTo } from '@/common/navigate'
import { $getUserInfo } from '@/common/user'
import type { MerchantStatusRecord } from '@/records/merchant'
import { store } from '@/store'

/** Where a tap leads: to a page, or to words that say why not. */
type Outcome = { to: string } | { say: string }

const supplies = '/pages/userModule/community/businessCommittee/guaranteed'
const driver = '/pages/my/driverorder/freightDriver'

/** Entries for merchants, by what the server says about the user's own shop; without one it is empty. */
const forMerchants: Record<string, (shop: MerchantStatusRecord, to: string) => Outcome> = {
  '/pages/buysellcattle/video/videolist': ({ jiankong_status }, to) =>
    [2, 3].includes(Number(jiankong_status)) ? { to } : { say: '暂无权限' },
  '/pages/my/driverorder/createdriverOrder': ({ status }, to) => {
    if (Number(status) === 2) return { to }
    return Number(status) === 3 ? { say: '申请失败可重新申请' } : { to: '/pages/my/merchans_apply/merchans_select' }
  },
  '/pages/merchant/shop/shop?id=4553': (shop, to) => (Object.keys(shop).length ? { to } : { say: '暂无权限' }),
}

const wait = (ms: number) => new Promise((done) => setTimeout(done, ms))

async function openForDrivers() {
  toast('正在验证司机身份中..')
  await $getUserInfo()
  const state = store.userInfo.is_sj
  if (state === undefined) return
  if (Number(state) === 2) return $navTo(driver)
  if (Number(state) === 1) return toast('正在审核中，请耐心等待')
  // Long enough to read that there is something to verify.
  await wait(1000)
  $navTo('/pages/my/driverorder/drverorderApply')
}

/** Opens an entry of the home tab's grids. Some ask for more than a sign-in. */
export async function openEntry(target = '') {
  if (target === supplies) return toast('无疫情爆发，暂无服务')
  if (target === driver) return openForDrivers()
  if (!store.login) return $navTo('/pages/login/login')
  const rule = forMerchants[target]
  if (!rule) return $navTo(target)
  const { code, data } = await api.merchant.Merchant_status<MerchantStatusRecord | '' | null>({})
  if (code !== 1) return
  const outcome = rule(data || {}, target)
  if ('to' in outcome) $navTo(outcome.to)
  else toast(outcome.say)
}
