import { watch } from 'vue'
import { discardIfUserChanged } from '@/actions/user'
import { api, toSuccessReply } from '@/api'
import { toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import { useAsyncData, type LoadOptions } from '@/components/show/useAsyncData'

/** Loads the user's member record and stores it for the order page. */
async function loadAndStoreShopMember() {
  const request = api.vantel.getUserInfo({})
  // If the user has logged out in the meantime, this reply is undefined, and the record isn't stored.
  const replyForCurrentUser = await discardIfUserChanged(request)
  const member = replyForCurrentUser?.code === 1 ? replyForCurrentUser.data : undefined
  if (member) storage.set('vantelMembersInfo', member)
  return request
}

/**
 * Shows a toast whenever `asyncData` fails to load, and returns `asyncData`. Guests see no toast, because the product
 * list on the same page already asks them to log in.
 */
export function showLoadErrorsAsToasts<AsyncData extends { errorMessage: string; needsLogin: boolean }>(
  asyncData: AsyncData,
) {
  watch(
    () => asyncData.errorMessage,
    (errorMessage) => {
      if (errorMessage && !asyncData.needsLogin) toast(errorMessage)
    },
  )
  return asyncData
}

/**
 * Returns the stored member record. Loads the record if none is stored yet. This happens if the member opens a product
 * or the cart without visiting the shop's home page first. If loading fails, tries again when the member returns to the
 * page.
 */
export const useStoredShopMember = () =>
  showLoadErrorsAsToasts(
    useAsyncData(
      async () => {
        const storedMember = storage.get('vantelMembersInfo')
        return storedMember ? toSuccessReply(storedMember) : loadAndStoreShopMember()
      },
      { reloadOnShow: true, optional: true },
    ),
  )

/** Loads the user's member record and stores it for the order page. Shows a toast if this fails. */
export const useShopMember = (options?: LoadOptions & { optional?: boolean }) =>
  showLoadErrorsAsToasts(useAsyncData(loadAndStoreShopMember, options))
