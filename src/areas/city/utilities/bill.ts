import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import { OrderKind } from '@/records/orderKind'
import type { UtilityBill } from './replies'

/** Returns labelled rows with the customer's data at the water or gas company. */
export const getUtilityCustomerRows = ({ member }: UtilityBill, nameLabel: string): KeyValueRow[] => [
  [nameLabel, member?.用户名称],
  ['地址', member?.用户地址],
  ['电话', member?.用户电话],
  ['余额', member?.用户余额],
  ['性质', member?.用户性质],
]

/** Returns labelled rows with the details of an unpaid bill. The total is missing, because the header shows it. */
export const getUtilityBillRows = ({ msg: bill }: UtilityBill): KeyValueRow[] => [
  ['编号', bill?.用户编号],
  ['欠费月份', bill?.欠费月份],
  ['用量', bill?.用量],
  ['上次余额', bill?.上次余额],
  ['本次余额', bill?.本次余额],
]

/**
 * Creates the order that pays a water or gas bill. Gas bills use the water fields too. `house_number` must be the
 * customer number from the bill, because the user may have searched by card number.
 */
export const createUtilityBillOrder = ({ member, msg: bill }: UtilityBill, companyId?: string) => ({
  merchant_id: companyId,
  water_name: member?.用户名称,
  house_number: bill?.用户编号,
  water_month: bill?.欠费月份,
  money: bill?.总欠费,
  order_type: OrderKind.utilities,
})
