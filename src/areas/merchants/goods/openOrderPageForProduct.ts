import { requireLogin } from '@/actions/requireLogin'
import { api, moveMsgToData, withErrorToast } from '@/api'
import { getOrderKindFromQuery } from '@/areas/merchants/orders/orderRequest'
import { openOrderPage } from '@/areas/merchants/shops/openOrderPage'
import { getSeckillParam, getUnitPriceInCents, type PriceType } from '@/areas/merchants/shops/productPrices'
import { toCents, toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import type { BuyNowLine, MerchantProductVariant, MerchantProduct } from '@/records/merchantProduct'
import { OrderKind } from '@/records/orderKind'
import { createPageCheck, push } from '@/runtime'
import { store } from '@/store'

interface BuyOptions {
  /** The chosen variant. If `quantity` is below the variant's minimum quantity, the user orders the minimum. */
  variant?: MerchantProductVariant
  /** Number of units. `NaN`, the value of an empty input field, counts as 1. */
  quantity: number
  /** The type of price that the product page shows. The order page uses this type, too. */
  priceType: PriceType
  /** Id of the user who shared the product with the buyer. */
  distribution_id?: string
  /** Let guests open the order page. They have to log in when they place the order. */
  allowGuests?: boolean
}

/** Opens the order page for buying a single product right away, without adding it to the cart. */
export async function openOrderPageForProduct(product: MerchantProduct, options: BuyOptions) {
  const { variant, quantity, priceType, distribution_id, allowGuests } = options
  if (!allowGuests && !(await requireLogin())) return undefined
  const isStillHere = createPageCheck()
  const shop = await loadShopOrShowError(product.merchant_message_id)
  if (!shop || !isStillHere()) return undefined
  const orderedQuantity = Math.max(quantity || 1, Number(variant?.start_num) || 1)
  const line: BuyNowLine = {
    id: 0,
    user_id: '',
    merchant_message_id: product.merchant_message_id,
    good_id: product.id,
    good_num: orderedQuantity,
    norm_id: variant?.id ?? 0,
    goods: null,
    kill_price: product.kill_price,
    distribution_id,
  }
  // `oneId` tells the order page to read the product from `store.oneGood` instead of loading the cart.
  store.seOneGood([line])
  const classify_two = getSubcategoryId(product) ?? ''
  const query = {
    oneId: product.merchant_message_id,
    totalMoney: toYuan(getUnitPriceInCents(product, variant, priceType) * orderedQuantity),
    classify_one: shop.classify_one ?? '',
    classify_two,
    distribution_id,
    seckill: hasSpecialPrice(product, options) ? getSeckillParam(priceType) : '',
    sp_good_id: product.id,
  }
  // Only the standard order page deducts the city's subsidy for canteen meals.
  const isCanteenMeal = getOrderKindFromQuery({ classify_two }) === OrderKind.meal
  return isCanteenMeal ? push('pages/merchant/place_order/place_order', query) : openOrderPage(shop, query)
}

/** Loads the shop that sells the product, because the shop determines which order page opens. */
async function loadShopOrShowError(shopId: Numeric = '') {
  const request = moveMsgToData(api.merchant.getMerchantOne({ merchant_id: shopId }))
  const reply = await withErrorToast(request, { loading: true })
  if (!reply) return undefined
  // If there is no data about the shop, return an empty object, so that the standard order page opens.
  return reply.data ?? {}
}

/** Returns the id of the product's subcategory. `classify_two` contains either this id or the whole category. */
function getSubcategoryId({ classify_two }: MerchantProduct) {
  return typeof classify_two === 'object' ? classify_two?.id : classify_two
}

/** Whether the buyer gets the flash sale price or a promotional price. */
function hasSpecialPrice({ activity_price }: MerchantProduct, { variant, priceType }: BuyOptions) {
  if (priceType === 'flash') return true
  // Promotional prices don't apply to variants, which have their own prices.
  const hasPromotionalPrice = !variant && toCents(activity_price) > 0
  return priceType === 'activity' && hasPromotionalPrice
}
