/*
 * Answers list requests for shops: by category, by trade, groceries near the user, and featured
 * shops with a detail page. It also takes applications from shops that want to join. The list
 * handlers filter shared in-memory data, sort shops where the order matters, and paginate last, so
 * pages are cut from the final order. Products and coupons are looked up by shop ID for each
 * request. Only the join application stores something, and later applications are checked against
 * it.
 */
import { RecommendedItemKind } from '../../../src/areas/merchants/lists/recommendedItemKind.ts'
import type { MerchantListRow } from '../../../src/records/merchant.ts'
import { ok, paginate, refuse, type Area, type Fields } from '../../area.ts'
import { shopCategoryTree } from '../../data/categories.ts'
import { getDistanceInMetres } from '../../data/distance.ts'
import { featuredShops } from '../../data/featuredShops.ts'
import { getAvailableProducts } from '../../data/products.ts'
import { platformShopId, findShopById, shops, type Shop } from '../../data/shops.ts'
import { couponsOnSale } from '../../data/valueBuy.ts'
import { isSmsCodeCorrect } from '../../sms.ts'
import { table } from '../../tables.ts'

/** Shops that have applied to join the platform. */
const shopApplications = table('joiningShops', (): { phone_number: string; merchant_name: string }[] => [])

/** Whether at least one of the values contains the keyword. An empty keyword matches everything. */
function doesAnyContainKeyword(values: unknown[], keyword: unknown) {
  // A request without a search field gives an empty string here, so its list stays unfiltered.
  const trimmedKeyword = String(keyword ?? '').trim()
  // `String` lets callers pass a missing name or a number without an exception. The comparison is
  // case-sensitive.
  return values.some((value) => String(value).includes(trimmedKeyword))
}

/** Returns the distance between a shop and the user's coordinates, which the request contains. */
const getDistanceToUserInMetres = (shop: Shop, { latitude, longitude }: Fields) =>
  getDistanceInMetres(shop, { lat: latitude, lng: longitude })

/**
 * For example, 850.4 becomes "850m" and 1234 becomes "1.2km".
 */
const formatDistance = (metres: number) =>
  metres < 1000 ? `${Math.round(metres)}m` : `${(metres / 1000).toFixed(1)}km`

const groceryCategoryId = 1

const defaultPageSize = 8
/** Page sizes of subcategories that don't use the default: hospitals (116), city parks (291), forest villages (310). */
const pageSizesBySubcategory: Record<string, number> = { 116: 15, 291: 20, 310: 20 }

/** Converts a stored shop to the list row that the API returns, without the fields that only this server uses. */
const toMerchantListRow = ({ cents, trade, onlyIn, ...listRow }: Shop): MerchantListRow => listRow

/** Converts shops to sorted list rows: by distance if the request asks for it, otherwise by sales. */
function toSortedMerchantRows(unsortedShops: Shop[], request: Fields) {
  if (request.order_by === 'distance') {
    // Sorting needs the distance in metres, because formatted texts don't compare correctly:
    // "1.2km" would come before "950m". Keeping the number next to the shop also means that each
    // distance is calculated only once.
    const shopsWithDistance = unsortedShops.map((shop) => ({ shop, metres: getDistanceToUserInMetres(shop, request) }))
    const nearestFirst = shopsWithDistance.toSorted((first, second) => first.metres - second.metres)
    return nearestFirst.map(({ shop, metres }) => ({ ...toMerchantListRow(shop), distance: formatDistance(metres) }))
  }
  // `toSorted` returns a new array, so callers can pass a shared table without changing its order.
  // `Number` makes the comparison numeric, even if the sales are stored as text.
  const bestSellingFirst = unsortedShops.toSorted(
    (first, second) => Number(second.shop_sales_num) - Number(first.shop_sales_num),
  )
  return bestSellingFirst.map((shop) => toMerchantListRow(shop))
}

/** Whether a shop is in the requested category and subcategory. The request may contain either, both or none. */
function isInRequestedCategory(shop: Shop, { classify_one, classify_two }: Fields) {
  // A missing field becomes NaN and an empty one becomes 0. Both are falsy, so the checks below
  // treat them as "no filter".
  const categoryId = Number(classify_one)
  const subcategoryId = Number(classify_two)
  if (categoryId && shop.classify_one !== categoryId) return false
  // Schools, hospitals and other places that aren't shops only appear in their own subcategories.
  if (shop.onlyIn) return shop.onlyIn.includes(subcategoryId)
  // Shops with `onlyIn` have already returned above, so `classify_two` only decides for ordinary
  // shops.
  if (!subcategoryId) return true
  return shop.classify_two === subcategoryId
}

const getShopProducts = (shopId: number) =>
  getAvailableProducts().filter(({ merchant_message_id }) => merchant_message_id === shopId)

/**
 * Coupons and products get the same row shape, so that the shop's detail page can paginate them as
 * one list. `status` tells the app which kind a row is, and therefore which table `goods_id`
 * refers to.
 */
const getRecommendedCoupons = (shopId: number) =>
  couponsOnSale
    .filter(({ merchant_id }) => merchant_id === shopId)
    .map(({ id, coupon_img, coupon_title, price, discount, surplus }) => ({
      status: RecommendedItemKind.coupon,
      goods_id: id,
      good: { img: coupon_img, name: coupon_title, price, discount, num: surplus },
    }))

const getRecommendedProducts = (shopId: number) =>
  getShopProducts(shopId).map(({ id, good_img, good_name, good_price, good_stock }) => ({
    status: RecommendedItemKind.product,
    goods_id: id,
    good: { img: good_img, name: good_name, price: good_price, discount: 0, num: good_stock },
  }))

/**
 * The nested keys form the API path, as in /api/user/payCardOrder. Renaming a key changes the
 * endpoint that the apps call, so the unusual spellings have to stay.
 */
export const merchantListArea: Area = {
  user: {
    index_getGasList(fields) {
      const { classify_two, keyword, page } = fields
      const matchingShops = shops.filter(
        (shop) =>
          shop.id !== platformShopId &&
          isInRequestedCategory(shop, fields) &&
          doesAnyContainKeyword([shop.merchant_name, shop.merchant_sketch, shop.merchant_label], keyword),
      )
      // The lookup uses the subcategory as text: "116" gives 15 rows per page. A request without a
      // subcategory looks up "undefined", finds nothing and gets 8.
      const pageSize = pageSizesBySubcategory[String(classify_two)] ?? defaultPageSize
      return ok({ data: paginate(toSortedMerchantRows(matchingShops, fields), page, pageSize) })
    },
  },
  merchant: {
    getMerFromType(fields) {
      const { key, page, merchant_name: keyword } = fields
      // The first check keeps out shops without a trade. Otherwise, a request without `key` would
      // match them, because undefined equals undefined.
      const matchingShops = shops.filter(
        ({ trade, merchant_name }) => trade && trade === key && doesAnyContainKeyword([merchant_name], keyword),
      )
      const rows = paginate(toSortedMerchantRows(matchingShops, fields), page, 10)
      // Unlike the other lists here, this one returns null instead of an empty array if the page
      // has no rows.
      return ok(rows.length ? rows : null)
    },
    // Offers only subcategories: entries without a parent are left out, and so are entries that
    // have a `url`.
    getWebClassfiyTwo: () =>
      ok({
        classffiy_two: shopCategoryTree
          .filter((category) => category.parent && !category.url)
          .map(({ id, name }) => ({ id, name })),
        xieyi: {
          title: '商户入驻协议',
          details: `<p>一、商户提供的证照和照片要真实，过期了及时换。</p><p>二、卖出去的东西自己负责。买家四十八小时内说不满意，包退。</p><p>三、平台按成交额收百分之二，每周一结算。</p><p>四、随时可以退出，货款结清，三天内到账。</p>`,
        },
      }),
    webApply(fields) {
      const { code, phone_number, merchant_name } = fields
      // This check comes first, so a wrong code neither stores an application nor reaches the
      // duplicate check.
      if (!isSmsCodeCorrect(phone_number, code)) return refuse('验证码不对')
      // The shop name alone identifies an application. A second one with the same name is refused
      // even if it comes from another phone number.
      const hasApplied = shopApplications.some((application) => application.merchant_name === merchant_name)
      if (hasApplied) return refuse('这家店已经申请过了，请等审核')
      shopApplications.push({ phone_number: String(phone_number), merchant_name: String(merchant_name) })
      return ok(null, '已收到申请')
    },
    dailyFresh(fields) {
      const { keywords, page } = fields
      // The products and the distance are attached before filtering, because the filter needs the
      // product names and the sort needs the metres. `sort` works in place, but on the new array
      // from `filter`, so `shops` keeps its order.
      const nearestShops = shops
        .filter((shop) => shop.classify_one === groceryCategoryId && shop.id !== platformShopId)
        .map((shop) => ({ shop, products: getShopProducts(shop.id), metres: getDistanceToUserInMetres(shop, fields) }))
        .filter(({ shop, products }) => {
          const productNames = products.map(({ good_name }) => good_name)
          // A shop without available products is dropped, because a length of 0 is falsy. One
          // matching product name is enough to keep a shop, and the response then contains all its
          // available products, not only the matching ones.
          return products.length && doesAnyContainKeyword([shop.merchant_name, ...productNames], keywords)
        })
        .sort((first, second) => first.metres - second.metres)
      return ok(
        paginate(nearestShops, page, 10).map(({ shop, products, metres }) => {
          const { id, merchant_img, merchant_name, merchant_label, shop_sales_num } = toMerchantListRow(shop)
          const distance = formatDistance(metres)
          return { id, merchant_img, merchant_name, merchant_label, shop_sales_num, distance, goods: products }
        }),
      )
    },
    getExploreShop({ keywords, page }) {
      // If a featured shop is missing from the shop table, its name is undefined, but its
      // description can still match.
      const matchingShops = featuredShops.filter(({ shopId, describe }) =>
        doesAnyContainKeyword([findShopById(shopId)?.merchant_name, describe], keywords),
      )
      return ok(
        paginate(matchingShops, page, 10).map(({ shopId, img, describe }) => ({
          id: shopId,
          img,
          shop_name: findShopById(shopId)?.merchant_name,
          describe,
          good: getShopProducts(shopId)
            .slice(0, 3)
            .map(({ good_name, good_price }) => ({ name: good_name, price: good_price })),
        })),
      )
    },
    getExploreShopDetail({ id, page }) {
      const featuredShop = featuredShops.find(({ shopId }) => shopId === Number(id))
      const shop = findShopById(id)
      // A shop must be both featured and in the shop table. An ordinary shop's ID is refused here
      // too.
      if (!featuredShop || !shop) return refuse('没有找到这家店')
      const { merchant_name, lng, lat } = shop
      // `count` covers only the products, while `goods` starts with the coupons. With 2 coupons
      // and 20 products, `count` is 20, but the list has 22 rows, and the first page of 15 shows
      // both coupons and 13 products.
      return ok({
        shopGoodsDetail: {
          video: featuredShop.video ?? '',
          img: featuredShop.img,
          shop_name: merchant_name,
          merchant_id: shop.id,
          shop: { longitude: lng, latitude: lat },
        },
        count: getShopProducts(shop.id).length,
        goods: paginate([...getRecommendedCoupons(shop.id), ...getRecommendedProducts(shop.id)], page, 15),
      })
    },
  },
}
