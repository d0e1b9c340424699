import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import { QuantityChange } from './codes'
import type { MemberShopProduct } from './shop'

/**
 * Creates functions that change the cart. They ignore further taps while a change is in progress. After each successful
 * change, they call `onChange` with the product and the number of added units, which is negative after a removal.
 */
export function createCartActions(onChange?: (product: MemberShopProduct, addedUnits: number) => unknown) {
  /** The change in progress. Resolves to false if the change has failed. */
  let runningChange: Promise<boolean> | undefined
  function runOneAtATime(sendChange: () => Promise<boolean>) {
    runningChange ??= sendChange().finally(() => (runningChange = undefined))
    return runningChange
  }

  const changeQuantity = (product: MemberShopProduct, addedUnits: 1 | -1, successMessage?: string) =>
    runOneAtATime(async () => {
      const type = addedUnits === 1 ? QuantityChange.oneMore : QuantityChange.oneFewer
      const reply = await submit({ call: () => api.vantel.addCar({ goodId: product.id, type }), successMessage })
      if (reply) await onChange?.(product, addedUnits)
      return Boolean(reply)
    })
  const addToCart = (product: MemberShopProduct) => changeQuantity(product, 1, '加入购物车')
  const removeFromCart = (product: MemberShopProduct) =>
    runOneAtATime(async () => {
      const isConfirmed = await showConfirm({ title: '提示', content: '确认删除', confirmText: '删除' })
      if (!isConfirmed) return false
      const reply = await submit({ call: () => api.vantel.delCar({ goodId: product.id }) })
      if (reply) await onChange?.(product, -Number(product.good_num))
      return Boolean(reply)
    })

  /**
   * Waits for the change in progress. Returns false if the change has failed. The member then sees an error message.
   */
  async function waitForRunningChange() {
    const isSuccessful = await runningChange
    return isSuccessful ?? true
  }
  return { changeQuantity, addToCart, removeFromCart, waitForRunningChange }
}
export type CartActions = ReturnType<typeof createCartActions>
