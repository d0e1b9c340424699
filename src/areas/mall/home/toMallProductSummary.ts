import { parseJson } from '@/common/coerce'
import type { ListedMallProduct, MallPrices } from '@/records/mall'
import { getSalePriceInCents, toNumberOrZero } from './mallPrices'

/** The supplier's description of a product, which the server passes on as JSON. */
type SupplierRecord = MallPrices & { cover?: string; title?: string }

/** Returns how much of a limited offer is sold, in percent. The server sends "200#80" if 80 of 200 units are sold. */
function parseSoldPercent(sellNum: string | undefined) {
  const [totalCount, soldCount] = String(sellNum ?? '')
    .split('#')
    .map(toNumberOrZero)
  if (!totalCount || !soldCount) return 0
  return Math.min(100, Math.round((soldCount / totalCount) * 100))
}

/** Returns the details of a mall product that lists show. Some lists only have room for one decimal in the price. */
export function toMallProductSummary(row: ListedMallProduct, isResale: boolean, decimals: 1 | 2 = 2) {
  const supplierRecord = parseJson<SupplierRecord>(row.api_data) ?? {}
  const formatPrice = (cents: number) => (cents / 100).toFixed(decimals)
  const formerPriceInCents = toNumberOrZero(supplierRecord.market_price)
  const isFromSupplier = toNumberOrZero(row.type) === 1
  return {
    /** The ID for opening the product page. Products from suppliers are opened with the supplier's ID. */
    id: (isFromSupplier ? row.third_id : row.id) ?? row.id,
    type: row.type,
    cover: supplierRecord.cover,
    title: supplierRecord.title,
    price: formatPrice(getSalePriceInCents(supplierRecord, isResale, row.profit)),
    /** An empty string if there is no former price. */
    formerPrice: formerPriceInCents ? formatPrice(formerPriceInCents) : '',
    soldCount: toNumberOrZero(row.thirdGoods?.sale ?? row.sale),
    soldPercent: parseSoldPercent(row.sell_num),
  }
}

export type MallProductSummary = ReturnType<typeof toMallProductSummary>
