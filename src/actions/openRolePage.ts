import { needsLogin, getErrorMessage, retryOnce, type Reply } from '@/api'
import { toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import { $navTo } from './navigate'
import { openLoginAndWait } from '@/runtime/login'
import { getTopPage } from '@/runtime/stack'
import { discardIfUserChanged } from './user'
import { createPageCheck } from '@/runtime'

/** Where the server's answer leads: to a page, to words that say why not, or to both, the words first. */
export interface RoleRedirect {
  message?: string
  to?: string
}

/** A door for people with a role: merchants, staff, drivers. */
export interface RolePage<Data> {
  /** Title of the loading indicator while the server is asked. */
  loading?: string
  check: () => Promise<Reply<Data>>
  /** Nothing happens where it gives nothing back. */
  redirect: (reply: Reply<Data>) => RoleRedirect | undefined
}

const readingTime = 1000

/** Asks whether the user has the role, and lets him in or tells him where to apply: `enter(gates.staff)`. */
export async function openRolePage<Data>(gate: RolePage<Data>): Promise<void> {
  const { loading, check, redirect } = gate
  const isStillHere = createPageCheck()
  const page = getTopPage()
  const reply = await withLoading(discardIfUserChanged(retryOnce(check)), loading ?? false)
  if (!reply) return
  // Whom the server doesn't know may well have the role.
  if (needsLogin(reply)) {
    toast(getErrorMessage(reply))
    return (await openLoginAndWait(page)) ? openRolePage(gate) : undefined
  }
  const { message, to } = redirect(reply) ?? {}
  if (message) toast(message)
  if (!to) return
  if (message) await new Promise((resolve) => setTimeout(resolve, readingTime))
  // Whoever has left the page in the meantime is not sent anywhere.
  if (isStillHere()) $navTo(to)
}
