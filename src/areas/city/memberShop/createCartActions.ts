import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { QuantityChange } from './codes'

/**
 * Creates functions that change the cart. They ignore further taps while a change is in progress, and call `onChange`
 * after each successful change.
 */
export function createCartActions(onChange?: () => unknown) {
  let isBusy = false
  async function runOneAtATime(change: () => Promise<unknown>) {
    if (isBusy) return
    isBusy = true
    try {
      const hasChanged = await change()
      if (hasChanged) await onChange?.()
    } finally {
      isBusy = false
    }
  }

  const changeQuantity = (productId: Numeric | undefined, type: QuantityChange, successMessage?: string) =>
    runOneAtATime(() => submit({ call: () => api.vantel.addCar({ goodId: productId, type }), successMessage }))
  const addToCart = (productId: Numeric | undefined) => changeQuantity(productId, QuantityChange.oneMore, '加入购物车')
  const removeFromCart = (productId: Numeric | undefined) =>
    runOneAtATime(async () => {
      const isConfirmed = await showConfirm({ title: '提示', content: '确认删除', confirmText: '删除' })
      return isConfirmed && submit({ call: () => api.vantel.delCar({ goodId: productId }) })
    })
  return { changeQuantity, addToCart, removeFromCart }
}
export type CartActions = ReturnType<typeof createCartActions>
