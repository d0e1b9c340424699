import { startupMethods } from './startupMethods'
import { requestRules } from './requestRules'
import type { catalogue } from './catalogue'
import type { ParamsOf, RequestParams, Replies, ReplyOf } from './replies'
import { common, AbortedError, NoResponseError, type Callback, type FormFile, type Params, type Reply } from './request'

export { ignoreCode, withErrorToast, hasReplyData, msgToData, retryOnce } from './withErrorToast'
export {
  common,
  toSuccessReply,
  isLoginExpired,
  RepeatDeclinedError,
  needsLogin,
  AbortedError,
  validateRecord,
  getErrorMessage,
  toastNoResponse,
  NoResponseError,
  type Reply,
} from './request'

type Catalogue = typeof catalogue
export type Group = keyof Catalogue
export type Method<G extends Group> = keyof Catalogue[G]

type FieldOf<Known> = Known extends unknown ? keyof Known : never
/** A field that the server doesn't know is an error, also where a form is spread into the request. */
type Exact<Sent, Known> = Sent & { [Field in Exclude<keyof Sent, FieldOf<Known>>]: never }

/** What a method answers stands in `Replies`. */
type Answer<Name extends string> = Name extends keyof Replies ? ReplyOf<Name> : Reply

/** Where a method stands neither there nor in `RequestParams`, `Data` and `Msg` say what the caller expects. */
type Call<Name extends string> = Name extends keyof RequestParams
  ? <Sent extends ParamsOf<Name>>(
      params: Exact<Sent, RequestParams[Name]>,
      callback?: Callback<Answer<Name>['data'], Answer<Name>['msg']>,
    ) => Promise<Answer<Name>>
  : Name extends keyof Replies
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

/** The catalogue weighs more than the home tab's own code, so it comes in a file of its own, once the app stands. */
let methodPaths: Record<string, Record<string, string>> = startupMethods
async function loadCatalogue() {
  try {
    const [{ catalogue }, tests] = await Promise.all([import('./catalogue'), import('./idempotency')])
    Object.assign(requestRules, tests)
    methodPaths = catalogue
  } catch (cause) {
    throw new NoResponseError('catalogue', { cause })
  }
}

function callMethod(group: string, name: string, params: Params = {}, callback?: Callback<unknown, unknown>) {
  const method = api.method ?? 'post'
  if (!['post', 'get', 'FormData'].includes(method)) return undefined
  api.method = null
  const { file, ...fields } = params
  if (method === 'FormData' && !file) return false
  const send = () => {
    const path = methodPaths[group]![name]!
    if (method === 'post') return common.post(path, params, callback)
    if (method === 'get') return common.get(path, params, callback)
    return common.upload(path, file as FormFile | FormFile[], fields, callback)
  }
  return withErrorLog(methodPaths[group]?.[name] ? send() : loadCatalogue().then(send))
}

/** A call that nobody awaits and that gets no answer is no fault, and nobody misses the answer. */
function withErrorLog<T>(promise: Promise<T>) {
  promise.catch((error: unknown) => {
    if (!(error instanceof AbortedError)) console.error(error)
  })
  return promise
}

/** Makes each member when it is first asked for, also by a test that replaces it. */
function createMembersOnAccess<Member>(members: object, make: (name: string) => Member) {
  type Made = Record<string | symbol, Member>
  const withIt = (made: Made, name: string | symbol) => {
    if (typeof name === 'string' && !(name in made)) made[name] = make(name)
    return made
  }
  return new Proxy(members as Made, {
    get: (made, name) => withIt(made, name)[name],
    getOwnPropertyDescriptor: (made, name) => Reflect.getOwnPropertyDescriptor(withIt(made, name), name),
  })
}

const switches = {
  method: null,
  _setMethod(method: string | null = 'post') {
    api.method = method
    return api
  },
  _setIsLoad(flag = false) {
    common.isLoad = flag
    return api
  },
}

/**
 * Calls the API server by group and method:
 *
 *     const { code, data } = await api.user.GoodCollectList({ page })
 *
 * The reply comes whatever its `code`. Most pages want `ask`, which shows a refusal to the user.
 */
export const api = createMembersOnAccess(switches, (group) =>
  createMembersOnAccess(
    {},
    (name) => (params?: Params, callback?: Callback<unknown, unknown>) => callMethod(group, name, params, callback),
  ),
) as unknown as Api
