import { countOrderedUnits, type PricedOrderLine } from '@/areas/merchants/shops/productPrices'

const feePerItemInYuan = 2

/**
 * Returns the packaging fee for a takeaway in yuan. All shops charge the same fee per item, unless they have turned it
 * off by setting `takefood_bz` to "0.00".
 */
export function getPackagingFee(takefood_bz: string | undefined, lines: PricedOrderLine[]) {
  const isPackagingFree = takefood_bz === '0.00'
  return isPackagingFree ? 0 : feePerItemInYuan * countOrderedUnits(lines)
}
