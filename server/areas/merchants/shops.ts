import { ok, okWithCode200, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { shopCategoryTree } from '../../data/categories.ts'
import { findPersonById, toPublicUserRecord } from '../../data/people.ts'
import {
  findProductById,
  isProductAvailable,
  shopCategories,
  getAvailableProducts,
  toProductWithCategories,
  toProductWithShop,
  type Product,
} from '../../data/products.ts'
import { reviews } from '../../data/reviews.ts'
import { findShopById, findShopByOwner, toPublicShopRecord, shops } from '../../data/shops.ts'
import { toMerchantRecord } from '../../data/wallets.ts'
import { nextId, table } from '../../tables.ts'
import { favourites } from '../customer/favourites.ts'

const favouriteShops = table('collectedShops', () => [
  { id: 1, user_id: 101, merchant_message_id: 17 },
  { id: 2, user_id: 101, merchant_message_id: 14 },
])

/** Whether at least one of the strings contains the keyword. An empty or missing keyword matches everything. */
const matchesKeyword = (keyword: unknown, ...strings: unknown[]) =>
  strings.some((value) => String(value).includes(String(keyword ?? '')))

/** Whether an ID matches the ID in a search filter. An empty or missing filter matches every ID. */
function matchesIdFilter(filterId: unknown, id: unknown) {
  const hasFilter = Boolean(Number(filterId))
  return hasFilter ? Number(id) === Number(filterId) : true
}

/** Finds the products on sale that match the filters in a request. Products with a higher `sort` come first. */
function findProductsOnSale(filters: Fields): Product[] {
  const { tag } = filters
  // Some filters have two names, because the app's pages don't all use the same one.
  const keyword = filters.goods_name || filters.keyword
  const shopId = filters.merchant_id || filters.merchant_message_id
  const subcategoryId = filters.classify_two || filters.category_id
  const matchingProducts = getAvailableProducts().filter(
    (product) =>
      matchesIdFilter(shopId, product.merchant_message_id) &&
      matchesIdFilter(filters.classify_id, product.classify_id) &&
      matchesIdFilter(filters.classify_one, product.classify_one) &&
      matchesIdFilter(subcategoryId, product.classify_two) &&
      (!tag || product.tags.includes(String(tag))) &&
      (!keyword || matchesKeyword(keyword, product.good_name, product.good_introduce)),
  )
  return matchingProducts.toSorted((first, second) => Number(second.sort) - Number(first.sort))
}

/** API methods for browsing and searching shops and their products, and for favourite shops. */
export const shopArea: Area = {
  merchant: {
    // Despite its name, this number includes favourite products, because the app lists them on the same page.
    MerchantCollectNum: requireLogin((_fields, { me }) =>
      ok([...favouriteShops, ...favourites].filter(({ user_id }) => user_id === me.id).length),
    ),
    getMerchant: requireLogin((_fields, { me }) => {
      const ownShop = findShopByOwner(me.id)
      return ok(null, ownShop ? toMerchantRecord(ownShop) : null)
    }),
    getMerchantOne: ({ merchant_id }) => {
      const shop = findShopById(merchant_id)
      return shop ? ok(null, toPublicShopRecord(shop)) : refuse('没有找到这家店')
    },
    getGoodFind({ id }, { me }) {
      const product = findProductById(id)
      // Merchants can see their own products even if these aren't on sale.
      const isOwnProduct = me && product?.merchant_message_id === findShopByOwner(me.id)?.id
      const isVisible = product && !product.deleted && (isOwnProduct || isProductAvailable(product))
      if (!isVisible) return refuse('商品已下架')
      return okWithCode200({
        ...toProductWithShop(product),
        ...toProductWithCategories(product),
        norm: product.goodNorm,
      })
    },
  },
  user: {
    GetOrderDiscussList({ merchant_message_id, page }) {
      const shopReviews = reviews.filter((review) => review.merchant_message_id === Number(merchant_message_id))
      return ok(
        paginate(shopReviews, page, 5).map((review) => ({
          ...review,
          users: toPublicUserRecord(findPersonById(review.user_id)!),
        })),
      )
    },
    ShopCollectList: requireLogin((_fields, { me }) => {
      const ownFavourites = favouriteShops.filter(({ user_id }) => user_id === me.id)
      return ok(
        ownFavourites.map((favourite) => ({
          ...favourite,
          merchant: toPublicShopRecord(findShopById(favourite.merchant_message_id)!),
          good: findProductsOnSale({ merchant_id: favourite.merchant_message_id }),
        })),
      )
    }),
    ShopCollectAdd: requireLogin(({ merchant_message_id }, { me }) => {
      const shop = findShopById(merchant_message_id)
      if (!shop) return refuse('没有找到这家店')
      const existingFavourite = favouriteShops.find(
        (favourite) => favourite.user_id === me.id && favourite.merchant_message_id === shop.id,
      )
      if (existingFavourite) return ok(existingFavourite.id)
      const id = nextId()
      favouriteShops.push({ id, user_id: me.id, merchant_message_id: shop.id })
      return ok(id)
    }),
    ShopCollectDel: requireLogin(({ id }, { me }) => {
      const index = favouriteShops.findIndex((favourite) => favourite.id === Number(id) && favourite.user_id === me.id)
      if (index < 0) return refuse('没有找到这个收藏')
      favouriteShops.splice(index, 1)
      return ok(null, '取消成功')
    }),
    goodsListb: (fields) => ok(paginate(findProductsOnSale(fields), fields.page, Number(fields.limit) || 10)),
    goodsList: (fields) => {
      const products = findProductsOnSale(fields)
      // The app expects all products of a single shop at once. Other lists are paged.
      const isSingleShop = Boolean(fields.merchant_id)
      if (isSingleShop) return okWithCode200(products.map(toProductWithShop))
      return ok(paginate(products, fields.page, 15).map(toProductWithShop))
    },
    /** Returns a shop's product categories. Without a shop, returns the platform's categories below `classify_id`. */
    index_getClassify({ merchant_message_id, classify_id }) {
      if (merchant_message_id) {
        const shopId = Number(merchant_message_id)
        const categoriesOfShop = shopCategories.filter((category) => category.merchant_message_id === shopId)
        return ok(null, categoriesOfShop)
      }
      const parentId = Number(classify_id ?? 0)
      const subcategories = shopCategoryTree.filter(({ parent }) => parent === parentId)
      return ok(null, subcategories)
    },
    goodsMerchantSearch({ type, keyword, page, number }) {
      const pageSize = Number(number) || 15
      const searchesShops = Number(type) === 2
      if (searchesShops) {
        const matchingShops = shops.filter((shop) => matchesKeyword(keyword, shop.merchant_name, shop.merchant_sketch))
        return ok({ merchant: paginate(matchingShops, page, pageSize).map(toPublicShopRecord) })
      }
      return ok({ goods: paginate(findProductsOnSale({ keyword }).map(toProductWithShop), page, pageSize) })
    },
  },
}
