import { discardIfUserChanged } from '@/actions/user'
import { api, retryOnce } from '@/api'
import { requireLoginOnShow, denyAccess } from '@/actions/pageAccess'
import { useAsyncData } from '@/components/show/useAsyncData'
import { createPageCheck } from '@/runtime'
import { store } from '@/store'

/**
 * Loads the user's service provider account and its sales figures each time the page is shown. Closes the page if the
 * user isn't a service provider.
 */
export function useProviderCentre() {
  const isStillHere = createPageCheck()
  const providerCentre = useAsyncData(
    async () => {
      const reply = await discardIfUserChanged(retryOnce(() => api.Service.serviceCenter({})))
      const isRefused = store.login && reply && reply.code !== 1
      if (isRefused && isStillHere()) void denyAccess(reply)
      return reply ?? { code: 0, msg: '', data: null }
    },
    { errorMessage: false },
  )
  requireLoginOnShow(providerCentre.reload)
  return providerCentre
}
