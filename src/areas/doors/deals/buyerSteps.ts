import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import { isSameNumber } from '@/common/numeric'
import { useRowPopup } from '@/components/list/useRowPopup'
import type { DoorOrder } from '@/records/doorOrder'
import { DoorState } from '@/records/doorState'
import { push } from '@/runtime'
import { findStatusAfterDelivery, parts, type DoorOrderAction, type Part } from '../orders'

/** Orders that a page shows: those of a list, or a single one. */
interface Shown {
  rows: DoorOrder[]
  reload: () => unknown
}

/**
 * What the buttons of a dealer's order do:
 *
 *     const { act, signing } = buyerSteps(list, merchantId)
 *
 *     <DealButtons :order="row" view="list" :act="act" />
 *     <DeliverySigningPopup v-model="signing.shown" :order="signing.row" @signed="list.reload" />
 */
export function useDealerOrderActions(shown: Shown, merchant_id?: string) {
  const signing = useRowPopup(shown, (order) => findStatusAfterDelivery(order) !== undefined)

  const pay = ({ id }: DoorOrder, daifutype: Part) =>
    push('pages/doorDupplyChain/buyWood/lijipay', { id, merchant_id, type: 2, daifutype })

  async function receive(order: DoorOrder) {
    if (!isSameNumber(order.jiu, 0)) return signing.open(order)
    if (!(await showConfirm({ title: '确认收货', content: '请检查货物', confirmText: '确认收货' }))) return undefined
    return received(order, shown.reload)
  }

  const followRepairs = () => push('pages/doorDupplyChain/require/userrequireview/userrequireview')
  const steps: Partial<Record<DoorOrderAction, (order: DoorOrder) => unknown>> = {
    payDeposit: (order) => pay(order, parts.deposit),
    payRest: (order) => pay(order, parts.rest),
    payFreight: (order) => payAlone(order, parts.freight, merchant_id),
    receive,
    repair: ({ id }) => push('pages/doorDupplyChain/require/service', { id }),
    repairing: followRepairs,
    repaired: followRepairs,
    review: openReview,
  }
  return { signing, act: (deed: DoorOrderAction, order: DoorOrder) => steps[deed]?.(order) }
}

/** The same for orders from the factory itself, where each part is paid alone and a tap is enough for the receipt. */
export function factorySteps(reload: () => unknown, merchant_id?: string) {
  const pay = (order: DoorOrder, part: Part) => payAlone(order, part, merchant_id)
  const steps: Partial<Record<DoorOrderAction, (order: DoorOrder) => unknown>> = {
    payDeposit: (order) => pay(order, parts.deposit),
    payRest: (order) => pay(order, parts.rest),
    payFreight: (order) => pay(order, parts.freight),
    receive: (order) => received(order, reload),
    review: openReview,
    refund: ({ id }) => push('pages/doorDupplyChain/my/refund', { id }),
  }
  return (deed: DoorOrderAction, order: DoorOrder) => steps[deed]?.(order)
}

/** Where a part is paid without any other. */
const payAlone = ({ id }: DoorOrder, type: Part, merchant_id?: string) =>
  push('pages/doorDupplyChain/buyWood/shenheOrderDetail', { id, merchant_id, type })
const openReview = ({ id }: DoorOrder) => push('pages/doorDupplyChain/my/evaluation', { id })

async function received(order: DoorOrder, reload: () => unknown) {
  const call = () =>
    api.door.orderChangeStatus({
      id: order.id,
      status:
        findStatusAfterDelivery(order) ??
        (isSameNumber(order.status, DoorState.sent) ? DoorState.restDue : DoorState.finished),
    })
  if (await submit({ call, loading: true, successMessage: true })) await reload()
}
