import { countUnitsInLines, type PricedOrderLine } from '@/areas/merchants/shops/productPrices'

const yuanPerItem = 2

/**
 * Returns the packaging fee for a takeaway in yuan. All shops charge the same fee per item, except those whose
 * `takefood_bz` is "0.00". They charge nothing.
 */
export const getPackagingFee = (takefood_bz: string | undefined, lines: PricedOrderLine[]) =>
  takefood_bz === '0.00' ? 0 : yuanPerItem * countUnitsInLines(lines)
