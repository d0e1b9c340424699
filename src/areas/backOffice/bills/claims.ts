import { api, type Reply } from '@/api'
import { getLabel } from '@/common/labels'
import type { Numeric } from '@/common/numeric'
import { formatTime, timeFMD } from '@/common/time'
import type { GiftCard } from '@/areas/offers/gifts/replies'
import type { FreeCoupon, ProviderCoupon } from './replies'

/** Something that one only has to ask for, as it is drawn. */
export interface Offer {
  id?: Numeric
  money?: Numeric
  title?: string
  notes: (string | undefined)[]
  /** How many one gets. */
  num?: Numeric
  /** Why it isn't to be had any more. */
  gone?: string
}

/** What a claim page lists, and what it sends. */
export interface Claims<Row> {
  ask(): Promise<Reply<Row[] | null>>
  offer(row: Row): Offer
  /** Without an id everything that is left. */
  claim(id?: Numeric): Promise<Reply>
  empty: string
  /** A button takes all offers at once, from so many on. */
  all?: { text: string; from: number }
  /** Said when somebody taps on what he has already. */
  had?: string
}

const freeCoupon = ({ id, money, descc, end_time, get_status }: FreeCoupon): Offer => ({
  id,
  money,
  title: '全场通用',
  notes: [descc, `有效期至:${timeFMD(end_time ?? 0)}`],
  gone: getLabel({ 1: '已领取', 2: '已抢光' }, get_status),
})

export const platformClaims: Claims<FreeCoupon> = {
  ask: () => api.couponMore.platformCouponList({}),
  offer: freeCoupon,
  claim: (id = '') => api.couponMore.getCouponFromPlatform({ id }),
  empty: '暂无通用券',
  all: { text: '一键智能领取', from: 2 },
}

const date = (time?: Numeric) => formatTime(time, 'YYYY.MM.DD')

export const providerClaims: Claims<ProviderCoupon> = {
  ask: () => api.couponMore.serviceCouponList({}),
  offer: ({ id, money, full_money, service_name, start_time, end_time, is_get }) => ({
    id,
    money,
    title: `满${full_money ?? 0}元减${money ?? 0}元`,
    notes: [service_name, `${date(start_time)} - ${date(end_time)}`],
    gone: Number(is_get) === 0 ? '' : '已领取',
  }),
  claim: (couponId = '') => api.couponMore.getServiceCoupon({ couponId }),
  empty: '暂无满减券',
  all: { text: '一键领取', from: 0 },
  had: '已领取',
}

/** Those of one task are claimed together. */
export const taskClaims = (task: { task_id?: string; top_user?: string }): Claims<FreeCoupon> => ({
  ask: () => api.couponMore.taskInfoForTaskId(task),
  offer: freeCoupon,
  claim: () => api.couponMore.getTaskCoupon(task),
  empty: '暂无任务券',
})

export const partnerClaims: Claims<GiftCard> = {
  ask: () => api.couponMore.thirdCouponList({}),
  offer: ({ id, money, title, user_name, num }) => ({ id, money, title, notes: [user_name], num }),
  claim: (id) => api.couponMore.getThird({ id }),
  empty: '暂无提货卡',
}
