import { needsLogin, getErrorMessage, retryOnce, type Reply } from '@/api'
import { toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import { createPageCheck } from '@/runtime'
import { openLoginAndWait } from '@/runtime/login'
import { getTopPage } from '@/runtime/stack'
import { $navTo } from './navigate'
import { discardIfUserChanged } from './user'

/** Action after the role check: show a message, open a page, or show a message and then open a page. */
export interface RoleRedirect {
  /** Message that tells the user why the role page doesn't open. */
  message?: string
  /** URL of the role page, or of the page where the user can apply for the role. */
  to?: string
}

/** Access check for the home page of a role, such as merchant, shop employee or driver. */
export interface RolePage<Data> {
  /** Text of the loading indicator during the role check. */
  loading?: string
  /** Asks the server whether the user has the role. */
  check: () => Promise<Reply<Data>>
  /** Returns what to do after the check, or undefined to stay on the current page. */
  redirect: (reply: Reply<Data>) => RoleRedirect | undefined
}

/** How long the message is shown before the page opens, in milliseconds. */
const readingTime = 1000

/**
 * Opens a role page if the server confirms that the user has the role. Otherwise tells the user why not, or opens the
 * page where the user can apply: `openRolePage(rolePages.staff)`.
 */
export async function openRolePage<Data>(rolePage: RolePage<Data>): Promise<void> {
  const { loading, check, redirect } = rolePage
  const isStillHere = createPageCheck()
  const page = getTopPage()
  const reply = await withLoading(discardIfUserChanged(retryOnce(check)), loading ?? false)
  if (!reply) return
  if (needsLogin(reply)) {
    toast(getErrorMessage(reply))
    const isLoggedIn = await openLoginAndWait(page)
    if (isLoggedIn) await openRolePage(rolePage)
    return
  }
  const { message, to } = redirect(reply) ?? {}
  if (message) toast(message)
  if (!to) return
  if (message) await new Promise((resolve) => setTimeout(resolve, readingTime))
  // Don't redirect users who have left the page in the meantime.
  if (isStillHere()) $navTo(to)
}
