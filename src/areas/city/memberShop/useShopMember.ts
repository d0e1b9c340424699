import { watch } from 'vue'
import { discardIfUserChanged } from '@/actions/user'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import { useAsyncData, type LoadOptions } from '@/components/show/useAsyncData'

/** Loads the user's member record and stores it, because the order page reads it from the storage. */
async function loadShopMember() {
  const request = api.vantel.getUserInfo({})
  // Undefined if the user has logged out since the request was sent.
  const currentUserReply = await discardIfUserChanged(request)
  if (currentUserReply?.code === 1 && currentUserReply.data) storage.set('vantelMembersInfo', currentUserReply.data)
  return request
}

/**
 * Shows toasts with the server's error messages for `asyncData`, on pages that have no other place for them. Guests get
 * no toast, because the list of products already asks them to log in.
 */
export function toastLoadErrors<AsyncData extends { errorMessage: string; needsLogin: boolean }>(asyncData: AsyncData) {
  watch(
    () => asyncData.errorMessage,
    (errorMessage) => {
      if (errorMessage && !asyncData.needsLogin) toast(errorMessage)
    },
  )
  return asyncData
}

/** Loads the user's member record in the members' shop. */
export const useShopMember = (options?: LoadOptions & { optional?: boolean }) =>
  toastLoadErrors(useAsyncData(loadShopMember, options))
