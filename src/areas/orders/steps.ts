import { api, ask } from '@/api'
import { confirm, toast, toastDone } from '@/common/feedback'
import { payInWeChat } from '@/actions/pay'
import type { Order } from './record'

const moves = {
  cancel: { status: 7, question: '是否取消订单？', done: '取消订单成功', failed: '取消失败' },
  receive: { status: 4, question: '是否确认收货？', done: '确认收货成功', failed: '确认失败' },
}

/** Cancels an order, or confirms that it has come, once the buyer has said yes. Gives back the new status. */
export async function moveOrder({ id }: Order, move: keyof typeof moves) {
  const { status, question, done, failed } = moves[move]
  if (!(await confirm({ title: '提示', content: question }))) return undefined
  const { code } = await api.merchant.OrderEditor({ id, status })
  if (code !== 1) return void toast(failed)
  toastDone(done)
  return status
}

/** Pays by WeChat for an order that was placed before; tells whether it is paid. */
export async function payPlaced(order: object) {
  const reply = await ask(api.payment.doPay<Record<string, unknown> | null>({ type: 1, ...order }), { loading: true })
  return reply ? payInWeChat(reply.data ?? {}) : false
}
