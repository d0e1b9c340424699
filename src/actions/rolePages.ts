import { api, getErrorMessage } from '@/api'
import type { Numeric } from '@/common/numeric'
import type { MerchantStatusRecord } from '@/records/merchant'
import type { StaffRecord } from '@/records/staff'
import { store } from '@/store'
import type { RolePage, RoleRedirect } from './openRolePage'

const merchantApplicationForm = '/pages/my/merchans_apply/merchans_apply'
const applicationsPage = '/pages/my/merchans_apply/merchans_select'
/** Values of a merchant's `status`, which is the result of the operator's review of the application. */
const [underReview, approved, refused] = [1, 2, 3]
/** Category of merchants who sell pork. These merchants have a separate home page. */
const porkCategoryId = 3035

/** Values of `new_type` in the server's reply about the user's meat plant. */
const meatPlantType = { slaughterhouse: 2, cuttingPlant: 3 }

/** Creates the access check for the home page of slaughterhouses or cutting plants. */
const createMeatPlantAccessCheck = (type: number, url: string): RolePage<{ new_type?: Numeric } | null> => ({
  check: () => api.door.merTzStatus({}),
  redirect({ code, msg, data: plant }) {
    if (code !== 1) return { message: getErrorMessage({ msg }) }
    const hasAccess = Number(plant?.new_type) === type
    return hasAccess ? { to: url } : { message: '无权限' }
  },
})

/** Access checks for the role pages to which several other pages link. */
export const rolePages = {
  merchant: {
    loading: '商户验证中',
    check: () => api.merchant.Merchant_status({}),
    redirect({ code, msg, data }) {
      if (code !== 1) return { message: getErrorMessage({ msg }) }
      if (Number(data?.status) === approved) return { to: '/pages/appmerchant/index/index' }
      return { message: '您还不是商户', to: merchantApplicationForm }
    },
  } satisfies RolePage<MerchantStatusRecord | null>,

  staff: {
    loading: '验证中',
    check: () => api.auto_setOrder.loginStaff({}),
    redirect({ code, msg, data }) {
      if (code !== 1 && !data) return { message: getErrorMessage({ msg }) }
      if (!data?.merchant_message_id) return { message: '您还不是店员', to: merchantApplicationForm }
      // The staff page shows only the functions that the employee has permission for.
      store.userInfo.staff_auth = data.staff_auth
      return { to: '/pages/staff/index/index' }
    },
  } satisfies RolePage<StaffRecord | null>,

  slaughterhouse: createMeatPlantAccessCheck(meatPlantType.slaughterhouse, '/pages/slaughter/slaughter'),
  cuttingPlant: createMeatPlantAccessCheck(meatPlantType.cuttingPlant, '/pages/segmentation/segmentation'),

  /** The merchant's home page, which depends on what the merchant sells. */
  supplier: {
    loading: '商户验证中',
    check: () => api.merchant.Merchant_status({}),
    redirect({ code, msg, data }) {
      if (code !== 1) return { message: getErrorMessage({ msg }) }
      if (!data) return { message: '您还不是商户', to: applicationsPage }
      const status = Number(data.status)
      if (status === underReview || status === refused) return { to: applicationsPage }
      if (status !== approved) return undefined
      const isSupplyChainMerchant = Number(data.merchant_type) > 0
      if (isSupplyChainMerchant) return { to: '/pages/doorDupplyChain/index/index2' }
      const sellsPork = Number(data.classify_one?.id) === porkCategoryId
      if (sellsPork) return { to: `/pages/appmerchant/index/pigindex?pigid=${porkCategoryId}` }
      return { to: '/pages/appmerchant/index/index2' }
    },
  } satisfies RolePage<MerchantStatusRecord | null>,

  repairer: {
    check: () => api.doorRepair.checkRepairAuth({}),
    redirect({ code, msg, data }) {
      if (code !== 1) return { message: getErrorMessage({ msg }) }
      // Redirects for each `auth` status of a repair company. With any other status, the user stays on the current
      // page.
      const redirectsByAuth: Record<number, RoleRedirect> = {
        0: { message: '您还不是维修商家', to: '/pages/doorDupplyChain/require/apply' },
        1: { to: '/pages/doorDupplyChain/require/center' },
        2: { message: '暂无权限' },
      }
      return redirectsByAuth[Number(data?.auth ?? -1)]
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
      // Only group leaders have a promotion code.
      return reply.data?.code_url ? { to: '/pages/my/servercode/tzactionsheet' } : { message: '你还不是团长' }
    },
  } satisfies RolePage<{ code_url?: string } | null>,
}
