import type { catalogue } from '../src/api/catalogue.ts'
import type { ReceivedParams, RequestParams, ReplyOf } from '../src/api/replies.ts'
import type { Person } from './data/people.ts'

type Catalogue = typeof catalogue

/** Body of an API response. */
export interface Reply<Data = unknown, Msg = unknown> {
  code: number
  msg: Msg
  data: Data
}

export interface Context {
  request: Request
  /** The signed-in user. Undefined for guests. */
  me?: Person
}

/** Request parameters of API methods that have no type in `RequestParams`. Some pages send numbers as strings. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type Fields = Record<string, any>
type HandlerResult<Data, Msg> = Reply<Data, Msg> | Response
type AnyHandlerResult = HandlerResult<unknown, unknown> | Promise<HandlerResult<unknown, unknown>>
export type Handler<Data = unknown, Msg = unknown, Params = Fields> = (
  params: Params,
  context: Context,
) => HandlerResult<Data, Msg> | Promise<HandlerResult<Data, Msg>>
type HandlerForMethod<Name extends string> = Handler<
  ReplyOf<Name>['data'],
  ReplyOf<Name>['msg'],
  Name extends keyof RequestParams ? ReceivedParams<Name> & { token?: string } : Fields
>

/**
 * The request handlers of one area, keyed by API group and method name:
 *
 *     export const cartArea: Area = {
 *       user: { getShopCartList: requireLogin((fields, { me }) => ok(getCartLines(me.id))) },
 *     }
 *
 * The app and the local server share the types `RequestParams` and `Replies`, so the type check finds differences.
 */
export type Area = {
  [Group in keyof Catalogue]?: { [Method in keyof Catalogue[Group] & string]?: HandlerForMethod<`${Group}.${Method}`> }
} & {
  /** Handlers for URLs that aren't in the API catalogue, keyed by URL path. */
  byPath?: Record<string, Handler>
}

/** Returns a success reply. The default message 成功 means "success". */
export const ok = <Data = never, Msg = never>(data?: Data, msg?: Msg): Reply<Data, Msg> => ({
  code: 1,
  msg: msg ?? ('成功' as Msg),
  data: data ?? (null as Data),
})
/** Returns a success reply with code 200, which a few API methods use instead of 1. */
export const okWithCode200 = <Data = never>(data?: Data): Reply<Data, never> => ({ ...ok(data), code: 200 })
/** Returns an error reply. The cast lets every handler return it, whatever its usual type of data. */
export const refuse = (msg: string, code = 0) => ({ code, msg, data: null }) as unknown as Reply<never, never>

/** Wraps a handler that only signed-in users may call. Guests get an error reply with code 401. */
export const requireLogin =
  <Result extends AnyHandlerResult, Params = Fields>(
    handler: (params: Params, context: Context & { me: Person }) => Result,
  ) =>
  (params: Params, context: Context) => {
    const { me } = context
    if (me) return handler(params, { ...context, me })
    const hasInvalidToken = Boolean((params as Fields).token)
    return refuse(hasInvalidToken ? 'token已过期' : 'token不能为空', 401)
  }

/** Returns the rows on one page of a list. Pages are numbered from 1. */
export const paginate = <Row>(rows: Row[], page: unknown, pageSize = 10): Row[] => {
  const pageNumber = Math.max(1, Number(page) || 1)
  const start = (pageNumber - 1) * pageSize
  return rows.slice(start, start + pageSize)
}

/** Returns only the named fields, converted to trimmed strings. A missing field becomes an empty string. */
export const pickTrimmedStrings = <Params extends object, const Name extends keyof Params & string>(
  params: Params,
  names: readonly Name[],
) => {
  const trimmedEntries = names.map((name) => [name, String(params[name] ?? '').trim()])
  return Object.fromEntries(trimmedEntries) as Record<Name, string>
}
