import { fromJson, listOf } from '@/common/given'
import { same } from '@/common/same'
import { storage } from '@/common/storage'
import { push, useQuery } from '@/runtime'
import type { MemberGoods } from './shop'

/** Leads to where these goods are ordered: 1 out of the cart, 2 from their own page. */
export const openOrder = (lines: readonly MemberGoods[], source: 1 | 2) =>
  push('pages/Vantel/user/makeOrder', { orderData: JSON.stringify(lines), source, user: storage.get('user_id') })

/** What is to be ordered there. Whoever signs in on that page as somebody else doesn't get the other one's goods. */
export function useOrderLines() {
  const { orderData, user } = useQuery()
  return user && !same(user, storage.get('user_id')) ? [] : listOf<MemberGoods>(fromJson(orderData))
}
