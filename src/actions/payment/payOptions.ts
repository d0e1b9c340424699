import type { CheckedParams, Reply } from '@/api'
import type { PaymentMethodParams } from '@/api/replies'
import type { PayType } from '@/records/payType'
import type { PageTarget } from '../openOrRefetchPage'
import type { Payer } from './payer'

/** An order of any kind. The type of `createPayHandler` has already checked its fields. */
export type PayOrder = Record<string, unknown> & { order_type?: number }

/** Sends an order to the server. If this is an API method, the order must match the method's params. */
export type SendOrder<Order> = (order: NoInfer<Order>) => Promise<Reply<unknown>>

/**
 * Result of the `order` option:
 *
 * - the fields of the payment request,
 * - an error message, if the user has to change something first,
 * - `false`, if the page has just explained in a dialog why it can't take this payment, or
 * - undefined, if nothing is left to pay for, for example because somebody else has just paid for the order.
 */
export type OrderOrProblem<Order> = Order | string | false | undefined

export interface PayOptions<Order = PayOrder> {
  /**
   * Returns the order, or an error message for the app to show. If the page has to show a dialog instead, open it only if
   * `type` is set, because the app calls this function several times per payment, and sometimes without a payment type.
   */
  order: (type?: PayType) => OrderOrProblem<Order>
  /**
   * Returns the order number. Set this if the payment request identifies an existing order by its id. The app needs the
   * number to warn users who are about to pay twice. This can happen for two reasons:
   *
   * - Another page may also offer to pay for this order, and identify the order by its number.
   * - After a payment from the user's balance, the order may still look unpaid for a moment.
   */
  orderNumber?: () => unknown
  /**
   * Returns what the user is buying, with the same field names as in the request that creates the order. The app
   * compares these fields with those of recent payments, to warn the user before paying twice. The order number isn't
   * enough for this:
   *
   * - If the first payment also created the order, the app doesn't know the order's number.
   * - If the user places the same order again, the new order has a different number.
   */
  contents?: () => Record<string, unknown> | undefined
  /** URL of the page to open after the payment, or a function to call instead. Defaults to the result page. */
  next?: string | ((type?: PayType) => unknown)
  /**
   * Sends the payment request. The server then either takes the money itself, or prepares a payment in WeChat or
   * Alipay.
   */
  send?: SendOrder<Order>
  /**
   * Open WeChat Pay directly instead of the operator's mini program. Pass a function to decide this at payment time.
   */
  weChatInApp?: boolean | (() => boolean)
  /**
   * Prepares a payment in WeChat's built-in browser, where the other ways to pay with WeChat don't work. The request
   * includes the payer's `openid`, so the page must call `identifyPayer` when it opens.
   */
  prepareForWeChatBrowser?: SendOrder<Order>
  /**
   * Reserves the purchase before the payment. Returns fields to add to the payment request. If the reservation fails,
   * tells the user why and returns undefined.
   */
  reserve?: (order: NoInfer<Order> & PaymentMethodParams) => Promise<object | undefined>
  /** Asks the server whether the order is still unpaid. Called before the mini program opens. */
  checkUnpaid?: SendOrder<Order>
  /** Allow WeChat payments without a login. */
  allowGuests?: boolean
  /** Account that pays in place of the signed-in user, for example the result of `createTalentPayer()`. */
  payer?: Payer
  /** Page where the user can check whether the order is paid. The default page depends on the order's `order_type`. */
  statusPage?: PageTarget | (() => PageTarget)
  /** Name of the status page in messages to the user, such as "账单" (bills). */
  statusPageName?: string
  /** Text of the loading indicator. */
  loading?: string
}

/**
 * Checks the order if there is no `send`. The order then goes to `payment.CZ_doPay` or the mini program, which have the
 * same params.
 */
export type DefaultSendOptions<Order> =
  | { send: SendOrder<Order> }
  | {
      send?: undefined
      order: (type?: PayType) => OrderOrProblem<CheckedParams<'payment.CZ_doPay', NoInfer<Order>>>
    }

/**
 * Result of a payment attempt: the reason why nothing was paid, or a function that shows the result or opens the next
 * page. If the outcome is a function, the payment sheet closes. 'wantsLogin' means that the user could have paid as a
 * guest, but wants to log in first to use coupons.
 */
export type PaymentOutcome = 'aborted' | 'needsLogin' | 'wantsLogin' | (() => unknown)
