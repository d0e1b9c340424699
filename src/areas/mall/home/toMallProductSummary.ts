import { parseJson } from '@/common/coerce'
import type { ListedMallProduct, MallPrices } from '@/records/mall'
import { getBasePriceInCents, toNumberOrZero } from './mallPrices'

/** Product data from the supplier. The server passes it on as JSON. */
type SupplierRecord = MallPrices & { cover?: string; title?: string }

/** Returns the sold percentage of a limited offer. The server sends "200#80" if 80 of 200 units are sold. */
function parseSoldPercent(totalAndSoldCount: string | undefined) {
  const [totalCount, soldCount] = String(totalAndSoldCount ?? '')
    .split('#')
    .map(toNumberOrZero)
  if (!totalCount || !soldCount) return 0
  return Math.min(100, Math.round((soldCount / totalCount) * 100))
}

/** Converts the server's record of a mall product to the data on a product card. Prices have `decimals` decimals. */
export function toMallProductSummary(row: ListedMallProduct, isResale: boolean, decimals: 1 | 2 = 2) {
  const supplierRecord = parseJson<SupplierRecord>(row.api_data) ?? {}
  const formatPrice = (cents: number) => (cents / 100).toFixed(decimals)
  const formerPriceInCents = toNumberOrZero(supplierRecord.market_price)
  const isFromSupplier = toNumberOrZero(row.type) === 1
  return {
    /** ID for opening the product page. For a supplier's product, this is the supplier's ID. */
    id: (isFromSupplier ? row.third_id : row.id) ?? row.id,
    type: row.type,
    cover: supplierRecord.cover,
    title: supplierRecord.title,
    price: formatPrice(getBasePriceInCents(supplierRecord, isResale, row.profit)),
    /** An empty string if there is no former price. */
    formerPrice: formerPriceInCents ? formatPrice(formerPriceInCents) : '',
    soldCount: toNumberOrZero(row.thirdGoods?.sale ?? row.sale),
    soldPercent: parseSoldPercent(row.sell_num),
  }
}

export type MallProductSummary = ReturnType<typeof toMallProductSummary>
