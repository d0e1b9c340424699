import type { catalogue } from '../src/api/catalogue.ts'

type Catalogue = typeof catalogue

export interface Reply {
  code: number
  msg: unknown
  data: unknown
}

/** The signed-in person, and the request itself. */
export interface Context {
  userId: number
  request: Request
}

/** The fields of a request. Most arrive as text or as number, by the page that sends them. */
export type Fields = Record<string, any>
export type Handler = (fields: Fields, context: Context) => Reply | Promise<Reply>

/** The endpoints of one area, by the group and method names that the app calls. */
export type Area = {
  [Group in keyof Catalogue]?: { [Method in keyof Catalogue[Group]]?: Handler }
}

export const ok = (data: unknown = null, msg: unknown = '成功'): Reply => ({ code: 1, msg, data })
export const refuse = (msg: string, code = 0): Reply => ({ code, msg, data: null })
