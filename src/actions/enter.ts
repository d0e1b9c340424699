import { needsLogin, refusal, surely, type Reply } from '@/api'
import { toast } from '@/common/feedback'
import { whileLoading } from '@/common/whileLoading'
import { $navTo } from './navigate'
import { signInToGoOn } from '@/runtime/signInFirst'
import { topPage } from '@/runtime/stack'
import { own } from './user'
import { stillHere } from '@/runtime'

/** Where the server's answer leads: to a page, to words that say why not, or to both, the words first. */
export interface Outcome {
  say?: string
  to?: string
}

/** A door for people with a role: merchants, staff, drivers. */
export interface Gate<Data> {
  /** Title of the loading indicator while the server is asked. */
  loading?: string
  check: () => Promise<Reply<Data>>
  /** Nothing happens where it gives nothing back. */
  answer: (reply: Reply<Data>) => Outcome | undefined
}

const readingTime = 1000

/** Asks whether the user has the role, and lets him in or tells him where to apply: `enter(gates.staff)`. */
export async function enter<Data>(gate: Gate<Data>): Promise<void> {
  const { loading, check, answer } = gate
  const here = stillHere()
  const page = topPage()
  const reply = await whileLoading(own(surely(check)), loading ?? false)
  if (!reply) return
  // Whom the server doesn't know may well have the role.
  if (needsLogin(reply)) {
    toast(refusal(reply))
    return (await signInToGoOn(page)) ? enter(gate) : undefined
  }
  const { say, to } = answer(reply) ?? {}
  if (say) toast(say)
  if (!to) return
  if (say) await new Promise((resolve) => setTimeout(resolve, readingTime))
  // Whoever has left the page in the meantime is not sent anywhere.
  if (here()) $navTo(to)
}
