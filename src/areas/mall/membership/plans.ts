import { createPayHandler } from '@/actions/payment/createPayHandler'
import type { OrderKind } from '@/records/orderKind'
import { pageUrl } from '@/runtime'
import { store } from '@/store'

/** A price and duration for which users can buy a platform membership or become a group leader. */
export interface Plan {
  name?: string
  /** Short description, such as the duration "12个月" (12 months). */
  label: string
  days: number
  priceInYuan: number
  /** Unit after the price, such as "/月" (per month). */
  priceSuffix?: string
  note?: string
}

const secondsPerDay = 86_400
const membershipDurations = [
  { label: '12个月', days: 365 },
  { label: '6个月', days: 180 },
  { label: '3个月', days: 90 },
]
const memberLevels = ['钻石会员', '黄金会员', '白银会员']

/** Creates three membership plans. Pass their prices in this order: 12 months, 6 months, 3 months. */
const createMembershipPlans = (prices: [priceInYuan: number, note: string][]): Plan[] =>
  prices.map(([priceInYuan, note], index) => ({ ...membershipDurations[index]!, priceInYuan, note }))

/** Creates three membership plans with the names of member levels. A note below each plan shows its monthly price. */
function createMemberLevelPlans(prices: [priceInYuan: number, monthlyPriceInYuan: string][]): Plan[] {
  const pricesWithNotes = prices.map(([priceInYuan, monthlyPriceInYuan]): [number, string] => {
    const note = `折合${monthlyPriceInYuan}元/月`
    return [priceInYuan, note]
  })
  const plans = createMembershipPlans(pricesWithNotes)
  return plans.map((plan, index) => ({ ...plan, name: memberLevels[index] }))
}

// Each page sells the membership at different prices.
export const purchasePagePlans = createMembershipPlans([
  [128, '新人专享优惠'],
  [88, '每月14.6元'],
  [68, '每月22.6元'],
])
export const memberCentrePlans = createMemberLevelPlans([
  [688, '57.33'],
  [488, '81.33'],
  [288, '96'],
])
export const memberTaskPlans = createMemberLevelPlans([
  [128, '10.6'],
  [88, '14.6'],
  [68, '22.6'],
])

/**
 * Creates the function that pays for the chosen plan. Pass it to the payment sheet `paywrap`:
 *
 *     const pay = createPlanPayHandler(OrderKind.membership, () => chosenPlan.value)
 */
export const createPlanPayHandler = (
  orderKind: typeof OrderKind.membership | typeof OrderKind.groupLeader,
  getChosenPlan: () => Plan,
) =>
  createPayHandler({
    order() {
      const { priceInYuan, days } = getChosenPlan()
      return {
        total_money: priceInYuan,
        money: priceInYuan,
        user_id: store.userInfo.id,
        order_type: orderKind,
        vip_time: days * secondsPerDay,
        pay_mode: 'app',
      }
    },
    next: pageUrl('pages/my/order/order'),
  })
