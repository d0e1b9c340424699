/*
 * Lists the goods of the platform's own shop as mall products and reports a member's status. The
 * list is filtered and paginated first, then `mallRow` converts each item of that page.
 */
import { ok, paged, signedIn, type Area } from '../area.ts'
import { now } from '../kept.ts'
import { allGoods, type Goods } from '../town/goods.ts'
import { platformShopId } from '../town/shops.ts'
import { imageBase } from './start.ts'

const year = 365 * 24 * 3600

/** The platform's mall. Its suppliers' goods come with prices in cents, inside a text. */
const mallRow = (one: Goods, request: Request) => {
  // Rounding removes floating-point errors: 19.99 * 100 is slightly below 1999. From 1999 cents,
  // the market price becomes 2399 and the agreement price 1699.
  const cents = Math.round(one.good_price * 100)
  return {
    id: one.id,
    third_id: one.id,
    // The platform's own goods.
    type: 2,
    profit: 10,
    sale: one.good_sales_num,
    api_data: JSON.stringify({
      cover: imageBase(request) + one.good_img,
      title: one.good_name,
      guide_price: cents,
      market_price: Math.round(cents * 1.2),
      agreement_price: Math.round(cents * 0.85),
    }),
  }
}

export const mall: Area = {
  third_goods: {
    // A missing or zero `limit` gives pages of 20.
    doGetGoodsList({ page, limit, search_words }, { request }) {
      const found = allGoods.filter(
        (one) =>
          one.merchant_message_id === platformShopId && (!search_words || one.good_name.includes(String(search_words))),
      )
      return ok({ data: { list: paged(found, page, Number(limit) || 20).map((one) => mallRow(one, request)) } })
    },
    handleGetMemberStatus: signedIn((_fields, { me }) => ok(me.record.vip ? { lv: 1, end_time: now() + year } : '')),
  },
}
