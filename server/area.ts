import type { catalogue } from '../src/api/catalogue.ts'
import type { RequestParams, ReplyOf } from '../src/api/replies.ts'
import type { Person } from './data/people.ts'

type Catalogue = typeof catalogue

export interface Reply<Data = unknown, Msg = unknown> {
  code: number
  msg: Msg
  data: Data
}

export interface Context {
  request: Request
  /** Who asks, when he is signed in. */
  me?: Person
}

/** The fields of a request that `RequestParams` doesn't list. Most arrive as text or as number, by the page that sends them. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type Fields = Record<string, any>
type Answer<Data, Msg> = Reply<Data, Msg> | Response
type Answers = Answer<unknown, unknown> | Promise<Answer<unknown, unknown>>
export type Handler<Data = unknown, Msg = unknown, Asked = Fields> = (
  fields: Asked,
  context: Context,
) => Answer<Data, Msg> | Promise<Answer<Data, Msg>>
type HandlerOf<Name extends string> = Handler<
  ReplyOf<Name>['data'],
  ReplyOf<Name>['msg'],
  Name extends keyof RequestParams ? RequestParams[Name] : Fields
>

/**
 * The endpoints of one area, by the group and method names that the app calls:
 *
 *     export const cart: Area = {
 *       user: { getShopCartList: requireLogin((fields, { me }) => ok(linesOf(me.id))) },
 *     }
 *
 * What they are asked and answer is checked against `RequestParams` and `Replies`, which the app reads too.
 */
export type Area = {
  [Group in keyof Catalogue]?: { [Method in keyof Catalogue[Group] & string]?: HandlerOf<`${Group}.${Method}`> }
} & {
  /** What pages ask for by its path. */
  byPath?: Record<string, Handler>
}

export const ok = <Data = never, Msg = never>(data?: Data, msg?: Msg): Reply<Data, Msg> => ({
  code: 1,
  msg: msg ?? ('成功' as Msg),
  data: data ?? (null as Data),
})
/** What some methods say beside anything they answer, also where there is nothing. */
export const okWithCode200 = <Data = never>(data?: Data): Reply<Data, never> => ({ ...ok(data), code: 200 })
/** A refusal carries nothing, so it fits every method. */
export const refuse = (msg: string, code = 0) => ({ code, msg, data: null }) as unknown as Reply<never, never>

/** For what only a signed-in person may ask. */
export const requireLogin =
  <Result extends Answers, Asked = Fields>(handler: (fields: Asked, context: Context & { me: Person }) => Result) =>
  (fields: Asked, context: Context) => {
    const { me } = context
    if (me) return handler(fields, { ...context, me })
    return refuse((fields as Fields).token ? 'token已过期' : 'token不能为空', 401)
  }

/** One page of a list; pages count from 1. */
export const paginate = <Row>(rows: Row[], page: unknown, size = 10): Row[] => {
  const first = (Math.max(1, Number(page) || 1) - 1) * size
  return rows.slice(first, first + size)
}

/** What a form says under these names, as text; whatever else was sent is left aside. */
export const pickTexts = <Asked extends object, const Name extends keyof Asked & string>(
  fields: Asked,
  names: readonly Name[],
) => Object.fromEntries(names.map((name) => [name, String(fields[name] ?? '').trim()])) as Record<Name, string>
