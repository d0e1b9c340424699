import { requireLogin } from '@/actions/requireLogin'
import { getSeckillParam, getUnitPriceInCents, type PriceType } from '@/areas/merchants/shops/productPrices'
import type { BuyNowLine, MerchantProductVariant, MerchantProduct } from '@/records/merchantProduct'
import { toCents, toYuan } from '@/common/money'
import { push } from '@/runtime'
import { store } from '@/store'

interface BuyOptions {
  /** The chosen variant. Its minimum quantity applies even if `num` is lower. */
  variant?: MerchantProductVariant
  /** Quantity. An empty input field (`NaN`) counts as 1. */
  quantity: number
  /** The type of price that the page shows. Buyers pay the same price. */
  priceType: PriceType
  /** Id of the user who shared the product with the buyer. */
  distribution_id?: string
  /** Open the order page even if the user isn't logged in. Guests then log in when they place the order. */
  allowGuests?: boolean
}

/** Opens the order page for a single product, without adding the product to the cart. */
export async function openOrderPageForProduct(product: MerchantProduct, options: BuyOptions) {
  const { variant, quantity, priceType, distribution_id, allowGuests } = options
  if (!allowGuests && !(await requireLogin())) return undefined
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
  // The order page reads the product from the store.
  store.seOneGood([line])
  return push('pages/merchant/place_order/place_order', {
    oneId: product.merchant_message_id,
    totalMoney: toYuan(getUnitPriceInCents(product, variant, priceType) * orderedQuantity),
    classify_two: getCategoryId(product) ?? '',
    distribution_id,
    seckill: hasSpecialPrice(product, options) ? getSeckillParam(priceType) : '',
    sp_good_id: product.id,
  })
}

/** Returns the id of the product's subcategory. In some replies, the field contains the whole category. */
function getCategoryId({ classify_two }: MerchantProduct) {
  return typeof classify_two === 'object' ? classify_two?.id : classify_two
}

/** Whether the product is sold at a flash sale price or promotional price. Promotions don't apply to variants. */
function hasSpecialPrice({ activity_price }: MerchantProduct, { variant, priceType }: BuyOptions) {
  if (priceType === 'flash') return true
  return priceType === 'activity' && !variant && toCents(activity_price) > 0
}
