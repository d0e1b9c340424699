import { toSuccessReply } from '@/api'
import { useAsyncData } from '@/components/show/useAsyncData'
import { store } from '@/store'
import { loadMembershipIntoStore } from './loadMembershipIntoStore'

/**
 * Loads the user's platform membership into the store each time the page is shown. Call this on pages with member
 * prices. Users can't order from the page until the membership has loaded. Returns the async data of the membership.
 */
export function useMembership() {
  async function loadMembership() {
    const isGuest = !store.login
    return isGuest ? toSuccessReply(null) : loadMembershipIntoStore()
  }
  return useAsyncData(loadMembership, { reloadOnShow: true, acceptAnySuccessCode: true, errorMessage: false })
}
