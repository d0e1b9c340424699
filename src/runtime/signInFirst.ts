import { watch } from 'vue'
import { storage } from '@/common/storage'
import { backTo, push } from '.'
import { isLogin, kept, stack, topPage, type Page } from './stack'

declare module './events' {
  interface AppEvents {
    /** Somebody has signed in to the talent portal. */
    portalEntered: undefined
  }
}

/** Whether somebody is about to sign in, so that nothing need lead him there. */
export const signingIn = () => isLogin(stack.top)

/** The login to the talent portal that the server has refused last. The portal has a login page of its own. */
let ended: string | undefined
export const endPortalLogin = (token: string) => void (ended = token)

/** Opens that page; afterwards the talent is back on this one, with all that he has typed. */
export const signInToPortal = () => push('pages/userModule/talent/signIn/signIn', { url: stack.top?.url })

/** Opens the login page; afterwards the user is back on his page, with all that he has typed. */
export async function signInFirst() {
  if (signingIn()) return false
  if (ended && ended === storage.get('talent_token')) return signInToPortal()
  return push('pages/login/login', { url: stack.top?.url })
}

/** Somebody has signed in, and is on his way back to the page that wanted it. */
let signedIn = false
export async function backSignedIn(url: string) {
  signedIn = true
  try {
    return await backTo(url)
  } finally {
    signedIn = false
  }
}

/** The pages on which something waits for a login. */
const waiting = new Set<string | undefined>()

/**
 * Leads a user to the login who has begun a deed on `page`, and waits until he is back. Says whether the deed goes on:
 * only if he has signed in. If he has tapped several deeds there, only the first goes on. Pages call `actions/signedIn`,
 * which leads only guests there.
 */
export async function signInToGoOn(page: Page | undefined = topPage(), open: () => unknown = signInFirst) {
  const id = page?.id
  const isTop = () => stack.top?.id === id
  // Whoever has gone on meanwhile no longer wants it. The page itself may have led him to the login.
  if (waiting.has(id) || !(isTop() || signingIn())) return false
  waiting.add(id)
  try {
    if (isTop()) await open()
    /** He may read the terms above the login page. */
    const isOver = () => !stack.turning && (isTop() || !kept().some(([below]) => below === id))
    return (
      !isOver() &&
      (await new Promise<boolean>((resolve) => {
        const end = watch(
          isOver,
          () => {
            end()
            resolve(isTop() && signedIn)
          },
          { flush: 'sync' },
        )
      }))
    )
  } finally {
    waiting.delete(id)
  }
}
