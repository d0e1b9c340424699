import { ok, okWithCode200, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import {
  agreedCents,
  mallClasses,
  mallGoods,
  findMallProduct,
  mallReviews,
  otherTints,
  singleCoupons,
  type MallGoods,
} from '../../data/mall.ts'
import { imageBase } from '../general/start.ts'

/** Suppliers write prices in cents. */
const prices = (cents: number) => ({
  guide_price: cents,
  market_price: Math.round(cents * 1.2),
  agreement_price: agreedCents(cents),
})

/** A limited offer goes on from what was sold before. */
const offered = 200
/** Suppliers keep their pictures on a host of their own, which lets no other site read them. */
const supplierBase = (request: Request) => imageBase(request).replace('//localhost', '//supplier.localhost')
const pictureBase = (one: MallGoods, request: Request) => (one.type === 1 ? supplierBase : imageBase)(request)

const mallRow = (one: MallGoods, request: Request) => ({
  id: one.id,
  third_id: one.third_id,
  type: one.type,
  profit: one.profit,
  sale: one.sale,
  sell_num: one.tags.includes('爆品') ? `${offered}#${one.sale % offered}` : '',
  thirdGoods: { sale: one.sale },
  api_data: JSON.stringify({ cover: pictureBase(one, request) + one.image, title: one.title, ...prices(one.cents) }),
})

const mallDetail = (one: MallGoods, request: Request) => {
  const picture = (path: string) => path && pictureBase(one, request) + path
  const others = otherTints.map((tint) => one.image.replace(/\.\w+\.svg$/, `.${tint}.svg`))
  return {
    id: one.id,
    cover: picture(one.image),
    covers: [...new Set([one.image, ...others])].map(picture),
    title: one.title,
    old_goods_title: one.subtitle,
    description: `<p>${one.subtitle}。</p><p><img src="${picture(one.image)}" alt=""></p><p>收到不满意，七天内包退。</p>`,
    stock: one.stock,
    transport: one.transport,
    ...prices(one.cents),
    ...(one.options.length && {
      specs: {
        options: one.options.map(({ cents, image, ...option }) => ({
          ...option,
          image: picture(image),
          ...prices(cents),
        })),
      },
    }),
    thirdGoods: {
      sale: one.sale,
      lv_discount: one.lv_discount,
      profit: one.profit,
      coupon_limit: String(one.coupon_limit),
      merchant_id: null,
    },
  }
}

function found({ category_id, search_words, tag, share_scale }: Fields) {
  const inClass = (one: MallGoods) => [one.classify_id, Math.floor(one.classify_id / 100)].includes(Number(category_id))
  return mallGoods.filter(
    (one) =>
      (!category_id || inClass(one)) &&
      // Suppliers pay whoever brings them a buyer.
      (share_scale ? one.type === 1 : !tag || one.tags.includes(String(tag))) &&
      (!search_words || one.title.includes(String(search_words))),
  )
}

const couponOf = (goods: MallGoods, personId: number | undefined) =>
  singleCoupons.find((one) => one.user_id === personId && one.goods_id === goods.id && !one.used)

export const mall: Area = {
  third_goods: {
    doGetClass: ({ parent_id }) =>
      okWithCode200(mallClasses.filter((one) => one.parent_id === (Number(parent_id) || 0))),
    doGetGoodsList: (fields, { request }) =>
      ok({
        data: {
          list: paginate(found(fields), fields.page, Number(fields.limit) || 20).map((one) => mallRow(one, request)),
        },
      }),
    doGetGoodsDetail({ id, type }, { request }) {
      const goods = findMallProduct(id, type)
      return goods ? okWithCode200({ data: mallDetail(goods, request) }) : refuse('商品已下架')
    },
    handeGetComment({ sku, page, limit }) {
      const goods = mallGoods.find((one) => one.id === Number(sku))
      return okWithCode200(goods ? paginate(mallReviews(goods), page, Number(limit) || 20) : [])
    },

    // A coupon for just one goods; whoever has claimed it may use it for two days.
    handleGetGoodsCoupon({ third_id, type }, { me }) {
      const goods = findMallProduct(third_id, type)
      if (!goods) return refuse('商品已下架')
      const held = couponOf(goods, me?.id)
      return okWithCode200({
        goods: { single_money: goods.single_money, single_coupon: goods.single_money ? 1 : 0 },
        coupon: held ? 1 : 0,
        detail: held ? { id: held.id, over_time: held.over_time } : null,
      })
    },
    handleReciveGoodsCoupon: requireLogin(({ third_id, type }, { me }) => {
      const goods = findMallProduct(third_id, type)
      if (!goods?.single_money) return refuse('这件商品没有单品券')
      if (couponOf(goods, me.id)) return refuse('你已经领过了')
      singleCoupons.push({
        id: nextId(singleCoupons),
        user_id: me.id,
        goods_id: goods.id,
        money: goods.single_money,
        over_time: nowInSeconds() + 48 * 3600,
        used: false,
      })
      return ok()
    }),
  },
}
