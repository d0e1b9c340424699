import type { catalogue } from '../src/api/catalogue.ts'
import type { Person } from './town/people.ts'

type Catalogue = typeof catalogue

export interface Reply {
  code: number
  msg: unknown
  data: unknown
}

export interface Context {
  request: Request
  /** Who asks, when he is signed in. */
  me?: Person
}

/** The fields of a request. Most arrive as text or as number, by the page that sends them. */
export type Fields = Record<string, any>
type Answer = Reply | Response
export type Handler = (fields: Fields, context: Context) => Answer | Promise<Answer>

/**
 * The endpoints of one area, by the group and method names that the app calls:
 *
 *     export const cart: Area = {
 *       user: { getShopCartList: signedIn((fields, { me }) => ok(linesOf(me.id))) },
 *     }
 */
export type Area = {
  [Group in keyof Catalogue]?: { [Method in keyof Catalogue[Group]]?: Handler }
} & {
  /** What pages ask for by its path. */
  byPath?: Record<string, Handler>
}

export const ok = (data: unknown = null, msg: unknown = '成功'): Reply => ({ code: 1, msg, data })
export const refuse = (msg: string, code = 0): Reply => ({ code, msg, data: null })

/** For what only a signed-in person may ask. */
export const signedIn =
  (handler: (fields: Fields, context: Context & { me: Person }) => Answer | Promise<Answer>): Handler =>
  (fields, context) => {
    const { me } = context
    if (me) return handler(fields, { ...context, me })
    return refuse(fields.token ? 'token已过期' : 'token不能为空', 401)
  }

/** One page of a list; pages count from 1. */
export const paged = <Row>(rows: Row[], page: unknown, size = 10): Row[] => {
  const first = (Math.max(1, Number(page) || 1) - 1) * size
  return rows.slice(first, first + size)
}
