import { storage } from '@/common/storage'
import { push } from '.'
import { stack } from './stack'

/** Whether somebody is about to sign in, so that nothing need lead him there. */
export const signingIn = () => Boolean(stack.top?.path?.startsWith('pages/login/'))

/** The login to the talent portal that the server has refused last. The portal has a login page of its own. */
let ended: string | undefined
export const endPortalLogin = (token: string) => void (ended = token)

/** Opens the login page; afterwards the user is back on his page, with all that he has typed, or on the page `url`. */
export async function signInFirst(url = stack.top?.url) {
  if (signingIn()) return false
  if (ended && ended === storage.get('talent_token')) return push('pages/userModule/talent/signIn/signIn')
  return push('pages/login/login', { url })
}
