import { requireLogin } from '@/actions/requireLogin'

/**
 * Makes sure that the user is logged in. Guests see a message, then the login page opens. Returns false if they don't
 * log in:
 *
 *     if (!(await requireLoginWithToast())) return
 */
export const requireLoginWithToast = () => requireLogin('请您先登陆')
