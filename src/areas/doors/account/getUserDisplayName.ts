import { store } from '@/store'

/** How somebody is called at the head of his own pages. */
export const getUserDisplayName = () => store.userInfo.user_nickname || store.userInfo.mobile || '游客'
