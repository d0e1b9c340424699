import { toast } from '@/common/feedback'
import { whileLoading } from '@/common/whileLoading'
import { hasContent } from '@/common/given'
import { stillHere, topPage } from '@/runtime/stack'
import { signInFirst, signInToGoOn } from '@/runtime/signInFirst'
import { loginEnded, needsLogin, NoAnswer, refusal, tellNoAnswer, type Reply } from './request'

interface AskOptions<Answer> {
  /** Whether the server agreed, where another `code` than 1 says so, or its words do. */
  agrees?: (reply: Answer) => boolean
  /** Shows the loading indicator meanwhile, with this title or the usual one. */
  loading?: boolean | string
  /** What to say without an answer, when the server may have done it all the same: '可能已经兑换了，先看看订单'. */
  lost?: string
  /** What to say in place of the server's words when it refuses. */
  refused?: string
}

/**
 * A refusal can be a bad moment of the server as well as its way to say that there is nothing. So the second one counts,
 * except where a login is wanted: `await surely(() => api.merchant.Merchant_status({}))`.
 */
export async function surely<Answer extends Reply<unknown, unknown>>(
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
export const hasCome = (reply: Reply<unknown, unknown>) =>
  reply.code === 1 ||
  (!needsLogin(reply) && (reply.code === 200 || (typeof reply.data === 'object' && hasContent(reply.data))))

/** Asks such a method, as `anyCode: true` does for `useLoaded`: `await ask(anyCode(api.owner.water_owner({ … })))`. */
export async function anyCode<Answer extends Reply<unknown, unknown>>(call: Promise<Answer>): Promise<Answer> {
  const reply = await call
  return hasCome(reply) ? { ...reply, code: 1 } : reply
}

/** For methods that answer in `msg`: `useLoaded(() => inMsg(api.merchant.getMerchantOne({ merchant_id })))`. */
export async function inMsg<Found>(call: Promise<Reply<unknown, Found>>): Promise<Reply<Found>> {
  const { code, msg } = await call
  if (code === 1) return { code, msg: '', data: msg }
  // Beside another code it can still be what was asked for, if it isn't words.
  return { code, msg: refusal({ msg }), data: (typeof msg === 'object' ? msg : undefined) as Found }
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
export async function ask<Data, Msg>(
  call: Promise<Reply<Data, Msg>> | (() => Promise<Reply<Data, Msg>>),
  options: AskOptions<Reply<Data, Msg>> = {},
): Promise<Reply<Data, Msg> | false> {
  const { agrees = ({ code }) => code === 1, loading = false, lost, refused } = options
  const page = topPage()
  const here = stillHere()
  try {
    const reply = await whileLoading(typeof call === 'function' ? call() : call, loading)
    if (agrees(reply)) return reply
    // Nothing else helps whoever isn't signed in.
    toast((needsLogin(reply) ? undefined : refused) ?? refusal(reply))
    if (typeof call === 'function' && needsLogin(reply)) return (await signInToGoOn(page)) && (await ask(call, options))
    if (here() && loginEnded(reply)) void signInFirst()
  } catch (error) {
    if (!(error instanceof NoAnswer)) throw error
    tellNoAnswer(error, lost)
  }
  return false
}
