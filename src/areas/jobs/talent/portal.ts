import { api } from '@/api'
import { storage } from '@/common/storage'
import { useAsyncData } from '@/components/show/useAsyncData'
import { $emit, back, onShow, parseUrl, replaceUrl } from '@/runtime'
import { isSafeRedirect } from '@/runtime/safeLinks'
import { returnAfterLogin, openPortalLoginPage } from '@/runtime/login'
import { getHistoryEntries } from '@/runtime/stack'
import type { TalentUser } from './records'

/**
 * For pages about the talent who is signed in to the portal. Nobody is any more after a visit to the home tab, and
 * links lead here, too: those come to the portal's own login first. Who comes back from there as he went is led one page
 * further back.
 */
export function onlyTalents() {
  let asked = false
  onShow(() => {
    const known = Boolean(storage.get('talent_token'))
    if (!known && asked) return back()
    asked = !known
    return known || openPortalLoginPage()
  })
}

/**
 * Signs a talent in, and leads him back to what wanted the login. Gives back false where that was nothing but an entry to
 * the portal.
 */
export async function enterPortal(token: string) {
  storage.set('talent_token', token)
  $emit('portalSignedIn', undefined)
  // He may have gone on from the login page to set a new password.
  const login = getHistoryEntries()
    .map(([, page]) => parseUrl(page))
    .findLast(({ path }) => path.endsWith('talent/signIn/signIn'))
  const url = login?.query.url
  if (!url) return false
  // A page that waits below was opened by the app, and has what he typed.
  return (await returnAfterLogin(url)) || (isSafeRedirect(url) && (await replaceUrl(url)))
}

/** What the portal knows of him now: his own data, and all that he has applied for. */
export const useTalent = () => useAsyncData(() => api.talent.getUser({}), { reloadOnShow: true })

export const nameOf = ({ user_name, user_mobile }: TalentUser) => String(user_name || user_mobile || '游客')
