import { ok, paginate, type Area } from '../../area.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import {
  products,
  findProductById,
  isInFlashSale,
  isOnSale,
  getDaysUntil,
  getProductsOnSale,
  addShopToProduct,
  type Product,
} from '../../data/products.ts'
import { platformShopId } from '../../data/shops.ts'

const festive = products.filter((one) => one.merchant_message_id === platformShopId)

const festivalClasses = [
  {
    id: 9101,
    name: '米面粮油',
    drawing: getPicturePath('sheaf-of-rice', 'amber'),
    goods: [2003, 2018, 2101, 2102, 2106],
  },
  { id: 9102, name: '新鲜水果', drawing: getPicturePath('red-apple', 'red'), goods: [2001, 2012, 2022] },
  {
    id: 9103,
    name: '时令蔬菜',
    drawing: getPicturePath('leafy-green', 'green'),
    goods: [2006, 2007, 2008, 2013, 2014, 2019, 2021],
  },
  { id: 9104, name: '肉蛋腊味', drawing: getPicturePath('bacon', 'pink'), goods: [2004, 2010, 2020] },
  {
    id: 9105,
    name: '探店',
    drawing: getPicturePath('convenience-store', 'blue'),
    goods: [],
    url: '/pages/merchant/exploreShop/index',
  },
]

/** What kind a goods is for which no merchant has chosen one. */
const kinds: Record<number, (goods: Product) => unknown> = {
  1: (goods) => !goods.activity_price && !goods.kill_price,
  2: (goods) => goods.kill_price,
  3: (goods) => goods.is_share && goods.activity_price,
  4: (goods) => festive.includes(goods),
  5: (goods) => String(goods.name).includes('成团'),
  6: (goods) => goods.tags.includes('爆品'),
  7: (goods) => goods.tags.includes('会员'),
}

const isOfKind = (one: Product, kind: number) => (one.goods_type ? one.goods_type === kind : kinds[kind]?.(one))

const named = (keywords: unknown, goods: Product[]) =>
  goods.filter((one) => one.good_name.includes(String(keywords ?? '').trim()))
const pageOf = (goods: Product[], page: unknown) => paginate(goods, page, 15).map(addShopToProduct)

export const promotionArea: Area = {
  user: {
    get_kill_goodList({ page, now_time, keywords }) {
      const day = getDaysUntil(Number(now_time))
      const found = named(keywords, getProductsOnSale()).filter((one) => isInFlashSale(one, day))
      return ok({ result: pageOf(found, page) })
    },
  },
  merchant: {
    year_goods: ({ page, keywords }) =>
      ok({
        classify: festivalClasses.map(({ id, name, drawing, url }) => ({ id, name, classify_img: drawing, url })),
        jingxuan: [2012, 2020, 2017, 2002, 2018, 2004, 2009].map((id) => addShopToProduct(findProductById(id)!)),
        year_goods: pageOf(named(keywords, festive), page),
      }),
    goods_type({ goods_type, page, keywords }) {
      const found = named(
        keywords,
        getProductsOnSale().filter((one) => isOfKind(one, Number(goods_type))),
      )
      const ahead = (one: Product) =>
        Number(goods_type) === 4 && !one.goods_type ? { advance_price: Math.floor(one.good_price * 0.9) } : {}
      const first = found.toSorted((one, other) => Number(other.jingxuan_sort ?? 0) - Number(one.jingxuan_sort ?? 0))
      return ok(pageOf(first, page).map((one) => ({ ...one, ...ahead(one) })))
    },
    goods_classify({ id, page, keywords }) {
      const { goods = [] } = festivalClasses.find((one) => one.id === Number(id)) ?? {}
      return ok(pageOf(named(keywords, goods.map((one) => findProductById(one)!).filter(isOnSale)), page))
    },
  },
}
