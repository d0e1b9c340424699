import { catalogue } from './catalogue'
import type { Replies, ReplyOf } from './replies'
import { common, NoAnswer, type Callback, type FormFile, type Params, type Reply } from './request'

export { ask, inMsg } from './ask'
export {
  common,
  loginEnded,
  needsLogin,
  NoAnswer,
  recordOf,
  refusal,
  tellNoAnswer,
  Unanswered,
  type Reply,
} from './request'

type Catalogue = typeof catalogue
export type Group = keyof Catalogue
export type Method<G extends Group> = keyof Catalogue[G]

/** What a method answers stands in `Replies`. For the others `Data` and `Msg` say what the caller expects. */
type Call<Name extends string> = Name extends keyof Replies
  ? (params?: Params, callback?: Callback<ReplyOf<Name>['data'], ReplyOf<Name>['msg']>) => Promise<ReplyOf<Name>>
  : <Data = unknown, Msg = string>(params?: Params, callback?: Callback<Data, Msg>) => Promise<Reply<Data, Msg>>

interface Switches {
  /** Replaces the HTTP method of the next call: "post", "get" or "FormData". */
  method: string | null
  _setMethod(method?: string | null): Api
  _setIsLoad(flag?: boolean): Api
}

export type Api = Switches & {
  readonly [G in Group]: { readonly [M in Method<G> & string]: Call<`${G}.${M}`> }
}

function execute(path: string, params: Params = {}, callback?: Callback<any, any>) {
  const method = api.method ?? 'post'
  if (!['post', 'get', 'FormData'].includes(method)) return undefined
  api.method = null
  if (method === 'post') return settle(common.post(path, params, callback))
  if (method === 'get') return settle(common.get(path, params, callback))
  const { file, ...fields } = params
  return file ? settle(common.upload(path, file as FormFile | FormFile[], fields, callback)) : false
}

/** A call that nobody awaits and that gets no answer is no fault, and nobody misses the answer. */
function settle<T>(promise: Promise<T>) {
  promise.catch((error: unknown) => {
    if (!(error instanceof NoAnswer)) console.error(error)
  })
  return promise
}

/**
 * Calls the API server by group and method:
 *
 *     const { code, data } = await api.user.GoodCollectList({ page })
 *
 * The reply comes whatever its `code`. Most pages want `ask`, which shows a refusal to the user.
 */
export const api = {
  method: null,
  _setMethod(method: string | null = 'post') {
    api.method = method
    return api
  },
  _setIsLoad(flag = false) {
    common.isLoad = flag
    return api
  },
  ...Object.fromEntries(
    Object.entries(catalogue).map(([group, methods]) => [
      group,
      Object.fromEntries(
        Object.entries(methods).map(([name, path]) => [
          name,
          (params?: Params, callback?: Callback) => execute(path, params, callback),
        ]),
      ),
    ]),
  ),
} as unknown as Api
