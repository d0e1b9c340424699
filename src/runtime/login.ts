import { watch } from 'vue'
import { storage } from '@/common/storage'
import { backTo, push } from '.'
import { isLoginPage, getHistoryEntries, stack, getTopPage, type Page } from './stack'

declare module './events' {
  interface AppEvents {
    /** Somebody has signed in to the talent portal. */
    portalSignedIn: undefined
  }
}

/** Whether somebody is about to sign in, so that nothing need lead him there. */
export const isOnLoginPage = () => isLoginPage(stack.top)

/** The login to the talent portal that the server has refused last. The portal has a login page of its own. */
let expiredPortalToken: string | undefined
export const markPortalLoginExpired = (token: string) => void (expiredPortalToken = token)

/** Opens that page; afterwards the talent is back on this one, with all that he has typed. */
export const openPortalLoginPage = () => push('pages/userModule/talent/signIn/signIn', { url: stack.top?.url })

/** Opens the login page; afterwards the user is back on his page, with all that he has typed. */
export async function openLoginPage() {
  if (isOnLoginPage()) return false
  if (expiredPortalToken && expiredPortalToken === storage.get('talent_token')) return openPortalLoginPage()
  return push('pages/login/login', { url: stack.top?.url })
}

/** Somebody has signed in, and is on his way back to the page that wanted it. */
let isReturningFromLogin = false
export async function returnAfterLogin(url: string) {
  isReturningFromLogin = true
  try {
    return await backTo(url)
  } finally {
    isReturningFromLogin = false
  }
}

/** The pages on which something waits for a login. */
const pagesAwaitingLogin = new Set<string | undefined>()

/**
 * Leads a user to the login who has begun a deed on `page`, and waits until he is back. Says whether the deed goes on:
 * only if he has signed in. If he has tapped several deeds there, only the first goes on. Pages call `actions/signedIn`,
 * which leads only guests there.
 */
export async function openLoginAndWait(page: Page | undefined = getTopPage(), open: () => unknown = openLoginPage) {
  const id = page?.id
  const isTop = () => stack.top?.id === id
  // Whoever has gone on meanwhile no longer wants it. The page itself may have led him to the login.
  if (pagesAwaitingLogin.has(id) || !(isTop() || isOnLoginPage())) return false
  pagesAwaitingLogin.add(id)
  try {
    if (isTop()) await open()
    /** He may read the terms above the login page. */
    const isOver = () => !stack.pendingNavigations && (isTop() || !getHistoryEntries().some(([below]) => below === id))
    return (
      !isOver() &&
      (await new Promise<boolean>((resolve) => {
        const end = watch(
          isOver,
          () => {
            end()
            resolve(isTop() && isReturningFromLogin)
          },
          { flush: 'sync' },
        )
      }))
    )
  } finally {
    pagesAwaitingLogin.delete(id)
  }
}
