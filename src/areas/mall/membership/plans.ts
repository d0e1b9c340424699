import { createPayHandler } from '@/actions/createPayHandler'
import type { OrderKind } from '@/records/orderKind'
import { pageUrl } from '@/runtime'
import { store } from '@/store'

/** A platform membership or a term as a group leader that users can buy. */
export interface Plan {
  name?: string
  /** Text that tells the plans apart, such as the duration "12个月". */
  label: string
  days: number
  priceInYuan: number
  /** Text after the price, such as "/月" (per month). */
  priceSuffix?: string
  note?: string
}

const durations = [
  { label: '12个月', days: 365 },
  { label: '6个月', days: 180 },
  { label: '3个月', days: 90 },
]
const memberLevels = ['钻石会员', '黄金会员', '白银会员']

/** Creates membership plans for 12, 6 and 3 months. */
const createMembershipPlans = (prices: [priceInYuan: number, note: string][]): Plan[] =>
  prices.map(([priceInYuan, note], index) => ({ ...durations[index]!, priceInYuan, note }))

/** Creates membership plans that are named after member levels. Their notes show the price per month. */
function createPlansForMemberLevels(prices: [priceInYuan: number, monthlyPriceInYuan: string][]): Plan[] {
  const plans = createMembershipPlans(
    prices.map(([priceInYuan, monthlyPriceInYuan]) => [priceInYuan, `折合${monthlyPriceInYuan}元/月`]),
  )
  return plans.map((plan, index) => ({ ...plan, name: memberLevels[index] }))
}

// The price of a membership depends on the page that sells it.
export const purchasePagePlans = createMembershipPlans([
  [128, '新人专享优惠'],
  [88, '每月14.6元'],
  [68, '每月22.6元'],
])
export const memberCentrePlans = createPlansForMemberLevels([
  [688, '57.33'],
  [488, '81.33'],
  [288, '96'],
])
export const memberTaskPlans = createPlansForMemberLevels([
  [128, '10.6'],
  [88, '14.6'],
  [68, '22.6'],
])

/**
 * Creates the handler that pays for the chosen plan, for the payment sheet `paywrap`:
 *
 *     const pay = createPlanPayHandler(OrderKind.membership, () => chosenPlan.value)
 */
export const createPlanPayHandler = (orderKind: OrderKind, getChosenPlan: () => Plan) =>
  createPayHandler({
    order() {
      const { priceInYuan, days } = getChosenPlan()
      return {
        total_money: priceInYuan,
        money: priceInYuan,
        user_id: store.userInfo.id,
        order_type: orderKind,
        vip_time: days * 86_400,
        pay_mode: 'app',
      }
    },
    next: pageUrl('pages/my/order/order'),
  })
