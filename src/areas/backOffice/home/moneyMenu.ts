import { maskCard } from '@/common/masks'
import type { MenuRow } from '@/components/show/MenuRows.vue'
import { pageUrl } from '@/runtime'
import { store } from '@/store'

/**
 * Returns the URL of the page that lists the shop's bills. `order_type` can contain several types: "12,13". Pass 0 for
 * all bills. `is_coupon` selects bills that were paid with a coupon (1), without one (0) or both ("0,1").
 */
export const getShopBillsUrl = (title: string, order_type: string | number, is_coupon: string | number = 0) =>
  pageUrl('pages/appmerchant/index/purchaseVoucher/purchaseVoucher2', {
    order_type,
    is_coupon,
    title,
    id: store.merchantInfo.id,
  })

/** Returns the menu rows for money matters that the home pages of all merchants have in common. */
export function getMoneyMenuRows() {
  const { born_balance, cash_card_no } = store.merchantInfo
  return {
    loan: { title: '马上融资', icon: 'i-hand-coins-duotone', to: '/pages/userModule/loans/loans' },
    bills: { title: '账单明细', icon: 'i-receipt-duotone', to: getShopBillsUrl('账单明细', 0) },
    balance: { title: '余额', icon: 'i-wallet-duotone', value: `${born_balance ?? '–'}元` },
    card: {
      title: '银行卡',
      icon: 'i-credit-card-duotone',
      value: maskCard(cash_card_no) || '去设置',
      to: '/pages/appmerchant/mine/bank-card',
    },
  } satisfies Record<string, MenuRow>
}
