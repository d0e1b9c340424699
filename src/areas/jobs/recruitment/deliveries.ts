import type { Numeric } from '@/common/numeric'
import type { Company } from './recruitment'
import type { Applicant, ResumeRecord } from './resume'

/** A résumé that was sent for a position, as the company sees it. */
export interface CompanyDelivery {
  id?: Numeric
  resume?: Applicant | null
  /** His jobs so far, where the list shows them. */
  experience?: ResumeRecord[] | null
  position_name?: string
  /** 1: nobody has read it yet. */
  is_see?: Numeric
  create_time?: string
}

/** The same as its sender sees it. */
export interface OwnDelivery {
  position_id?: Numeric
  status?: Numeric
  is_see?: Numeric
  create_time?: string
  company?: Pick<Company, 'img' | 'contacts' | 'name'> | null
}

export const [delivered, unsuitable, invited, interviewed] = [1, 2, 3, 4] as const

/** How it stands, for the sender. */
export const deliveryWords = { 1: '已投递', 2: '已拒绝', 3: '待面试', 4: '已完成' }
export const deliveryTags: Record<Numeric, string> = { 1: 'off', 2: 'bad', 3: 'wait', 4: 'ok' }

/** What a company decides, by the state that follows. */
export const decisions = {
  2: { text: '不合适', done: '设置为不合适', colour: 'dark' },
  3: { text: '合适', done: '设置为合适', colour: undefined },
  4: { text: '完成', done: '完成', colour: undefined },
} as const
export type Decision = keyof typeof decisions

interface DeliveryList {
  /** Shows the deliveries in this state. */
  status: 1 | 2 | 3 | 4
  /** What a swipe offers, from left to right. */
  offers: readonly Decision[]
  /** What the résumé is opened with: 2 when it no longer offers to invite its writer. */
  isAppropriate?: 1 | 2
}

/** A company's lists. */
export const deliveryLists: Record<'news' | 'delivered' | 'unsuitable' | 'interviews' | 'records', DeliveryList> = {
  news: { status: delivered, offers: [invited, unsuitable], isAppropriate: 1 },
  delivered: { status: delivered, offers: [unsuitable, invited] },
  unsuitable: { status: unsuitable, offers: [unsuitable, invited] },
  interviews: { status: invited, offers: [unsuitable, interviewed], isAppropriate: 2 },
  records: { status: interviewed, offers: [], isAppropriate: 2 },
}
export type DeliveryListName = keyof typeof deliveryLists
