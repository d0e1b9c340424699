/*
 * Carries out a rider's step on an order: `moveOn` looks the step up in a table of texts and
 * requests, asks the rider if wanted, submits the request, and then either opens the order's page
 * or reloads the current one.
 */
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import { DeliveryState } from '@/records/deliveryState'
import { push } from '@/runtime'
import type { RiderStep } from './flow'
import type { TakeawayOrder } from './record'

/**
 * Fixes the status now and takes the order's ID later, which gives these entries the same `send`
 * as `grab`.
 */
const edit = (status: DeliveryState) => (order_id?: number) => api.leg_work.doRiderEditStatus({ order_id, status })

export const riderMoves = {
  grab: {
    text: '抢单',
    question: '确认抢单？',
    done: '抢单成功',
    send: (order_id?: number) => api.leg_work.doRiderGetOrder({ order_id }),
  },
  fetch: { text: '取货', question: '确认已取货？', done: '取货成功', send: edit(DeliveryState.onItsWay) },
  deliver: { text: '送达', question: '确认已经送达了吗？', done: '配送成功', send: edit(DeliveryState.arrived) },
} satisfies Record<RiderStep, object>

/** Moves an order on for its rider, and shows how it stands then: one that he has grabbed on its own page. */
export async function moveOn({ id }: TakeawayOrder, step: RiderStep, reload: () => unknown, asks = true) {
  const { text, question, done, send } = riderMoves[step]
  if (asks && !(await showConfirm({ title: '提示', content: question, confirmText: text }))) return
  const leave = { next: () => push('pages/wmall/wmaller/order_detail/order_detail', { id }), messageDelay: 0 }
  const moved = await submit({
    call: () => send(id),
    loading: true,
    successMessage: done,
    ...(step === 'grab' && leave),
  })
  // A falsy reply skips the reload, and so does `grab`, whose `next` leads to another page.
  if (moved && step !== 'grab') await reload()
}
