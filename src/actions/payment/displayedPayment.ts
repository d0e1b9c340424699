import { toCents } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import { describeOrder } from './hashOrder'
import type { PayOptions } from './payOptions'

/** What the user agrees to by paying: the order on the page, and the amount on the payment sheet. */
export interface DisplayedPayment {
  /**
   * The result of `describeOrder`, or 'nothing' if nothing is left to pay for. Undefined while the order is incomplete,
   * for example because a fee is loading.
   */
  order?: string
  /** 0 if the amount isn't known. */
  amountInCents: number
}

export function getDisplayedPayment(options: PayOptions, amountInYuan?: Numeric | null): DisplayedPayment {
  const order = options.order()
  const amountInCents = toCents(amountInYuan)
  if (order === undefined) return { order: 'nothing', amountInCents }
  return { order: typeof order === 'object' ? describeOrder(order) : undefined, amountInCents }
}

export const orderChangeMessage = '订单有变动，请核对后支付'

/** Returns a message if the order or its amount has changed since the user has seen them. */
export function findPaymentChangeMessage(displayed: DisplayedPayment, current: DisplayedPayment) {
  const areAmountsKnown = displayed.amountInCents > 0 && current.amountInCents > 0
  if (areAmountsKnown && displayed.amountInCents !== current.amountInCents) return '价格有变动，请核对订单'
  const areOrdersKnown = displayed.order !== undefined && current.order !== undefined
  return areOrdersKnown && displayed.order !== current.order ? orderChangeMessage : undefined
}
