import { push } from '.'
import { stack } from './stack'

/** Whether somebody is about to sign in, so that nothing need lead him there. */
export const signingIn = () => Boolean(stack.top?.path?.startsWith('pages/login/'))

/** Opens the login page; afterwards the user is back on his page, with all that he has typed. */
export const signInFirst = async () => !signingIn() && push('pages/login/login', { url: stack.top?.url })
