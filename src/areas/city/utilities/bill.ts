import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import { OrderKind } from '@/records/orderKind'
import type { UtilityBill } from './replies'

/** Returns the rows that describe the customer of the water or gas company. */
export const getUtilityCustomerRows = ({ member }: UtilityBill, nameLabel: string): KeyValueRow[] => [
  [nameLabel, member?.用户名称],
  ['地址', member?.用户地址],
  ['电话', member?.用户电话],
  ['余额', member?.用户余额],
  ['性质', member?.用户性质],
]

/** Returns the details of an unpaid bill without the total, which the page header shows. */
export const getUtilityBillRows = ({ msg }: UtilityBill): KeyValueRow[] => [
  ['编号', msg?.用户编号],
  ['欠费月份', msg?.欠费月份],
  ['用量', msg?.用量],
  ['上次余额', msg?.上次余额],
  ['本次余额', msg?.本次余额],
]

/**
 * Creates the order that pays a bill. Takes the customer number from the bill, because the user may have entered a card
 * number instead.
 */
export const createUtilityBillOrder = ({ member, msg }: UtilityBill, companyId?: string) => ({
  merchant_id: companyId,
  water_name: member?.用户名称,
  house_number: msg?.用户编号,
  water_month: msg?.欠费月份,
  money: msg?.总欠费,
  order_type: OrderKind.utilities,
})
