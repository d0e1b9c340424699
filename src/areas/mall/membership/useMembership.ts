import { toSuccessReply } from '@/api'
import { useAsyncData } from '@/components/show/useAsyncData'
import { store } from '@/store'
import { loadMembershipIntoStore } from './loadMembershipIntoStore'

/**
 * Loads the user's platform membership for a page whose prices depend on it. Users can't order from such a page until
 * the membership has loaded.
 */
export const useMembership = () =>
  useAsyncData(async () => (store.login ? loadMembershipIntoStore() : toSuccessReply(null)), {
    reloadOnShow: true,
    acceptAnySuccessCode: true,
    errorMessage: false,
  })
