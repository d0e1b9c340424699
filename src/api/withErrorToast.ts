import { toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import { hasContent } from '@/common/coerce'
import { createPageCheck, getTopPage } from '@/runtime/stack'
import { openLoginPage, openLoginAndWait } from '@/runtime/login'
import { isLoginExpired, needsLogin, AbortedError, getErrorMessage, toastIfNoResponse, type Reply } from './request'

interface RequestOptions<Answer> {
  /** Whether the reply means success. By default, it does if its `code` is 1. */
  isSuccess?: (reply: Answer) => boolean
  /** Show the loading indicator during the request. A string replaces its usual text. */
  loading?: boolean | string
  /** Message if there is no response, for requests that may have been successful: '可能已经兑换了，先看看订单'. */
  noResponseMessage?: string
  /** Message to show instead of the server's error message. `false` shows no message. */
  errorMessage?: string | false
}

/**
 * Sends a request, and sends it again if the server returns an error, which may only mean that the server was busy.
 * Doesn't retry if the server wants a login: `await retryOnce(() => api.merchant.Merchant_status({}))`.
 */
export async function retryOnce<Answer extends Reply<unknown, unknown>>(
  send: () => Promise<Answer>,
  isSuccess = (reply: Answer) => reply.code === 1,
) {
  const firstReply = await send()
  return isSuccess(firstReply) || needsLogin(firstReply) ? firstReply : send()
}

/**
 * Whether a reply means success, for methods that don't always return code 1. Code 200 also means success, and so does
 * any other code if the reply contains data. An empty reply may only mean that the server is busy.
 */
export function isLikelySuccess(reply: Reply<unknown, unknown>) {
  if (reply.code === 1) return true
  if (needsLogin(reply)) return false
  return reply.code === 200 || (typeof reply.data === 'object' && hasContent(reply.data))
}

/**
 * Waits for a reply and changes its code to 1 if the reply means success. Use this for methods that don't always return
 * code 1:
 * `await withErrorToast(ignoreCode(api.owner.water_owner({ … })))`. `useAsyncData` has an option with the same name.
 */
export async function acceptAnySuccessCode<Answer extends Reply<unknown, unknown>>(
  request: Promise<Answer>,
): Promise<Answer> {
  const reply = await request
  return isLikelySuccess(reply) ? { ...reply, code: 1 } : reply
}

/**
 * Waits for the reply of a method that returns its payload in `msg`, and moves the payload to `data`:
 * `useAsyncData(() => moveMsgToData(api.merchant.getMerchantOne({ merchant_id })))`.
 */
export async function moveMsgToData<Payload>(request: Promise<Reply<unknown, Payload>>): Promise<Reply<Payload>> {
  const { code, msg } = await request
  if (code === 1) return { code, msg: '', data: msg }
  // With other codes, `msg` is usually an error message, but it may still be the payload.
  const payload = typeof msg === 'object' ? msg : undefined
  return { code, msg: getErrorMessage({ msg }), data: payload as Payload }
}

/**
 * Waits for a reply and returns it if it means success. Otherwise shows an error message and returns false:
 *
 *     const reply = await withErrorToast(api.user.del_address({ id }), { loading: '删除中' })
 *     if (!reply) return
 *
 * If the user has started the request, pass a function instead of a promise. If the server wants a login, the login
 * page opens, and the function is called again afterwards:
 *
 *     const reply = await withErrorToast(() => api.user.water({ house_number }))
 */
export async function withErrorToast<Data, Msg>(
  request: Promise<Reply<Data, Msg>> | (() => Promise<Reply<Data, Msg>>),
  options: RequestOptions<Reply<Data, Msg>> = {},
): Promise<Reply<Data, Msg> | false> {
  const { isSuccess = ({ code }) => code === 1, loading = false, noResponseMessage, errorMessage } = options
  const page = getTopPage()
  const isStillHere = createPageCheck()
  try {
    const reply = await withLoading(typeof request === 'function' ? request() : request, loading)
    if (isSuccess(reply)) return reply
    // Always tell users that they have to log in, even if error messages are replaced or turned off.
    const customMessage = needsLogin(reply) ? undefined : errorMessage
    if (customMessage !== false) toast(customMessage ?? getErrorMessage(reply))
    if (typeof request === 'function' && needsLogin(reply)) {
      const isLoggedIn = await openLoginAndWait(page)
      return isLoggedIn ? await withErrorToast(request, options) : false
    }
    if (isStillHere() && isLoginExpired(reply)) void openLoginPage()
  } catch (error) {
    if (!(error instanceof AbortedError)) throw error
    toastIfNoResponse(error, noResponseMessage)
  }
  return false
}
