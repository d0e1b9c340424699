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
 * - `mall`: all users can buy in the old version of the door mall.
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
/**
 * The pages for buying doors in each sales channel. Dealers use the same pages for the factory as for all other
 * suppliers.
 */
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

/**
 * Returns the stock of a product variant as a number. If the stock is unlimited, the server sends "无限大", which becomes
 * a very high number.
 */
export function getVariantStock({ inventory }: Pick<DoorVariant, 'inventory'>) {
  const unlimitedStock = 99_999_999
  const stock = Number(inventory)
  return Number.isFinite(stock) ? stock : unlimitedStock
}

/** Returns "申请赊账" (buy on credit) or "立即预定" (reserve now), depending on what the supplier offers. */
export const getOrderButtonText = (supplierType: Numeric | null | undefined) =>
  canBuyOnCredit(supplierType) ? '申请赊账' : '立即预定'

/**
 * Returns a note that explains when the buyer has to pay. The final payment is due before shipping for made-to-order
 * doors and for orders from the old version of the mall or the factory. Otherwise, it's due after delivery.
 */
export function getPaymentScheduleNote(channel: SalesChannel, supplierType: Numeric | null | undefined) {
  const productionNote = '工厂开始生产，第二笔款是尾款，付完尾款后发货'
  if (channel === 'mall') return `第一笔款是定金，${productionNote}`

  const isMadeToOrder = Number(supplierType) === 2
  if (channel === 'factory' || isMadeToOrder) return `第一笔款是订金，${productionNote}`

  const shippingFeeNote = channel === 'salesman' ? '和运费' : ''
  return `第一笔款是订金，付完订金准备收货，收货后接着付尾款${shippingFeeNote}`
}

/** Formats the shipping fee for a product page. Returns '' for dealers and salesmen, who don't see the fee there. */
export function formatShippingFee(channel: SalesChannel, { postage: shippingFee }: DoorProduct) {
  if (channel === 'factory') return `长途运输费:${shippingFee || ''}`
  if (channel === 'mall') return `快递:${shippingFee || ''}`
  return ''
}

/** A product that the user orders from the product page. The order form's URL contains this object as JSON. */
export interface DirectOrder extends DoorVariant {
  good_num: number
  good_name?: string
  good_img_thumbnail?: string
  postage?: Numeric
  merchant_type?: Numeric
}
