import { api } from '@/api'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { TalentUser } from './records'

/** Loads the profile and all applications of the user who is logged in to the talent portal. */
export const usePortalUser = () => useAsyncData(() => api.talent.getUser({}), { reloadOnShow: true })

/** Returns the user's name, or the phone number if the user hasn't entered a name. */
export const getPortalUserName = ({ user_name, user_mobile }: TalentUser) => String(user_name || user_mobile || '游客')
