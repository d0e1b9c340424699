/*
 * Answers the app's searches for shops, one by category and keyword, the other by trade and name.
 * Both filter the shared `shops` table, cut out one page and strip internal fields with `rowOf`.
 */
import type { MerchantListRow } from '../../src/records/merchant.ts'
import { ok, paged, type Area, type Fields } from '../area.ts'
import { platformShopId, shops, type Shop } from '../town/shops.ts'

/**
 * An empty or missing keyword matches everything, because every string includes ''.
 */
const has = (keyword: unknown, ...texts: unknown[]) =>
  texts.some((text) => String(text).includes(String(keyword ?? '').trim()))

/** Metres between a shop and the phone, near enough within a county. */
function metresTo(shop: Shop, { latitude, longitude }: Fields) {
  // Degrees become metres: 0.01° north and 0.01° east are 1110 m and 965 m, together about 1471 m,
  // shown as "1.5km".
  const north = (Number(shop.lat) - Number(latitude)) * 111_000
  const east = (Number(shop.lng) - Number(longitude)) * 96_500
  return Math.hypot(north, east)
}

const words = (metres: number) => (metres < 1000 ? `${Math.round(metres)}m` : `${(metres / 1000).toFixed(1)}km`)

const rowOf = ({ cents, trade, ...shop }: Shop): MerchantListRow => shop

export const merchantListArea: Area = {
  user: {
    index_getGasList(fields) {
      const { classify_one, classify_two, keyword, page, order_by } = fields
      const found = shops.filter(
        (one) =>
          one.id !== platformShopId &&
          (!Number(classify_one) || one.classify_one === Number(classify_one)) &&
          (!Number(classify_two) || one.classify_two === Number(classify_two)) &&
          has(keyword, one.merchant_name, one.merchant_sketch, one.merchant_label),
      )
      const byDistance = order_by === 'distance'
      // Sorting in place is fine here, since `filter` has made a new array and `shops` keeps its
      // order.
      found.sort((one, other) =>
        byDistance
          ? metresTo(one, fields) - metresTo(other, fields)
          : Number(other.shop_sales_num) - Number(one.shop_sales_num),
      )
      const data = paged(found, page, 8).map((one) => ({
        ...rowOf(one),
        distance: byDistance ? words(metresTo(one, fields)) : undefined,
      }))
      return ok({ data })
    },
  },
  merchant: {
    getMerFromType({ key, page, merchant_name }) {
      // Without the first check, a request without a `key` would match shops that have no trade.
      const found = shops.filter(({ trade, merchant_name: name }) => trade && trade === key && has(merchant_name, name))
      const rows = paged(found, page, 10).map(rowOf)
      return ok(rows.length ? rows : null)
    },
  },
}
