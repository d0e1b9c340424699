import type { catalogue } from './catalogue'
import type { FieldOf, ParamsOf, RequestParams, Replies, ReplyOf } from './replies'
import { common, AbortedError, NoResponseError, type Callback, type FormFile, type Params, type Reply } from './request'
import { requestRules } from './requestRules'
import { startupMethods } from './startupMethods'

export {
  acceptAnySuccessCode,
  combineReplies,
  withErrorToast,
  isLikelySuccess,
  moveMsgToData,
  retryOnce,
} from './withErrorToast'
export {
  common,
  toSuccessReply,
  isLoginExpired,
  RepeatDeclinedError,
  needsLogin,
  AbortedError,
  validateRecord,
  getErrorMessage,
  toastIfNoResponse,
  NoResponseError,
  type Reply,
} from './request'

type Catalogue = typeof catalogue
export type Group = keyof Catalogue
export type Method<G extends Group> = keyof Catalogue[G]

type UnknownField<Sent, Known> = Exclude<FieldOf<Sent>, FieldOf<Known>>
/** Reports unknown fields as type errors, even if a page spreads a form into the parameters. */
type Exact<Sent, Known> = Sent & { [Field in UnknownField<Sent, Known>]: never }

/**
 * Type of a method's parameters, for functions that send the parameters `Sent` later. `Name` is "group.method". If
 * `Sent` contains unknown fields, the type only contains these, so that the type error names them.
 */
export type CheckedParams<
  Name extends keyof RequestParams,
  Sent,
  Unknown extends PropertyKey = UnknownField<Sent, RequestParams[Name]>,
> = [Unknown] extends [never] ? ParamsOf<Name> : { [Field in Unknown]?: never }

/** Parameters of a method without a declaration: none. */
type NoParams = Record<string, never>

type ReplyOrUnknown<Name extends string> = Name extends keyof Replies ? ReplyOf<Name> : Reply

/**
 * Type of an API method, based on its declarations in `RequestParams` and `Replies`. Methods that aren't listed in
 * `RequestParams` accept no fields. For methods without any declaration, callers can specify the types of the reply as
 * `Data` and `Msg`.
 */
type ApiMethod<Name extends string> = Name extends keyof RequestParams
  ? <Sent extends ParamsOf<Name>>(
      params: Exact<Sent, RequestParams[Name]>,
      callback?: Callback<ReplyOrUnknown<Name>['data'], ReplyOrUnknown<Name>['msg']>,
    ) => Promise<ReplyOrUnknown<Name>>
  : Name extends keyof Replies
    ? (params?: NoParams, callback?: Callback<ReplyOf<Name>['data'], ReplyOf<Name>['msg']>) => Promise<ReplyOf<Name>>
    : <Data = unknown, Msg = string>(params?: NoParams, callback?: Callback<Data, Msg>) => Promise<Reply<Data, Msg>>

interface RequestSettings {
  /** HTTP method of the next request: "post", "get" or "FormData". */
  method: string | null
  _setMethod(method?: string | null): Api
  _setIsLoad(flag?: boolean): Api
}

export type Api = RequestSettings & {
  readonly [G in Group]: { readonly [M in Method<G> & string]: ApiMethod<`${G}.${M}`> }
}

/**
 * Paths of the API methods, by group and name. At first, these are only the methods that the app needs at startup. The
 * full catalogue is larger than the code of the home tab, so it loads later from a separate file.
 */
let methodPaths: Record<string, Record<string, string>> = startupMethods

/** Loads the paths of all API methods, and the rules that prevent duplicate requests. */
async function loadApiCatalogue() {
  try {
    const [{ catalogue }, idempotencyRules] = await Promise.all([import('./catalogue'), import('./idempotency')])
    methodPaths = catalogue
    Object.assign(requestRules, idempotencyRules)
  } catch (cause) {
    throw new NoResponseError('catalogue', { cause })
  }
}

/**
 * Calls an API method with the HTTP method that `_setMethod` has chosen. Returns undefined if the HTTP method is
 * unknown, and false if an upload has no file.
 */
function callApiMethod(group: string, name: string, params: Params = {}, callback?: Callback<unknown, unknown>) {
  const httpMethod = api.method ?? 'post'
  if (!['post', 'get', 'FormData'].includes(httpMethod)) return undefined
  // `_setMethod` applies only to the next request, so reset the method now.
  api.method = null
  const { file, ...fields } = params
  if (httpMethod === 'FormData' && !file) return false
  const send = () => {
    const path = methodPaths[group]![name]!
    if (httpMethod === 'post') return common.post(path, params, callback)
    if (httpMethod === 'get') return common.get(path, params, callback)
    return common.upload(path, file as FormFile | FormFile[], fields, callback)
  }
  const isPathLoaded = Boolean(methodPaths[group]?.[name])
  return withErrorLog(isPathLoaded ? send() : loadApiCatalogue().then(send))
}

/** Logs unexpected errors of a request, even if the caller doesn't await it. Doesn't log missing responses. */
function withErrorLog<T>(request: Promise<T>) {
  request.catch((error: unknown) => {
    // Missing responses throw a `NoResponseError`, which is an `AbortedError`.
    if (!(error instanceof AbortedError)) console.error(error)
  })
  return request
}

/** Returns a proxy for an object. The proxy creates each missing member when it's first accessed. */
function createLazyMembers<Member>(target: object, createMember: (name: string) => Member) {
  type Members = Record<string | symbol, Member>
  const ensureMember = (members: Members, name: string | symbol) => {
    if (typeof name === 'string' && !(name in members)) members[name] = createMember(name)
  }
  return new Proxy(target as Members, {
    get(members, name) {
      ensureMember(members, name)
      return members[name]
    },
    // Tests that replace a method read its property descriptor first.
    getOwnPropertyDescriptor(members, name) {
      ensureMember(members, name)
      return Reflect.getOwnPropertyDescriptor(members, name)
    },
  })
}

const requestSettings = {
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
 * Returns every reply, even if the server reports an error. Most pages should wrap the call in `withErrorToast`, which
 * shows the error message.
 */
export const api = createLazyMembers(requestSettings, (group) =>
  createLazyMembers(
    {},
    (name) => (params?: Params, callback?: Callback<unknown, unknown>) => callApiMethod(group, name, params, callback),
  ),
) as unknown as Api
