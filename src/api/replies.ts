import type { AdRecord } from '@/records/adsAndNews'
import type { Reply } from './request'

declare const msg: unique symbol

/** For methods that return their payload in `msg` instead of `data`. A few return additional values in `data`. */
export interface MsgPayload<Msg, Data = unknown> {
  readonly [msg]: [Msg, Data]
}

/**
 * Payloads that the API methods return after success. The app and the local server share these types. Each area adds
 * its own methods:
 *
 *     declare module '@/api/replies' {
 *       interface Replies {
 *         'user.GoodCollectList': FavouriteProduct[] | null
 *         'merchant.getMerchantOne': MsgPayload<ShopRecord>
 *       }
 *     }
 *
 * For methods that aren't listed, callers specify the expected type themselves.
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
 * Fields that only some pages send are optional. Methods that aren't listed accept any parameters.
 */
export interface RequestParams {
  'user.AdList': { type: string | number }
  'user.checkAd': { id: string | number }
  'payment.getPayOpenid': { code: string }
}

/**
 * Type of the parameters that pages pass to a method. `Name` is "group.method". Pages must pass all required fields,
 * but the values can be empty, because any field of a server record may be missing.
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
