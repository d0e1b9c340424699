import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import { OrderKind } from '@/records/orderKind'
import type { UtilityBill } from './replies'

/** Whose account it is. */
export const holderOf = ({ member }: UtilityBill, name: string): KeyValueRow[] => [
  [name, member?.用户名称],
  ['地址', member?.用户地址],
  ['电话', member?.用户电话],
  ['余额', member?.用户余额],
  ['性质', member?.用户性质],
]

/** For what it is owed; how much stands above. */
export const owedIn = ({ msg }: UtilityBill): KeyValueRow[] => [
  ['编号', msg?.用户编号],
  ['欠费月份', msg?.欠费月份],
  ['用量', msg?.用量],
  ['上次余额', msg?.上次余额],
  ['本次余额', msg?.本次余额],
]

/** The order by which it is paid. The company finds the account by its own number, not by what was typed. */
export const paymentOf = ({ member, msg }: UtilityBill, merchant_id?: string) => ({
  merchant_id,
  water_name: member?.用户名称,
  house_number: msg?.用户编号,
  water_month: msg?.欠费月份,
  money: msg?.总欠费,
  order_type: OrderKind.utilities,
})
