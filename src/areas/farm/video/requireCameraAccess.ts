import { requireRole } from '@/actions/pageAccess'
import { api } from '@/api'

/** What the cameras of a merchant monitor: only vehicles (`fleet`), or whole farms. */
export const monitoringTypes = { fleet: 2, farms: 3 } as const

/** Closes the current page unless the merchant has cameras of one of these types. Guests have to sign in first. */
export const requireCameraAccess = (...allowedTypes: number[]) =>
  requireRole({
    role: 'merchant',
    check: api.merchant.Merchant_status,
    isAllowed: (merchant) => allowedTypes.includes(Number(merchant?.jiankong_status)),
    deniedMessage: '暂无权限',
  })
