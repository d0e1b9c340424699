import { ok, okWithCode200, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import {
  additionalPictureTints,
  createMallReviews,
  findMallProduct,
  getAgreementPriceInCents,
  mallCategories,
  mallProducts,
  claimedProductCoupons,
  type MallProduct,
} from '../../data/mall.ts'
import { getImageBaseUrl } from '../general/start.ts'

/** Returns the price fields of a supplier's record. Suppliers send prices in cents. */
const createPriceFields = (cents: number) => ({
  guide_price: cents,
  market_price: Math.round(cents * 1.2),
  agreement_price: getAgreementPriceInCents(cents),
})

/**
 * Returns the base URL for a product's pictures. The suppliers' pictures are on a separate host, so browsers don't let
 * the app read their content.
 */
function getPictureBaseUrl({ type }: MallProduct, request: Request) {
  const platformUrl = getImageBaseUrl(request)
  const isFromSupplier = type === 1
  return isFromSupplier ? platformUrl.replace('//localhost', '//supplier.localhost') : platformUrl
}

/** Number of units in each limited offer. */
const offerSize = 200

/** Returns a product as the app receives it in lists. */
function createListedProduct(product: MallProduct, request: Request) {
  const isLimitedOffer = product.tags.includes('爆品')
  const supplierRecord = {
    cover: getPictureBaseUrl(product, request) + product.image,
    title: product.title,
    ...createPriceFields(product.cents),
  }
  return {
    id: product.id,
    third_id: product.third_id,
    type: product.type,
    profit: product.profit,
    sale: product.sale,
    sell_num: isLimitedOffer ? `${offerSize}#${product.sale % offerSize}` : '',
    thirdGoods: { sale: product.sale },
    api_data: JSON.stringify(supplierRecord),
  }
}

/** Returns a product as the app receives it for the product page. */
function createProductDetails(product: MallProduct, request: Request) {
  const { image, subtitle, options: variants } = product
  const toPictureUrl = (path: string) => path && getPictureBaseUrl(product, request) + path
  const additionalImages = additionalPictureTints.map((tint) => image.replace(/\.\w+\.svg$/, `.${tint}.svg`))
  const variantRecords = variants.map(({ cents, image: variantImage, ...variant }) => ({
    ...variant,
    image: toPictureUrl(variantImage),
    ...createPriceFields(cents),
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
    ...createPriceFields(product.cents),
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

function isInCategory({ classify_id }: MallProduct, categoryId: unknown) {
  const parentCategoryId = Math.floor(classify_id / 100)
  return [classify_id, parentCategoryId].includes(Number(categoryId))
}

/** Returns the products that match the filters of a list request. */
const filterMallProducts = ({ category_id, search_words, tag, share_scale }: Fields) =>
  mallProducts.filter((product) => {
    if (category_id && !isInCategory(product, category_id)) return false
    if (search_words && !product.title.includes(String(search_words))) return false
    // With `share_scale`, the app wants products that earn a commission. Only suppliers pay commissions.
    if (share_scale) return product.type === 1
    return !tag || product.tags.includes(String(tag))
  })

const findUnusedCoupon = (product: MallProduct, personId: number | undefined) =>
  claimedProductCoupons.find((coupon) => coupon.user_id === personId && coupon.goods_id === product.id && !coupon.used)

export const mallArea: Area = {
  third_goods: {
    doGetClass({ parent_id }) {
      const parentId = Number(parent_id) || 0
      return okWithCode200(mallCategories.filter((category) => category.parent_id === parentId))
    },
    doGetGoodsList(fields, { request }) {
      const products = paginate(filterMallProducts(fields), fields.page, Number(fields.limit) || 20)
      return ok({ data: { list: products.map((product) => createListedProduct(product, request)) } })
    },
    doGetGoodsDetail({ id, type }, { request }) {
      const product = findMallProduct(id, type)
      return product ? okWithCode200({ data: createProductDetails(product, request) }) : refuse('商品已下架')
    },
    handeGetComment({ sku, page, limit }) {
      const product = mallProducts.find(({ id }) => id === Number(sku))
      return okWithCode200(product ? paginate(createMallReviews(product), page, Number(limit) || 20) : [])
    },

    handleGetGoodsCoupon({ third_id, type }, { me }) {
      const product = findMallProduct(third_id, type)
      if (!product) return refuse('商品已下架')
      const claimedCoupon = findUnusedCoupon(product, me?.id)
      return okWithCode200({
        goods: { single_money: product.single_money, single_coupon: product.single_money ? 1 : 0 },
        coupon: claimedCoupon ? 1 : 0,
        detail: claimedCoupon ? { id: claimedCoupon.id, over_time: claimedCoupon.over_time } : null,
      })
    },
    handleReciveGoodsCoupon: requireLogin(({ third_id, type }, { me }) => {
      const product = findMallProduct(third_id, type)
      if (!product?.single_money) return refuse('这件商品没有单品券')
      if (findUnusedCoupon(product, me.id)) return refuse('你已经领过了')
      const twoDays = 48 * 3600
      claimedProductCoupons.push({
        id: nextId(claimedProductCoupons),
        user_id: me.id,
        goods_id: product.id,
        money: product.single_money,
        over_time: nowInSeconds() + twoDays,
        used: false,
      })
      return ok()
    }),
  },
}
