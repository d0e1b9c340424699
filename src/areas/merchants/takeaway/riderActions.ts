import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import { formatAddress } from '@/common/formatAddress'
import { DeliveryState } from '@/records/deliveryState'
import { push } from '@/runtime'
import type { TakeawayOrder } from './takeawayOrder'
import type { RiderAction } from './takeawayStatus'

const updateDeliveryStatus = (order_id: number | undefined, status: DeliveryState) =>
  api.leg_work.doRiderEditStatus({ order_id, status })

/** Labels, messages and requests for the actions that riders can take on an order. */
export const riderActions = {
  grab: {
    text: '抢单',
    question: '确认抢单？',
    successMessage: '抢单成功',
    send: (order_id?: number) => api.leg_work.doRiderGetOrder({ order_id }),
  },
  fetch: {
    text: '取货',
    question: '确认已取货？',
    successMessage: '取货成功',
    send: (order_id?: number) => updateDeliveryStatus(order_id, DeliveryState.onItsWay),
  },
  deliver: {
    text: '送达',
    question: '确认已经送达了吗？',
    successMessage: '配送成功',
    send: (order_id?: number) => updateDeliveryStatus(order_id, DeliveryState.arrived),
  },
} satisfies Record<RiderAction, object>

interface RiderActionOptions {
  /** Reloads the page's data after the action. Not called after `grab`, which opens another page. */
  reload: () => unknown
  /** Ask the rider to confirm the action first. This is the default. */
  askFirst?: boolean
}

/** Returns the text of the confirmation dialog. It identifies the order, because the dialog covers the order's card. */
function getConfirmationText({ id, deliveryAddress }: TakeawayOrder, action: RiderAction) {
  const address = formatAddress(deliveryAddress?.address, deliveryAddress?.detailed_address)
  return [riderActions[action].question, id && `#${id}`, address].filter(Boolean).join('\n')
}

/** Submits a rider's action, such as delivering an order. After accepting an order (`grab`), opens the order's page. */
export async function submitRiderAction(
  order: TakeawayOrder,
  action: RiderAction,
  { reload, askFirst = true }: RiderActionOptions,
) {
  const { id } = order
  const { text, successMessage, send } = riderActions[action]
  if (askFirst) {
    const content = getConfirmationText(order, action)
    const isConfirmed = await showConfirm({ title: '提示', content, confirmText: text })
    if (!isConfirmed) return
  }

  const isAcceptingOrder = action === 'grab'
  const openOrder = () => push('pages/wmall/wmaller/order_detail/order_detail', { id })
  const reply = await submit({
    call: () => send(id),
    loading: true,
    successMessage,
    // Open an accepted order immediately, and show the success message on its page.
    ...(isAcceptingOrder && { next: openOrder, messageDelay: 0 }),
  })
  if (reply && !isAcceptingOrder) await reload()
}
