import { submit } from '@/actions/submit'
import { api } from '@/api'
import type { Numeric } from '@/common/same'

/** Puts goods into the cart, or takes them out, piece by piece: one at a time, wherever on the page it is tapped. */
export function cartChanges(changed?: () => unknown) {
  let busy = false
  async function change(goodId: Numeric | undefined, type: 1 | 2, done?: string) {
    if (busy) return
    busy = true
    try {
      if (await submit({ call: () => api.vantel.addCar({ goodId, type }), done })) await changed?.()
    } finally {
      busy = false
    }
  }
  return { change, add: (goodId: Numeric | undefined) => change(goodId, 1, '加入购物车') }
}
