import { withTimeout } from '@/common/withTimeout'
import { apiBaseUrl, settings } from '@/common/settings'
import { makeObjectsBlankInText } from '@/common/coerce'
import { createRandomId } from '@/common/createRandomId'
import { NoResponseError } from '@/common/errors'
import { withLoading } from '@/common/withLoading'
import { storage } from '@/common/storage'
import { $emit } from '@/runtime/events'
import { markPortalLoginExpired, isOnLoginPage } from '@/runtime/login'
import { sendWithRepeatCheck } from './repeatCheck'
import { startupMethods } from './startupMethods'
import { requestRules } from './requestRules'
import { getPrefetchedResponse } from './prefetched'

export { RepeatDeclinedError, AbortedError, toastIfNoResponse, NoResponseError } from '@/common/errors'

/**
 * Body of an API response. `code` 1 means success. `msg` contains an error message or, for some methods, the payload.
 */
export interface Reply<Data = unknown, Msg = string> {
  code: number
  msg: Msg
  data: Data
}

/** HTTP response for callbacks. Its `data` is the reply. */
export interface HttpResponse<Data = unknown, Msg = string> {
  data: Reply<Data, Msg>
  statusCode: number
  header: Record<string, string>
}

/** The server's error messages if the login is missing or has expired. */
const loginErrorTexts = ['token已过期', 'token不能为空', 'token无效', '请重新登录']

/** Whether the server has rejected a request because the user isn't logged in. */
export const needsLogin = ({ code, msg }: Reply<unknown, unknown>) =>
  code === 401 || code === 302 || loginErrorTexts.includes(String(msg))

declare module '@/runtime/events' {
  interface AppEvents {
    /** The server no longer accepts the saved login token. */
    loginExpired: undefined
  }
}

/** The login token that the server has rejected last. */
let expiredToken: string | undefined

/** Whether a reply means that the user's login has expired. Returns false for guests, who have no login. */
export const isLoginExpired = (reply: Reply<unknown, unknown>) =>
  needsLogin(reply) && expiredToken !== undefined && expiredToken === storage.get('token_mobile')

function detectExpiredLogin(reply: Reply<unknown, unknown>, sentToken: string) {
  if (!sentToken || !needsLogin(reply)) return
  if (sentToken === storage.get('talent_token')) {
    markPortalLoginExpired(sentToken)
    return
  }
  // Ignore late replies to a user who has logged out since. They say nothing about the current user.
  const isCurrentUser = sentToken === storage.get('token_mobile')
  if (!isCurrentUser || isOnLoginPage()) return
  expiredToken = sentToken
  $emit('loginExpired', undefined)
}

/** Returns the server's error message, or `fallback` if there is none. Replaces technical messages about the login. */
export function getErrorMessage({ msg }: Pick<Reply<unknown, unknown>, 'msg'>, fallback = '操作失败，请稍后再试') {
  const message = typeof msg === 'string' ? msg.trim() : ''
  if (loginErrorTexts.includes(message)) return '请先登录'
  return message || fallback
}

/** Creates a successful reply, for functions that sometimes return data without asking the server. */
export const toSuccessReply = <Data>(data: Data): Reply<Data> => ({ code: 1, msg: '', data })

export type Params = Record<string, unknown>
export type Callback<Data = unknown, Msg = string> = (response: HttpResponse<Data, Msg>) => void
export type Header = Record<string, string>

/** A file to upload. `name` is the form field that contains the file. */
export interface FormFile {
  file: Blob
  name: string
}

/**
 * Makes sure that a payload is a record, a list or empty. Throws a `NoResponseError` if the server has sent text or a
 * number instead. Only needed if a function works with the payload before `useAsyncData`, which validates it as well.
 */
export function validateRecord<Data>(data: Data) {
  if (data && typeof data !== 'object') throw new NoResponseError('a word in place of a record')
  return data
}

export const getApiBaseUrl = () => apiBaseUrl

/** Requests about the app's own user. They always send the app's token, even if the talent portal is in use. */
const appTokenPaths: string[] = [startupMethods.user.userInfo, startupMethods.merchant.getMerchant]

function getTokenFor(path: string) {
  const portalToken = appTokenPaths.includes(path) ? undefined : storage.get('talent_token')
  return portalToken || storage.get('token_mobile') || ''
}

/**
 * Adds an idempotency key to requests that change something. If a connection breaks, browsers and phones send the
 * request again on their own, and the key tells the server that it's the same request. If the user repeats an action,
 * the request gets a new key.
 */
const addIdempotencyKey = (path: string, headers: Header): Header =>
  requestRules.needsIdempotencyKey(path) ? { ...headers, 'idempotency-key': createRandomId() } : headers

async function sendHttpRequest(path: string, token: string, init: RequestInit): Promise<HttpResponse> {
  try {
    const signal = AbortSignal.timeout(settings.requestTimeout)
    const fetchResponse = () => fetch(getApiBaseUrl() + path, { ...init, signal })
    // Some phones ignore the signal, so use a second timeout.
    const response = await withTimeout(getPrefetchedResponse(path, init.body, fetchResponse))
    const reply = makeObjectsBlankInText((await withTimeout(response.json())) as Reply | null)
    if (!reply || typeof reply !== 'object' || !('code' in reply)) throw new TypeError('not a reply')
    // Some methods return the code as text.
    reply.code = Number(reply.code)
    detectExpiredLogin(reply, token)
    return { data: reply, statusCode: response.status, header: Object.fromEntries(response.headers) }
  } catch (cause) {
    throw new NoResponseError(path, { cause })
  }
}

/** Leaves out parameters without a value. */
function toQueryString(params: Params) {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(params)) {
    if (value !== undefined && value !== null) query.append(name, String(value))
  }
  return query.toString()
}

/** Sends requests to the API server. Pages use `api` instead, which knows the paths of all methods. */
export const common = {
  /** Has no effect. `_setIsLoad` sets this flag, but nothing reads it. */
  isLoad: true,

  /** Calls `callback` after every reply, whatever its `code`. */
  async post(path: string, params: Params = {}, callback?: Callback<unknown, unknown>, header: Header = {}) {
    const token = getTokenFor(path)
    // Create the body before the user may have to confirm the request. The page could change the params meanwhile.
    const body = JSON.stringify({ ...params, token })
    const sendRequest = () =>
      sendHttpRequest(path, token, {
        method: 'POST',
        // Without credentials, browsers use a separate connection. See `needsIdempotencyKey`.
        credentials: requestRules.needsIdempotencyKey(path) ? 'omit' : 'same-origin',
        headers: addIdempotencyKey(path, { 'content-type': 'application/json', ...header, token }),
        body,
      })
    // Treat a login error like code 0, because the server hasn't done anything in either case.
    const getCode = ({ data: reply }: HttpResponse) => (needsLogin(reply) ? 0 : reply.code)
    const response = await sendWithRepeatCheck(path, params, sendRequest, getCode)
    callback?.(response)
    return response.data
  },

  /** Calls `callback` only if `code` is 1. */
  async get(path: string, params: Params = {}, callback?: Callback<unknown, unknown>) {
    const token = getTokenFor(path)
    const response = await sendHttpRequest(`${path}?${toQueryString({ ...params, token })}`, token, {
      headers: addIdempotencyKey(path, { token }),
    })
    if (response.data.code === 1) callback?.(response)
    return response.data
  },

  /** Sends no token. URLs appear in the logs of web servers, where tokens don't belong. */
  async getWithoutToken(path: string, params: Params = {}) {
    const response = await sendHttpRequest(`${path}?${toQueryString(params)}`, '', {})
    return response.data
  },

  /** Uploads files together with form fields. Calls `callback` only if `code` is 1. */
  async upload(
    path: string,
    files: FormFile | FormFile[],
    fields: Params = {},
    callback?: Callback<unknown, unknown>,
    header: Header = {},
  ) {
    const form = new FormData()
    for (const [name, value] of Object.entries(fields)) form.append(name, String(value))
    for (const { file, name } of [files].flat()) form.append(name, file)
    const token = storage.get('token_mobile') ?? ''
    const init = { method: 'POST', headers: addIdempotencyKey(path, { ...header, token }), body: form }
    const response = await withLoading(sendHttpRequest(path || '/api/common/upload', token, init), '上传中')
    if (response.data.code === 1) callback?.(response)
    return response.data
  },
}
