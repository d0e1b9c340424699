import { own } from '@/actions/user'
import { api, surely } from '@/api'
import { onShowSignedIn, turnAway } from '@/actions/onlyFor'
import { useLoaded } from '@/components/show/loaded'
import { stillHere } from '@/runtime'
import { store } from '@/store'

/** The signed-in service provider and his figures, as they are when the page is shown. Who is none is turned away. */
export function useServiceCentre() {
  const here = stillHere()
  const centre = useLoaded(
    async () => {
      const reply = await own(surely(() => api.Service.serviceCenter({})))
      if (store.login && reply && reply.code !== 1 && here()) void turnAway(reply)
      return reply ?? { code: 0, msg: '', data: null }
    },
    { refused: '' },
  )
  onShowSignedIn(centre.reload)
  return centre
}
