import { requireLoginOnShow, leavePageWithError } from '@/actions/pageAccess'
import { discardIfUserChanged } from '@/actions/user'
import { api, retryOnce } from '@/api'
import { useAsyncData } from '@/components/show/useAsyncData'
import { createPageCheck } from '@/runtime'
import { store } from '@/store'

/**
 * Lets only service providers open the page. Returns the provider's account and sales figures, which are reloaded
 * whenever the page is shown.
 */
export function requireServiceProvider() {
  const isStillHere = createPageCheck()
  let isServiceProvider = false
  const providerAccount = useAsyncData(
    async () => {
      const reply = await discardIfUserChanged(retryOnce(() => api.Service.serviceCenter({})))
      // There is nothing to show, because the user has logged out or switched accounts in the meantime.
      if (!reply) return { code: 0, msg: '', data: null }
      isServiceProvider ||= reply.code === 1
      // If an earlier request has succeeded, keep the page open, because the server may just be busy.
      if (!isServiceProvider && store.login && isStillHere()) void leavePageWithError(reply)
      return reply
    },
    { errorMessage: false },
  )
  requireLoginOnShow(providerAccount.reload)
  return providerAccount
}
