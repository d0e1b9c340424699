import { ok, okay, paged, refuse, signedIn, type Area, type Fields } from '../../area.ts'
import { nextId, table } from '../../kept.ts'
import { favourites } from '../customer/favourites.ts'
import { classes } from '../../town/classes.ts'
import { goodsById, isSold, shopClasses, soldGoods, withClasses, withShop, type Goods } from '../../town/goods.ts'
import { personById, publicRecord } from '../../town/people.ts'
import { reviews } from '../../town/reviews.ts'
import { shopById, shopOf, shopRecord, shops } from '../../town/shops.ts'
import { merchantRecord } from '../../town/wallets.ts'

/** Shops that people keep in mind. */
const collected = table('collectedShops', () => [
  { id: 1, user_id: 101, merchant_message_id: 17 },
  { id: 2, user_id: 101, merchant_message_id: 14 },
])

const has = (keyword: unknown, ...texts: unknown[]) =>
  texts.some((text) => String(text).includes(String(keyword ?? '')))

/** Goods of one merchant, or of all; a tag picks a themed list. */
function goodsLike(fields: Fields): Goods[] {
  const { tag } = fields
  const keyword = fields.goods_name || fields.keyword
  const merchant = Number(fields.merchant_id || fields.merchant_message_id)
  const fits = (wanted: unknown, own: unknown) => !Number(wanted) || Number(own) === Number(wanted)
  const found = soldGoods().filter(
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
    MerchantCollectNum: signedIn((_fields, { me }) =>
      ok([...collected, ...favourites].filter(({ user_id }) => user_id === me.id).length),
    ),
    getMerchant: signedIn((_fields, { me }) => {
      const own = shopOf(me.id)
      return ok(null, own ? merchantRecord(own) : null)
    }),
    getMerchantOne: ({ merchant_id }) => {
      const one = shopById(merchant_id)
      return one ? ok(null, shopRecord(one)) : refuse('没有找到这家店')
    },
    getGoodFind({ id }, { me }) {
      const one = goodsById(id)
      // Its owner sees it at any time.
      const own = me && one?.merchant_message_id === shopOf(me.id)?.id
      if (!one || one.deleted || !(own || isSold(one))) return refuse('商品已下架')
      return okay({ ...withShop(one), ...withClasses(one), norm: one.goodNorm })
    },
  },
  user: {
    GetOrderDiscussList: ({ merchant_message_id, page }) =>
      ok(
        paged(
          reviews.filter((one) => one.merchant_message_id === Number(merchant_message_id)),
          page,
          5,
        ).map((one) => ({ ...one, users: publicRecord(personById(one.user_id)!) })),
      ),
    ShopCollectList: signedIn((_fields, { me }) =>
      ok(
        collected
          .filter(({ user_id }) => user_id === me.id)
          .map((one) => ({
            ...one,
            merchant: shopRecord(shopById(one.merchant_message_id)!),
            good: goodsLike({ merchant_id: one.merchant_message_id }),
          })),
      ),
    ),
    ShopCollectAdd: signedIn(({ merchant_message_id }, { me }) => {
      const shop = shopById(merchant_message_id)
      if (!shop) return refuse('没有找到这家店')
      const old = collected.find((one) => one.user_id === me.id && one.merchant_message_id === shop.id)
      if (old) return ok(old.id)
      const id = nextId(collected)
      collected.push({ id, user_id: me.id, merchant_message_id: shop.id })
      return ok(id)
    }),
    ShopCollectDel: signedIn(({ id }, { me }) => {
      const at = collected.findIndex((one) => one.id === Number(id) && one.user_id === me.id)
      if (at < 0) return refuse('没有找到这个收藏')
      collected.splice(at, 1)
      return ok(null, '取消成功')
    }),
    goodsListb: (fields) => ok(paged(goodsLike(fields), fields.page, Number(fields.limit) || 10)),
    // A shop's goods come all at once, those of all shops page by page.
    goodsList: (fields) => {
      const found = goodsLike(fields)
      const own = fields.merchant_id || fields.merchant_message_id
      if (own) return okay(found.map(withShop))
      return ok(paged(found, fields.page, Number(fields.limit) || 15).map(withShop))
    },
    index_getClassify({ merchant_message_id, classify_id }) {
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
      if (Number(type) === 2) {
        const found = shops.filter((one) => has(keyword, one.merchant_name, one.merchant_sketch))
        return ok({ merchant: paged(found, page, size).map(shopRecord) })
      }
      return ok({ goods: paged(goodsLike({ keyword }).map(withShop), page, size) })
    },
  },
}
