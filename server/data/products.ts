import { getPicturePath, type Tint } from '../pictures/paths.ts'
import { nowInSeconds, table, formatHoursAgo } from '../tables.ts'
import { shopCategoryTree } from './categories.ts'
import { productPromotions } from './productPromotions.ts'
import { shelves } from './shelves.ts'
import { platformShopId, findShopById, type Shop } from './shops.ts'
import { stalls } from './stalls.ts'

const secondsPerDay = 86_400

/** A product or service that a merchant sells. Prices are in yuan. */
export interface Product {
  id: number
  merchant_message_id: number
  good_name: string
  good_introduce: string
  good_img: string
  good_price: number
  good_price_unit: string
  /** The type that the merchant has chosen, for example 2 for a flash sale. Sample products have no type. */
  goods_type?: number
  /** HTML */
  good_details: string
  /** Price for members, as a percentage of the regular price. */
  vip_scale: number
  good_sales_num: number
  /** "无限大" means that the stock is unlimited. */
  good_stock: number | string
  /** ID of the product's category within the shop. */
  classify_id: number
  /** Lists that show the product: 爆品 (bestsellers), 会员 (member offers) or 推荐 (recommendations). */
  tags: string[]
  goodNorm: Variant[]
  /** The last saved status of the operator's review. Use `getProductApprovalStatus` to get the current status. */
  status: number
  /** When the operator's review ends, in Unix seconds. */
  review_ends: number
  /** When the product's flash sale ends, in Unix seconds. */
  end_time?: number
  /** 1: for sale, 2: taken off sale by the merchant. */
  good_shelves_status: number
  /** Whether the merchant has deleted the product. The product stays in the table, because orders refer to it. */
  deleted?: boolean
  [field: string]: unknown
}

interface Variant {
  id: number
  name: string
  price: number
  /** Minimum quantity per order. */
  start_num: number
  /** Number of units in stock. Empty if the stock is unlimited. */
  inventory: number | ''
  activity_price: number
}

/** Values of a product's `status`. The operator reviews each product before customers can see it. */
export const reviewStatus = { running: 1, refused: 2, passed: 3 }

/** The values of `goods_type` that the local server distinguishes. */
export const productTypes = { ordinary: 1, flashSale: 2, preorder: 4 }

/** Creates a product with default values for all fields that a merchant may leave out. */
export const createEmptyProduct = (id: number, merchant_message_id: number): Product => ({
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
  status: reviewStatus.running,
  review_ends: 0,
  good_shelves_status: 1,
})

type SampleProductRow = [
  id: number,
  name: string,
  introduction: string,
  picture: [drawing: string, tint: Tint],
  price: number,
  salesCount: number,
  otherFields?: Partial<Product>,
]

function createSampleProduct(
  shopId: number,
  [id, name, introduction, [drawing, tint], price, salesCount, otherFields]: SampleProductRow,
): Product {
  const picture = getPicturePath(drawing, tint)
  return {
    ...createEmptyProduct(id, shopId),
    good_name: name,
    good_introduce: introduction,
    good_img: picture,
    good_img_thumbnail: picture,
    good_imgb: [picture, getPicturePath(drawing, 'sand')],
    good_details: `<p>${introduction}</p><p><img src="/img${picture}" alt=""></p><p>收到不满意，48 小时内包退。</p>`,
    good_price: price,
    good_sales_num: salesCount,
    good_stock: 200,
    status: reviewStatus.passed,
    // Give products with more sales an earlier creation date.
    create_time: formatHoursAgo(24 + salesCount),
    ...otherFields,
    ...productPromotions[id],
  }
}

/** Returns the last second of today, or of the day that is `daysFromNow` days away, in Unix seconds. */
function getEndOfDay(daysFromNow = 0) {
  const timeOnThatDay = new Date((nowInSeconds() + daysFromNow * secondsPerDay) * 1000)
  return timeOnThatDay.setHours(23, 59, 59, 0) / 1000
}

/**
 * Prevents a sample product's flash sale from expiring while the server runs: `end_time` is computed from today's date.
 * If a merchant sets `end_time`, the product keeps that value.
 */
function preventFlashSaleExpiry(product: Product) {
  const { kill_price: flashSalePrice, day: daysUntilSale } = productPromotions[product.id] ?? {}
  if (!flashSalePrice) return product
  let endTimeSetByMerchant: number | undefined
  return Object.defineProperty(product, 'end_time', {
    get: () => endTimeSetByMerchant ?? getEndOfDay(daysUntilSale),
    set: (newEndTime) => (endTimeSetByMerchant = newEndTime),
  })
}

/** Creates a variant of a sample product. `position` is part of the ID: the second variant of product 2001 is 20012. */
const createSampleVariant = (
  productId: number,
  position: number,
  [name, price, minQuantity = 1]: [string, number, number?],
): Variant => ({
  id: productId * 10 + position,
  name,
  price,
  start_num: minQuantity,
  inventory: 200,
  activity_price: 0,
})

const createSampleCategory = (id: number, shopId: number, name: string, [drawing, tint]: [string, Tint]) => ({
  id,
  merchant_message_id: shopId,
  name,
  classify_img: getPicturePath(drawing, tint),
  // The app sends these values with every new category.
  sort: 50,
  status: 1,
})

/** The categories that merchants have created for their own shops. Each market stall has a single category. */
export const shopCategories = table('shopClasses', () => [
  ...shelves.map(({ id, shopId, name, picture }) => createSampleCategory(id, shopId, name, picture)),
  ...stalls.map(({ id, picture }) => createSampleCategory(id * 10, id, '今天有的', picture)),
])

const bestseller = { tags: ['爆品'] }
const memberOffer = { tags: ['会员'], vip_scale: 80 }

/** Products of the platform's own shop. */
const platformProducts: SampleProductRow[] = [
  [
    2001,
    '桑溪蜜橘 5 斤',
    '南坡向阳，皮薄汁多',
    ['tangerine', 'amber'],
    26.8,
    1260,
    {
      vip_scale: 88.8,
      tags: ['爆品'],
    },
  ],
  [
    2002,
    '南坡土蜂蜜 500 克',
    '百花蜜，结晶是好蜜',
    ['honey-pot', 'sand'],
    39.9,
    640,
    {
      vip_scale: 90.2,
      tags: ['爆品'],
    },
  ],
  [2003, '桑溪镇一季稻 5 公斤', '今年新米，现碾现装', ['cooked-rice', 'red'], 45, 320, bestseller],
  [2004, '散养土鸡蛋 30 枚', '吃虫子长大的鸡', ['nest-with-eggs', 'amber'], 36, 2210, bestseller],
  [2005, '石桥豆腐 2 块', '老卤点的，早上出锅', ['butter', 'sand'], 6.5, 98, bestseller],
  [2006, '高山白菜 3 棵', '霜打过，甜', ['leafy-green', 'green'], 9.9, 77, bestseller],
  [2007, '红薯 5 斤', '沙地种的，烤着吃', ['roasted-sweet-potato', 'violet'], 12.8, 415, bestseller],
  [2008, '鲜玉米 10 根', '清早掰的，糯', ['ear-of-corn', 'amber'], 19.9, 53, bestseller],
  [2009, '山核桃 500 克', '手剥纸皮', ['chestnut', 'green'], 32, 88, memberOffer],
  [2010, '黄牛肉 1 公斤', '吴家牛场当天分割', ['cut-of-meat', 'red'], 98, 36, memberOffer],
  [2011, '鲜牛奶 1 升', '当天挤，当天到', ['glass-of-milk', 'blue'], 12, 501, memberOffer],
  [2012, '草莓 2 斤', '棚里现摘', ['strawberry', 'pink'], 39, 210],
  [2013, '紫皮洋葱 5 斤', '耐放', ['onion', 'violet'], 8.8, 41],
  [2014, '沙地胡萝卜 3 斤', '生吃也脆', ['carrot', 'amber'], 7.5, 66],
  [2015, '带壳花生 1 公斤', '晒足七天', ['peanuts', 'sand'], 9.9, 54],
  [2016, '红芸豆 1 公斤', '熬粥、做豆沙', ['beans', 'red'], 12.5, 31],
  [2017, '手编竹篮', '陈阿婆编的，一天一只', ['basket', 'sand'], 58, 12],
  [2018, '茶油 1 升', '冷榨，炒菜不呛', ['olive', 'green'], 88, 75],
  [2019, '鲜香菇 500 克', '椴木长的', ['brown-mushroom', 'sand'], 15.8, 122],
  [2020, '土猪腊肉 500 克', '柏枝慢熏', ['bacon', 'red'], 46, 187],
  [2021, '南瓜 1 个', '老藤最后一批', ['jack-o-lantern', 'amber'], 11, 20],
  [2022, '葡萄 3 斤', '挂到甜才剪', ['grapes', 'violet'], 29.9, 340],
]

const createSamplePlatformProducts = () => platformProducts.map((row) => createSampleProduct(platformShopId, row))

const createShelfProducts = () =>
  shelves.flatMap((shelf) => {
    const { classify_one, classify_two } = findShopById(shelf.shopId)!
    return shelf.products.map(
      ([id, name, introduction, picture, price, salesCount, { norms = [], ...otherFields } = {}]) =>
        createSampleProduct(shelf.shopId, [
          id,
          name,
          introduction,
          picture,
          price,
          salesCount,
          {
            classify_id: shelf.id,
            classify_one: Number(classify_one),
            classify_two: Number(classify_two),
            goodNorm: norms.map((variant, index) => createSampleVariant(id, index + 1, variant)),
            ...otherFields,
          },
        ]),
    )
  })

const createStallProducts = () =>
  stalls.flatMap((stall) => {
    const [classify_one, classify_two] = stall.categoryIds
    const categories = { classify_id: stall.id * 10, classify_one, classify_two }
    return stall.products.map(([name, introduction, picture, price, salesCount], index) =>
      createSampleProduct(stall.id, [
        stall.id * 1000 + index,
        name,
        introduction,
        picture,
        price,
        salesCount,
        categories,
      ]),
    )
  })

export const products = table('goods', () =>
  [...createSamplePlatformProducts(), ...createShelfProducts(), ...createStallProducts()].map(preventFlashSaleExpiry),
)

/** Returns the number of full days until a Unix time, such as the end of a flash sale. Negative for a past time. */
export const getFullDaysUntil = (time: number) => Math.floor((time - nowInSeconds()) / secondsPerDay)

/**
 * Returns whether the operator is reviewing, has refused or has approved a product, as a value of `reviewStatus`.
 * Simulates the operator, who approves each product at the end of the review time.
 */
export function getProductApprovalStatus({ status: savedStatus, review_ends: reviewEndTime }: Product) {
  const isReviewOver = savedStatus === reviewStatus.running && reviewEndTime <= nowInSeconds()
  return isReviewOver ? reviewStatus.passed : savedStatus
}

/** Whether customers can see and buy a product. */
export const isProductAvailable = (product: Product) =>
  !product.deleted && getProductApprovalStatus(product) === reviewStatus.passed && product.good_shelves_status === 1

export const getAvailableProducts = () => products.filter(isProductAvailable)

const findProductVariant = (product: Product, variantId: unknown) =>
  product.goodNorm.find(({ id }) => id === Number(variantId))

/**
 * Returns how many units of a product are in stock, or `Infinity` if the stock is unlimited. Pass a variant's ID to get
 * the stock of that variant.
 */
function getProductStock(product: Product, variantId: unknown) {
  const variant = findProductVariant(product, variantId)
  const stock = variant ? variant.inventory : product.good_stock
  const isUnlimited = stock === '' || Number.isNaN(Number(stock))
  return isUnlimited ? Infinity : Number(stock)
}

/**
 * Returns an error message if fewer units than `quantity` are in stock. The message names the product and its variant,
 * because an order can contain several products.
 */
export function findStockError(product: Product, variantId: unknown, quantity: number) {
  const stock = getProductStock(product, variantId)
  if (quantity <= stock) return undefined
  const variantName = findProductVariant(product, variantId)?.name ?? ''
  const productName = `${product.good_name} ${variantName}`.trim()
  return stock > 0 ? `${productName}：库存只有${stock}件` : `${productName}：已售罄`
}

/** Subtracts sold units from the stock of a product or its variant, and adds them to the product's sales count. */
export function recordProductSale(product: Product, variantId: unknown, quantity: number) {
  const variant = findProductVariant(product, variantId)
  const remainingStock = getProductStock(product, variantId) - quantity
  const isStockLimited = Number.isFinite(remainingStock)
  if (isStockLimited) {
    if (variant) variant.inventory = remainingStock
    else product.good_stock = remainingStock
  }
  product.good_sales_num += quantity
}

/** Returns how many calendar days away a Unix time is: 0 for any time today, 1 for any time tomorrow. */
function getCalendarDaysUntil(time: number) {
  const getStartOfDay = (seconds: number) => new Date(seconds * 1000).setHours(0, 0, 0, 0) / 1000
  return Math.round((getStartOfDay(time) - getStartOfDay(nowInSeconds())) / secondsPerDay)
}

/** Whether a product is in a flash sale today. Pass `daysFromNow` to check a later day. */
export function isProductInFlashSale({ kill_price: flashSalePrice, start_time, end_time }: Product, daysFromNow = 0) {
  const hasFlashSalePrice = Number(flashSalePrice) > 0
  const daysUntilEnd = getFullDaysUntil(Number(end_time))
  // A flash sale without a start time lasts only one day.
  const daysUntilStart = start_time ? getCalendarDaysUntil(Number(start_time)) : daysUntilEnd
  return hasFlashSalePrice && daysUntilStart <= daysFromNow && daysFromNow <= daysUntilEnd
}

export const findProductById = (id: unknown) => products.find((product) => product.id === Number(id))

/** Returns a copy of a product that also contains the name and IDs of its shop, for product lists in the app. */
export function toProductWithShop(product: Product) {
  const shop: Partial<Shop> = findShopById(product.merchant_message_id) ?? {}
  const { id, shop_name, merchant_name, user_id } = shop
  // Copy `end_time` explicitly. It can be a non-enumerable getter, which the spread leaves out.
  return { ...product, end_time: product.end_time, merchant_name, merchant: { id, shop_name, merchant_name, user_id } }
}

/** Returns the ID and name of a category, or undefined if there is no category with this ID. */
function findCategoryIdAndName(categories: { id: number; name: string }[], categoryId: unknown) {
  const category = categories.find(({ id }) => id === Number(categoryId))
  return category && { id: category.id, name: category.name }
}

/** Returns a copy of a product with the IDs and names of its categories, its type and its current review status. */
export function toProductWithCategories(product: Product) {
  const defaultType = product.kill_price ? productTypes.flashSale : productTypes.ordinary
  return {
    ...product,
    // Copy `end_time` explicitly. It can be a non-enumerable getter, which the spread leaves out.
    end_time: product.end_time,
    status: getProductApprovalStatus(product),
    goods_type: product.goods_type ?? defaultType,
    classify: findCategoryIdAndName(shopCategories, product.classify_id),
    classify_one: findCategoryIdAndName(shopCategoryTree, product.classify_one),
    classify_two: findCategoryIdAndName(shopCategoryTree, product.classify_two),
  }
}
