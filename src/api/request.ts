import { makeObjectsStringifyAsEmpty } from '@/common/coerce'
import { createRandomId } from '@/common/createRandomId'
import { NoResponseError } from '@/common/errors'
import { apiBaseUrl, settings } from '@/common/settings'
import { storage } from '@/common/storage'
import { withLoading } from '@/common/withLoading'
import { withTimeout } from '@/common/withTimeout'
import { $emit } from '@/runtime/events'
import { markPortalLoginExpired, isOnLoginPage } from '@/runtime/login'
import { getPrefetchedResponse } from './prefetched'
import { sendAfterConfirmingRepeat } from './repeatCheck'
import { requestRules } from './requestRules'
import { startChange } from './staleData'
import { startupMethods } from './startupMethods'

export { RepeatDeclinedError, AbortedError, toastIfNoResponse, NoResponseError } from '@/common/errors'

/**
 * Body of an API response. `code` 1 means success. `msg` contains an error message or, for some methods, the payload.
 */
export interface Reply<Data = unknown, Msg = string> {
  code: number
  msg: Msg
  data: Data
}

/** HTTP response, as callbacks receive it. `data` contains the reply. */
export interface HttpResponse<Data = unknown, Msg = string> {
  data: Reply<Data, Msg>
  statusCode: number
  header: Record<string, string>
}

/** The server's error codes and messages if the login is missing or has expired. */
const loginErrorCodes = [401, 302]
const loginErrorMessages = ['token已过期', 'token不能为空', 'token无效', '请重新登录']

/** Whether the server has rejected a request because the user isn't logged in. */
export const needsLogin = ({ code, msg }: Reply<unknown, unknown>) =>
  loginErrorCodes.includes(code) || loginErrorMessages.includes(String(msg))

declare module '@/runtime/events' {
  interface AppEvents {
    /** The server no longer accepts the saved login token. */
    loginExpired: undefined
  }
}

/** The last login token that the server has rejected. */
let expiredToken: string | undefined

/** Whether a reply means that the current user's login has expired. Returns false for guests, who have no login. */
export function isLoginExpired(reply: Reply<unknown, unknown>) {
  const isCurrentTokenExpired = expiredToken !== undefined && expiredToken === storage.get('token_mobile')
  return needsLogin(reply) && isCurrentTokenExpired
}

/**
 * Notifies the app if a reply means that the login has expired. `sentToken` is the login token of the request, which
 * belongs to either the app or the talent portal.
 */
function reportIfLoginExpired(reply: Reply<unknown, unknown>, sentToken: string) {
  if (!sentToken || !needsLogin(reply)) return
  const isPortalToken = sentToken === storage.get('talent_token')
  if (isPortalToken) markPortalLoginExpired(sentToken)
  else reportExpiredAppLogin(sentToken)
}

function reportExpiredAppLogin(token: string) {
  // The user may have logged out since the request. A late reply then says nothing about the current user.
  const isCurrentUser = token === storage.get('token_mobile')
  if (!isCurrentUser || isOnLoginPage()) return
  expiredToken = token
  $emit('loginExpired', undefined)
}

/**
 * Returns the server's error message, or `fallback` if there is none. Replaces technical messages about the login with
 * "请先登录" (please log in).
 */
export function getErrorMessage({ msg }: Pick<Reply<unknown, unknown>, 'msg'>, fallback = '操作失败，请稍后再试') {
  const message = typeof msg === 'string' ? msg.trim() : ''
  if (loginErrorMessages.includes(message)) return '请先登录'
  return message || fallback
}

/** Wraps data in a successful reply, for functions that can sometimes return data without a request. */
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
 * Returns the payload of a reply if it's an object, an array or empty. Throws a `NoResponseError` if the server has
 * sent text or a number instead. Only needed if a function uses the payload before passing it to `useAsyncData`, which
 * does the same check.
 */
export function validateRecord<Data>(data: Data) {
  if (data && typeof data !== 'object') throw new NoResponseError("payload isn't an object")
  return data
}

export const getApiBaseUrl = () => apiBaseUrl

/**
 * Requests about the app's own user. They always send the app's token, even while the user is logged in to the talent
 * portal.
 */
const appTokenPaths: string[] = [startupMethods.user.userInfo, startupMethods.merchant.getMerchant]

/**
 * Returns the login token for a request. Users who are logged in to the talent portal send the portal's token, except
 * in requests about the app's own user.
 */
function getLoginToken(path: string) {
  const appToken = storage.get('token_mobile') || ''
  const isAboutAppUser = appTokenPaths.includes(path)
  if (isAboutAppUser) return appToken
  return storage.get('talent_token') || appToken
}

/**
 * Adds an idempotency key to requests that change something. If a connection breaks, browsers and phones may resend the
 * request on their own. The key tells the server that it's the same request. If the user repeats an action, the new
 * request gets a new key.
 */
const addIdempotencyKey = (path: string, headers: Header): Header =>
  requestRules.needsIdempotencyKey(path) ? { ...headers, 'idempotency-key': createRandomId() } : headers

/** Sends a request once. Throws an error if there is no valid reply. */
async function fetchReply(path: string, init: RequestInit): Promise<HttpResponse> {
  const response = await getPrefetchedResponse(path, init.body, () => fetch(getApiBaseUrl() + path, init))
  const json = (await response.json()) as Reply | null
  // Prevents "[object Object]" on pages that expect text where the server sends an object.
  const reply = makeObjectsStringifyAsEmpty(json)
  if (!reply || typeof reply !== 'object' || !('code' in reply)) throw new TypeError('not a reply')
  // Some methods return the code as a string.
  reply.code = Number(reply.code)
  return { data: reply, statusCode: response.status, header: Object.fromEntries(response.headers) }
}

type RequestOptions = RequestInit & { headers?: Header }

/**
 * Sends a request, and repeats it once if there is no valid reply, because the connection may only have been
 * interrupted for a moment. Both attempts share one timeout.
 */
async function fetchReplyWithRetry(path: string, init: RequestOptions) {
  const signal = AbortSignal.timeout(settings.requestTimeout)
  const sendRequest = () => fetchReply(path, { ...init, signal })
  // Requests with an idempotency key change something. The first attempt may have succeeded, so only the user may
  // repeat it.
  const canRepeat = !init.headers?.['idempotency-key']
  try {
    return await sendRequest()
  } catch (error) {
    if (!canRepeat || signal.aborted) throw error
    return sendRequest()
  }
}

async function sendHttpRequest(path: string, token: string, init: RequestOptions) {
  const endChange = requestRules.mayChangeData(path) ? startChange() : undefined
  try {
    // Some phones ignore the abort signal, so use a second timeout.
    const response = await withTimeout(fetchReplyWithRetry(path, init))
    reportIfLoginExpired(response.data, token)
    return response
  } catch (cause) {
    throw new NoResponseError(path, { cause })
  } finally {
    endChange?.()
  }
}

/** Converts parameters to a query string. Leaves out parameters that are null or undefined. */
function toQueryString(params: Params) {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(params)) {
    if (value !== undefined && value !== null) query.append(name, String(value))
  }
  return query.toString()
}

/** Sends requests to any path of the API server. Pages use `api` instead, which knows the path of each method. */
export const common = {
  /** Has no effect. `_setIsLoad` sets this flag, but nothing reads it. */
  isLoad: true,

  /** Calls `callback` after every reply, even if the server reports an error. */
  async post(path: string, params: Params = {}, callback?: Callback<unknown, unknown>, header: Header = {}) {
    const token = getLoginToken(path)
    // Create the body now. The app may ask the user before it sends the request, and `params` could change meanwhile.
    const body = JSON.stringify({ ...params, token })
    const sendRequest = () =>
      sendHttpRequest(path, token, {
        method: 'POST',
        // Without credentials, browsers use a separate connection. `needsIdempotencyKey` explains why that's safer.
        credentials: requestRules.needsIdempotencyKey(path) ? 'omit' : 'same-origin',
        headers: addIdempotencyKey(path, { 'content-type': 'application/json', ...header, token }),
        body,
      })
    // Treat a login error like code 0 (rejected), because the server hasn't done anything in either case.
    const getCode = ({ data: reply }: HttpResponse) => (needsLogin(reply) ? 0 : reply.code)
    const response = await sendAfterConfirmingRepeat(path, params, sendRequest, getCode)
    callback?.(response)
    return response.data
  },

  /** Calls `callback` only after success. */
  async get(path: string, params: Params = {}, callback?: Callback<unknown, unknown>) {
    const token = getLoginToken(path)
    const response = await sendHttpRequest(`${path}?${toQueryString({ ...params, token })}`, token, {
      headers: addIdempotencyKey(path, { token }),
    })
    if (response.data.code === 1) callback?.(response)
    return response.data
  },

  /** Sends a GET request without the login token, which would otherwise appear in server logs as part of the URL. */
  async getWithoutToken(path: string, params: Params = {}) {
    const response = await sendHttpRequest(`${path}?${toQueryString(params)}`, '', {})
    return response.data
  },

  /** Uploads files together with form fields. Calls `callback` only after success. */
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
