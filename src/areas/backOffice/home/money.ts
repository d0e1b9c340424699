/*
 * Builds the menu rows for a merchant's loans, bills, balance and bank card from the shop in the
 * store. The bills row links to the URL that `bills` returns for `order_type` 0.
 */
import { maskCard } from '@/common/masks'
import type { MenuRow } from '@/components/show/MenuRows.vue'
import { pageUrl } from '@/runtime'
import { store } from '@/store'

/** The bills of the shop, as far as they are of these kinds. */
export const bills = (title: string, order_type: string | number, is_coupon: string | number = 0) =>
  pageUrl('pages/appmerchant/index/purchaseVoucher/purchaseVoucher2', {
    order_type,
    is_coupon,
    title,
    id: store.merchantInfo.id,
  })

/** What every merchant does with his money. */
export function moneyRows() {
  const { born_balance, cash_card_no } = store.merchantInfo
  // A balance of 0 shows as "0元"; null or undefined gives "–元". If `maskCard` returns an empty
  // text, the card row shows 去设置.
  return {
    loan: { title: '马上融资', icon: 'i-hand-coins-duotone', to: '/pages/userModule/loans/loans' },
    bills: { title: '账单明细', icon: 'i-receipt-duotone', to: bills('账单明细', 0) },
    balance: { title: '余额', icon: 'i-wallet-duotone', value: `${born_balance ?? '–'}元` },
    card: {
      title: '银行卡',
      icon: 'i-credit-card-duotone',
      value: maskCard(cash_card_no) || '去设置',
      to: '/pages/appmerchant/mine/bank-card',
    },
  } satisfies Record<string, MenuRow>
}
