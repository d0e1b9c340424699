import { api, type Reply } from '@/api'
import { getLabel } from '@/common/labels'
import { isSameNumber, type Numeric } from '@/common/numeric'

export interface OrderedGoods {
  good_thumb?: string
  good_FullName?: string
  good_retailprice?: Numeric
  UnitName?: string
  good_num?: Numeric
  good_allMoney?: Numeric
}

/** An order of the members' shop, as its member and the staff see it. */
export interface MemberOrder {
  id?: Numeric
  order_no?: string
  pick_up_code?: Numeric | null
  /** 1 the member fetches it, 2 it is brought. */
  type?: Numeric
  status?: Numeric
  price?: Numeric
  goods?: OrderedGoods[]
  /** What bringing costs: in lists, and on the order's own page. */
  send_money?: Numeric
  psMoney?: Numeric
  speed?: { title?: string; time?: string; content?: string }[]
  user_address?: string
  create_time?: string
  /** Told to the staff: the member, his department and kind, and whether it is paid. */
  uname?: string
  dname?: string
  utype?: string
  payed?: string
}

export const waitsForMoney = ({ status }: MemberOrder) => isSameNumber(status, 6)

/** What an order's state is called by its member. */
export const memberWords = { 1: '进行中', 2: '已拣货', 3: '配送中', 4: '已完成', 5: '已退货', 6: '未支付' }

interface Deed {
  /** What is asked before. */
  ask: string
  send: (orderId: Numeric | undefined) => Promise<Reply<unknown>>
  /** What is said when it worked, if not the server's words. */
  done?: string
}

interface Queue {
  /** The states under which one finds orders, and which figure of the server says how many wait there. */
  tabs: readonly (readonly [tab: number, text: string, waiting?: 'a' | 'b'])[]
  /** What the button says, by the order's state, and in all others. */
  words: Readonly<Record<number, string>>
  otherwise: string
  deed: (status: number) => Deed | undefined
}

const pick: Deed = { ask: '确认拣货', send: (orderId) => api.vantel.pickOrderStatus({ orderId }) }
const handOver: Deed = { ask: '确认提货', send: (orderId) => api.vantel.ztOrderStatus({ orderId }) }
const dispatch: Deed = {
  ask: '确认发货',
  send: (orderId) => api.vantel.sendOrderStatus({ orderId, status: 3 }),
  done: '发货成功',
}
const deliver: Deed = { ask: '确认送达', send: (orderId) => api.vantel.sendOrderStatus({ orderId, status: 4 }) }

/** What the staff works through: orders to be picked, to be fetched, and to be brought. */
export const queues = {
  1: {
    tabs: [
      [0, '全部订单'],
      [1, '待拣货', 'a'],
      [2, '已完成'],
      [3, '已退货'],
    ],
    words: { 1: '未拣货', 5: '已退货' },
    otherwise: '待取货',
    deed: (status) => (status === 1 ? pick : undefined),
  },
  2: {
    tabs: [
      [1, '未提', 'a'],
      [2, '已提'],
      [3, '已退货'],
    ],
    words: { 4: '已提', 5: '已退货' },
    otherwise: '未提',
    deed: (status) => (status === 4 ? undefined : handOver),
  },
  3: {
    tabs: [
      [1, '待发货', 'a'],
      [2, '配送中', 'b'],
      [3, '已完成'],
    ],
    words: { 2: '确认发货', 3: '确认送达' },
    otherwise: '已完成',
    deed: (status) => ({ 2: dispatch, 3: deliver })[status],
  },
} as const satisfies Record<number, Queue>
export type QueueType = keyof typeof queues

/** The button of an order in a queue: its word, and what a tap does, if anything. */
export function buttonOf(type: QueueType, { status }: MemberOrder) {
  const { words, otherwise, deed }: Queue = queues[type]
  return { text: getLabel(words, status) || otherwise, deed: deed(Number(status)) }
}
