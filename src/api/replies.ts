import type { AdRecord } from '@/records/adsAndNews'
import type { Reply } from './request'

declare const msg: unique symbol

/** Stands in `Replies` for a method whose payload comes in `msg`, and perhaps some in `data` as well. */
export interface MsgPayload<Msg, Data = unknown> {
  readonly [msg]: [Msg, Data]
}

/**
 * What the server's methods answer when they agree, for the app and for the local server. Each area adds its own:
 *
 *     declare module '@/api/replies' {
 *       interface Replies {
 *         'user.GoodCollectList': FavouriteProduct[] | null
 *         'merchant.getMerchantOne': MsgPayload<ShopRecord>
 *       }
 *     }
 *
 * Callers of a method that isn't listed yet say themselves what they expect.
 */
export interface Replies {
  'httpImg.GetHttpName': MsgPayload<string>
  'coupon.getBatch': string | number
  'user.AdList': AdRecord[] | null
  'payment.getPayOpenid': { openid?: string } | null
}

/**
 * What the methods are asked, beside their replies, so that no field is misspelt or forgotten:
 *
 *     interface Asks {
 *       'user.GoodCollectDel': { id: Numeric }
 *     }
 *
 * A field that not every page sends is optional. Methods that aren't listed take anything.
 */
export interface RequestParams {
  'user.AdList': { type: string | number }
  'user.checkAd': { id: string | number }
  'payment.getPayOpenid': { code: string }
}

/** What a page sends, by "group.method". It forgets no field, but the record that the field comes from can lack it. */
export type ParamsOf<Name extends keyof RequestParams> = {
  [Field in keyof RequestParams[Name]]: RequestParams[Name][Field] | null | undefined
}

/** The reply of a method, by "group.method". */
export type ReplyOf<Name extends string> = Name extends keyof Replies
  ? Replies[Name] extends MsgPayload<infer Msg, infer Data>
    ? Reply<Data, Msg>
    : Reply<Replies[Name]>
  : Reply<unknown, unknown>
