import { requireLogin } from '@/actions/requireLogin'

/**
 * Returns whether the user is signed in. Guests see a message and can sign in first:
 *
 *     if (!(await requireLoginWithToast())) return
 */
export const requireLoginWithToast = () => requireLogin('请您先登陆')
