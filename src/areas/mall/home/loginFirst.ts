import { requireLogin } from '@/actions/requireLogin'

/** `if (!(await loginFirst())) return` */
export const loginFirst = () => requireLogin('请您先登陆')
