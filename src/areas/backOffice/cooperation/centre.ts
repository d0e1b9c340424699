import { discardIfUserChanged } from '@/actions/user'
import { api, retryOnce } from '@/api'
import { requireLoginOnShow, denyAccess } from '@/actions/pageAccess'
import { useAsyncData } from '@/components/show/useAsyncData'
import { createPageCheck } from '@/runtime'
import { store } from '@/store'

/** The signed-in service provider and his figures, as they are when the page is shown. Who is none is turned away. */
export function useServiceCentre() {
  const isStillHere = createPageCheck()
  const centre = useAsyncData(
    async () => {
      const reply = await discardIfUserChanged(retryOnce(() => api.Service.serviceCenter({})))
      if (store.login && reply && reply.code !== 1 && isStillHere()) void denyAccess(reply)
      return reply ?? { code: 0, msg: '', data: null }
    },
    { errorMessage: '' },
  )
  requireLoginOnShow(centre.reload)
  return centre
}
