import { ok, okWithCode200, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nextId, table } from '../../tables.ts'
import { favourites } from '../customer/favourites.ts'
import { shopCategoryTree } from '../../data/categories.ts'
import {
  findProductById,
  isOnSale,
  shopCategories,
  getProductsOnSale,
  addCategoriesToProduct,
  addShopToProduct,
  type Product,
} from '../../data/products.ts'
import { findPersonById, toPublicRecord } from '../../data/people.ts'
import { reviews } from '../../data/reviews.ts'
import { findShopById, findShopByOwner, toShopRecord, shops } from '../../data/shops.ts'
import { merchantRecord } from '../../data/wallets.ts'

/** Shops that people keep in mind. */
const collected = table('collectedShops', () => [
  { id: 1, user_id: 101, merchant_message_id: 17 },
  { id: 2, user_id: 101, merchant_message_id: 14 },
])

const has = (keyword: unknown, ...texts: unknown[]) =>
  texts.some((text) => String(text).includes(String(keyword ?? '')))

/** Goods of one merchant, or of all; a tag picks a themed list. */
function goodsLike(fields: Fields): Product[] {
  const { tag } = fields
  const keyword = fields.goods_name || fields.keyword
  const merchant = Number(fields.merchant_id || fields.merchant_message_id)
  const fits = (wanted: unknown, own: unknown) => !Number(wanted) || Number(own) === Number(wanted)
  const found = getProductsOnSale().filter(
    (one) =>
      fits(merchant, one.merchant_message_id) &&
      fits(fields.classify_id, one.classify_id) &&
      fits(fields.classify_one, one.classify_one) &&
      fits(fields.classify_two || fields.category_id, one.classify_two) &&
      (!tag || one.tags.includes(String(tag))) &&
      (!keyword || has(keyword, one.good_name, one.good_introduce)),
  )
  return found.toSorted((one, other) => Number(other.sort) - Number(one.sort))
}

/** Merchants, their goods, and searching both. */
export const shopArea: Area = {
  merchant: {
    // Of shops and goods together, as the page of favourites has both.
    MerchantCollectNum: requireLogin((_fields, { me }) =>
      ok([...collected, ...favourites].filter(({ user_id }) => user_id === me.id).length),
    ),
    getMerchant: requireLogin((_fields, { me }) => {
      const own = findShopByOwner(me.id)
      return ok(null, own ? merchantRecord(own) : null)
    }),
    getMerchantOne: ({ merchant_id }) => {
      const one = findShopById(merchant_id)
      return one ? ok(null, toShopRecord(one)) : refuse('没有找到这家店')
    },
    getGoodFind({ id }, { me }) {
      const one = findProductById(id)
      // Its owner sees it at any time.
      const own = me && one?.merchant_message_id === findShopByOwner(me.id)?.id
      if (!one || one.deleted || !(own || isOnSale(one))) return refuse('商品已下架')
      return okWithCode200({ ...addShopToProduct(one), ...addCategoriesToProduct(one), norm: one.goodNorm })
    },
  },
  user: {
    GetOrderDiscussList: ({ merchant_message_id, page }) =>
      ok(
        paginate(
          reviews.filter((one) => one.merchant_message_id === Number(merchant_message_id)),
          page,
          5,
        ).map((one) => ({ ...one, users: toPublicRecord(findPersonById(one.user_id)!) })),
      ),
    ShopCollectList: requireLogin((_fields, { me }) =>
      ok(
        collected
          .filter(({ user_id }) => user_id === me.id)
          .map((one) => ({
            ...one,
            merchant: toShopRecord(findShopById(one.merchant_message_id)!),
            good: goodsLike({ merchant_id: one.merchant_message_id }),
          })),
      ),
    ),
    ShopCollectAdd: requireLogin(({ merchant_message_id }, { me }) => {
      const shop = findShopById(merchant_message_id)
      if (!shop) return refuse('没有找到这家店')
      const old = collected.find((one) => one.user_id === me.id && one.merchant_message_id === shop.id)
      if (old) return ok(old.id)
      const id = nextId(collected)
      collected.push({ id, user_id: me.id, merchant_message_id: shop.id })
      return ok(id)
    }),
    ShopCollectDel: requireLogin(({ id }, { me }) => {
      const at = collected.findIndex((one) => one.id === Number(id) && one.user_id === me.id)
      if (at < 0) return refuse('没有找到这个收藏')
      collected.splice(at, 1)
      return ok(null, '取消成功')
    }),
    goodsListb: (fields) => ok(paginate(goodsLike(fields), fields.page, Number(fields.limit) || 10)),
    // A shop's goods come all at once, those of all shops page by page.
    goodsList: (fields) => {
      const found = goodsLike(fields)
      const own = fields.merchant_id || fields.merchant_message_id
      if (own) return okWithCode200(found.map(addShopToProduct))
      return ok(paginate(found, fields.page, Number(fields.limit) || 15).map(addShopToProduct))
    },
    index_getClassify({ merchant_message_id, classify_id }) {
      if (merchant_message_id) {
        return ok(
          null,
          shopCategories.filter((one) => one.merchant_message_id === Number(merchant_message_id)),
        )
      }
      return ok(
        null,
        shopCategoryTree.filter((one) => one.parent === Number(classify_id ?? 0)),
      )
    },
    goodsMerchantSearch({ type, keyword, page, number }) {
      const size = Number(number) || 15
      if (Number(type) === 2) {
        const found = shops.filter((one) => has(keyword, one.merchant_name, one.merchant_sketch))
        return ok({ merchant: paginate(found, page, size).map(toShopRecord) })
      }
      return ok({ goods: paginate(goodsLike({ keyword }).map(addShopToProduct), page, size) })
    },
  },
}
