import { api, getErrorMessage } from '@/api'
import type { Numeric } from '@/common/numeric'
import type { MerchantStatusRecord } from '@/records/merchant'
import { store } from '@/store'
import type { RolePage, RoleRedirect } from './openRolePage'
import type { StaffRecord } from '@/records/staff'

const merchantForm = '/pages/my/merchans_apply/merchans_apply'
const applications = '/pages/my/merchans_apply/merchans_select'
const [underReview, approved, refused] = [1, 2, 3]
/** Shops that sell pork have a home of their own. */
const pork = 3035

/** Farms sell to these two, each of which sees its own side of the chain only. */
const meatWorks = (type: number, to: string): RolePage<{ new_type?: Numeric } | null> => ({
  check: () => api.door.merTzStatus({}),
  redirect({ code, msg, data }) {
    if (code !== 1) return { message: getErrorMessage({ msg }) }
    return Number(data?.new_type) === type ? { to } : { message: '无权限' }
  },
})

/** The doors that several pages lead to. */
export const rolePages = {
  merchant: {
    loading: '商户验证中',
    check: () => api.merchant.Merchant_status({}),
    redirect({ code, msg, data }) {
      if (code !== 1) return { message: getErrorMessage({ msg }) }
      if (Number(data?.status) === approved) return { to: '/pages/appmerchant/index/index' }
      return { message: '您还不是商户', to: merchantForm }
    },
  } satisfies RolePage<MerchantStatusRecord | null>,

  staff: {
    loading: '验证中',
    check: () => api.auto_setOrder.loginStaff({}),
    redirect({ code, msg, data }) {
      if (code !== 1 && !data) return { message: getErrorMessage({ msg }) }
      if (!data?.merchant_message_id) return { message: '您还不是店员', to: merchantForm }
      // The staff centre shows what this lets him do.
      store.userInfo.staff_auth = data.staff_auth
      return { to: '/pages/staff/index/index' }
    },
  } satisfies RolePage<StaffRecord | null>,

  slaughterhouse: meatWorks(2, '/pages/slaughter/slaughter'),
  cuttingPlant: meatWorks(3, '/pages/segmentation/segmentation'),

  /** A merchant's home, by the kind of his shop. */
  supplier: {
    loading: '商户验证中',
    check: () => api.merchant.Merchant_status({}),
    redirect({ code, msg, data }) {
      if (code !== 1) return { message: getErrorMessage({ msg }) }
      if (!data) return { message: '您还不是商户', to: applications }
      const status = Number(data.status)
      if (status === underReview || status === refused) return { to: applications }
      if (status !== approved) return undefined
      if (Number(data.merchant_type) > 0) return { to: '/pages/doorDupplyChain/index/index2' }
      if (Number(data.classify_one?.id) === pork) return { to: `/pages/appmerchant/index/pigindex?pigid=${pork}` }
      return { to: '/pages/appmerchant/index/index2' }
    },
  } satisfies RolePage<MerchantStatusRecord | null>,

  repairer: {
    check: () => api.doorRepair.checkRepairAuth({}),
    redirect({ code, msg, data }) {
      if (code !== 1) return { message: getErrorMessage({ msg }) }
      const outcomes: Record<number, RoleRedirect> = {
        0: { message: '您还不是维修商家', to: '/pages/doorDupplyChain/require/apply' },
        1: { to: '/pages/doorDupplyChain/require/center' },
        2: { message: '暂无权限' },
      }
      return outcomes[Number(data?.auth ?? -1)]
    },
  } satisfies RolePage<{ auth?: Numeric } | null>,

  provider: {
    check: () => api.Service.serviceCenter({}),
    redirect: (reply) =>
      reply.code === 1
        ? { to: '/pages/appmerchant/cooperation/serviceProviders' }
        : { message: getErrorMessage(reply), to: '/pages/appmerchant/cooperation/index' },
  } satisfies RolePage<unknown>,

  leader: {
    check: () => api.cattel.getShareImg({}),
    redirect(reply) {
      if (reply.code !== 1) return { message: getErrorMessage(reply) }
      return reply.data?.code_url ? { to: '/pages/my/servercode/tzactionsheet' } : { message: '你还不是团长' }
    },
  } satisfies RolePage<{ code_url?: string } | null>,
}
