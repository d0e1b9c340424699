import { api, type Reply } from '@/api'
import { getCodeLabel } from '@/common/labels'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { QueueType } from './codes'

export interface OrderedProduct {
  good_thumb?: string
  good_FullName?: string
  good_retailprice?: Numeric
  UnitName?: string
  good_num?: Numeric
  good_allMoney?: Numeric
}

/** An order in the members' shop, as members and staff see it. */
export interface MemberOrder {
  id?: Numeric
  order_no?: string
  pick_up_code?: Numeric | null
  /** See `DeliveryMethod`. */
  type?: Numeric
  /** See `MemberOrderStatus`. */
  status?: Numeric
  price?: Numeric
  goods?: OrderedProduct[]
  /** Delivery fee in yuan, in lists of orders. */
  send_money?: Numeric
  /** Delivery fee in yuan, in the details of a single order. */
  psMoney?: Numeric
  /** The order's timeline: what has happened to the order so far. */
  speed?: { title?: string; time?: string; content?: string }[]
  user_address?: string
  create_time?: string

  // Only staff receive the following fields.
  /** The member's name. */
  uname?: string
  /** The member's department. */
  dname?: string
  /** Label for the member's type. */
  utype?: string
  /** Label that says whether the order is paid. */
  payed?: string
}

export const MemberOrderStatus = { placed: 1, picked: 2, inDelivery: 3, finished: 4, returned: 5, unpaid: 6 } as const

export const isMemberOrderUnpaid = ({ status }: MemberOrder) => isSameNumber(status, MemberOrderStatus.unpaid)

/** Labels for the order statuses, as members see them. */
export const orderStatusLabels = {
  [MemberOrderStatus.placed]: '进行中',
  [MemberOrderStatus.picked]: '已拣货',
  [MemberOrderStatus.inDelivery]: '配送中',
  [MemberOrderStatus.finished]: '已完成',
  [MemberOrderStatus.returned]: '已退货',
  [MemberOrderStatus.unpaid]: '未支付',
}

interface StaffAction {
  /** Question in the confirmation dialog. */
  question: string
  sendRequest: (orderId: Numeric | undefined) => Promise<Reply<unknown>>
  /** Message after a success. By default, the app shows the server's message. */
  successMessage?: string
}

interface StaffQueue {
  /** The queue's tabs. `countField` is the field of the `getNum` reply that contains the number of waiting orders. */
  tabs: readonly (readonly [tab: number, text: string, countField?: 'a' | 'b'])[]
  /** Button texts, keyed by order status. */
  buttonTexts: Readonly<Record<number, string>>
  /** Button text for all other statuses. */
  defaultButtonText: string
  /** Returns the action of an order's button, or undefined if staff have nothing left to do. */
  findAction: (status: number) => StaffAction | undefined
}

const confirmPicked: StaffAction = {
  question: '确认拣货',
  sendRequest: (orderId) => api.vantel.pickOrderStatus({ orderId }),
}
const confirmHandedOver: StaffAction = {
  question: '确认提货',
  sendRequest: (orderId) => api.vantel.ztOrderStatus({ orderId }),
}
const startDelivery: StaffAction = {
  question: '确认发货',
  sendRequest: (orderId) => api.vantel.sendOrderStatus({ orderId, status: MemberOrderStatus.inDelivery }),
  successMessage: '发货成功',
}
const confirmDelivered: StaffAction = {
  question: '确认送达',
  sendRequest: (orderId) => api.vantel.sendOrderStatus({ orderId, status: MemberOrderStatus.finished }),
}

export const staffQueues: Readonly<Record<QueueType, StaffQueue>> = {
  [QueueType.picking]: {
    tabs: [
      [0, '全部订单'],
      [1, '待拣货', 'a'],
      [2, '已完成'],
      [3, '已退货'],
    ],
    buttonTexts: { [MemberOrderStatus.placed]: '未拣货', [MemberOrderStatus.returned]: '已退货' },
    defaultButtonText: '待取货',
    findAction: (status) => (status === MemberOrderStatus.placed ? confirmPicked : undefined),
  },
  [QueueType.pickup]: {
    tabs: [
      [1, '未提', 'a'],
      [2, '已提'],
      [3, '已退货'],
    ],
    buttonTexts: { [MemberOrderStatus.finished]: '已提', [MemberOrderStatus.returned]: '已退货' },
    defaultButtonText: '未提',
    findAction: (status) => (status === MemberOrderStatus.finished ? undefined : confirmHandedOver),
  },
  [QueueType.delivery]: {
    tabs: [
      [1, '待发货', 'a'],
      [2, '配送中', 'b'],
      [3, '已完成'],
    ],
    buttonTexts: { [MemberOrderStatus.picked]: '确认发货', [MemberOrderStatus.inDelivery]: '确认送达' },
    defaultButtonText: '已完成',
    findAction(status) {
      if (status === MemberOrderStatus.picked) return startDelivery
      if (status === MemberOrderStatus.inDelivery) return confirmDelivered
      return undefined
    },
  },
}

/** Returns the text and the action of an order's button. The action is undefined if staff have nothing left to do. */
export function getStaffOrderButton(queueType: QueueType, { status }: MemberOrder) {
  const { buttonTexts, defaultButtonText, findAction } = staffQueues[queueType]
  const text = getCodeLabel(buttonTexts, status) || defaultButtonText
  return { text, action: findAction(Number(status)) }
}
