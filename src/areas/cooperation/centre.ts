import { own } from '@/actions/user'
import { api, refusal } from '@/api'
import { turnAway } from '@/areas/roles/onlyFor'
import { useLoaded } from '@/components/show/loaded'
import { stillHere } from '@/runtime'

/** The signed-in service provider and his figures. Whoever is none is led back, and told why. */
export const useServiceCentre = () =>
  useLoaded(
    async () => {
      const here = stillHere()
      const reply = await own(api.Service.serviceCenter({}))
      if (reply && reply.code !== 1 && here()) void turnAway(refusal(reply))
      return reply ?? { code: 0, msg: '', data: null }
    },
    { show: true, refused: '' },
  )
