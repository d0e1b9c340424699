/*
 * Serves the village pages: an index, village details, and products by category. Products are
 * stored only as IDs in the categories, and getVillageProducts turns these IDs into the records
 * that the pages show. The index and the village details pick their products by position in
 * allProductIds, so reordering the categories changes what they display.
 */
import { VillagePostType } from '../../../src/areas/city/forum/postTypes.ts'
import type { VillageGoodsRecord } from '../../../src/areas/city/villages/replies.ts'
import { ok, paginate, refuse, type Area } from '../../area.ts'
import { findProductById, isProductAvailable } from '../../data/products.ts'
import { villageProductCategories, villages } from '../../data/villages.ts'
import { getPublishedVillagePosts, toVillagePostRecord } from './forum.ts'

/** Returns the products with these IDs as the village pages expect them. Leaves out unavailable products. */
const getVillageProducts = (productIds: number[]) =>
  productIds.flatMap((id): VillageGoodsRecord[] => {
    const product = findProductById(id)
    if (!product || !isProductAvailable(product)) return []
    const { good_img, good_name, good_introduce, good_price, activity_price } = product
    // A missing or non-numeric special price becomes 0, because NaN is falsy.
    const specialPrice = Number(activity_price) || 0
    // The village pages expect the product's description in `category`.
    return [{ id, good_img, good_name, category: good_introduce, good_price, activity_price: specialPrice }]
  })
/**
 * An ID that is listed in two categories appears here twice, and each copy takes up a position of
 * its own.
 */
const allProductIds = villageProductCategories.flatMap(({ productIds }) => productIds)
const villageSummaries = villages.map(({ content: _content, img: _img, ...summary }) => summary)

/** The villages, and the products that come from them. */
export const villageArea: Area = {
  Rural: {
    RuralIndex() {
      const news = getPublishedVillagePosts(VillagePostType.news)
      // Picks the positions 0, 3, 6 and so on, which spreads the selection over the categories.
      const everyThirdProductId = allProductIds.filter((_, index) => index % 3 === 0)
      return ok({
        infoList: news.map((post) => ({ ...toVillagePostRecord(post), img: post.img[0] ?? '' })),
        village: villageSummaries.slice(0, 3),
        goodsList: getVillageProducts(everyThirdProductId),
      })
    },
    VillageList: ({ page }) => ok(paginate(villageSummaries, page)),
    VillageDetail({ id }) {
      const village = villages.find((candidate) => candidate.id === Number(id))
      if (!village) return refuse('没有找到这个乡村')
      // Give each village only some of the products. Villages with consecutive IDs get different products.
      const productIds = allProductIds.filter((_, index) => {
        // Village 1 gets even positions and village 2 odd ones. With six villages, for example,
        // the remainder must be below 4, so village 1 gets positions 0, 2, 6, 8 and village 2 gets
        // 1, 3, 7, 9. Unavailable products are dropped afterwards, so a village can show fewer.
        const hasDifferentParity = index % 2 !== village.id % 2
        return hasDifferentParity && index % villages.length < 4
      })
      return ok({ info: village, goods: getVillageProducts(productIds) })
    },
    IlvaroVillage: () =>
      ok({
        classify: villageProductCategories.map(({ productIds: _productIds, ...category }) => category),
        goods: getVillageProducts(allProductIds.slice(0, 8)),
      }),
    goodsType({ id, page, keywords }) {
      // An unknown category gives an empty page, not a refusal. Filtering comes before paginating,
      // so that the pages are cut from the matching products only.
      const category = villageProductCategories.find((candidate) => candidate.id === Number(id))
      const searchText = String(keywords ?? '')
      const matchingProducts = getVillageProducts(category?.productIds ?? []).filter(({ good_name }) =>
        good_name?.includes(searchText),
      )
      return ok(paginate(matchingProducts, page))
    },
  },
}
