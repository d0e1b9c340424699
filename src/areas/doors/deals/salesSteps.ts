/*
 * Derives an order's buttons from its two payment times. Before the deposit, only "付订金" is
 * offered; after it, "完成" and "付尾款"; once both are paid, only "完成".
 */
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import type { DoorOrder } from '@/records/doorOrder'
import { push } from '@/runtime'
import { parts } from '../orders'

/** What a salesman does with an order that he has placed for a consumer, as it stands by its payments. */
export function salesSteps(reload: () => unknown, merchant_id?: string) {
  const setAmount = ({ id }: DoorOrder, type: number) =>
    push('pages/doorDupplyChain/agentSell/changeMoney', { id, merchant_id, type })

  async function finish({ id }: DoorOrder) {
    if (!(await showConfirm({ title: '确认完成', content: '请确认订单', confirmText: '完成' }))) return
    // The reload depends on a truthy result from `submit`; otherwise the list stays as it is.
    if (await submit({ call: () => api.door.endSelfOrder({ id }), loading: true, successMessage: true })) await reload()
  }

  return (order: DoorOrder) => {
    // A missing time becomes NaN, which is not above 0, so it counts as unpaid just like 0.
    const paid = Number(order.deposit_time) > 0
    const paidAll = Number(order.small_balance_time) > 0
    return [
      ...(paid ? [{ text: '完成', plain: true, act: () => finish(order) }] : []),
      ...(paid && !paidAll ? [{ text: '付尾款', act: () => setAmount(order, parts.rest) }] : []),
      ...(paid ? [] : [{ text: '付订金', act: () => setAmount(order, parts.deposit) }]),
    ]
  }
}
