import { getLabel } from '@/common/labels'
import { isSameNumber, type Numeric } from '@/common/numeric'
import type { Stored } from '@/common/storage'
import { getTrackPage } from '@/components/show/freight'
import { freightAgreeing, freightOffered, freightSigned, freightUnderWay, type FreightOrder } from '@/records/freight'
import type { QueryValues } from '@/runtime/pageUrl'
import type { PagePath } from '@/runtime/pages'

/**
 * Who looks at an order, and where. Lists: `hall` has what drivers can take, `driver` and `shipper` have their own.
 * The detail: `owed` and `agreed` are the driver's own, `offered` is what he may take, `party` is for the others.
 */
export type FreightView = 'hall' | 'driver' | 'shipper' | 'owed' | 'agreed' | 'offered' | 'party'

const details: Record<string, FreightView> = { 1: 'owed', 2: 'agreed', 3: 'offered' }
/** By the `type` that the detail is opened with. */
export const detailView = (type: unknown): FreightView => details[String(type)] ?? 'party'

/** The way that is being recorded on this phone. */
export type Recording = Pick<Stored['trajectories'], 'order_id'> | undefined

export type FreightDeed = 'take' | 'cancel' | 'confirm' | 'upload' | 'price' | 'rate'
/** A button: it opens a page, or does something. */
export interface FreightAction {
  text: string
  to?: [path: PagePath, query: QueryValues]
  deed?: FreightDeed
  /** Says more than it does. */
  quiet?: boolean
}

const cashier = (text: string, orderId: Numeric | null | undefined, type?: number): FreightAction => ({
  text,
  to: ['pages/pay/vxPay', { orderId, ...(type && { type }) }],
})

/** What somebody can do with an order, in the order of the buttons. */
export function freightActions(order: FreightOrder, view: FreightView, recording?: Recording): FreightAction[] {
  const status = Number(order.status)
  const no = (mark: Numeric | undefined) => Number(mark) === 0
  const recorded = Number(order.guiji_status) === 1
  /** One way at a time is recorded on a phone. */
  const running = !!recording?.order_id
  const mine = running && isSameNumber(recording.order_id, order.order_id)
  // The goods may be signed for before the driver ends his recording.
  const free = no(order.guiji_status) && (mine || (status === freightUnderWay && !running))
  const fee = cashier('物流服务费支付', order.order_id)

  const rows: [views: FreightView[], holds: boolean, action: FreightAction][] = [
    [['driver'], status === freightOffered, fee],
    [['owed'], status < freightAgreeing, fee],
    [['hall'], status === freightOffered, { text: '立即接单', deed: 'take' }],
    [['offered'], true, { text: '立即接单', deed: 'take' }],
    [['driver'], status === freightAgreeing, { text: '取消订单', deed: 'cancel', quiet: true }],
    [['driver'], status === freightAgreeing, { text: '确认运费', deed: 'confirm' }],
    [['shipper'], status === freightAgreeing, { text: '修改技术服务费和运费', deed: 'price' }],
    [['driver'], status === freightUnderWay, { text: '上传图片或视频', deed: 'upload' }],
    [
      ['driver', 'shipper'],
      status >= freightUnderWay,
      { text: '查看上传记录', to: ['pages/my/driverorder/uploadRecord', { id: order.id }], quiet: true },
    ],
    [
      ['shipper'],
      status >= freightUnderWay && no(order.shiji_postage_status),
      cashier('支付运费', order.shiji_postage_pay_orderid, 3),
    ],
    // Nobody waits with signing until the shipper has paid.
    [
      ['shipper'],
      status >= freightUnderWay && no(order.jishufei_status),
      cashier('支付技术服务费', order.jishu_pay_orderid, 2),
    ],
    [['driver'], free, { text: running ? '继续录轨迹' : '开始录轨迹', to: getTrackPage(order, 1) }],
    [
      ['driver'],
      status === freightUnderWay && recorded,
      { text: '已记录轨迹', to: getTrackPage(order, 1), quiet: true },
    ],
    [['owed', 'agreed'], free, { text: '开始记录轨迹', to: getTrackPage(order, 1) }],
    [['party'], status === freightSigned && no(order.comment_status), { text: '评价', deed: 'rate' }],
  ]
  return rows.filter(([views, holds]) => holds && views.includes(view)).map(([, , action]) => action)
}

const words = { 2: '待支付', 3: '待确认', 4: '待收货' }
/** How an order stands, in the words of a list. */
export function freightLabel({ status }: FreightOrder, view: FreightView) {
  if (view === 'hall' || view === 'offered') return getLabel({ 2: '待接单' }, status)
  return getLabel(view === 'shipper' || view === 'party' ? { ...words, 1: '待接单' } : words, status) || '已收货'
}

/**
 * Returns whether names and phone numbers are masked. A driver sees them in the order hall, to call the shipper before
 * taking an order. Among the driver's own orders they stay masked until the fee is paid.
 */
export const isMasked = ({ status }: FreightOrder, view: FreightView) =>
  view === 'owed' && Number(status) < freightAgreeing

/** Whole seconds until then, 0 once it is over. */
export function secondsUntil(time: string | null | undefined) {
  // Not every browser reads "2024-03-05 08:07".
  const text = String(time ?? '').replace(/^(\d+)-(\d+)-(\d+) /, '$1/$2/$3 ')
  return Math.max(0, Math.floor((Date.parse(text) - Date.now()) / 1000) || 0)
}
