import { requireRole } from '@/actions/pageAccess'
import { api } from '@/api'

/** Kind of monitoring that a merchant uses: only vehicles (`fleet`), or whole farms. */
export const monitoringTypes = { fleet: 2, farms: 3 } as const

/** Closes the current page unless the merchant's monitoring type is allowed. Guests have to sign in first. */
export const requireCameraAccess = (...allowedTypes: number[]) =>
  requireRole({
    role: 'merchant',
    check: api.merchant.Merchant_status,
    // `jiankong_status` is the merchant's monitoring type.
    isAllowed: (merchant) => allowedTypes.includes(Number(merchant?.jiankong_status)),
    deniedMessage: '暂无权限',
  })
