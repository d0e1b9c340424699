import type { Numeric } from '@/common/numeric'
import type { PagePath } from '@/runtime/pages'
import type { DoorGoods, DoorNorm } from '../goods'
import { givesCredit } from '../suppliers'

/** Who shops: a dealer at a supplier, a buyer of the door factory, a salesman for a consumer, or anybody in the early mall. */
export type Road = 'dealer' | 'factory' | 'salesman' | 'mall'

interface Pages {
  goods: PagePath
  cart: PagePath
  order: PagePath
}
const dealers: Pages = {
  goods: 'pages/doorDupplyChain/buyWood/goodsDetail',
  cart: 'pages/doorDupplyChain/buyWood/shoppingCart',
  order: 'pages/doorDupplyChain/buyWood/makeOrder',
}
/** Where each goes on. Whoever buys from the factory does so on the dealers' pages. */
export const pagesOf: Record<Road, Pages> = {
  dealer: dealers,
  factory: dealers,
  salesman: {
    goods: 'pages/doorDupplyChain/agentSell/goodsDetail',
    cart: 'pages/doorDupplyChain/agentSell/shoppingCart',
    order: 'pages/doorDupplyChain/agentSell/makeOrder',
  },
  mall: {
    goods: 'pages/doorDupplyChain/index/goodsDetail',
    cart: 'pages/doorDupplyChain/cart/shoppingCart',
    order: 'pages/doorDupplyChain/cart/makeOrder',
  },
}

/** As many as one likes counts as this many, also where an order goes on with it. */
const endless = 99999999
export const stockOf = ({ inventory }: Pick<DoorNorm, 'inventory'>) => {
  const stock = Number(inventory)
  return Number.isFinite(stock) ? stock : endless
}

/** How one orders: on credit, or by reserving. */
export const orderWord = (type: Numeric | null | undefined) => (givesCredit(type) ? '申请赊账' : '立即预定')

/** What is paid when, in the words of each page. */
export function priceNote(road: Road, type: Numeric | null | undefined) {
  const made = '工厂开始生产，第二笔款是尾款，付完尾款后发货'
  if (road === 'mall') return `第一笔款是定金，${made}`
  if (road === 'factory' || Number(type) === 2) return `第一笔款是订金，${made}`
  return `第一笔款是订金，付完订金准备收货，收货后接着付尾款${road === 'salesman' ? '和运费' : ''}`
}

/** What stands beside when the goods come. */
export const freightNote = (road: Road, { postage }: DoorGoods) =>
  road === 'factory' ? `长途运输费:${postage || ''}` : road === 'mall' ? `快递:${postage || ''}` : ''

/** One goods on its way to the order form, which reads it from its address. */
export interface DirectLine extends DoorNorm {
  good_num: number
  good_name?: string
  good_img_thumbnail?: string
  postage?: Numeric
  merchant_type?: Numeric
}
