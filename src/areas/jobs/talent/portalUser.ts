import { api } from '@/api'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { TalentUser } from './records'

/** Loads the user's talent portal profile and service applications, and reloads them when the page is shown again. */
export const useTalentPortalUser = () => useAsyncData(() => api.talent.getUser({}), { reloadOnShow: true })

/** Returns the user's name, the phone number if there is no name, or "游客" (guest) if both are missing. */
export const getTalentDisplayName = ({ user_name, user_mobile }: TalentUser) =>
  String(user_name || user_mobile || '游客')
