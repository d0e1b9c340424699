import { signedIn } from '@/actions/signedIn'

/** `if (!(await loginFirst())) return` */
export const loginFirst = () => signedIn('请您先登陆')
