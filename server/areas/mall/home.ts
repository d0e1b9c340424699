import { ok, okWithCode200, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import {
  additionalPictureTints,
  createSampleReviews,
  findMallProduct,
  getAgreementPriceInCents,
  isSupplierProduct,
  mallCategories,
  mallProducts,
  claimedProductCoupons,
  type MallProduct,
} from '../../data/mall.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { getImageBaseUrl } from '../general/start.ts'

/** Creates the price fields of a product or variant. Unlike most amounts in the API, these prices are in cents. */
const createMallPriceFields = (priceInCents: number) => ({
  guide_price: priceInCents,
  // The former price, which the app shows crossed out.
  market_price: Math.round(priceInCents * 1.2),
  agreement_price: getAgreementPriceInCents(priceInCents),
})

/**
 * Returns the base URL of a product's pictures. Simulates that suppliers host their own pictures: the browser shows
 * pictures from another host, but doesn't let the app read their pixels.
 */
function getProductPictureBaseUrl(product: MallProduct, request: Request) {
  const platformUrl = getImageBaseUrl(request)
  return isSupplierProduct(product) ? platformUrl.replace('//localhost', '//supplier.localhost') : platformUrl
}

/** Total number of units in each limited offer. */
const unitsPerOffer = 200

/** Converts a product to the record that the API returns in product lists. */
function toListedProductRecord(product: MallProduct, request: Request) {
  const isLimitedOffer = product.tags.includes('爆品')
  const supplierRecord = {
    cover: getProductPictureBaseUrl(product, request) + product.image,
    title: product.title,
    ...createMallPriceFields(product.cents),
  }
  return {
    id: product.id,
    third_id: product.third_id,
    type: product.type,
    profit: product.profit,
    sale: product.sale,
    // The total number of units and the number of units sold, such as "200#80".
    sell_num: isLimitedOffer ? `${unitsPerOffer}#${product.sale % unitsPerOffer}` : '',
    thirdGoods: { sale: product.sale },
    api_data: JSON.stringify(supplierRecord),
  }
}

/** Converts a product to the record that the API returns for the product page. */
function toProductDetailsRecord(product: MallProduct, request: Request) {
  const { image, subtitle, options: variants } = product
  const toPictureUrl = (path: string) => path && getProductPictureBaseUrl(product, request) + path
  const additionalImages = additionalPictureTints.map((tint) => image.replace(/\.\w+\.svg$/, `.${tint}.svg`))
  const variantRecords = variants.map(({ cents, image: variantImage, ...variant }) => ({
    ...variant,
    image: toPictureUrl(variantImage),
    ...createMallPriceFields(cents),
  }))
  return {
    id: product.id,
    cover: toPictureUrl(image),
    covers: [...new Set([image, ...additionalImages])].map(toPictureUrl),
    title: product.title,
    old_goods_title: subtitle,
    description: `<p>${subtitle}。</p><p><img src="${toPictureUrl(image)}" alt=""></p><p>收到不满意，七天内包退。</p>`,
    stock: product.stock,
    transport: product.transport,
    ...createMallPriceFields(product.cents),
    ...(variantRecords.length && { specs: { options: variantRecords } }),
    thirdGoods: {
      sale: product.sale,
      lv_discount: product.lv_discount,
      profit: product.profit,
      coupon_limit: String(product.coupon_limit),
      merchant_id: null,
    },
  }
}

/** Whether a product belongs to a category or to one of its subcategories. */
function isInMallCategory({ classify_id: subcategoryId }: MallProduct, categoryId: unknown) {
  // A subcategory's ID begins with its parent's ID: 203 belongs to category 2.
  const parentCategoryId = Math.floor(subcategoryId / 100)
  return [subcategoryId, parentCategoryId].includes(Number(categoryId))
}

/** Returns the products that match the filters of a list request. */
const filterMallProducts = ({ category_id, search_words, tag, share_scale }: Fields) =>
  mallProducts.filter((product) => {
    if (category_id && !isInMallCategory(product, category_id)) return false
    if (search_words && !product.title.includes(String(search_words))) return false
    // `share_scale` requests products that users can share to earn a commission. Only suppliers pay commissions.
    if (share_scale) return isSupplierProduct(product)
    return !tag || product.tags.includes(String(tag))
  })

const findUnusedProductCoupon = (product: MallProduct, personId: number | undefined) =>
  claimedProductCoupons.find(
    (coupon) => coupon.user_id === personId && coupon.goods_id === product.id && !coupon.status,
  )

export const mallArea: Area = {
  third_goods: {
    doGetClass({ parent_id }) {
      const parentId = Number(parent_id) || 0
      return okWithCode200(mallCategories.filter((category) => category.parent_id === parentId))
    },
    doGetGoodsList(fields, { request }) {
      const products = paginate(filterMallProducts(fields), fields.page, Number(fields.limit) || 20)
      return ok({ data: { list: products.map((product) => toListedProductRecord(product, request)) } })
    },
    doGetGoodsDetail({ id, type }, { request }) {
      const product = findMallProduct(id, type)
      return product ? okWithCode200({ data: toProductDetailsRecord(product, request) }) : refuse('商品已下架')
    },
    handeGetComment({ sku, page, limit }) {
      // Despite its name, `sku` is the ID of the product, not of a variant.
      const product = mallProducts.find(({ id }) => id === Number(sku))
      return okWithCode200(product ? paginate(createSampleReviews(product), page, Number(limit) || 20) : [])
    },

    handleGetGoodsCoupon({ third_id, type }, { me }) {
      const product = findMallProduct(third_id, type)
      if (!product) return refuse('商品已下架')
      const claimedCoupon = findUnusedProductCoupon(product, me?.id)
      return okWithCode200({
        goods: { single_money: product.single_money, single_coupon: product.single_money ? 1 : 0 },
        coupon: claimedCoupon ? 1 : 0,
        detail: claimedCoupon ? { id: claimedCoupon.id, over_time: claimedCoupon.over_time } : null,
      })
    },
    handleReciveGoodsCoupon: requireLogin(({ third_id, type }, { me }) => {
      const product = findMallProduct(third_id, type)
      if (!product?.single_money) return refuse('这件商品没有单品券')
      if (findUnusedProductCoupon(product, me.id)) return refuse('你已经领过了')
      const twoDays = 48 * 3600
      claimedProductCoupons.push({
        id: nextId(),
        user_id: me.id,
        goods_id: product.id,
        money: product.single_money,
        over_time: nowInSeconds() + twoDays,
        status: 0,
      })
      return ok()
    }),
  },
}
