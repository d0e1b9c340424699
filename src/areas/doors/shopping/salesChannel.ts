import type { Numeric } from '@/common/numeric'
import type { PagePath } from '@/runtime/pages'
import type { DoorProduct, DoorVariant } from '../doorProduct'
import { canBuyOnCredit } from '../suppliers'

/**
 * Ways to buy doors:
 *
 * - `dealer`: dealers buy from their suppliers.
 * - `factory`: dealers buy directly from the door factory.
 * - `salesman`: a supplier's salesman orders on behalf of a consumer.
 * - `mall`: all users can buy in the old door mall.
 */
export type SalesChannel = 'dealer' | 'factory' | 'salesman' | 'mall'

interface ShoppingPages {
  product: PagePath
  cart: PagePath
  orderForm: PagePath
}
const dealerPages: ShoppingPages = {
  product: 'pages/doorDupplyChain/buyWood/goodsDetail',
  cart: 'pages/doorDupplyChain/buyWood/shoppingCart',
  orderForm: 'pages/doorDupplyChain/buyWood/makeOrder',
}
/** The pages to open next in each sales channel. Dealers who buy from the factory continue on the usual pages. */
export const shoppingPages: Record<SalesChannel, ShoppingPages> = {
  dealer: dealerPages,
  factory: dealerPages,
  salesman: {
    product: 'pages/doorDupplyChain/agentSell/goodsDetail',
    cart: 'pages/doorDupplyChain/agentSell/shoppingCart',
    orderForm: 'pages/doorDupplyChain/agentSell/makeOrder',
  },
  mall: {
    product: 'pages/doorDupplyChain/index/goodsDetail',
    cart: 'pages/doorDupplyChain/cart/shoppingCart',
    orderForm: 'pages/doorDupplyChain/cart/makeOrder',
  },
}

/** Returns the stock of a product variant as a number. For unlimited stock, the server sends "无限大" instead. */
export function getVariantStock({ inventory }: Pick<DoorVariant, 'inventory'>) {
  const unlimitedStock = 99_999_999
  const stock = Number(inventory)
  return Number.isFinite(stock) ? stock : unlimitedStock
}

/** Returns "buy on credit" or "reserve", depending on what the supplier offers. */
export const getOrderButtonText = (supplierType: Numeric | null | undefined) =>
  canBuyOnCredit(supplierType) ? '申请赊账' : '立即预定'

/** Explains to the buyer when the deposit and the final payment are due. */
export function getPaymentNote(channel: SalesChannel, supplierType: Numeric | null | undefined) {
  const productionNote = '工厂开始生产，第二笔款是尾款，付完尾款后发货'
  if (channel === 'mall') return `第一笔款是定金，${productionNote}`

  const isMadeToOrder = Number(supplierType) === 2
  if (channel === 'factory' || isMadeToOrder) return `第一笔款是订金，${productionNote}`

  const shippingFeeNote = channel === 'salesman' ? '和运费' : ''
  return `第一笔款是订金，付完订金准备收货，收货后接着付尾款${shippingFeeNote}`
}

/** Returns the shipping fee text for a product page. Dealers and salesmen don't see the fee there. */
export function formatShippingFee(channel: SalesChannel, { postage: shippingFee }: DoorProduct) {
  if (channel === 'factory') return `长途运输费:${shippingFee || ''}`
  if (channel === 'mall') return `快递:${shippingFee || ''}`
  return ''
}

/** A product that the user orders directly, without the cart. The order form receives it as JSON in its URL. */
export interface DirectOrder extends DoorVariant {
  good_num: number
  good_name?: string
  good_img_thumbnail?: string
  postage?: Numeric
  merchant_type?: Numeric
}
