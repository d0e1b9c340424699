import { toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import { hasContent } from '@/common/coerce'
import { createPageCheck, getTopPage } from '@/runtime/stack'
import { openLoginPage, openLoginAndWait } from '@/runtime/login'
import { isLoginExpired, needsLogin, AbortedError, getErrorMessage, toastNoResponse, type Reply } from './request'

interface RequestOptions<Answer> {
  /** Whether the server agreed, where another `code` than 1 says so, or its words do. */
  isSuccess?: (reply: Answer) => boolean
  /** Shows the loading indicator meanwhile, with this title or the usual one. */
  loading?: boolean | string
  /** What to say without an answer, when the server may have done it all the same: '可能已经兑换了，先看看订单'. */
  noResponseMessage?: string
  /** What to say in place of the server's words when it refuses. */
  errorMessage?: string
}

/**
 * A refusal can be a bad moment of the server as well as its way to say that there is nothing. So the second one counts,
 * except where a login is wanted: `await surely(() => api.merchant.Merchant_status({}))`.
 */
export async function retryOnce<Answer extends Reply<unknown, unknown>>(
  ask: () => Promise<Answer>,
  agreed = (reply: Answer) => reply.code === 1,
) {
  const reply = await ask()
  return agreed(reply) || needsLogin(reply) ? reply : ask()
}

/**
 * Whether anything has come from a method whose `code` tells nothing. It may be 200 for everything, also for an empty
 * list; where a login is wanted, or the server is busy, an empty one says nothing either.
 */
export const hasReplyData = (reply: Reply<unknown, unknown>) =>
  reply.code === 1 ||
  (!needsLogin(reply) && (reply.code === 200 || (typeof reply.data === 'object' && hasContent(reply.data))))

/** Asks such a method, as `anyCode: true` does for `useAsyncData`: `await ask(anyCode(api.owner.water_owner({ … })))`. */
export async function ignoreCode<Answer extends Reply<unknown, unknown>>(call: Promise<Answer>): Promise<Answer> {
  const reply = await call
  return hasReplyData(reply) ? { ...reply, code: 1 } : reply
}

/** For methods that answer in `msg`: `useAsyncData(() => msgToData(api.merchant.getMerchantOne({ merchant_id })))`. */
export async function msgToData<Found>(call: Promise<Reply<unknown, Found>>): Promise<Reply<Found>> {
  const { code, msg } = await call
  if (code === 1) return { code, msg: '', data: msg }
  // Beside another code it can still be what was asked for, if it isn't words.
  return { code, msg: getErrorMessage({ msg }), data: (typeof msg === 'object' ? msg : undefined) as Found }
}

/**
 * Waits for a reply and gives it back when the server agreed. A refusal is shown to the user and
 * gives nothing back, nor does a request without an answer. Whose login has ended signs in and comes back:
 *
 *     const reply = await ask(api.user.del_address({ id }), { loading: '删除中' })
 *     if (!reply) return
 *
 * What the user himself asks for, and not the page, is a function. It leads guests to the login, too, and is called again
 * once he is back:
 *
 *     const reply = await ask(() => api.user.water({ house_number }))
 */
export async function withErrorToast<Data, Msg>(
  call: Promise<Reply<Data, Msg>> | (() => Promise<Reply<Data, Msg>>),
  options: RequestOptions<Reply<Data, Msg>> = {},
): Promise<Reply<Data, Msg> | false> {
  const { isSuccess = ({ code }) => code === 1, loading = false, noResponseMessage, errorMessage } = options
  const page = getTopPage()
  const isStillHere = createPageCheck()
  try {
    const reply = await withLoading(typeof call === 'function' ? call() : call, loading)
    if (isSuccess(reply)) return reply
    // Nothing else helps whoever isn't signed in.
    toast((needsLogin(reply) ? undefined : errorMessage) ?? getErrorMessage(reply))
    if (typeof call === 'function' && needsLogin(reply))
      return (await openLoginAndWait(page)) && (await withErrorToast(call, options))
    if (isStillHere() && isLoginExpired(reply)) void openLoginPage()
  } catch (error) {
    if (!(error instanceof AbortedError)) throw error
    toastNoResponse(error, noResponseMessage)
  }
  return false
}
