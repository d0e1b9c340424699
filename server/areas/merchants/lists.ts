import type { MerchantListRow } from '../../../src/records/merchant.ts'
import { ok, paginate, refuse, type Area, type Fields } from '../../area.ts'
import { table } from '../../tables.ts'
import { isSmsCodeCorrect } from '../../sms.ts'
import { getDistanceInMetres } from '../../data/distance.ts'
import { explored } from '../../data/explored.ts'
import { shopCategoryTree } from '../../data/categories.ts'
import { getProductsOnSale } from '../../data/products.ts'
import { platformShopId, findShopById, shops, type Shop } from '../../data/shops.ts'
import { couponsOnSale } from '../../data/valueBuy.ts'

/** Shops that want to join. */
const applications = table('joiningShops', (): { phone_number: string; merchant_name: string }[] => [])

const has = (keyword: unknown, ...texts: unknown[]) =>
  texts.some((text) => String(text).includes(String(keyword ?? '').trim()))

/** Between a shop and the phone. */
const metresTo = (shop: Shop, { latitude, longitude }: Fields) =>
  getDistanceInMetres(shop, { lat: latitude, lng: longitude })

const words = (metres: number) => (metres < 1000 ? `${Math.round(metres)}m` : `${(metres / 1000).toFixed(1)}km`)

/** How many a page holds, by the second class: hospitals, parks, villages in the woods. */
const sizes: Record<string, number> = { 116: 15, 291: 20, 310: 20 }

const rowOf = ({ cents, trade, onlyIn, ...shop }: Shop): MerchantListRow => shop

/** The nearest first, or those that sell most. */
function inOrder(found: Shop[], fields: Fields) {
  const byDistance = fields.order_by === 'distance'
  const rank = (shop: Shop) => (byDistance ? metresTo(shop, fields) : -Number(shop.shop_sales_num))
  return found
    .toSorted((one, other) => rank(one) - rank(other))
    .map((one) => ({ ...rowOf(one), distance: byDistance ? words(metresTo(one, fields)) : undefined }))
}

const goodsOf = (shop: number) => getProductsOnSale().filter((one) => one.merchant_message_id === shop)

const couponsOf = (shop: number) =>
  couponsOnSale
    .filter((one) => one.merchant_id === shop)
    .map(({ id, coupon_img, coupon_title, price, discount, surplus }) => ({
      status: 2,
      goods_id: id,
      good: { img: coupon_img, name: coupon_title, price, discount, num: surplus },
    }))

const recommendedOf = (shop: number) =>
  goodsOf(shop).map(({ id, good_img, good_name, good_price, good_stock }) => ({
    status: 1,
    goods_id: id,
    good: { img: good_img, name: good_name, price: good_price, discount: 0, num: good_stock },
  }))

export const merchantListArea: Area = {
  user: {
    index_getGasList(fields) {
      const { classify_one, classify_two, keyword, page } = fields
      const found = shops.filter(
        (one) =>
          one.id !== platformShopId &&
          (!Number(classify_one) || one.classify_one === Number(classify_one)) &&
          (one.onlyIn
            ? one.onlyIn.includes(Number(classify_two))
            : !Number(classify_two) || one.classify_two === Number(classify_two)) &&
          has(keyword, one.merchant_name, one.merchant_sketch, one.merchant_label),
      )
      return ok({ data: paginate(inOrder(found, fields), page, sizes[String(classify_two)] ?? 8) })
    },
  },
  merchant: {
    getMerFromType(fields) {
      const { key, page, merchant_name } = fields
      const found = shops.filter(({ trade, merchant_name: name }) => trade && trade === key && has(merchant_name, name))
      const rows = paginate(inOrder(found, fields), page, 10)
      return ok(rows.length ? rows : null)
    },
    getWebClassfiyTwo: () =>
      ok({
        classffiy_two: shopCategoryTree.filter((one) => one.parent && !one.url).map(({ id, name }) => ({ id, name })),
        xieyi: {
          title: '商户入驻协议',
          details: `<p>一、商户提供的证照和照片要真实，过期了及时换。</p><p>二、卖出去的东西自己负责。买家四十八小时内说不满意，包退。</p><p>三、平台按成交额收百分之二，每周一结算。</p><p>四、随时可以退出，货款结清，三天内到账。</p>`,
        },
      }),
    webApply(fields) {
      const { code, phone_number, merchant_name } = fields
      if (!isSmsCodeCorrect(phone_number, code)) return refuse('验证码不对')
      if (applications.some((one) => one.merchant_name === merchant_name)) return refuse('这家店已经申请过了，请等审核')
      applications.push({ phone_number: String(phone_number), merchant_name: String(merchant_name) })
      return ok(null, '已收到申请')
    },
    dailyFresh(fields) {
      const { keywords, page } = fields
      const found = shops
        .filter((one) => one.classify_one === 1 && one.id !== platformShopId)
        .map((one) => ({ one, goods: goodsOf(one.id), metres: metresTo(one, fields) }))
        .filter(
          ({ one, goods }) =>
            goods.length && has(keywords, one.merchant_name, ...goods.map(({ good_name }) => good_name)),
        )
        .sort((one, other) => one.metres - other.metres)
      return ok(
        paginate(found, page, 10).map(({ one, goods, metres }) => {
          const { id, merchant_img, merchant_name, merchant_label, shop_sales_num } = rowOf(one)
          return { id, merchant_img, merchant_name, merchant_label, shop_sales_num, distance: words(metres), goods }
        }),
      )
    },
    getExploreShop({ keywords, page }) {
      const found = explored.filter(({ shop, describe }) => has(keywords, findShopById(shop)?.merchant_name, describe))
      return ok(
        paginate(found, page, 10).map(({ shop, img, describe }) => ({
          id: shop,
          img,
          shop_name: findShopById(shop)?.merchant_name,
          describe,
          good: goodsOf(shop)
            .slice(0, 3)
            .map(({ good_name, good_price }) => ({ name: good_name, price: good_price })),
        })),
      )
    },
    getExploreShopDetail({ id, page }) {
      const one = explored.find(({ shop }) => shop === Number(id))
      const shop = findShopById(id)
      if (!one || !shop) return refuse('没有找到这家店')
      const { merchant_name, lng, lat } = shop
      return ok({
        shopGoodsDetail: {
          video: one.video,
          img: one.img,
          shop_name: merchant_name,
          merchant_id: shop.id,
          shop: { longitude: lng, latitude: lat },
        },
        count: goodsOf(shop.id).length,
        goods: paginate([...couponsOf(shop.id), ...recommendedOf(shop.id)], page, 15),
      })
    },
  },
}
