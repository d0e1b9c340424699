import { maskCard } from '@/common/masks'
import type { MenuRow } from '@/components/show/MenuRows.vue'
import { pageUrl } from '@/runtime'
import { store } from '@/store'

/** Value of `order_type` that selects bills of all types. */
const allTypes = 0

/**
 * Returns the URL of the page that lists the shop's bills. `order_type` selects one type of bills, several ("12,13") or
 * all (0). `is_coupon` selects bills that were paid with a coupon (1), without a coupon (0) or both ("0,1").
 */
export const getShopBillsUrl = (title: string, order_type: string | number, is_coupon: string | number = 0) =>
  pageUrl('pages/appmerchant/index/purchaseVoucher/purchaseVoucher2', {
    order_type,
    is_coupon,
    title,
    id: store.merchantInfo.id,
  })

/** Returns the menu rows for loans, bills, balance and bank card, which all merchant home pages share. */
export function getFinanceMenuRows() {
  const { born_balance: availableBalance, cash_card_no: cardNumber } = store.merchantInfo
  return {
    loan: { title: '马上融资', icon: 'i-hand-coins-duotone', to: '/pages/userModule/loans/loans' },
    bills: { title: '账单明细', icon: 'i-receipt-duotone', to: getShopBillsUrl('账单明细', allTypes) },
    balance: { title: '余额', icon: 'i-wallet-duotone', value: `${availableBalance ?? '–'}元`, boldValue: true },
    card: {
      title: '银行卡',
      icon: 'i-credit-card-duotone',
      value: maskCard(cardNumber) || '去设置',
      to: '/pages/appmerchant/mine/bank-card',
    },
  } satisfies Record<string, MenuRow>
}
