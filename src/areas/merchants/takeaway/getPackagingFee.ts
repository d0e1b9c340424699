import { countUnitsInLines, type PricedOrderLine } from '@/areas/merchants/shops/productPrices'

const feePerItemInYuan = 2

/**
 * Returns the packaging fee for a takeaway in yuan. The shop's setting (`takefood_bz`) only switches the fee off: all
 * shops that charge for packaging charge the same fee per item.
 */
export function getPackagingFee(shopSetting: string | undefined, lines: PricedOrderLine[]) {
  const isPackagingFree = shopSetting === '0.00'
  return isPackagingFree ? 0 : feePerItemInYuan * countUnitsInLines(lines)
}
