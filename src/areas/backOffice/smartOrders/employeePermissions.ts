import type { MenuRow } from '@/components/show/MenuRows.vue'

/** Menu items that a merchant can make available to an employee, keyed by permission code. */
export const employeePermissions: Record<string, MenuRow> = {
  1: { title: '智能订单', icon: 'i-magic-wand-duotone', to: '/pages/staff/smart_order/list' },
  2: { title: '会员推广', icon: 'i-qr-code-duotone', to: '/pages/appmerchant/mine/memberCode?isYg=1' },
}

/** Splits an employee's `staff_auth` into permission codes: "1,2" becomes ["1", "2"]. */
export const parsePermissionCodes = (staffAuth: unknown) =>
  String(staffAuth ?? '')
    .split(',')
    .filter(Boolean)
