import { hasContent } from '@/common/coerce'
import { toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import { openLoginPage, openLoginAndWait } from '@/runtime/login'
import { createPageCheck, getTopPage } from '@/runtime/stack'
import {
  isLoginExpired,
  needsLogin,
  AbortedError,
  getErrorMessage,
  toastIfNoResponse,
  toSuccessReply,
  type Reply,
} from './request'

interface RequestOptions<Answer> {
  /** Returns whether the request succeeded. By default, this is the case if the reply's `code` is 1. */
  isSuccess?: (reply: Answer) => boolean
  /** Show the loading indicator during the request. Pass a string to change its text. */
  loading?: boolean | string
  /** Message if there is no response. It should say that the request may still have succeeded: '网络不太好，可能已兑换，请先查看订单'. */
  noResponseMessage?: string
  /** Message to show instead of the server's error message. Pass `false` to show no message. */
  errorMessage?: string | false
}

/**
 * Sends a request, and retries it once if the server returns an error, because the server may only have been busy.
 * Doesn't retry if the user has to log in: `await retryOnce(() => api.merchant.Merchant_status({}))`. `send` may return
 * undefined if there was nothing to request.
 */
export async function retryOnce<Answer extends Reply<unknown, unknown> | undefined>(
  send: () => Promise<Answer>,
  isSuccess = (reply: NonNullable<Answer>) => reply.code === 1,
) {
  const firstReply = await send()
  if (!firstReply || isSuccess(firstReply) || needsLogin(firstReply)) return firstReply
  return send()
}

/**
 * Whether a request has probably succeeded, for methods that don't always return code 1 after success. Code 200 also
 * indicates success, and so does any other code if the reply contains data.
 */
export function isLikelySuccess(reply: Reply<unknown, unknown>) {
  if (reply.code === 1) return true
  if (needsLogin(reply)) return false
  if (reply.code === 200) return true
  // A reply without data may only mean that the server is busy.
  return typeof reply.data === 'object' && hasContent(reply.data)
}

/**
 * Waits for a reply and sets its code to 1 if the request has probably succeeded. Use this function for methods that
 * don't always return code 1 after success: `await withErrorToast(acceptAnySuccessCode(api.owner.water_owner({ … })))`.
 * `useAsyncData` has an option with the same name.
 */
export async function acceptAnySuccessCode<Answer extends Reply<unknown, unknown>>(
  request: Promise<Answer>,
): Promise<Answer> {
  const reply = await request
  return isLikelySuccess(reply) ? { ...reply, code: 1 } : reply
}

/**
 * Waits for the reply of a method that returns its payload in `msg`, and moves this payload to `data`:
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
 * Waits for several replies, and returns one reply with all their data in an array. If a request has failed, returns its
 * error instead: `useAsyncData(() => combineReplies(ids.map((goodId) => api.door.goodsDetail({ goodId }))))`.
 */
export async function combineReplies<Data>(requests: Promise<Reply<Data>>[]): Promise<Reply<Data[] | null>> {
  const replies = await Promise.all(requests)
  const errorReply = replies.find(({ code }) => code !== 1)
  return errorReply ? { ...errorReply, data: null } : toSuccessReply(replies.map(({ data }) => data))
}

/**
 * Waits for a reply and returns it if the request succeeded. Otherwise, shows an error message and returns false:
 *
 *     const reply = await withErrorToast(api.user.del_address({ id }), { loading: '删除中' })
 *     if (!reply) return
 *
 * For requests that the user has started, pass a function instead of a promise. If the user has to log in, the login
 * page opens, and the function is called again after the login:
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
    // Users must always know that they have to log in, even if the caller replaces or hides the error message.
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
