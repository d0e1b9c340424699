/*
 * Serves shops, goods and their categories, and searches them by keyword. The goods lists share
 * goodsLike, which filters all goods, and `paged` then cuts out the requested page. Records from
 * the town data are converted for the app by helpers such as shopRecord and withShop, usually
 * after paging, so that only the rows sent are converted.
 */
import { ok, paged, refuse, signedIn, type Area } from '../area.ts'
import { allGoods, classes, goodsById, shopClasses, withShop, type Goods } from '../town/goods.ts'
import { merchantRecord, shopById, shopOf, shopRecord, shops } from '../town/shops.ts'

/**
 * A missing keyword becomes an empty string, which every text contains, so everything matches. The
 * comparison is case-sensitive.
 */
const has = (keyword: unknown, ...texts: unknown[]) =>
  texts.some((text) => String(text).includes(String(keyword ?? '')))

/** Goods of one merchant, or of all; a tag picks a themed list. */
function goodsLike({ merchant_message_id, classify_id, category_id, tag, keyword }: Record<string, any>): Goods[] {
  // A filter is skipped when its value is missing, zero or not a number. With merchant_message_id
  // "11" and classify_id "0", only the shop has to match. Filters that do apply must all match.
  return allGoods.filter(
    (one) =>
      (!Number(merchant_message_id) || one.merchant_message_id === Number(merchant_message_id)) &&
      (!Number(classify_id) || one.classify_id === Number(classify_id)) &&
      (!Number(category_id) || one.classify_two === Number(category_id)) &&
      (!tag || one.tags.includes(String(tag))) &&
      (!keyword || has(keyword, one.good_name, one.good_introduce)),
  )
}

/** Merchants, their goods, and searching both. */
export const shopArea: Area = {
  merchant: {
    getMerchant: signedIn((_fields, { me }) => {
      // A user without a shop gets a successful reply with null, not a refusal.
      const own = shopOf(me.id)
      return ok(null, own ? merchantRecord(own) : null)
    }),
    getMerchantOne: ({ merchant_id, id }) => {
      const one = shopById(merchant_id ?? id)
      return one ? ok(null, shopRecord(one)) : refuse('没有找到这家店')
    },
    Merchant_status: signedIn((_fields, { me }) => {
      const own = shopOf(me.id)
      return ok(
        own ? { status: own.status, merchant_type: own.merchant_type, jiankong_status: own.jiankong_status } : '',
      )
    }),
    getGoodFind({ id, good_id }) {
      const one = goodsById(id ?? good_id)
      if (!one) return refuse('商品已下架')
      const classify_two = classes.find((level) => level.id === one.classify_two)
      // `classify_two` follows the spread, so the class record replaces the plain id that the
      // goods carry.
      return ok({ ...withShop(one), norm: one.goodNorm, classify_two })
    },
    MerchantAccessAdd: () => ok(),
  },
  user: {
    goodsListb: (fields) => ok(paged(goodsLike(fields), fields.page, Number(fields.limit) || 10)),
    goodsList: (fields) => ok(paged(goodsLike(fields), fields.page, Number(fields.limit) || 100).map(withShop)),
    index_getClassify({ merchant_message_id, classify_id }) {
      // With a shop id the shop's own categories are returned. Otherwise the shared classes are
      // returned one level at a time, starting with those whose parent is 0.
      if (merchant_message_id) {
        return ok(
          null,
          shopClasses.filter((one) => one.merchant_message_id === Number(merchant_message_id)),
        )
      }
      return ok(
        null,
        classes.filter((one) => one.parent === Number(classify_id ?? 0)),
      )
    },
    goodsMerchantSearch({ type, keyword, page, number }) {
      const size = Number(number) || 15
      // Type 2 searches shops by name and sketch. Any other type searches goods, and the results
      // come under a different key.
      if (Number(type) === 2) {
        const found = shops.filter((one) => has(keyword, one.merchant_name, one.merchant_sketch))
        return ok({ merchant: paged(found, page, size).map(shopRecord) })
      }
      return ok({ goods: paged(goodsLike({ keyword }).map(withShop), page, size) })
    },
  },
}
