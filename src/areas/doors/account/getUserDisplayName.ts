import { store } from '@/store'

/** Returns the user's nickname or phone number. For guests, returns "游客" (guest). */
export const getUserDisplayName = () => store.userInfo.user_nickname || store.userInfo.mobile || '游客'
