import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import { isSameNumber } from '@/common/numeric'
import { useRowPopup } from '@/components/list/useRowPopup'
import type { DoorOrder } from '@/records/doorOrder'
import { DoorState } from '@/records/doorState'
import { push } from '@/runtime'
import { findStatusAfterDelivery, doorPayments, type DoorOrderAction, type DoorPayment } from '../orders'

type ActionHandlers = Partial<Record<DoorOrderAction, (order: DoorOrder) => unknown>>

/** The orders on a page. An order page passes a list with a single row. */
interface OrderList {
  rows: DoorOrder[]
  reload: () => unknown
}

/**
 * Handles the buttons of a dealer's orders. `signing` is the state of the pop-up for signing for a delivery:
 *
 *     const { runAction, signing } = useDealerOrderActions(list, merchantId)
 *
 *     <DoorOrderActions :order="row" view="list" :run-action="runAction" />
 *     <DeliverySigningPopup v-model="signing.isOpen" :order="signing.row" @signed="list.reload" />
 */
export function useDealerOrderActions(list: OrderList, merchant_id?: string) {
  const hasDeliveryToConfirm = (order: DoorOrder) => findStatusAfterDelivery(order) !== undefined
  const signing = useRowPopup(list, hasDeliveryToConfirm)

  async function signOrConfirmDelivery(order: DoorOrder) {
    const needsSignature = !isSameNumber(order.jiu, 0)
    if (needsSignature) return signing.open(order)
    const isConfirmed = await showConfirm({ title: '确认收货', content: '请检查货物', confirmText: '确认收货' })
    return isConfirmed ? confirmDeliveryAndReload(order, list.reload) : undefined
  }

  const openPaymentPage = ({ id }: DoorOrder, payment: DoorPayment) =>
    push('pages/doorDupplyChain/buyWood/lijipay', { id, merchant_id, type: 2, daifutype: payment })
  const openRepairList = () => push('pages/doorDupplyChain/require/userrequireview/userrequireview')
  const handlers: ActionHandlers = {
    payDeposit: (order) => openPaymentPage(order, doorPayments.deposit),
    payFinalPayment: (order) => openPaymentPage(order, doorPayments.finalPayment),
    payShippingFee: (order) => openSinglePaymentPage(order, doorPayments.shippingFee, merchant_id),
    confirmDelivery: signOrConfirmDelivery,
    bookRepair: ({ id }) => push('pages/doorDupplyChain/require/service', { id }),
    repairInProgress: openRepairList,
    repairFinished: openRepairList,
    writeReview: openOrderReviewForm,
  }
  return { signing, runAction: (action: DoorOrderAction, order: DoorOrder) => handlers[action]?.(order) }
}

/**
 * Creates a function that handles the buttons of orders from the door factory. For these orders, dealers pay each
 * amount separately, and confirm a delivery with a single tap.
 */
export function createFactoryOrderActionHandler(reloadOrders: () => unknown, merchant_id?: string) {
  const openPaymentPage = (order: DoorOrder, payment: DoorPayment) => openSinglePaymentPage(order, payment, merchant_id)
  const handlers: ActionHandlers = {
    payDeposit: (order) => openPaymentPage(order, doorPayments.deposit),
    payFinalPayment: (order) => openPaymentPage(order, doorPayments.finalPayment),
    payShippingFee: (order) => openPaymentPage(order, doorPayments.shippingFee),
    confirmDelivery: (order) => confirmDeliveryAndReload(order, reloadOrders),
    writeReview: openOrderReviewForm,
    requestRefund: ({ id }) => push('pages/doorDupplyChain/my/refund', { id }),
  }
  return (action: DoorOrderAction, order: DoorOrder) => handlers[action]?.(order)
}

/** Opens the page for paying a single amount, such as the shipping fee. */
const openSinglePaymentPage = ({ id }: DoorOrder, payment: DoorPayment, merchant_id?: string) =>
  push('pages/doorDupplyChain/buyWood/shenheOrderDetail', { id, merchant_id, type: payment })

const openOrderReviewForm = ({ id }: DoorOrder) => push('pages/doorDupplyChain/my/evaluation', { id })

/** Tells the server that the buyer has received an order, and then reloads the orders on the page. */
async function confirmDeliveryAndReload(order: DoorOrder, reloadOrders: () => unknown) {
  // For some types of orders from the factory, `findStatusAfterDelivery` returns undefined.
  const defaultStatus = isSameNumber(order.status, DoorState.sent) ? DoorState.restDue : DoorState.finished
  const status = findStatusAfterDelivery(order) ?? defaultStatus
  const reply = await submit({
    call: () => api.door.orderChangeStatus({ id: order.id, status }),
    loading: true,
    successMessage: true,
  })
  if (reply) await reloadOrders()
}
