import type { MenuRow } from '@/components/show/MenuRows.vue'
import { OrderKind } from '@/records/orderKind'
import type { SmartOrder } from './replies'

/** What people call each `SmartOrderState`. */
export const rowLabels = { 1: '待接单', 2: '已接单', 3: '待付款', 4: '待评价', 5: '已完成' }
/** In words for him who posted it. */
export const ownLabels = { ...rowLabels, 1: '未接单' }

/** What a payment names it by, whichever page it is started on. */
export const payment = ({ id, order_price }: SmartOrder) => ({
  orderid: id,
  money: order_price,
  order_type: OrderKind.smartOrder,
})

/** What staff may do, by code. */
export const permissions: Record<string, MenuRow> = {
  1: { title: '智能订单', icon: 'i-magic-wand-duotone', to: '/pages/staff/smart_order/list' },
  2: { title: '会员推广', icon: 'i-qr-code-duotone', to: '/pages/appmerchant/mine/memberCode?isYg=1' },
}

/** The codes of what somebody may do; they come joined with ",". */
export const codesOf = (staff_auth: unknown) =>
  String(staff_auth ?? '')
    .split(',')
    .filter(Boolean)
