import { storage } from '@/common/storage'
import { push } from '.'
import { stack } from './stack'

declare module './events' {
  interface AppEvents {
    /** Somebody has signed in to the talent portal. */
    portalEntered: undefined
  }
}

/** Whether somebody is about to sign in, so that nothing need lead him there. */
export const signingIn = () => Boolean(stack.top?.path?.startsWith('pages/login/'))

/** The login to the talent portal that the server has refused last. The portal has a login page of its own. */
let ended: string | undefined
export const endPortalLogin = (token: string) => void (ended = token)

/** What somebody was about to do, and has to do again: the phone may sign him in so fast that he believes it is done. */
export type Undone = 'deed' | 'payment'

/** Opens that page; afterwards the talent is back on this one, with all that he has typed. */
export const signInToPortal = (undone?: Undone) =>
  push('pages/userModule/talent/signIn/signIn', { url: stack.top?.url, undone })

/** Opens the login page; afterwards the user is back on his page, with all that he has typed, or on the page `url`. */
export async function signInFirst(url = stack.top?.url, undone: Undone = 'deed') {
  if (signingIn()) return false
  if (ended && ended === storage.get('talent_token')) return signInToPortal(undone)
  return push('pages/login/login', { url })
}
