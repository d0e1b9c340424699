import { signInFirst } from '@/runtime/signInFirst'
import { toast } from '@/common/feedback'

import { store } from '@/store'

/** Whether somebody is signed in; otherwise he is told, and shown where: `if (!loginFirst()) return` */
export function loginFirst() {
  if (store.login) return true
  toast('请您先登陆')
  // Time to read it.
  setTimeout(() => void signInFirst(), 300)
  return false
}
