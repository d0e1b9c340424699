import { store } from '@/store'

/** Returns the user's nickname, or the phone number if there is no nickname. Guests are called "游客". */
export const getUserDisplayName = () => store.userInfo.user_nickname || store.userInfo.mobile || '游客'
