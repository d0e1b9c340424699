import { withTimeout } from '@/common/withTimeout'
import { apiBaseUrl, settings } from '@/common/settings'
import { withBlankToString } from '@/common/coerce'
import { newId } from '@/common/newId'
import { NoResponseError } from '@/common/errors'
import { withLoading } from '@/common/withLoading'
import { storage } from '@/common/storage'
import { $emit } from '@/runtime/events'
import { markPortalLoginExpired, isOnLoginPage } from '@/runtime/login'
import { sendWithRepeatCheck } from './repeatCheck'
import { startupMethods } from './startupMethods'
import { requestRules } from './requestRules'
import { takePrefetched } from './prefetched'

export { RepeatDeclinedError, AbortedError, toastNoResponse, NoResponseError } from '@/common/errors'

/** The body of every reply: `code` 1 is success, and `msg` then says nothing or holds the payload. */
export interface Reply<Data = unknown, Msg = string> {
  code: number
  msg: Msg
  data: Data
}

/** What callbacks get: the HTTP answer, with the reply as its `data`. */
export interface HttpResponse<Data = unknown, Msg = string> {
  data: Reply<Data, Msg>
  statusCode: number
  header: Record<string, string>
}

/** What the server says to somebody whose login it doesn't know, or no longer. */
const loginErrorTexts = ['token已过期', 'token不能为空', 'token无效', '请重新登录']

/** The server wants a login first. */
export const needsLogin = ({ code, msg }: Reply<unknown, unknown>) =>
  code === 401 || code === 302 || loginErrorTexts.includes(String(msg))

declare module '@/runtime/events' {
  interface AppEvents {
    /** The server no longer knows the login that is kept. */
    loginExpired: undefined
  }
}

/** The login that the server has refused last. */
let expiredToken: string | undefined

/** Whether this refusal means that the kept login has ended. Guests, who have none, aren't meant. */
export const isLoginExpired = (reply: Reply<unknown, unknown>) =>
  needsLogin(reply) && expiredToken !== undefined && expiredToken === storage.get('token_mobile')

/** A late answer to somebody who has left says nothing about who is here now. */
function detectExpiredLogin(reply: Reply<unknown, unknown>, sent: string) {
  if (!sent || !needsLogin(reply)) return
  if (sent === storage.get('talent_token')) return markPortalLoginExpired(sent)
  if (sent !== storage.get('token_mobile') || isOnLoginPage()) return
  expiredToken = sent
  $emit('loginExpired', undefined)
}

/** Why the server refused, in its own words or, where it gives none that one understands, in ours. */
export function getErrorMessage({ msg }: Pick<Reply<unknown, unknown>, 'msg'>, otherwise = '没有成功，请稍后再试') {
  const words = typeof msg === 'string' ? msg.trim() : ''
  return loginErrorTexts.includes(words) ? '请先登录' : words || otherwise
}

/** What a loader gives where nothing was asked, since it is known already or there is none. */
export const toSuccessReply = <Data>(data: Data): Reply<Data> => ({ code: 1, msg: '', data })

export type Params = Record<string, unknown>
export type Callback<Data = unknown, Msg = string> = (answer: HttpResponse<Data, Msg>) => void
export type Header = Record<string, string>

/** A file to upload: its content, and the name of the form field under which it is sent. */
export interface FormFile {
  file: Blob
  name: string
}

/**
 * The record or list that came, or nothing where there is none. A text or a number in its place tells nothing about it,
 * and counts as no answer. `useAsyncData` looks by itself; who makes something else of the record before looks first.
 */
export function validateRecord<Data>(data: Data) {
  if (data && typeof data !== 'object') throw new NoResponseError('a word in place of a record')
  return data
}

export const getApiBaseUrl = () => apiBaseUrl

/** These ask who is signed in to the app itself, whoever uses the talent portal meanwhile. */
const appTokenPaths: string[] = [startupMethods.user.userInfo, startupMethods.merchant.getMerchant]

const getTokenFor = (path: string) =>
  (!appTokenPaths.includes(path) && storage.get('talent_token')) || storage.get('token_mobile') || ''

/**
 * Browsers and phones send a request again by themselves when its connection breaks. By its key the server knows it again;
 * what the user does once more has another one.
 */
const addIdempotencyKey = (path: string, headers: Header): Header =>
  requestRules.needsIdempotencyKey(path) ? { ...headers, 'idempotency-key': newId() } : headers

async function send(path: string, token: string, init: RequestInit): Promise<HttpResponse> {
  try {
    const signal = AbortSignal.timeout(settings.requestTimeout)
    const response = await withTimeout(
      takePrefetched(path, init.body, () => fetch(getApiBaseUrl() + path, { ...init, signal })),
    )
    const data = withBlankToString((await withTimeout(response.json())) as Reply | null)
    if (!data || typeof data !== 'object' || !('code' in data)) throw new TypeError('not a reply')
    // Some methods write it as text.
    data.code = Number(data.code)
    detectExpiredLogin(data, token)
    return { data, statusCode: response.status, header: Object.fromEntries(response.headers) }
  } catch (cause) {
    throw new NoResponseError(path, { cause })
  }
}

function toQueryString(params: Params) {
  const filled = Object.entries(params).filter(([, value]) => value !== undefined && value !== null)
  return new URLSearchParams(filled.map(([key, value]) => [key, String(value)])).toString()
}

/** The one road to the API server. Pages take it through `api`, which knows the paths. */
export const common = {
  /** Nothing reads this flag; `_setIsLoad` of the catalogue sets it. */
  isLoad: true,

  /** Calls back on every reply, whatever its `code`. */
  async post(path: string, params: Params = {}, callback?: Callback<unknown, unknown>, header: Header = {}) {
    const token = getTokenFor(path)
    const body = JSON.stringify({ ...params, token })
    const answer = await sendWithRepeatCheck(
      path,
      params,
      () =>
        send(path, token, {
          method: 'POST',
          credentials: requestRules.needsIdempotencyKey(path) ? 'omit' : 'same-origin',
          headers: addIdempotencyKey(path, { 'content-type': 'application/json', ...header, token }),
          body,
        }),
      ({ data }) => (needsLogin(data) ? 0 : data.code),
    )
    callback?.(answer)
    return answer.data
  },

  /** Calls back only when `code` is 1. */
  async get(path: string, params: Params = {}, callback?: Callback<unknown, unknown>) {
    const token = getTokenFor(path)
    const answer = await send(`${path}?${toQueryString({ ...params, token })}`, token, {
      headers: addIdempotencyKey(path, { token }),
    })
    if (answer.data.code === 1) callback?.(answer)
    return answer.data
  },

  /** Doesn't say who asks: addresses stand in the logs of web servers, where a token has no place. */
  async getWithoutToken(path: string, params: Params = {}) {
    return (await send(`${path}?${toQueryString(params)}`, '', {})).data
  },

  /** Sends files with form fields. Calls back only when `code` is 1. */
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
    const answer = await withLoading(send(path || '/api/common/upload', token, init), '上传中')
    if (answer.data.code === 1) callback?.(answer)
    return answer.data
  },
}
