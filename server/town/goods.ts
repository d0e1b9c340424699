/*
 * Holds the goods that merchants sell, the classes that sort them, and the rules for stock,
 * reviews and flash sales. Sample rows come from the platform's own shop, from `shelves` and from
 * `stalls`; `goods` lays each over the defaults of `newGoods` and adds its entry in `deals`, if
 * there is one. `allGoods` is shared and mutable: `goodsById` and `soldGoods` hand out the rows
 * themselves, and `sell` changes them in place, while `withShop` and `withClasses` return copies.
 * Review results and sale days are worked out from the clock on each call, so no row needs an
 * update when time passes.
 */
import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, now, table } from '../kept.ts'
import { pic, type Tint } from '../pictures/paths.ts'
import { communityClasses } from './communities.ts'
import { deals } from './deals.ts'
import { stalls } from './market.ts'
import { shelves } from './shelves.ts'
import { platformShopId, shopById, type Shop } from './shops.ts'

/** Something a merchant sells. Prices are yuan. */
export interface Goods {
  /**
   * Has to be unique across all three sources of `allGoods`, because `goodsById` returns the first
   * match. The sample data also derives variant IDs from it and uses it as the key into `deals`,
   * so renumbering a goods renumbers its variants and detaches it from its deal.
   */
  id: number
  /**
   * The shop that sells it, as `shopById` knows it. An ID without a shop doesn't make `withShop`
   * fail, but leaves the merchant's fields undefined.
   */
  merchant_message_id: number
  good_name: string
  /**
   * In the sample data, `goods` also uses this text as the first paragraph of `good_details`.
   */
  good_introduce: string
  /**
   * Sample goods use the same picture for `good_img_thumbnail` and as the first entry of
   * `good_imgb`, whose second entry shows the same drawing on sand.
   */
  good_img: string
  /**
   * The normal price. The member price follows from it and `vip_scale`: 32 yuan at a scale of 80
   * is 32 × 80 / 100 = 25.60 yuan. A flash price is kept apart from it, in `kill_price`.
   */
  good_price: number
  good_price_unit: string
  /** Chosen by its merchant; the goods that the town began with have none. */
  goods_type?: number
  /** HTML */
  good_details: string
  /** What a member pays, in percent of the price. */
  vip_scale: number
  /**
   * Counts all variants together, because `sell` adds to the goods and not to the variant. In the
   * sample data, the starting number also decides how old `create_time` is.
   */
  good_sales_num: number
  /** "无限大" never ends. */
  good_stock: number | string
  /** The merchant's own class of it. */
  classify_id: number
  /** Lists it belongs to: 爆品, 会员, 推荐. */
  tags: string[]
  /**
   * Variants with a price and stock of their own. With an empty list, `stockOf` and `sell` work
   * with `good_stock`.
   */
  goodNorm: Norm[]
  /** One of `reviews`, as far as `reviewOf` has no better news. */
  status: number
  /** Until when the operator looks at it. */
  review_ends: number
  /** 1 on the shelf, 2 off it. */
  good_shelves_status: number
  /** The merchant doesn't sell it any more. */
  deleted?: boolean
  /**
   * Fields such as `kill_price`, `end_time` and `classify_one` are covered only by this line. They
   * have the type `unknown`, which is why the code below wraps them in `Number`. It also means
   * that the compiler accepts a misspelled field name without an error.
   */
  [field: string]: unknown
}

/**
 * One variant of a goods. Its stock is independent of the goods' own: selling a variant lowers
 * `inventory` and leaves `good_stock` as it was, so neither number can be derived from the other.
 */
interface Norm {
  /**
   * In the sample data, this is ten times the goods' ID plus a position that starts at 1, so the
   * second variant of goods 2102 is 21022. Ten variants fit before the numbers overlap those of
   * the next goods (2102 × 10 + 11 = 21031). `normOf` only searches within one goods, so an
   * overlap would matter just to code that looks up a variant without its goods.
   */
  id: number
  name: string
  price: number
  /**
   * Sample variants have 1 here unless their shelf gives a third value. `stockOf` and `sell` don't
   * look at it, so they accept smaller numbers too.
   */
  start_num: number
  /** Empty where there is always more. */
  inventory: number | ''
  activity_price: number
}

/**
 * The stored values of `status`. Nothing here writes `passed` when a review ends: `reviewOf`
 * reports it as soon as `review_ends` is no longer in the future, while the row still says
 * `running`. Code that compares `status` directly would therefore miss goods whose time is up. A
 * row from `newGoods` has a `review_ends` of 0 and counts as passed at once, unless its creator
 * sets a later time.
 */
export const reviews = { running: 1, refused: 2, passed: 3 }

/** What a goods is before anybody has said anything about it. */
export const newGoods = (id: number, merchant_message_id: number): Goods => ({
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

/**
 * Builds a sample row. The order of the spreads decides which value wins: defaults first, then the
 * arguments, then `more`, then the deal, and last the end of a flash sale. `end_time` is added
 * only if the deal has a `kill_price`, and is computed from the deal's `day`, so it replaces an
 * end time given earlier. `sold` doubles as an age in hours: a goods sold 36 times was created 24
 * + 36 = 60 hours ago, so better sellers look older and none is newer than a day.
 */
const goods = (
  id: number,
  merchant_message_id: number,
  good_name: string,
  good_introduce: string,
  [drawing, tint]: [string, Tint],
  good_price: number,
  sold: number,
  more: Partial<Goods> = {},
): Goods => ({
  ...newGoods(id, merchant_message_id),
  good_name,
  good_introduce,
  good_img: pic(drawing, tint),
  good_img_thumbnail: pic(drawing, tint),
  good_imgb: [pic(drawing, tint), pic(drawing, 'sand')],
  good_details: `<p>${good_introduce}</p><p><img src="/img${pic(drawing, tint)}" alt=""></p><p>收到不满意，48 小时内包退。</p>`,
  good_price,
  good_sales_num: sold,
  good_stock: 200,
  status: reviews.passed,
  create_time: formatTime(hoursAgo(24 + sold), 'YYYY-MM-DD hh:mm:ss'),
  ...more,
  ...deals[id],
  ...(deals[id]?.kill_price && { end_time: endOfSale(deals[id].day) }),
})

/** When the flash sale ends that begins so many days from now. */
const endOfSale = (day = 0) => new Date(hoursAgo(-24 * day) * 1000).setHours(23, 59, 59, 0) / 1000

/** Numbered after their goods. */
const norm = (goods: number, at: number, [name, price, start = 1]: [string, number, number?]): Norm => ({
  id: goods * 10 + at,
  name,
  price,
  start_num: start,
  inventory: 200,
  activity_price: 0,
})

/**
 * Extra fields for `goods`. Spreading copies only the reference to `tags`, so all goods made with
 * this constant share one array. To change the tags of one goods, assign a new array; pushing to
 * the old one would change the others too.
 */
const hot = { tags: ['爆品'] }
/**
 * Replaces the default `vip_scale` of 90 from `newGoods`, so these goods are cheaper for members:
 * 98 yuan becomes 78.40 instead of 88.20. The `tags` array is shared in the same way as that of
 * `hot`.
 */
const member = { tags: ['会员'], vip_scale: 80 }

/**
 * Builds one class of a merchant, in the same form for shelves and stalls. Goods refer to it by
 * `classify_id`. For a stall, both sides compute that ID as the stall's ID times 10, here and in
 * `allGoods`, so the two formulas have to change together; otherwise `withClasses` finds no class
 * for the stall's goods.
 */
const shopClass = (id: number, shop: number, name: string, picture: [string, Tint]) => ({
  id,
  merchant_message_id: shop,
  name,
  classify_img: pic(...picture),
  sort: 50,
  status: 1,
})

/** The merchants' own classes. A small shop has all it sells in one. */
export const shopClasses = table('shopClasses', () => [
  ...shelves.map(({ id, shop, name, picture }) => shopClass(id, shop, name, picture)),
  ...stalls.map(({ id, picture }) => shopClass(id * 10, id, '今天有的', picture)),
])

/**
 * The goods of the platform's shop have fixed IDs from 2001 and keep the default classes, and
 * shelves bring their own IDs. Goods of a stall are numbered by position: the third goods of a
 * stall with the ID 31 would be 31 × 1000 + 2 = 31002. Add new goods at the end of a stall's list,
 * because inserting one earlier shifts the IDs after it, and with them the links to `deals` and to
 * anything else that names a goods by ID.
 */
export const allGoods = table('goods', () => [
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
      // Shelf goods take the platform classes of their shop, whereas stall goods get them from the
      // stall. The `!` relies on each shelf naming an existing shop. Without one, the
      // destructuring throws while the rows are being built, so a wrong shop ID in `shelves` can't
      // go unnoticed as goods without classes.
      const { classify_one, classify_two } = shopById(shelf.shop)!
      // `more` comes last in this object, so a shelf can override the classes or the variants for
      // a single goods. `norms` has been separated from `more` because it holds plain tuples,
      // which `norm` first turns into the rows of `goodNorm`, counting from 1.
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
])

/** In how many days it is that a flash sale ends at this time. */
export const saleIn = (end: number) => Math.floor((end - now()) / 86_400)

/** What has become of its review by now. */
export const reviewOf = ({ status, review_ends }: Goods) =>
  status === reviews.running && review_ends <= now() ? reviews.passed : status

/** Whether customers can see and buy it. */
export const isSold = (one: Goods) => !one.deleted && reviewOf(one) === reviews.passed && one.good_shelves_status === 1
/**
 * Filters anew on each call, because a goods can become visible just by its review time running
 * out. The array is new, but its elements are the rows of the table, so changing one changes the
 * table.
 */
export const soldGoods = () => allGoods.filter(isSold)

/**
 * Converts the ID, so that the text "21021" from a request finds variant 21021. A missing ID
 * becomes NaN, which equals nothing, and the result is undefined. Callers take that as "no
 * variant", and so they do with an ID that belongs to another goods.
 */
const normOf = ({ goodNorm }: Goods, id: unknown) => goodNorm.find((norm) => norm.id === Number(id))

/** How many there are, of a variant where one is named. */
export function stockOf(goods: Goods, norm_id: unknown) {
  const norm = normOf(goods, norm_id)
  // A variant's own inventory counts even if it is 0; the stock of the goods is no reserve for it.
  const stock = norm ? norm.inventory : goods.good_stock
  // Both ways of writing an endless stock become `Infinity`, so callers can compare and subtract
  // without special cases. The empty string needs its own check, because `Number('')` is 0 and the
  // variant would look sold out. "无限大" becomes NaN, which the second check catches. A number in a
  // string, such as "50", is converted to 50.
  return stock === '' || Number.isNaN(Number(stock)) ? Infinity : Number(stock)
}

/**
 * Books a sale by changing the row in place. It doesn't compare `num` with the stock, so the
 * caller has to do that with `stockOf` beforehand: selling 5 of 3 would store -2.
 */
export function sell(goods: Goods, norm_id: unknown, num: number) {
  const norm = normOf(goods, norm_id)
  // Has to be computed before the row is changed. An endless stock stays `Infinity` here, whatever
  // number is subtracted.
  const rest = stockOf(goods, norm_id) - num
  // An endless stock isn't written back, so "无限大" or the empty string stays in the row instead of
  // turning into `Infinity`. Otherwise only one of the two stocks changes: selling 3 of a variant
  // with an inventory of 200 leaves 197 there and doesn't touch `good_stock`.
  if (Number.isFinite(rest)) Object.assign(norm ?? goods, norm ? { inventory: rest } : { good_stock: rest })
  // Runs for endless stock and for variants too, so the sales figure of the goods covers
  // everything sold.
  goods.good_sales_num += num
}

/** Whether it costs its flash price so many days from now. */
export function inFlashSale({ kill_price, start_time, end_time }: Goods, day = 0) {
  // Start of the local day that contains a Unix time. `Date` works in milliseconds and the fields
  // in seconds, hence the conversion in both directions.
  const midnight = (time: number) => new Date(time * 1000).setHours(0, 0, 0, 0) / 1000
  // Days from now to the last day of the sale. At 10:00, a sale that ends at 23:59:59 today has
  // just under 14 hours left, which rounds down to 0; one that ends at that time tomorrow gives 1.
  // After the end the result is negative, so no day from 0 on matches. Without an `end_time` it is
  // NaN, and the comparisons below are false.
  const last = saleIn(Number(end_time))
  // Without a `start_time`, the sale lasts only for the day on which it ends: a deal for tomorrow
  // has 1 as its first and last day, so it is off for `day` 0 and on for `day` 1. With one, whole
  // days are counted between midnights, so the hour of the start doesn't matter. Rounding absorbs
  // a change to or from summer time, when a day has 23 or 25 hours: 23 / 24 still gives 1.
  const first = start_time ? Math.round((midnight(Number(start_time)) - midnight(now())) / 86_400) : last
  // Both ends are included. A goods without a `kill_price` gives NaN here, which isn't greater
  // than 0, so it is never in a sale.
  return Number(kill_price) > 0 && first <= day && day <= last
}

/**
 * Finds goods that are deleted, off the shelf or still under review as well, so check `isSold`
 * before offering the result to a customer. It returns the row itself, which `sell` relies on, or
 * undefined if the ID is unknown. IDs may be numbers or numeric strings.
 */
export const goodsById = (id: unknown) => allGoods.find((one) => one.id === Number(id))

/** A goods as lists show it, with its merchant. */
export const withShop = (one: Goods) => {
  // The fallback to an empty object keeps lists working if the shop doesn't exist. The type
  // `Partial<Shop>` is needed so that these fields can be read from that empty object.
  const { id, shop_name, merchant_name, user_id }: Partial<Shop> = shopById(one.merchant_message_id) ?? {}
  // The merchant's name comes after the spread, so it replaces a `merchant_name` that the row may
  // have. Only these four fields of the shop are passed on; others have to be added here on
  // purpose. The copy is shallow: `tags` and `goodNorm` are still the arrays of the row.
  return { ...one, merchant_name, merchant: { id, shop_name, merchant_name, user_id } }
}

/** Classes of the whole platform, two levels. `url` leads elsewhere than to the shops of the class. */
export const classes = [
  { id: 1, parent: 0, name: '粮油生鲜', image: pic('basket', 'green') },
  { id: 2, parent: 0, name: '吃饭', image: pic('pot-of-food', 'red') },
  { id: 3, parent: 0, name: '生活服务', image: pic('broom', 'teal') },
  { id: 4, parent: 0, name: '种田养殖', image: pic('tractor', 'green') },
  { id: 5, parent: 0, name: '家和建材', image: pic('house-with-garden', 'sand') },
  { id: 6, parent: 0, name: '商户和员工', image: pic('convenience-store', 'sand') },
  { id: 7, parent: 0, name: '活动', image: pic('party-popper', 'red') },
  { id: 8, parent: 0, name: '相亲', image: pic('love-letter', 'pink') },
  ...(
    [
      ['相亲合集', 'bouquet', 'index2'],
      ['信息认证', 'identification-card', 'certification'],
      ['会员详情', 'bust-in-silhouette', 'personalDetails?id=502&wu=true'],
    ] as const
  ).map(([name, picture, page], at) => ({
    id: 801 + at,
    parent: 8,
    name,
    image: pic(picture, 'pink'),
    url: `/pages/userModule/dating/${page}`,
  })),
  { id: 112, parent: 0, name: '家政', image: pic('broom', 'teal') },
  { id: 254, parent: 0, name: '上学', image: pic('school', 'violet') },
  ...(
    [
      [255, '校园卡', 'credit-card', 'schoollist?oneId=254&twoId=255'],
      [609, '学杂费', 'books', 'schoollist?oneId=254&twoId=609'],
      [1312, '延时费', 'alarm-clock', 'schoollist?oneId=254&twoId=1312'],
      [2541, '缴费单', 'receipt', 'tuitionfees/payfees?id=8802&merchant_id=2372'],
      [2542, '学校报名', 'memo', 'schoolSignUp'],
      [2543, '校园公告', 'megaphone', 'annunciate'],
      [2544, '转学和新生', 'backpack', 'transfer/guide'],
    ] as const
  ).map(([id, name, picture, page]) => ({
    id,
    parent: 254,
    name,
    image: pic(picture, 'violet'),
    url: `/pages/userModule/school/${page}`,
  })),
  { id: 701, parent: 7, name: '限时秒杀', image: pic('alarm-clock', 'red'), url: '/pages/seckill/seckill' },
  {
    id: 702,
    parent: 7,
    name: '年货节',
    image: pic('red-paper-lantern', 'amber'),
    url: '/pages/merchant/necessities/index',
  },
  { id: 703, parent: 7, name: '积分商城', image: pic('coin', 'amber'), url: '/pages/my/integralMall/index' },
  { id: 11, parent: 1, name: '粮油', image: pic('sheaf-of-rice', 'amber') },
  { id: 12, parent: 1, name: '水果', image: pic('red-apple', 'red') },
  { id: 13, parent: 1, name: '蔬菜', image: pic('leafy-green', 'green') },
  { id: 14, parent: 1, name: '蜂蜜', image: pic('honey-pot', 'amber') },
  { id: 15, parent: 1, name: '肉和蛋', image: pic('cut-of-meat', 'red') },
  { id: 16, parent: 1, name: '豆制品', image: pic('beans', 'sand') },
  { id: 21, parent: 2, name: '早点', image: pic('steaming-bowl', 'red') },
  { id: 22, parent: 2, name: '小炒', image: pic('shallow-pan-of-food', 'amber') },
  { id: 23, parent: 2, name: '面馆', image: pic('steaming-bowl', 'amber') },
  { id: 24, parent: 2, name: '做席', image: pic('pot-of-food', 'red') },
  { id: 344, parent: 2, name: '长者食堂', image: pic('bento-box', 'teal') },
  { id: 31, parent: 3, name: '理发', image: pic('scissors', 'violet') },
  { id: 32, parent: 3, name: '保洁', image: pic('bucket', 'blue') },
  { id: 33, parent: 3, name: '新闻', image: pic('newspaper', 'sand'), url: '/pages/index/news' },
  { id: 30, parent: 3, name: '智能下单', image: pic('bellhop-bell', 'red'), url: '/pages/tabBar/capacity/capacity' },
  { id: 34, parent: 3, name: '维修', image: pic('hammer-and-wrench', 'blue') },
  { id: 37, parent: 3, name: '外卖跑腿', image: pic('motor-scooter', 'red'), url: '/pages/wmall/index/index' },
  { id: 35, parent: 3, name: '照相', image: pic('camera', 'pink') },
  { id: 41, parent: 4, name: '养牛', image: pic('cow', 'green'), url: '/pages/buysellcattle/servicecenter' },
  {
    id: 401,
    parent: 4,
    name: '牛市行情',
    image: pic('chart-increasing', 'green'),
    url: '/pages/buysellcattle/centercenter',
  },
  { id: 402, parent: 4, name: '发布信息', image: pic('megaphone', 'green'), url: '/pages/buysellcattle/center' },
  { id: 403, parent: 4, name: '预定牛', image: pic('calendar', 'amber'), url: '/pages/buysellcattle/reservecattle' },
  { id: 404, parent: 4, name: '下载APP', image: pic('mobile-phone', 'blue'), url: '/pages/buysellcattle/download' },
  { id: 405, parent: 4, name: '历年成交', image: pic('bar-chart', 'blue'), url: '/pages/buysellcattle/test' },
  { id: 406, parent: 4, name: '采购单', image: pic('scroll', 'amber'), url: '/pages/buysellcattle/procurement/index' },
  {
    id: 431,
    parent: 4,
    name: '直发订单',
    image: pic('delivery-truck', 'green'),
    url: '/pages/buysellcattle/cardqianshou',
  },
  { id: 432, parent: 4, name: '芯片支付', image: pic('credit-card', 'green'), url: '/pages/buysellcattle/cardpay' },
  { id: 408, parent: 4, name: '科研难题', image: pic('microscope', 'teal'), url: '/pages/ranking/rankingHome' },
  { id: 407, parent: 4, name: '牛肉订单', image: pic('cut-of-meat', 'red'), url: '/pages/my/order/niuOrder' },
  {
    id: 411,
    parent: 4,
    name: '兽医权限',
    image: pic('stethoscope', 'green'),
    url: '/pages/buysellcattle/doctormessage',
  },
  { id: 412, parent: 4, name: '健康档案', image: pic('clipboard', 'green'), url: '/pages/buysellcattle/healthrecords' },
  { id: 413, parent: 4, name: '咨询兽医', image: pic('syringe', 'blue'), url: '/pages/buysellcattle/zixunrecords' },
  {
    id: 421,
    parent: 4,
    name: '车队视频',
    image: pic('video-camera', 'blue'),
    url: '/pages/buysellcattle/video/videolist',
  },
  { id: 42, parent: 4, name: '种子', image: pic('seedling', 'green') },
  { id: 43, parent: 4, name: '农具', image: pic('tractor', 'amber') },
  { id: 51, parent: 5, name: '木门', image: pic('door', 'sand'), url: '/pages/doorDupplyChain/index/index' },
  {
    id: 521,
    parent: 5,
    name: '门厂直购',
    image: pic('door', 'amber'),
    url: '/pages/doorDupplyChain/doorFactorySell/my?merchantId=3446',
  },
  {
    id: 522,
    parent: 5,
    name: '供应商消息',
    image: pic('speech-balloon', 'sand'),
    url: '/pages/doorDupplyChain/buyWood/message?merchantId=3447',
  },
  {
    id: 523,
    parent: 5,
    name: '门厂消息',
    image: pic('speech-balloon', 'amber'),
    url: '/pages/doorDupplyChain/doorFactorySell/message?merchantId=3446',
  },
  {
    id: 524,
    parent: 5,
    name: '门厂通知',
    image: pic('bell', 'amber'),
    url: '/pages/doorDupplyChain/doorFactorySell/messageList?merchantId=3446',
  },
  {
    id: 525,
    parent: 5,
    name: '经销中心',
    image: pic('briefcase', 'amber'),
    url: '/pages/doorDupplyChain/buyWood/mycopyjing?merchantId=3447&shangjia=3447',
  },
  { id: 526, parent: 5, name: '门业商城', image: pic('shopping-bags', 'sand'), url: '/pages/doorDupplyChain/my/my' },
  { id: 527, parent: 5, name: '门业库存', image: pic('package', 'sand'), url: '/pages/doorDupplyChain/my/inventory' },
  ...(
    [
      ['维修付款', 'coin', 'daishoukuan?id=92003&current=1'],
      ['待付维修', 'receipt', 'invoicing?id=92003&current=1'],
      ['维修收款', 'toolbox', 'amount?id=92005'],
      ['收款样例', 'coin', 'received'],
      ['师傅样例', 'identification-card', 'baseInfo'],
      [
        '师傅资料',
        'memo',
        'setage?ID=repairIds&name=repairName&sex=repairSex&nl=repairAge&phone=repairPhone&shichang=repairYear&techang=repairDescc',
      ],
      ['师傅姓名', 'memo', 'setname'],
      ['师傅性别', 'memo', 'setsex'],
      ['师傅年龄', 'memo', 'setages'],
      ['师傅编号', 'identification-card', 'setid'],
      ['师傅电话', 'mobile-phone', 'setphone'],
    ] as const
  ).map(([name, picture, page], at) => ({
    id: 531 + at,
    parent: 5,
    name,
    image: pic(picture, 'teal'),
    url: `/pages/doorDupplyChain/require/${page}`,
  })),
  ...(
    [
      ['工厂直销', 'factory', 'doorFactorySell/store?merchantId=3446'],
      ['直销木门', 'door', 'doorFactorySell/goodsDetail?id=5501&merchant_id=3446'],
      ['直销购物车', 'shopping-bags', 'doorFactorySell/shoppingCart?merchantId=3447'],
      ['直销下单', 'clipboard', 'doorFactorySell/makeOrder?merchant_id=3447'],
      ['木门样店', 'convenience-store', 'index/store?merchantId=3446'],
      ['样品木门', 'door', 'index/goodsDetail?id=5521&merchant_id=3448'],
      ['样品购物车', 'package', 'cart/shoppingCart'],
      ['直销订单', 'receipt', 'doorFactorySell/orderList?merchantId=3446'],
      ['直销审批', 'clipboard', 'doorFactorySell/shenheOrderList?merchantId=3446'],
      ['直销付款', 'coin', 'doorFactorySell/shenheOrderDetail?id=91012&type=3'],
      ['代理审批', 'clipboard', 'agentSell/shenheOrderList?merchantId=3446'],
    ] as const
  ).map(([name, picture, page], at) => ({
    id: 551 + at,
    parent: 5,
    name,
    image: pic(picture, 'sand'),
    url: `/pages/doorDupplyChain/${page}`,
  })),
  { id: 52, parent: 5, name: '五金', image: pic('toolbox', 'red') },
  { id: 53, parent: 5, name: '家具', image: pic('chair', 'amber') },
  {
    id: 54,
    parent: 5,
    name: '批发转卖',
    image: pic('package', 'violet'),
    url: '/pages/third_goods/sell_index/sell_index',
  },
  {
    id: 610,
    parent: 6,
    name: '货运司机',
    image: pic('delivery-truck', 'blue'),
    url: '/pages/my/driverorder/freightDriver',
  },
  {
    id: 612,
    parent: 6,
    name: '货主发货',
    image: pic('package', 'amber'),
    url: '/pages/my/driverorder/createdriverOrder',
  },
  {
    id: 613,
    parent: 6,
    name: '快速发货',
    image: pic('package', 'sand'),
    url: '/pages/appmerchant/index/order/create-order',
  },
  {
    id: 611,
    parent: 6,
    name: '司机中心',
    image: pic('delivery-truck', 'amber'),
    url: '/pages/my/driverorder/driverorderIndex',
  },
  { id: 61, parent: 6, name: '抢单', image: pic('bellhop-bell', 'amber'), url: '/pages/appmerchant/grap/grap' },
  {
    id: 62,
    parent: 6,
    name: '员工管理',
    image: pic('busts-in-silhouette', 'blue'),
    url: '/pages/appmerchant/index/wfm/index-wfm',
  },
  { id: 63, parent: 6, name: '个人中心', image: pic('bust-in-silhouette', 'sand'), url: '/pages/tabBar/my/my2' },
  { id: 64, parent: 6, name: '骑手首页', image: pic('motor-scooter', 'blue'), url: '/pages/wmall/wmaller/index/index' },
  { id: 65, parent: 6, name: '骑手配送单', image: pic('takeout-box', 'red'), url: '/pages/wmall/shopper/list/list' },
  { id: 67, parent: 6, name: '银行卡', image: pic('credit-card', 'teal'), url: '/pages/my/bank/addbank' },
  { id: 69, parent: 6, name: '自动缴费', image: pic('receipt', 'green'), url: '/pages/my/set/automaticPayment' },
  {
    id: 601,
    parent: 6,
    name: '商品发布',
    image: pic('package', 'red'),
    url: '/pages/appmerchant/index/pdm/pdm_pub',
  },
  {
    id: 66,
    parent: 6,
    name: '商户入驻',
    image: pic('convenience-store', 'red'),
    url: '/pages/my/merchans_apply/merchans_select',
  },
  { id: 70, parent: 7, name: '超值购', image: pic('ticket', 'red'), url: '/pages/userModule/discountCoupon/index2' },
  { id: 71, parent: 7, name: '消费券预约', image: pic('ticket', 'red'), url: '/pages/getcoupon/subscribe' },
  { id: 72, parent: 7, name: '消费券开奖', image: pic('red-envelope', 'red'), url: '/pages/getcoupon/lottery' },
  {
    id: 73,
    parent: 7,
    name: '提货卡',
    image: pic('wrapped-gift', 'amber'),
    url: '/pages/userModule/gift/appointment1',
  },
  { id: 77, parent: 7, name: '礼品卡', image: pic('love-letter', 'pink'), url: '/pages/userModule/gift/index' },
  { id: 74, parent: 7, name: '贵州特产', image: pic('hot-pepper', 'green'), url: '/pages/specialty/specialty' },
  {
    id: 75,
    parent: 7,
    name: '消费券介绍',
    image: pic('scroll', 'sand'),
    url: '/pages/userModule/discountCoupon/propaganda',
  },
  {
    id: 76,
    parent: 7,
    name: '商家海报',
    image: pic('framed-picture', 'blue'),
    url: '/pages/userModule/discountCoupon/poster',
  },
  {
    id: 80,
    parent: 7,
    name: '通用券',
    image: pic('ticket', 'amber'),
    url: '/pages/appmerchant/index/purchaseVoucher/vouchers',
  },
  {
    id: 81,
    parent: 7,
    name: '满减券',
    image: pic('ticket', 'blue'),
    url: '/pages/appmerchant/index/purchaseVoucher/companyCoupon',
  },
  {
    id: 82,
    parent: 7,
    name: '购物券',
    image: pic('shopping-bags', 'pink'),
    url: '/pages/appmerchant/index/purchaseVoucher/taskVouchers?id=12&top_user=102',
  },
  {
    id: 83,
    parent: 7,
    name: '伙伴提货卡',
    image: pic('wrapped-gift', 'green'),
    url: '/pages/appmerchant/index/purchaseVoucher/thirdPartyVouchers',
  },
  {
    id: 84,
    parent: 6,
    name: '财务统计',
    image: pic('bar-chart', 'blue'),
    url: '/pages/appmerchant/index/purchaseVoucher/financialStatistics?id=11',
  },
  {
    id: 85,
    parent: 6,
    name: '政府消费券',
    image: pic('ticket', 'red'),
    url: '/pages/appmerchant/index/purchaseVoucher/governmentVoucher?id=11',
  },
  { id: 78, parent: 7, name: '放心牛肉', image: pic('cut-of-meat', 'red'), url: '/pages/groupBuying/groupBuying' },
  // Categories with a page of their own, which leads on to what belongs to them.
  { id: 3301, parent: 330, name: '人才办事', image: pic('office-building', 'violet') },
  { id: 116, parent: 0, name: '看病', image: pic('hospital', 'teal') },
  ...(
    [
      [3302, 330, '政策和商家', 'books', 'violet', '/pages/userModule/talent/index/index'],
      [3303, 330, '项目管理', 'rocket', 'red', '/pages/userModule/talent/infolist/xiangmu'],
      [3304, 330, '其他服务', 'speech-balloon', 'teal', '/pages/userModule/talent/infolist/qita'],
      [3305, 330, '平台介绍', 'scroll', 'sand', '/pages/userModule/talent/index/article?classify_name=平台介绍'],
      [2521, 252, '校园卡', 'credit-card', 'violet', '/pages/userModule/school/schoollist?oneId=254&twoId=255'],
      [2522, 252, '学杂费', 'books', 'violet', '/pages/userModule/school/schoollist?oneId=254&twoId=609'],
      [2523, 252, '延时费', 'alarm-clock', 'violet', '/pages/userModule/school/schoollist?oneId=254&twoId=1312'],
      [1163, 116, '当日挂号', 'stethoscope', 'teal', '/pages/registration/notice?type=1'],
      [1165, 116, '疫情信息', 'microbe', 'teal', '/pages/userModule/epidemicInfo/index'],
      [1166, 116, '检测结果', 'test-tube', 'teal', '/pages/userModule/epidemicInfo/results'],
      [1167, 116, '社区疫情', 'thermometer', 'teal', '/pages/userModule/epidemic/index'],
      [1164, 116, '医生介绍', 'clipboard', 'teal', '/pages/registration/doctorDetail?doctor_id=1'],
      [391, 3, '小区吹哨', 'megaphone', 'red', '/pages/userModule/community/whistle/whistle'],
      [392, 3, '党群服务', 'triangular-flag', 'red', '/pages/userModule/community/party/party?flag=105&title=党群服务'],
      [393, 3, '部门签到', 'round-pushpin', 'red', '/pages/userModule/sign/index'],
      [1125, 112, '预约家政', 'bucket', 'teal', '/pages/userModule/housekeeping/jzIndex'],
      [1126, 112, '从业人员', 'identification-card', 'blue', '/pages/userModule/housekeeping/index?id=1'],
      [86, 6, '家政订单', 'broom', 'teal', '/pages/userModule/housekeeping/serverOrder'],
      [1124, 112, '家政试点', 'house-with-garden', 'teal', '/pages/userModule/talent/signIn/policyFile'],
      [351, 254, '教育缴费', 'school', 'amber', '/pages/userModule/talent/signIn/talentnav?classify_id=252'],
      [352, 3, '家政服务', 'broom', 'teal', '/pages/userModule/talent/signIn/talentnav?classify_id=112'],
      [3546, 3, '贷款申请成功', 'check-mark-button', 'green', '/pages/userModule/loans/loansSuc'],
      [3547, 3, '招募服务商', 'handshake', 'teal', '/pages/userModule/loans/newLoans'],
      [3548, 3, '合作伙伴', 'rocket', 'teal', '/pages/userModule/loans/loansServe'],
      [3549, 3, '仓储调查', 'package', 'teal', '/pages/userModule/loans/inventoryDemandDurvey'],
      [3541, 3, '会员商店', 'shopping-bags', 'teal', '/pages/Vantel/index'],
      [3542, 3, '会员收货地址', 'house-with-garden', 'teal', '/pages/Vantel/user/addressList'],
      [3551, 3, '同城论坛', 'speech-balloon', 'teal', '/pages/userModule/samecity/samecity'],
      [3552, 3, '美丽乡村', 'houses', 'green', '/pages/userModule/country/index'],
      [3543, 3, '智能物联', 'light-bulb', 'teal', '/pages/zererErav/apcosNav'],
      [3544, 3, '设备控制', 'electric-plug', 'teal', '/pages/zererErav/device/deviceInfo?id=1'],
    ] as const
  ).map(([id, parent, name, drawing, tint, url]) => ({ id, parent, name, image: pic(drawing, tint), url })),
  ...communityClasses,
  ...(
    [
      ['上门洗衣', 'soap', 'laundry/index'],
      ['城市公园', 'deciduous-tree', 'park/parklist?twoId=291'],
      ['森林乡村', 'evergreen-tree', 'park/parklist?twoId=310'],
      ['田园民宿', 'house-with-garden', 'rural/houselist'],
      ['水费', 'droplet', 'school/schoollist?oneId=&twoId=345'],
      ['燃气费', 'fire', 'school/schoollist?oneId=&twoId=630'],
      ['餐厅评选', 'trophy', 'vote/index'],
      ['中央厨房', 'cooking', 'filialDining/centerDining'],
    ] as const
  ).map(([name, drawing, page], at) => ({
    id: 361 + at,
    parent: 3,
    name,
    image: pic(drawing, 'teal'),
    url: `/pages/userModule/${page}`,
  })),
  { id: 1121, parent: 112, name: '保洁', image: pic('bucket', 'blue') },
  { id: 1122, parent: 112, name: '月嫂', image: pic('baby-bottle', 'pink') },
  { id: 1123, parent: 112, name: '陪护', image: pic('manual-wheelchair', 'teal') },
].map((one) => ({ url: '', description: '', classify_img: one.image, ...one }))

/**
 * Looks up a class for `withClasses`, which puts the result in place of the plain ID in
 * `classify_one` and `classify_two`. Its result is therefore for display and shouldn't be stored
 * as a row of `allGoods`, where these fields are numbers.
 */
const named = (list: { id: number; name: string }[], wanted: unknown) => {
  // If two classes had the same ID, the earlier one in the list would win, so a new entry in
  // `classes` needs an unused number.
  const found = list.find(({ id }) => id === Number(wanted))
  // Undefined if there is no such class, as for the `classify_id` of 0 that `newGoods` sets.
  // Otherwise a new object with just two fields, so pictures and links of the class stay out of
  // the goods, and changing the result doesn't affect the list.
  return found && { id: found.id, name: found.name }
}

/** A goods with the names of its classes, and how its review stands. */
export const withClasses = (one: Goods) => ({
  ...one,
  status: reviewOf(one),
  goods_type: one.goods_type ?? (one.kill_price ? 2 : 1),
  classify: named(shopClasses, one.classify_id),
  classify_one: named(classes, one.classify_one),
  classify_two: named(classes, one.classify_two),
})
