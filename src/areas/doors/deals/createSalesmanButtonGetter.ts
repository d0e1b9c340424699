import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import type { DoorOrder } from '@/records/doorOrder'
import { push } from '@/runtime'
import { doorPayments } from '../orders'

interface OrderButton {
  text: string
  /** Make the button less prominent. */
  plain?: boolean
  act: () => unknown
}

/**
 * Creates a function that returns the buttons for an order that a salesman has placed for a consumer. The buttons
 * depend on what the consumer has already paid.
 */
export function createSalesmanButtonGetter(reloadOrders: () => unknown, merchant_id?: string) {
  const openAmountForm = ({ id }: DoorOrder, type: number) =>
    push('pages/doorDupplyChain/agentSell/changeMoney', { id, merchant_id, type })

  async function finishOrder({ id }: DoorOrder) {
    if (!(await showConfirm({ title: '确认完成', content: '请确认订单', confirmText: '完成' }))) return
    const reply = await submit({ call: () => api.door.endSelfOrder({ id }), loading: true, successMessage: true })
    if (reply) await reloadOrders()
  }

  return (order: DoorOrder): OrderButton[] => {
    const isDepositPaid = Number(order.deposit_time) > 0
    const isFinalPaymentMade = Number(order.small_balance_time) > 0
    if (!isDepositPaid) return [{ text: '付订金', act: () => openAmountForm(order, doorPayments.deposit) }]

    const finishButton = { text: '完成', plain: true, act: () => finishOrder(order) }
    const finalPaymentButton = { text: '付尾款', act: () => openAmountForm(order, doorPayments.finalPayment) }
    return isFinalPaymentMade ? [finishButton] : [finishButton, finalPaymentButton]
  }
}
