import { nowInSeconds, table, formatHoursAgo } from '../tables.ts'
import { getPicturePath, type Tint } from '../pictures/paths.ts'
import { shopCategoryTree } from './categories.ts'
import { deals } from './deals.ts'
import { stalls } from './market.ts'
import { shelves } from './shelves.ts'
import { platformShopId, findShopById, type Shop } from './shops.ts'

/** Something a merchant sells. Prices are yuan. */
export interface Product {
  id: number
  merchant_message_id: number
  good_name: string
  good_introduce: string
  good_img: string
  good_price: number
  good_price_unit: string
  /** Chosen by its merchant; the goods that the town began with have none. */
  goods_type?: number
  /** HTML */
  good_details: string
  /** What a member pays, in percent of the price. */
  vip_scale: number
  good_sales_num: number
  /** "无限大" never ends. */
  good_stock: number | string
  /** The merchant's own class of it. */
  classify_id: number
  /** Lists it belongs to: 爆品, 会员, 推荐. */
  tags: string[]
  goodNorm: Norm[]
  /** One of `reviews`, as far as `getReviewStatus` has no better news. */
  status: number
  /** Until when the operator looks at it. */
  review_ends: number
  /** Of its flash sale. */
  end_time?: number
  /** 1 on the shelf, 2 off it. */
  good_shelves_status: number
  /** The merchant doesn't sell it any more. */
  deleted?: boolean
  [field: string]: unknown
}

interface Norm {
  id: number
  name: string
  price: number
  start_num: number
  /** Empty where there is always more. */
  inventory: number | ''
  activity_price: number
}

export const reviews = { running: 1, refused: 2, passed: 3 }

/** What a goods is before anybody has said anything about it. */
export const createProduct = (id: number, merchant_message_id: number): Product => ({
  id,
  merchant_message_id,
  good_name: '',
  good_introduce: '',
  good_img: '',
  good_img_thumbnail: '',
  good_details: '',
  goods_video: '',
  goods_product_url: '',
  good_price: 0,
  good_price_unit: '元',
  activity_price: 0,
  vip_scale: 90,
  good_sales_num: 0,
  good_stock: '无限大',
  classify_id: 0,
  classify_one: 1,
  classify_two: 11,
  is_goods: 1,
  is_share: 0,
  share_scale: 5,
  specs_status: 2,
  sort: 0,
  tags: [],
  goodNorm: [],
  status: reviews.running,
  review_ends: 0,
  good_shelves_status: 1,
})

const goods = (
  id: number,
  merchant_message_id: number,
  good_name: string,
  good_introduce: string,
  [drawing, tint]: [string, Tint],
  good_price: number,
  sold: number,
  more: Partial<Product> = {},
): Product => ({
  ...createProduct(id, merchant_message_id),
  good_name,
  good_introduce,
  good_img: getPicturePath(drawing, tint),
  good_img_thumbnail: getPicturePath(drawing, tint),
  good_imgb: [getPicturePath(drawing, tint), getPicturePath(drawing, 'sand')],
  good_details: `<p>${good_introduce}</p><p><img src="/img${getPicturePath(drawing, tint)}" alt=""></p><p>收到不满意，48 小时内包退。</p>`,
  good_price,
  good_sales_num: sold,
  good_stock: 200,
  status: reviews.passed,
  create_time: formatHoursAgo(24 + sold),
  ...more,
  ...deals[id],
})

/** When the flash sale ends that begins so many days from now. */
const endOfSale = (day = 0) => new Date((nowInSeconds() + day * 86_400) * 1000).setHours(23, 59, 59, 0) / 1000

/** The town's own flash sales are always so many days away, however long it is left on, until their merchant sets an end. */
function onSale(one: Product) {
  const { kill_price, day } = deals[one.id] ?? {}
  if (!kill_price) return one
  let chosen: number | undefined
  return Object.defineProperty(one, 'end_time', { get: () => chosen ?? endOfSale(day), set: (end) => (chosen = end) })
}

/** Numbered after their goods. */
const norm = (goods: number, at: number, [name, price, start = 1]: [string, number, number?]): Norm => ({
  id: goods * 10 + at,
  name,
  price,
  start_num: start,
  inventory: 200,
  activity_price: 0,
})

const hot = { tags: ['爆品'] }
const member = { tags: ['会员'], vip_scale: 80 }

const shopClass = (id: number, shop: number, name: string, picture: [string, Tint]) => ({
  id,
  merchant_message_id: shop,
  name,
  classify_img: getPicturePath(...picture),
  sort: 50,
  status: 1,
})

/** The merchants' own classes. A small shop has all it sells in one. */
export const shopCategories = table('shopClasses', () => [
  ...shelves.map(({ id, shop, name, picture }) => shopClass(id, shop, name, picture)),
  ...stalls.map(({ id, picture }) => shopClass(id * 10, id, '今天有的', picture)),
])

const firstGoods = () => [
  goods(2001, platformShopId, '桑溪蜜橘 5 斤', '南坡向阳，皮薄汁多', ['tangerine', 'amber'], 26.8, 1260, {
    vip_scale: 88.8,
    tags: ['爆品'],
  }),
  goods(2002, platformShopId, '南坡土蜂蜜 500 克', '百花蜜，结晶是好蜜', ['honey-pot', 'sand'], 39.9, 640, {
    vip_scale: 90.2,
    tags: ['爆品'],
  }),
  goods(2003, platformShopId, '桑溪镇一季稻 5 公斤', '今年新米，现碾现装', ['cooked-rice', 'red'], 45, 320, hot),
  goods(2004, platformShopId, '散养土鸡蛋 30 枚', '吃虫子长大的鸡', ['nest-with-eggs', 'amber'], 36, 2210, hot),
  goods(2005, platformShopId, '石桥豆腐 2 块', '老卤点的，早上出锅', ['butter', 'sand'], 6.5, 98, hot),
  goods(2006, platformShopId, '高山白菜 3 棵', '霜打过，甜', ['leafy-green', 'green'], 9.9, 77, hot),
  goods(2007, platformShopId, '红薯 5 斤', '沙地种的，烤着吃', ['roasted-sweet-potato', 'violet'], 12.8, 415, hot),
  goods(2008, platformShopId, '鲜玉米 10 根', '清早掰的，糯', ['ear-of-corn', 'amber'], 19.9, 53, hot),
  goods(2009, platformShopId, '山核桃 500 克', '手剥纸皮', ['chestnut', 'green'], 32, 88, member),
  goods(2010, platformShopId, '黄牛肉 1 公斤', '吴家牛场当天分割', ['cut-of-meat', 'red'], 98, 36, member),
  goods(2011, platformShopId, '鲜牛奶 1 升', '当天挤，当天到', ['glass-of-milk', 'blue'], 12, 501, member),
  goods(2012, platformShopId, '草莓 2 斤', '棚里现摘', ['strawberry', 'pink'], 39, 210),
  goods(2013, platformShopId, '紫皮洋葱 5 斤', '耐放', ['onion', 'violet'], 8.8, 41),
  goods(2014, platformShopId, '沙地胡萝卜 3 斤', '生吃也脆', ['carrot', 'amber'], 7.5, 66),
  goods(2015, platformShopId, '带壳花生 1 公斤', '晒足七天', ['peanuts', 'sand'], 9.9, 54),
  goods(2016, platformShopId, '红芸豆 1 公斤', '熬粥、做豆沙', ['beans', 'red'], 12.5, 31),
  goods(2017, platformShopId, '手编竹篮', '陈阿婆编的，一天一只', ['basket', 'sand'], 58, 12),
  goods(2018, platformShopId, '茶油 1 升', '冷榨，炒菜不呛', ['olive', 'green'], 88, 75),
  goods(2019, platformShopId, '鲜香菇 500 克', '椴木长的', ['brown-mushroom', 'sand'], 15.8, 122),
  goods(2020, platformShopId, '土猪腊肉 500 克', '柏枝慢熏', ['bacon', 'red'], 46, 187),
  goods(2021, platformShopId, '南瓜 1 个', '老藤最后一批', ['jack-o-lantern', 'amber'], 11, 20),
  goods(2022, platformShopId, '葡萄 3 斤', '挂到甜才剪', ['grapes', 'violet'], 29.9, 340),
  ...shelves.flatMap((shelf) =>
    shelf.goods.map(([id, name, text, picture, price, sold, { norms = [], ...more } = {}]) => {
      const { classify_one, classify_two } = findShopById(shelf.shop)!
      return goods(id, shelf.shop, name, text, picture, price, sold, {
        classify_id: shelf.id,
        classify_one: Number(classify_one),
        classify_two: Number(classify_two),
        goodNorm: norms.map((one, at) => norm(id, at + 1, one)),
        ...more,
      })
    }),
  ),
  ...stalls.flatMap((stall) =>
    stall.goods.map(([name, text, picture, price, sold], at) =>
      goods(stall.id * 1000 + at, stall.id, name, text, picture, price, sold, {
        classify_id: stall.id * 10,
        classify_one: stall.classes[0],
        classify_two: stall.classes[1],
      }),
    ),
  ),
]
export const products = table('goods', () => firstGoods().map(onSale))

/** In how many days it is that a flash sale ends at this time. */
export const getDaysUntil = (end: number) => Math.floor((end - nowInSeconds()) / 86_400)

/** What has become of its review by now. */
export const getReviewStatus = ({ status, review_ends }: Product) =>
  status === reviews.running && review_ends <= nowInSeconds() ? reviews.passed : status

/** Whether customers can see and buy it. */
export const isOnSale = (one: Product) =>
  !one.deleted && getReviewStatus(one) === reviews.passed && one.good_shelves_status === 1
export const getProductsOnSale = () => products.filter(isOnSale)

const normOf = ({ goodNorm }: Product, id: unknown) => goodNorm.find((norm) => norm.id === Number(id))

/** How many there are, of a variant where one is named. */
export function getStock(goods: Product, norm_id: unknown) {
  const norm = normOf(goods, norm_id)
  const stock = norm ? norm.inventory : goods.good_stock
  return stock === '' || Number.isNaN(Number(stock)) ? Infinity : Number(stock)
}

export function reduceStock(goods: Product, norm_id: unknown, num: number) {
  const norm = normOf(goods, norm_id)
  const rest = getStock(goods, norm_id) - num
  if (Number.isFinite(rest)) Object.assign(norm ?? goods, norm ? { inventory: rest } : { good_stock: rest })
  goods.good_sales_num += num
}

/** Whether it costs its flash price so many days from now. */
export function isInFlashSale({ kill_price, start_time, end_time }: Product, day = 0) {
  const midnight = (time: number) => new Date(time * 1000).setHours(0, 0, 0, 0) / 1000
  const last = getDaysUntil(Number(end_time))
  const first = start_time ? Math.round((midnight(Number(start_time)) - midnight(nowInSeconds())) / 86_400) : last
  return Number(kill_price) > 0 && first <= day && day <= last
}

export const findProductById = (id: unknown) => products.find((one) => one.id === Number(id))

/** A goods as lists show it, with its merchant. */
export const addShopToProduct = (one: Product) => {
  const { id, shop_name, merchant_name, user_id }: Partial<Shop> = findShopById(one.merchant_message_id) ?? {}
  return { ...one, end_time: one.end_time, merchant_name, merchant: { id, shop_name, merchant_name, user_id } }
}

const named = (list: { id: number; name: string }[], wanted: unknown) => {
  const found = list.find(({ id }) => id === Number(wanted))
  return found && { id: found.id, name: found.name }
}

/** A goods with the names of its classes, and how its review stands. */
export const addCategoriesToProduct = (one: Product) => ({
  ...one,
  end_time: one.end_time,
  status: getReviewStatus(one),
  goods_type: one.goods_type ?? (one.kill_price ? 2 : 1),
  classify: named(shopCategories, one.classify_id),
  classify_one: named(shopCategoryTree, one.classify_one),
  classify_two: named(shopCategoryTree, one.classify_two),
})
