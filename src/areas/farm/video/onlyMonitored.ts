import { onlyWhom } from '@/actions/onlyFor'
import { api } from '@/api'

/** What a shop's cameras are on. */
export const monitored = { fleet: 2, farms: 3 } as const

/** For the pages of shops that have cameras on these. */
export const onlyMonitored = (...kinds: number[]) =>
  onlyWhom({
    as: 'merchant',
    check: api.merchant.Merchant_status,
    admits: (shop) => kinds.includes(Number(shop?.jiankong_status)),
    why: '暂无权限',
  })
