import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'

/** Puts goods into the cart, or takes them out: one change at a time, wherever on the page it is tapped. */
export function cartChanges(changed?: () => unknown) {
  let busy = false
  async function alone(deed: () => Promise<unknown>) {
    if (busy) return
    busy = true
    try {
      if (await deed()) await changed?.()
    } finally {
      busy = false
    }
  }
  const change = (goodId: Numeric | undefined, type: 1 | 2, done?: string) =>
    alone(() => submit({ call: () => api.vantel.addCar({ goodId, type }), successMessage: done }))
  return {
    change,
    add: (goodId: Numeric | undefined) => change(goodId, 1, '加入购物车'),
    remove: (goodId: Numeric | undefined) =>
      alone(
        async () =>
          (await showConfirm({ title: '提示', content: '确认删除', confirmText: '删除' })) &&
          (await submit({ call: () => api.vantel.delCar({ goodId }) })),
      ),
  }
}
export type CartChanges = ReturnType<typeof cartChanges>
