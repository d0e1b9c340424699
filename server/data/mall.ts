import { formatTime } from '../../src/common/time.ts'
import { getAvatarPath, getPicturePath, tints, type Tint } from '../pictures/paths.ts'
import { hoursAgo, table } from '../tables.ts'
import { products } from './products.ts'
import { platformShopId } from './shops.ts'

interface MallCategory {
  third_id: number
  /** ID of the parent category, or 0 for a top-level category. */
  parent_id: number
  name: string
  classify_img: string
}

/** Creates a top-level category and its subcategories. The category uses the picture of its first subcategory. */
function createSampleCategoryWithSubcategories(
  categoryId: number,
  categoryName: string,
  subcategories: [name: string, drawing: string, tint: Tint][],
): MallCategory[] {
  const [, firstDrawing, firstTint] = subcategories[0]!
  return [
    {
      third_id: categoryId,
      parent_id: 0,
      name: categoryName,
      classify_img: getPicturePath(firstDrawing, firstTint),
    },
    ...subcategories.map(([name, drawing, tint], index) => ({
      third_id: categoryId * 100 + index + 1,
      parent_id: categoryId,
      name,
      classify_img: getPicturePath(drawing, tint),
    })),
  ]
}

export const mallCategories: MallCategory[] = [
  ...createSampleCategoryWithSubcategories(1, '本地鲜货', [
    ['水果', 'tangerine', 'amber'],
    ['蔬菜', 'leafy-green', 'green'],
    ['米和杂粮', 'cooked-rice', 'red'],
    ['肉蛋奶', 'nest-with-eggs', 'amber'],
    ['蜜和干货', 'honey-pot', 'sand'],
    ['手工', 'basket', 'sand'],
  ]),
  ...createSampleCategoryWithSubcategories(2, '居家日用', [
    ['锅具', 'cooking', 'blue'],
    ['壶和杯', 'teapot', 'green'],
    ['碗筷', 'chopsticks', 'red'],
    ['刀具', 'kitchen-knife', 'teal'],
    ['清洁', 'broom', 'amber'],
    ['洗漱', 'toothbrush', 'blue'],
    ['洗护', 'lotion-bottle', 'pink'],
    ['纸品', 'roll-of-paper', 'sand'],
    ['灯具', 'light-bulb', 'amber'],
    ['钟表', 'alarm-clock', 'red'],
    ['雨具', 'umbrella', 'violet'],
    ['针线', 'thread', 'pink'],
    ['五金', 'toolbox', 'red'],
    ['电池', 'battery', 'green'],
    ['家具', 'chair', 'sand'],
  ]),
  ...createSampleCategoryWithSubcategories(3, '文具玩具', [
    ['纸笔', 'pencil', 'amber'],
    ['书包', 'backpack', 'red'],
    ['玩具', 'teddy-bear', 'sand'],
    ['运动', 'soccer-ball', 'green'],
  ]),
  ...createSampleCategoryWithSubcategories(4, '鞋服', [
    ['鞋', 'running-shoe', 'blue'],
    ['衣服', 't-shirt', 'teal'],
    ['帽袜手套', 'scarf', 'red'],
  ]),
  ...createSampleCategoryWithSubcategories(5, '家电', [
    ['影音', 'radio', 'amber'],
    ['电脑配件', 'keyboard', 'blue'],
  ]),
]

interface MallVariant {
  id: string
  /** Empty if the variant has the same picture as the product. */
  image: string
  spec_value_names: string
  stock: number
  cents: number
}

/** A product in the platform mall. */
export interface MallProduct {
  id: number
  /** The supplier's ID for the product, or 0 for the platform's own products. */
  third_id: number
  /** 1 if a supplier ships the product, 2 if the platform does. */
  type: 1 | 2
  title: string
  subtitle: string
  image: string
  classify_id: number
  cents: number
  stock: number
  /** Shipping fee per unit in yuan. For a supplier's product, the fee depends on the address instead. */
  transport: number
  /** Number of units sold. */
  sale: number
  tags: string[]
  /** Margin that is added to the agreement price for resale, in percent. */
  profit: number
  /** Percentage of the regular price that platform members pay. */
  lv_discount: number
  /** Maximum amount per unit that can be paid with platform coupons, in yuan. */
  coupon_limit: number
  /** Value of the coupon for this product in yuan, or 0 if there is no coupon. */
  single_money: number
  /** The product's variants, if it has any. */
  options: MallVariant[]
}

/** Whether a supplier ships the product. The platform ships all other products itself. */
export const isSupplierProduct = ({ type }: MallProduct) => type === 1

/** Commission on a supplier's product for the user who shared it, in percent of the price. */
export const sharerCommissionPercent = 10

const defaultFields = {
  stock: 200,
  transport: 0,
  tags: [],
  profit: 10,
  lv_discount: 100,
  coupon_limit: 0,
  single_money: 0,
  options: [],
}

type VariantSample = [name: string, yuan: number, stock?: number, tint?: Tint]

/** Creates a sample product that a supplier ships. */
function createSampleSupplierProduct(
  id: number,
  categoryId: number,
  title: string,
  subtitle: string,
  [drawing, tint]: [string, Tint],
  priceInYuan: number,
  soldCount: number,
  { variants = [], ...otherFields }: Partial<MallProduct> & { variants?: VariantSample[] } = {},
): MallProduct {
  const supplierProductId = 880_000 + id
  return {
    ...defaultFields,
    id,
    third_id: supplierProductId,
    type: 1,
    title,
    subtitle,
    image: getPicturePath(drawing, tint),
    classify_id: categoryId,
    cents: Math.round(priceInYuan * 100),
    sale: soldCount,
    options: variants.map(([variantName, variantPriceInYuan, stock = 60, variantTint], index) => ({
      id: `${supplierProductId}-${index + 1}`,
      image: variantTint ? getPicturePath(drawing, variantTint) : '',
      spec_value_names: variantName,
      stock,
      cents: Math.round(variantPriceInYuan * 100),
    })),
    ...otherFields,
  }
}

/** Assigns the products of the platform's own shop to mall categories. The first pattern that matches the name wins. */
const categoryPatterns: [categoryId: number, namePattern: RegExp][] = [
  [101, /橘|草莓|葡萄/],
  [103, /稻|芸豆|玉米/],
  [104, /蛋|肉|奶/],
  [105, /蜜|核桃|花生|香菇|油/],
  [106, /竹篮/],
  [102, /./],
]
function getCategoryIdByProductName(productName: string) {
  // The last pattern matches every name.
  const [categoryId] = categoryPatterns.find(([, namePattern]) => namePattern.test(productName))!
  return categoryId
}

/** Tags and discounts for products of the platform's own shop, keyed by product ID. */
const platformProductFields: Record<number, Partial<MallProduct>> = {
  2001: { tags: ['推荐', '本地特产'], lv_discount: 90, coupon_limit: 3 },
  2002: { tags: ['本地特产', '推荐'], lv_discount: 90, single_money: 5 },
  2003: { tags: ['本地特产', '爆品'], lv_discount: 95 },
  2004: { tags: ['本地特产', '爆品'], coupon_limit: 2 },
  2012: { tags: ['本地特产'], lv_discount: 90 },
  2017: { tags: ['本地特产'], stock: 4 },
}

export const mallProducts = table('mallGoods', (): MallProduct[] => [
  createSampleSupplierProduct(
    5001,
    201,
    '铸铁炒锅 32 厘米',
    '一口锅用十年，不粘不挑火',
    ['cooking', 'blue'],
    129,
    860,
    {
      tags: ['爆品', '推荐', '单品券'],
      lv_discount: 90,
      coupon_limit: 5,
      single_money: 10,
      variants: [
        ['30 厘米', 119, 42, 'blue'],
        ['32 厘米', 129, 35, 'teal'],
        ['34 厘米，带盖', 159, 0, 'sand'],
      ],
    },
  ),
  createSampleSupplierProduct(5002, 202, '保温壶 2 升', '早上灌，晚上还烫手', ['teapot', 'green'], 69.9, 1320, {
    tags: ['爆品', '推荐'],
    lv_discount: 95,
    variants: [
      ['墨绿', 69.9, 80, 'green'],
      ['米白', 69.9, 23, 'sand'],
      ['枣红', 72.9, 12, 'red'],
    ],
  }),
  createSampleSupplierProduct(5003, 202, '粗陶茶杯 4 只', '釉色各有不同', ['teacup-without-handle', 'sand'], 36, 210),
  createSampleSupplierProduct(5004, 203, '铁木筷子 10 双', '不上漆，不发霉', ['chopsticks', 'red'], 19.9, 3040, {
    tags: ['积分'],
  }),
  createSampleSupplierProduct(5005, 203, '双层饭盒', '上学上工都好带', ['bento-box', 'red'], 45.5, 415, {
    tags: ['单品券'],
    single_money: 6,
  }),
  createSampleSupplierProduct(5006, 204, '菜刀', '老师傅手工开刃', ['kitchen-knife', 'teal'], 88, 176, {
    lv_discount: 90,
  }),
  createSampleSupplierProduct(5007, 205, '高粱扫帚', '扎得密，不掉毛', ['broom', 'amber'], 15.8, 980, {
    tags: ['积分'],
  }),
  createSampleSupplierProduct(5008, 205, '洗碗海绵 10 块', '一面软，一面硬', ['sponge', 'amber'], 9.9, 2150, {
    tags: ['爆品'],
  }),
  createSampleSupplierProduct(5009, 205, '加厚水桶 15 升', '提手不勒手', ['bucket', 'blue'], 22, 330),
  createSampleSupplierProduct(5010, 206, '软毛牙刷 6 支', '牙龈容易出血就用它', ['toothbrush', 'blue'], 16.9, 1760, {
    tags: ['积分'],
  }),
  createSampleSupplierProduct(5011, 206, '老式肥皂 5 块', '洗衣洗手都行', ['soap', 'pink'], 12.5, 640),
  createSampleSupplierProduct(5012, 207, '茶籽洗发水 500 毫升', '不加香精', ['lotion-bottle', 'pink'], 42, 290, {
    variants: [
      ['500 毫升', 42],
      ['1 升', 76],
    ],
  }),
  createSampleSupplierProduct(5013, 208, '竹浆卷纸 24 卷', '不漂白，冲得散', ['roll-of-paper', 'sand'], 39.9, 5210, {
    tags: ['爆品', '推荐'],
    coupon_limit: 2,
  }),
  createSampleSupplierProduct(5014, 209, 'LED 灯泡 4 只', '9 瓦顶 60 瓦', ['light-bulb', 'amber'], 25, 870, {
    variants: [
      ['暖光', 25],
      ['白光', 25],
    ],
  }),
  createSampleSupplierProduct(5015, 209, '充电手电筒', '夜里看牛棚，照得远', ['flashlight', 'teal'], 58, 462, {
    tags: ['单品券'],
    single_money: 8,
  }),
  createSampleSupplierProduct(5016, 210, '响铃闹钟', '声音大，老人听得见', ['alarm-clock', 'red'], 32, 254),
  createSampleSupplierProduct(5017, 211, '加大双人伞', '十根骨，大风不翻', ['umbrella', 'violet'], 49, 731, {
    tags: ['推荐'],
    lv_discount: 95,
    variants: [
      ['紫', 49, 30, 'violet'],
      ['蓝', 49, 18, 'blue'],
    ],
  }),
  createSampleSupplierProduct(5018, 212, '针线盒', '12 色线，带顶针', ['thread', 'pink'], 13.8, 188),
  createSampleSupplierProduct(5019, 213, '家用工具箱 26 件', '拧螺丝、修水管都够', ['toolbox', 'red'], 139, 97, {
    lv_discount: 90,
  }),
  createSampleSupplierProduct(5020, 213, '羊角锤', '木柄，打钉不震手', ['hammer', 'amber'], 28, 143),
  createSampleSupplierProduct(5021, 214, '5 号电池 20 节', '遥控器用三年', ['battery', 'green'], 29.9, 1980),
  createSampleSupplierProduct(5022, 215, '松木小板凳', '摘菜洗脚都坐它', ['chair', 'sand'], 35, 520, {
    tags: ['积分'],
  }),
  createSampleSupplierProduct(5023, 301, '铅笔 50 支', '带橡皮头，送卷笔刀', ['pencil', 'amber'], 18, 1460),
  createSampleSupplierProduct(5024, 301, '方格本 20 本', '纸厚不洇', ['notebook', 'blue'], 24, 2280),
  createSampleSupplierProduct(5025, 302, '小学生书包', '背着轻，不压肩', ['backpack', 'red'], 98, 385, {
    lv_discount: 90,
    variants: [
      ['红，一至三年级', 98, 25, 'red'],
      ['蓝，一至三年级', 98, 19, 'blue'],
      ['蓝，四至六年级', 118, 7, 'blue'],
    ],
  }),
  createSampleSupplierProduct(5026, 303, '布艺小熊', '可以机洗', ['teddy-bear', 'sand'], 45, 166),
  createSampleSupplierProduct(5027, 303, '沙燕风筝', '带 100 米线', ['kite', 'blue'], 26, 73),
  createSampleSupplierProduct(5028, 304, '5 号足球', '水泥地也耐踢', ['soccer-ball', 'green'], 66, 212),
  createSampleSupplierProduct(5029, 401, '轻便跑鞋', '一双不到半斤', ['running-shoe', 'blue'], 159, 608, {
    lv_discount: 85,
    coupon_limit: 10,
    tags: ['推荐'],
    variants: [39, 40, 41, 42, 43].map((size): [string, number, number] => [
      `${size} 码`,
      159,
      size === 43 ? 0 : size - 30,
    ]),
  }),
  createSampleSupplierProduct(5030, 401, '防滑登山靴', '下雨上坡不打滑', ['hiking-boot', 'sand'], 219, 94),
  createSampleSupplierProduct(5031, 402, '纯棉短袖', '洗不变形', ['t-shirt', 'teal'], 39, 1130, {
    variants: [
      ['M', 39],
      ['L', 39],
      ['XL', 42],
    ],
  }),
  createSampleSupplierProduct(5032, 403, '羊毛围巾', '陪人过冬', ['scarf', 'red'], 79, 147),
  createSampleSupplierProduct(5033, 403, '加厚棉袜 6 双', '脚后跟不磨破', ['socks', 'red'], 29, 2410),
  createSampleSupplierProduct(5034, 501, '插卡收音机', '戏曲、新闻、天气', ['radio', 'amber'], 128, 356, {
    tags: ['单品券'],
    single_money: 15,
  }),
  createSampleSupplierProduct(5035, 501, '头戴耳机', '上网课不吵人', ['headphone', 'violet'], 89, 274),
  createSampleSupplierProduct(5036, 502, '静音键盘', '打字不响', ['keyboard', 'blue'], 75, 118),
  ...products
    .filter((product) => product.merchant_message_id === platformShopId)
    .map((product): MallProduct => ({
      ...defaultFields,
      id: product.id,
      third_id: 0,
      type: 2,
      title: product.good_name,
      subtitle: product.good_introduce,
      image: product.good_img,
      classify_id: getCategoryIdByProductName(product.good_name),
      cents: Math.round(product.good_price * 100),
      transport: 6,
      sale: product.good_sales_num,
      ...platformProductFields[product.id],
    })),
])

/** Returns the ID by which the app identifies a product. For a supplier's product, this is the supplier's ID. */
export const getProductIdInApp = (product: MallProduct) => (isSupplierProduct(product) ? product.third_id : product.id)

/** Finds a mall product by the ID and type that the app has sent. */
export const findMallProduct = (idInApp: unknown, type: unknown) =>
  mallProducts.find((product) => product.type === Number(type) && getProductIdInApp(product) === Number(idInApp))

/** Returns the price that the supplier charges resellers, before the resale margin: 85 % of the regular price. */
export const getAgreementPriceInCents = (regularPriceInCents: number) => Math.round(regularPriceInCents * 0.85)

/** Returns the price of one unit. If the product has variants, pass the ID of the chosen one. */
export function getMallUnitPriceInCents(product: MallProduct, variantId: unknown, isResale: boolean) {
  const variant = product.options.find(({ id }) => id === String(variantId))
  const regularPriceInCents = (variant ?? product).cents
  if (!isResale) return regularPriceInCents
  const percentWithMargin = 100 + product.profit
  return Math.round((getAgreementPriceInCents(regularPriceInCents) * percentWithMargin) / 100)
}

/** Coupons that users have claimed. Each coupon is valid for one product. `status` is 0 for unused and 1 for used. */
export const claimedProductCoupons = table(
  'singleCoupons',
  (): { id: number; user_id: number; goods_id: number; money: number; over_time: number; status: number }[] => [
    { id: 1, user_id: 101, goods_id: 5015, money: 8, over_time: hoursAgo(-50), status: 0 },
  ],
)

const reviewers: [name: string, drawing: string, tint: Tint][] = [
  ['槐树街老李', 'old-man-light', 'sand'],
  ['小满', 'woman-light', 'pink'],
  ['石桥木匠', 'man-mechanic-light', 'amber'],
  ['何老师', 'woman-teacher-light', 'teal'],
  ['南坡春生', 'man-farmer-light', 'green'],
  ['', 'old-woman-light', 'violet'],
]
const reviewTexts = [
  '比镇上买的便宜，东西一样好。',
  '两天就到了，包得严实。',
  '给我妈买的，她说好用。',
  '用了一个月才来说，没有毛病。',
  '颜色比图上深一点，不影响。',
  '第二次买了，邻居也托我带一份。',
  '客服有耐心，问什么都答。',
]

/**
 * Creates sample reviews for a product. Bestsellers get more reviews, and rarely sold products get none. The reviews
 * differ between products, but each product always gets the same ones.
 */
export function createSampleReviews({ id, sale: soldCount }: MallProduct) {
  const reviewCount = soldCount < 100 ? 0 : Math.min(27, Math.floor(soldCount / 30))
  return Array.from({ length: reviewCount }, (_, index) => {
    const [user_nickname, drawing, tint] = reviewers[(id + index) % reviewers.length]!
    const lastPhoneDigits = 1000 + ((id * 7 + index * 13) % 9000)
    const isEveryFifth = index % 5 === 4
    return {
      id: id * 100 + index,
      user_nickname,
      mobile: `1390000${lastPhoneDigits}`,
      image: getAvatarPath(drawing, tint),
      create_time: formatTime(hoursAgo(20 + index * 31), 'YYYY-MM-DD'),
      discuss_star: isEveryFifth ? 4 : 5,
      discuss_content: reviewTexts[(id + index) % reviewTexts.length],
    }
  })
}

/** Background colours for the additional pictures on a product page. */
export const additionalPictureTints = (Object.keys(tints) as Tint[]).slice(0, 3)
