import type { AdRecord } from '@/records/adsAndNews'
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
 * Fields that only some pages send are optional. All other methods accept any parameters.
 */
export interface RequestParams {
  'user.AdList': { type: string | number }
  'user.checkAd': { id: string | number }
  'payment.getPayOpenid': { code: string }
}

/**
 * Type of the parameters that callers pass to a method. `Name` is "group.method". Callers must pass all required
 * fields, but the values can be null or undefined, because any value from the server may be missing.
 */
export type ParamsOf<Name extends keyof RequestParams> = {
  [Field in keyof RequestParams[Name]]: RequestParams[Name][Field] | null | undefined
}

/** Type of a method's reply. `Name` is "group.method". */
export type ReplyOf<Name extends string> = Name extends keyof Replies
  ? Replies[Name] extends MsgPayload<infer Msg, infer Data>
    ? Reply<Data, Msg>
    : Reply<Replies[Name]>
  : Reply<unknown, unknown>
