import { toCents } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import { getOrderFingerprint } from './hashOrder'
import type { OrderOrProblem, PayOptions, PayOrder } from './payOptions'

/** The order on the page and the amount on the payment sheet, which the user agrees to by paying. */
export interface DisplayedPayment {
  /**
   * The result of `getOrderFingerprint`, or 'nothing' if nothing is left to pay for. Undefined while the order is
   * incomplete, for example because a fee is loading.
   */
  order?: string
  /** 0 if the amount isn't known. */
  amountInCents: number
}

export function getDisplayedPayment(options: PayOptions, amountInYuan?: Numeric | null): DisplayedPayment {
  return { order: getDisplayedOrder(options.order()), amountInCents: toCents(amountInYuan) }
}

function getDisplayedOrder(order: OrderOrProblem<PayOrder>) {
  if (order === undefined) return 'nothing'
  // If the page returns an error message instead of an order, the order is incomplete.
  return typeof order === 'object' ? getOrderFingerprint(order) : undefined
}

/** Returns a displayed payment. If its order or its amount is unknown, takes this detail from another one. */
export const fillInUnknownDetails = (displayed: DisplayedPayment | undefined, other: DisplayedPayment) => ({
  order: displayed?.order ?? other.order,
  amountInCents: displayed?.amountInCents || other.amountInCents,
})

export const orderChangeMessage = '订单有变动，请核对后支付'

/** Returns a message if the order or its amount has changed since the user saw them. */
export function findPaymentChangeMessage(displayed: DisplayedPayment, current: DisplayedPayment) {
  // If nothing is left to pay for, the amount has usually changed, too, but that isn't the reason.
  const isNothingLeft = current.order === 'nothing'
  const hasAmountChanged = displayed.amountInCents > 0 && displayed.amountInCents !== current.amountInCents
  if (hasAmountChanged && !isNothingLeft) return '价格有变动，请核对订单'
  const areOrdersKnown = displayed.order !== undefined && current.order !== undefined
  return areOrdersKnown && displayed.order !== current.order ? orderChangeMessage : undefined
}
