import { toSuccessReply } from '@/api'
import { useAsyncData } from '@/components/show/useAsyncData'
import { store } from '@/store'
import { keepMembership } from './keepMembership'

/**
 * Loads the user's platform membership for a page whose prices depend on it. Users can't order from such a page until
 * the membership has loaded.
 */
export const useMembership = () =>
  useAsyncData(async () => (store.login ? keepMembership() : toSuccessReply(null)), {
    reloadOnShow: true,
    ignoreCode: true,
    errorMessage: '',
  })
