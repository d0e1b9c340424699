import { push } from '@/runtime'
import { stack } from '@/runtime/stack'

/** Opens the login page; afterwards the user is back on his page, with all that he has typed. */
export const signInFirst = () => push('pages/login/login', { url: stack.top?.url })
