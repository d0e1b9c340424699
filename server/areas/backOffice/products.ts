/*
 * Lets a merchant manage products, their variants and the shop's categories. Request fields pass
 * through `parseProductFields`, which converts the fields it knows, and the result is merged into
 * a new or existing row of the shared `products` table. A new product gets a review end time, and
 * it can go on the shelves only once its approval status is passed; changing a refused product
 * starts the review again. Handlers look up rows through helpers that see only the shop's own
 * rows, and deleted products stay in the table but are hidden from those helpers.
 */
import { formatTime } from '../../../src/common/time.ts'
import { ok, refuse, type Area, type Fields } from '../../area.ts'
import {
  products,
  createEmptyProduct,
  getProductApprovalStatus,
  productTypes,
  reviewStatus,
  shopCategories,
  toProductWithCategories,
  type Product,
} from '../../data/products.ts'
import type { Shop } from '../../data/shops.ts'
import { storePictureFromDataUrl } from '../../files.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { nextId, nowInSeconds } from '../../tables.ts'

/** How long the operator's review of a new product takes, in seconds. */
const reviewDuration = 8

const brands = ['桑溪', '石桥', '南坡', '老槐树']

/**
 * These three lists decide which request fields reach a product and how they are converted. Names
 * in none of them, such as `status`, `review_ends` or `deleted`, are dropped, so a request can't
 * set them.
 */
const numberFields = [
  'good_price',
  'activity_price',
  'kill_price',
  'advance_price',
  'start_time',
  'end_time',
  'share_scale',
  'goods_type',
  'classify_one',
  'classify_two',
  'classify_id',
  'brand',
  'is_goods',
  'is_share',
  'specs_status',
  'good_shelves_status',
  'sort',
  'jingxuan_sort',
]
const textFields = [
  'good_name',
  'good_price_unit',
  'good_introduce',
  'good_details',
  'good_service',
  'goods_product_url',
  'goods_video',
  'good_stock',
  'net_content',
  'quality_time',
  'production_license',
  'product_number',
  'category',
  'packing',
  'specs',
]
const pictureFields = ['good_img', 'good_img_thumbnail']

/** Returns the path of a picture from a request. Stores the picture first if it is new and arrives as a data URL. */
function storePictureIfNew(dataUrlOrPath: unknown) {
  const isNew = String(dataUrlOrPath).startsWith('data:')
  return isNew ? storePictureFromDataUrl(dataUrlOrPath, 'goods') : dataUrlOrPath
}

/** Converts product fields from a request to the types in the `products` table. Skips fields that weren't sent. */
function parseProductFields(fields: Fields): Partial<Product> {
  const parseSentFields = (names: string[], parseValue: (value: unknown) => unknown) => {
    // A field that was sent empty still counts as sent and becomes 0 or ''. Only undefined fields
    // are skipped, so an edit leaves them unchanged.
    const sentNames = names.filter((name) => fields[name] !== undefined)
    return Object.fromEntries(sentNames.map((name) => [name, parseValue(fields[name])]))
  }
  const product: Partial<Product> = {
    ...parseSentFields(numberFields, (value) => Number(value) || 0),
    ...parseSentFields(textFields, (value) => String(value ?? '')),
    ...parseSentFields(pictureFields, storePictureIfNew),
  }
  // An unsent stock is undefined here, so an edit without this field keeps the stored stock.
  if (product.good_stock === '') product.good_stock = '无限大'
  if (product.good_img) product.good_imgb = [product.good_img]
  // Remove the flash sale or preorder price if the merchant has chosen another product type.
  if (product.goods_type && product.goods_type !== productTypes.flashSale) product.kill_price = 0
  // A flash sale keeps `kill_price` and loses `advance_price`, a preorder the reverse, and other
  // nonzero types lose both. This runs after parsing, so it also overrides a price in the same
  // request. If the type is 0 or wasn't sent, both prices stay as they are.
  if (product.goods_type && product.goods_type !== productTypes.preorder) product.advance_price = 0
  return product
}

/** Creates a product variant from request fields. If `inventory` isn't a number, the stock is unlimited (''). */
function createProductVariant(id: number, { name, price, start_num: minQuantity, inventory: stock }: Fields) {
  // The pattern accepts digits only: '12' becomes 12, while '', '-1' and '1.5' mean unlimited.
  // `Number('')` alone would give 0, which is a limited stock.
  const isStockLimited = /^\d+$/.test(String(stock))
  return {
    id,
    name: String(name),
    price: Number(price) || 0,
    start_num: Number(minQuantity) || 1,
    inventory: isStockLimited ? Number(stock) : ('' as const),
    activity_price: 0,
  }
}

const getShopProducts = (shop: Shop) =>
  products.filter((product) => product.merchant_message_id === shop.id && !product.deleted)
const findShopProduct = (shop: Shop, productId: unknown) =>
  getShopProducts(shop).find(({ id }) => id === Number(productId))
const getShopCategories = (shop: Shop) =>
  shopCategories.filter(({ merchant_message_id }) => merchant_message_id === shop.id)

/** Returns an error message if a category name is empty or already taken. When renaming a category, pass its `id`. */
function findCategoryNameError(shop: Shop, { id, name }: Fields) {
  const newName = String(name ?? '').trim()
  if (!newName) return '请填写分类名称'
  // A category doesn't clash with itself when it is edited. When adding, `id` is undefined and
  // becomes NaN, which differs from each id, so all of the shop's categories are compared.
  const isTaken = getShopCategories(shop).some((category) => category.name === newName && category.id !== Number(id))
  return isTaken ? '已经有这个分类了' : undefined
}

/** API methods for a merchant's products, and for the categories that group them in the shop. */
export const productArea: Area = {
  merchant: {
    GoodList: requireMerchant(({ keyword }, shop) => {
      const matchingProducts = getShopProducts(shop).filter(({ good_name }) =>
        good_name.includes(String(keyword ?? '').trim()),
      )
      const newestFirst = matchingProducts.toSorted((product, other) => other.id - product.id)
      return ok(newestFirst.map(toProductWithCategories))
    }),
    GoodAdd: requireMerchant(({ norm = [], ...fields }, shop) => {
      const productFields = parseProductFields(fields)
      const { good_name, good_price, good_img } = productFields
      // A price that isn't a number has been parsed to 0, so it is refused here as well.
      if (!good_name || !good_price || !good_img) return refuse('商品信息不完整')
      const variants = norm as Fields[]
      // Later entries win: the sent fields replace the empty product's defaults, and the times and
      // variants set here replace both.
      products.push({
        ...createEmptyProduct(nextId(), shop.id),
        ...productFields,
        create_time: formatTime(nowInSeconds()),
        review_ends: nowInSeconds() + reviewDuration,
        goodNorm: variants.map((variant) => createProductVariant(nextId(), variant)),
      })
      return ok()
    }),
    GoodEditor: requireMerchant(({ id, ...fields }, shop) => {
      const product = findShopProduct(shop, id)
      if (!product) return refuse('没有找到这件商品')
      // Values are compared as text, so a stored '5' equals a parsed 5, and a missing value equals
      // ''. The one-picture array `good_imgb` compares as its path.
      const changedFields = Object.entries(parseProductFields(fields)).filter(
        ([name, value]) => String(value) !== String(product[name] ?? ''),
      )
      if (!changedFields.length) return refuse('商品信息无变动')
      // Merchants can't edit variant prices. If a variant costs as much as the product, update both prices.
      const variantsAtProductPrice = product.goodNorm.filter(({ price }) => price === product.good_price)
      // The variants must be collected before this line overwrites the old price. With a product
      // at 20 and variants at 20 and 35, a new price of 25 gives variants at 25 and 35.
      Object.assign(product, Object.fromEntries(changedFields))
      for (const variant of variantsAtProductPrice) variant.price = product.good_price
      // If the merchant changes a refused product, the operator reviews the product again.
      if (getProductApprovalStatus(product) === reviewStatus.refused) {
        // Both fields are reset together, so the new review gets its own full waiting time.
        product.status = reviewStatus.running
        product.review_ends = nowInSeconds() + reviewDuration
      }
      return ok()
    }),
    GoodsOn: requireMerchant(({ id, good_shelves_status }, shop) => {
      const product = findShopProduct(shop, id)
      if (!product || getProductApprovalStatus(product) !== reviewStatus.passed) return refuse('审核通过后才能上架')
      // Values other than 1 are stored as 2.
      product.good_shelves_status = Number(good_shelves_status) === 1 ? 1 : 2
      return ok()
    }),
    GoodDel: requireMerchant(({ id }, shop) => {
      const product = findShopProduct(shop, id)
      if (!product) return refuse('没有找到这件商品')
      // Keep the product in the table, because orders and favourites still refer to it.
      product.deleted = true
      return ok()
    }),
    GoodAddimg: requireMerchant(({ good_img }) => {
      const path = storePictureFromDataUrl(good_img, 'goods')
      return path ? ok(path) : refuse('不能上传这种文件')
    }),
    addNorm: requireMerchant(({ good_id, ...fields }, shop) => {
      const product = findShopProduct(shop, good_id)
      if (!product || !fields.name || !Number(fields.price)) return refuse('规格信息不完整')
      const variant = createProductVariant(nextId(), fields)
      product.goodNorm.push(variant)
      // The reply includes the new variant, so the caller learns the id that `delNorm` needs.
      return ok(variant)
    }),
    delNorm: requireMerchant(({ id: variantId }, shop) => {
      const isRequestedVariant = ({ id }: { id: number }) => id === Number(variantId)
      // The request names only the variant, so its product is found by searching the shop's
      // products. A variant of another shop or of a deleted product isn't found.
      const product = getShopProducts(shop).find(({ goodNorm }) => goodNorm.some(isRequestedVariant))
      if (!product) return refuse('没有找到这个规格')
      product.goodNorm = product.goodNorm.filter((variant) => !isRequestedVariant(variant))
      return ok()
    }),
    ClassifyList: requireMerchant((_fields, shop) => ok(getShopCategories(shop))),
    ClassifyAdd: requireMerchant(({ name, sort, status }, shop) => {
      const nameError = findCategoryNameError(shop, { name })
      if (nameError) return refuse(nameError)
      shopCategories.push({
        id: nextId(),
        merchant_message_id: shop.id,
        name: String(name).trim(),
        classify_img: shop.merchant_img ?? '',
        sort: Number(sort),
        status: Number(status),
      })
      return ok()
    }),
    ClassifyEditor: requireMerchant(({ id, name, sort, status }, shop) => {
      const category = getShopCategories(shop).find((shopCategory) => shopCategory.id === Number(id))
      if (!category) return refuse('没有找到这个分类')
      // Passing `id` lets a merchant change only the order or status and keep the name.
      const nameError = findCategoryNameError(shop, { id, name })
      if (nameError) return refuse(nameError)
      Object.assign(category, { name: String(name).trim(), sort: Number(sort), status: Number(status) })
      return ok()
    }),
    ClassifyDel: requireMerchant(({ id }, shop) => {
      const category = getShopCategories(shop).find((shopCategory) => shopCategory.id === Number(id))
      if (!category) return refuse('没有找到这个分类')
      // Products refer to their category by `classify_id`, so a category in use must stay. Deleted
      // products don't count, because `getShopProducts` leaves them out.
      if (getShopProducts(shop).some(({ classify_id }) => classify_id === Number(id))) return refuse('分类下还有商品')
      shopCategories.splice(shopCategories.indexOf(category), 1)
      return ok()
    }),
  },
  user: {
    getBrand: () => ok(brands.map((brand_name) => ({ brand_name }))),
  },
}
