/*
 * Lists products for flash sales, the New Year festival and the other promotion types. Each
 * handler picks its products, narrows them by keyword and hands them to `paginateProducts`, which
 * cuts out one page and adds the shop data. Products with a `goods_type` are matched by that
 * value, and sample products by their prices, tags or name. Nothing here changes the product
 * table.
 */
import { ok, paginate, type Area } from '../../area.ts'
import {
  products,
  findProductById,
  isProductInFlashSale,
  isProductAvailable,
  getFullDaysUntil,
  getAvailableProducts,
  toProductWithShop,
  type Product,
} from '../../data/products.ts'
import { platformShopId } from '../../data/shops.ts'
import { getPicturePath } from '../../pictures/paths.ts'

/**
 * Filtered once, when the module loads, so the platform's products added afterwards do not appear
 * in the festival.
 */
const festivalProducts = products.filter((product) => product.merchant_message_id === platformShopId)

/**
 * Each id in `productIds` must exist, because `goods_classify` looks it up without a check. The
 * last category has no products and carries a link to a page instead.
 */
const festivalCategories = [
  {
    id: 9101,
    name: '米面粮油',
    picture: getPicturePath('sheaf-of-rice', 'amber'),
    productIds: [2003, 2018, 2101, 2102, 2106],
  },
  { id: 9102, name: '新鲜水果', picture: getPicturePath('red-apple', 'red'), productIds: [2001, 2012, 2022] },
  {
    id: 9103,
    name: '时令蔬菜',
    picture: getPicturePath('leafy-green', 'green'),
    productIds: [2006, 2007, 2008, 2013, 2014, 2019, 2021],
  },
  { id: 9104, name: '肉蛋腊味', picture: getPicturePath('bacon', 'pink'), productIds: [2004, 2010, 2020] },
  {
    id: 9105,
    name: '探店',
    picture: getPicturePath('convenience-store', 'blue'),
    productIds: [],
    url: '/pages/merchant/exploreShop/index',
  },
]

/** Values of a product's `goods_type`. */
const productTypes = {
  ordinary: 1,
  flashSale: 2,
  withCommission: 3,
  preOrder: 4,
  groupPurchase: 5,
  dailyPick: 6,
  gift: 7,
}

/** Returns whether a sample product fits a type. Sample products have no `goods_type`, so check their other fields. */
function matchesSampleProductType(product: Product, type: number) {
  // The types overlap: a product with a `kill_price` and the tag `爆品` is both a flash sale and a
  // daily pick. An unknown type matches nothing, so its list is empty.
  switch (type) {
    case productTypes.ordinary:
      return !product.activity_price && !product.kill_price
    case productTypes.flashSale:
      return Boolean(product.kill_price)
    case productTypes.withCommission:
      return Boolean(product.is_share && product.activity_price)
    case productTypes.preOrder:
      // Compares object identity, which works because `festivalProducts` holds the same objects as
      // `products`.
      return festivalProducts.includes(product)
    case productTypes.groupPurchase:
      return String(product.name).includes('成团')
    case productTypes.dailyPick:
      return product.tags.includes('爆品')
    case productTypes.gift:
      return product.tags.includes('会员')
    default:
      return false
  }
}

/**
 * A product that has a type is never matched by its other fields, even if they would fit.
 */
const hasProductType = (product: Product, type: number) =>
  product.goods_type ? product.goods_type === type : matchesSampleProductType(product, type)

/**
 * A missing or blank keyword becomes empty text, which every name includes, so all products stay.
 */
const filterByKeyword = (productsToFilter: Product[], keyword: unknown) =>
  productsToFilter.filter(({ good_name }) => good_name.includes(String(keyword ?? '').trim()))

/**
 * Cuts the page first, so shop data is added to at most 15 products.
 */
const paginateProducts = (allProducts: Product[], page: unknown) =>
  paginate(allProducts, page, 15).map(toProductWithShop)

/** Sorts products by `jingxuan_sort`, the operator's rank for daily picks. The highest number comes first. */
const sortByDailyPickRank = (unsortedProducts: Product[]) =>
  unsortedProducts.toSorted((a, b) => Number(b.jingxuan_sort ?? 0) - Number(a.jingxuan_sort ?? 0))

/** API methods that list the products of promotions, such as flash sales and the New Year festival. */
export const promotionArea: Area = {
  user: {
    get_kill_goodList({ page, now_time, keywords }) {
      // The client sends a time, and the sale is chosen by the number of full days until then.
      const daysUntilSale = getFullDaysUntil(Number(now_time))
      const saleProducts = filterByKeyword(getAvailableProducts(), keywords).filter((product) =>
        isProductInFlashSale(product, daysUntilSale),
      )
      return ok({ result: paginateProducts(saleProducts, page) })
    },
  },
  merchant: {
    year_goods: ({ page, keywords }) =>
      ok({
        classify: festivalCategories.map(({ id, name, picture, url }) => ({ id, name, classify_img: picture, url })),
        jingxuan: [2012, 2020, 2017, 2002, 2018, 2004, 2009].map((id) => toProductWithShop(findProductById(id)!)),
        year_goods: paginateProducts(filterByKeyword(festivalProducts, keywords), page),
      }),
    goods_type({ goods_type, page, keywords }) {
      const type = Number(goods_type)
      const productsOfType = getAvailableProducts().filter((product) => hasProductType(product, type))
      // Sorting must come before paging, or the ranks would apply only within a page. Products
      // with equal ranks keep their order, because `toSorted` is stable.
      const foundProducts = sortByDailyPickRank(filterByKeyword(productsOfType, keywords))
      const productPage = paginateProducts(foundProducts, page)
      if (type !== productTypes.preOrder) return ok(productPage)
      // Merchants set a pre-order price for their products. Sample products have none, so they get 10 % off.
      return ok(
        productPage.map((product) => {
          const isSampleProduct = !product.goods_type
          // Rounds down to a whole number: a `good_price` of 25 gives 22.5, so `advance_price` is
          // 22.
          return isSampleProduct ? { ...product, advance_price: Math.floor(product.good_price * 0.9) } : product
        }),
      )
    },
    goods_classify({ id, page, keywords }) {
      const category = festivalCategories.find((row) => row.id === Number(id))
      // An unknown category gives an empty page, not an error.
      const categoryProducts = (category?.productIds ?? []).map((productId) => findProductById(productId)!)
      return ok(paginateProducts(filterByKeyword(categoryProducts.filter(isProductAvailable), keywords), page))
    },
  },
}
