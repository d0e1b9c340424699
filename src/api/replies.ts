import type { AdRecord } from '@/records/adsAndNews'
import type { PayType } from '@/records/payType'
import type { Reply } from './request'

declare const msg: unique symbol

/**
 * Reply of a method that returns its payload in `msg` instead of `data`. Some of these methods also return other values
 * in `data`.
 */
export interface MsgPayload<Msg, Data = unknown> {
  readonly [msg]: [Msg, Data]
}

/**
 * Payload that each API method returns after success. The app and the local server share these types. Each area of the
 * app declares its own methods:
 *
 *     declare module '@/api/replies' {
 *       interface Replies {
 *         'user.GoodCollectList': FavouriteProduct[] | null
 *         'merchant.getMerchantOne': MsgPayload<ShopRecord>
 *       }
 *     }
 *
 * For all other methods, callers specify the expected type themselves.
 */
export interface Replies {
  'httpImg.GetHttpName': MsgPayload<string>
  'coupon.getBatch': string | number
  'user.AdList': AdRecord[] | null
  'payment.getPayOpenid': { openid?: string } | null
}

/**
 * Parameters of the API methods, so that the type check finds misspelled and missing fields:
 *
 *     interface RequestParams {
 *       'user.GoodCollectDel': { id: Numeric }
 *     }
 *
 * Fields that only some pages send are optional. If a method accepts several sets of fields, declare a union. Methods
 * that aren't listed accept no fields.
 */
export interface RequestParams {
  'user.AdList': { type: string | number }
  'user.checkAd': { id: string | number }
  'payment.getPayOpenid': { code: string }
  'payment.CZ_doPay': PaymentParams[keyof PaymentParams] & PaymentMethodParams
}

/**
 * Fields that describe an order in a payment request. `payment.CZ_doPay` accepts all of these orders, and so does the
 * operator's mini program, which takes most WeChat payments. Each area declares its own orders:
 *
 *     interface PaymentParams {
 *       ticket: { order_type: typeof OrderKind.ticket; ticketing_id: Numeric }
 *     }
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface PaymentParams {}

/** Fields that `createPayHandler` adds to each order. `password` is only sent if the user pays by balance. */
export interface PaymentMethodParams {
  type?: PayType
  password?: string
}

/** Names of all fields. If `Params` is a union, this includes the fields of each member. */
export type FieldOf<Params> = Params extends unknown ? keyof Params : never

/** In a union, adds the fields of all other members to each member, as missing fields. Changes no other types. */
type WithMissingFields<Params, AllFields extends PropertyKey = FieldOf<Params>> = Params extends unknown
  ? Params & { [Field in Exclude<AllFields, keyof Params>]?: undefined }
  : never

/** Type of the parameters that the server receives. `Name` is "group.method". */
export type ReceivedParams<Name extends keyof RequestParams> = WithMissingFields<RequestParams[Name]>

type Nullable<Params> = { [Field in keyof Params]: Params[Field] | null | undefined }

/**
 * Type of the parameters that callers pass to a method. `Name` is "group.method". Callers must pass all required
 * fields, but the values can be null or undefined, because any value from the server may be missing.
 */
export type ParamsOf<Name extends keyof RequestParams> = Nullable<ReceivedParams<Name>>

/** Type of a method's reply. `Name` is "group.method". */
export type ReplyOf<Name extends string> = Name extends keyof Replies
  ? Replies[Name] extends MsgPayload<infer Msg, infer Data>
    ? Reply<Data, Msg>
    : Reply<Replies[Name]>
  : Reply<unknown, unknown>
