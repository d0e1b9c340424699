import { signInFirst } from '@/actions/signInFirst'
import { own } from '@/actions/user'
import { api, needsLogin, refusal } from '@/api'
import { onShowSignedIn, turnAway } from '@/actions/onlyFor'
import { useLoaded } from '@/components/show/loaded'
import { stillHere } from '@/runtime'
import { store } from '@/store'

/** The signed-in service provider and his figures, as they are when the page is shown. Who is none is turned away. */
export function useServiceCentre() {
  const centre = useLoaded(
    async () => {
      const here = stillHere()
      const reply = await own(api.Service.serviceCenter({}))
      if (store.login && reply && reply.code !== 1 && here()) {
        void (needsLogin(reply) ? signInFirst() : turnAway(refusal(reply)))
      }
      return reply ?? { code: 0, msg: '', data: null }
    },
    { refused: '' },
  )
  onShowSignedIn(centre.reload)
  return centre
}
