import { requireRole } from '@/actions/pageAccess'
import { api } from '@/api'

/** What a shop's cameras are on. */
export const monitored = { fleet: 2, farms: 3 } as const

/** For the pages of shops that have cameras on these. */
export const onlyMonitored = (...kinds: number[]) =>
  requireRole({
    role: 'merchant',
    check: api.merchant.Merchant_status,
    isAllowed: (shop) => kinds.includes(Number(shop?.jiankong_status)),
    deniedMessage: '暂无权限',
  })
