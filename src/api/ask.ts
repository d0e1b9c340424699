import { $Loading, toast } from '@/common/feedback'
import { needsLogin, NoAnswer, refusal, tellNoAnswer, type Reply } from './request'

interface AskOptions {
  /** Shows the loading indicator meanwhile, with this title or the usual one. */
  loading?: boolean | string
  /** What to say without an answer, when the server may have done it all the same: '可能已经兑换了，先看看订单'. */
  lost?: string
  /** What to say in place of the server's words when it refuses. */
  refused?: string
}

/** For methods that answer in `msg`: `useLoaded(() => inMsg(api.merchant.getMerchantOne({ merchant_id })))`. */
export async function inMsg<Found>(call: Promise<Reply<unknown, Found>>): Promise<Reply<Found>> {
  const { code, msg } = await call
  return { code, msg: code === 1 ? '' : refusal({ msg }), data: msg }
}

/**
 * Waits for a reply and gives it back when the server agreed. A refusal is shown to the user and
 * gives nothing back, nor does a request without an answer:
 *
 *     const reply = await ask(api.user.del_address({ id }), { loading: '删除中' })
 *     if (!reply) return
 */
export async function ask<Data, Msg>(
  call: Promise<Reply<Data, Msg>>,
  { loading, lost, refused }: AskOptions = {},
): Promise<Reply<Data, Msg> | undefined> {
  if (loading) $Loading(true, loading === true ? '' : loading)
  try {
    const reply = await call
    if (reply.code === 1) return reply
    // Nothing else helps whose login has ended.
    toast((needsLogin(reply) ? undefined : refused) ?? refusal(reply))
  } catch (error) {
    if (!(error instanceof NoAnswer)) throw error
    tellNoAnswer(error, lost)
  } finally {
    if (loading) $Loading(false)
  }
  return undefined
}
