import { api, type Reply } from '@/api'
import type { GiftCard } from '@/areas/offers/gifts/replies'
import { getCodeLabel } from '@/common/labels'
import type { Numeric } from '@/common/numeric'
import { formatDeadline, formatTime } from '@/common/time'
import type { FreeCoupon, ProviderCoupon } from './replies'

/** A free coupon, as `CouponClaimList` displays it. */
export interface ClaimableCoupon {
  id?: Numeric
  /** Value in yuan. */
  money?: Numeric
  title?: string
  notes: (string | undefined)[]
  /** Number of coupons that the user gets. */
  count?: Numeric
  /** Text that replaces the claim button if the user can't claim the coupon, such as "已领取" (already claimed). */
  unavailableText?: string
}

/** Tells `CouponClaimList` how to load and claim one type of coupon. `Row` is the coupon as the server sends it. */
export interface CouponSource<Row> {
  loadCoupons(): Promise<Reply<Row[] | null>>
  toClaimableCoupon(row: Row): ClaimableCoupon
  /** Claims the coupon with this ID. Without an ID, claims all coupons that the user hasn't claimed yet. */
  claimCoupon(id?: Numeric): Promise<Reply>
  /** Text for an empty list. */
  emptyText: string
  /** Button that claims all coupons. The button appears if the list contains at least `minCount` coupons. */
  claimAllButton?: { text: string; minCount: number }
  /** Message for users who tap a coupon that they can't claim. */
  unavailableMessage?: string
}

/** Labels for coupons that the user can't claim, keyed by `get_status`: already claimed, and none left. */
const unavailableCouponLabels = { 1: '已领取', 2: '已抢光' }

const freeCouponToClaimableCoupon = ({ id, money, descc, end_time, get_status }: FreeCoupon): ClaimableCoupon => ({
  id,
  money,
  title: '全场通用',
  notes: [descc, formatDeadline('有效期至:', end_time)],
  unavailableText: getCodeLabel(unavailableCouponLabels, get_status),
})

export const platformCoupons: CouponSource<FreeCoupon> = {
  loadCoupons: () => api.couponMore.platformCouponList({}),
  toClaimableCoupon: freeCouponToClaimableCoupon,
  claimCoupon: (id = '') => api.couponMore.getCouponFromPlatform({ id }),
  emptyText: '暂无通用券',
  claimAllButton: { text: '一键智能领取', minCount: 2 },
}

const formatCouponDate = (time?: Numeric) => formatTime(time, 'YYYY.MM.DD')

export const providerCoupons: CouponSource<ProviderCoupon> = {
  loadCoupons: () => api.couponMore.serviceCouponList({}),
  toClaimableCoupon: ({ id, money, full_money, service_name, start_time, end_time, is_get }) => ({
    id,
    money,
    title: `满${full_money ?? 0}元减${money ?? 0}元`,
    notes: [service_name, `${formatCouponDate(start_time)} - ${formatCouponDate(end_time)}`],
    unavailableText: Number(is_get) === 0 ? '' : '已领取',
  }),
  claimCoupon: (couponId = '') => api.couponMore.getServiceCoupon({ couponId }),
  emptyText: '暂无满减券',
  claimAllButton: { text: '一键领取', minCount: 0 },
  unavailableMessage: '已领取',
}

/** Creates the `CouponSource` for the coupons of a shared task. `top_user` is the member who shared the task. */
export const createTaskCouponSource = (task: { task_id?: string; top_user?: string }): CouponSource<FreeCoupon> => ({
  loadCoupons: () => api.couponMore.taskInfoForTaskId(task),
  toClaimableCoupon: freeCouponToClaimableCoupon,
  // The server always grants all coupons of the task at once.
  claimCoupon: () => api.couponMore.getTaskCoupon(task),
  emptyText: '暂无任务券',
})

export const partnerPickupCards: CouponSource<GiftCard> = {
  loadCoupons: () => api.couponMore.thirdCouponList({}),
  toClaimableCoupon: ({ id, money, title, user_name, num }) => ({ id, money, title, notes: [user_name], count: num }),
  claimCoupon: (id) => api.couponMore.getThird({ id }),
  emptyText: '暂无提货卡',
}
