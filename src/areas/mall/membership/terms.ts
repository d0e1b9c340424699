import { createPayHandler } from '@/actions/createPayHandler'
import { OrderKind } from '@/records/orderKind'
import { pageUrl } from '@/runtime'
import { store } from '@/store'

/** A term that is for sale: of the platform membership, or as the leader of a buying group. */
export interface Term {
  name?: string
  /** How long it is, in words. */
  length: string
  days: number
  yuan: number
  /** What the price is for, such as "/月". */
  per?: string
  note?: string
}

const lengths = [
  { length: '12个月', days: 365 },
  { length: '6个月', days: 180 },
  { length: '3个月', days: 90 },
]
const names = ['钻石会员', '黄金会员', '白银会员']

type Price = [yuan: number, note: string]
const plans = (...prices: Price[]): Term[] => prices.map(([yuan, note], at) => ({ ...lengths[at]!, yuan, note }))
const tiers = (...prices: Price[]): Term[] =>
  plans(...prices).map((term, at) => ({ ...term, name: names[at], note: `折合${term.note}元/月` }))

/** Each page sells the membership at its own prices. */
export const purchasePlans = plans([128, '新人专享优惠'], [88, '每月14.6元'], [68, '每月22.6元'])
export const centreTiers = tiers([688, '57.33'], [488, '81.33'], [288, '96'])
export const taskTiers = tiers([128, '10.6'], [88, '14.6'], [68, '22.6'])

/** Pays for the chosen term: `const pay = payTerm(OrderKind.membership, () => plan.value)`, for `paywrap`. */
export const payTerm = (order_type: OrderKind, chosen: () => Term) =>
  createPayHandler({
    order() {
      const { yuan, days } = chosen()
      return {
        total_money: yuan,
        money: yuan,
        user_id: store.userInfo.id,
        order_type,
        vip_time: days * 86_400,
        pay_mode: 'app',
      }
    },
    next: pageUrl('pages/my/order/order'),
  })
