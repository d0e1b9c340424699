import { discardIfUserChanged } from '@/actions/user'
import { api, retryOnce } from '@/api'
import { requireLoginOnShow, leavePageWithError } from '@/actions/pageAccess'
import { useAsyncData } from '@/components/show/useAsyncData'
import { createPageCheck } from '@/runtime'
import { store } from '@/store'

/**
 * Lets only service providers open the page. Returns the user's service provider account with its sales figures, and
 * reloads it whenever the page is shown.
 */
export function requireServiceProvider() {
  const isStillHere = createPageCheck()
  const providerAccount = useAsyncData(
    async () => {
      const reply = await discardIfUserChanged(retryOnce(() => api.Service.serviceCenter({})))
      // The user has logged out or changed in the meantime, so there is nothing to show.
      if (!reply) return { code: 0, msg: '', data: null }
      const isServiceProvider = reply.code === 1
      if (!isServiceProvider && store.login && isStillHere()) void leavePageWithError(reply)
      return reply
    },
    { errorMessage: false },
  )
  requireLoginOnShow(providerAccount.reload)
  return providerAccount
}
