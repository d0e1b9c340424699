import { api } from '@/api'
import { storage } from '@/common/storage'
import { useLoaded } from '@/components/show/loaded'
import { onShow, replace } from '@/runtime'
import type { TalentUser } from './records'

/**
 * For pages about the talent who is signed in to the portal. Nobody is any more after a visit to the home tab, and
 * links lead here, too: those come to the portal's own login first.
 */
export function onlyTalents() {
  onShow(() => (storage.get('talent_token') ? undefined : replace('pages/userModule/talent/signIn/signIn')))
}

/** What the portal knows of him now: his own data, and all that he has applied for. */
export const useTalent = () => useLoaded(() => api.talent.getUser({}), { show: true })

export const nameOf = ({ user_name, user_mobile }: TalentUser) => String(user_name || user_mobile || '游客')
