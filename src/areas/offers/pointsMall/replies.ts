import type { Numeric } from '@/common/numeric'

/** A product that users can buy with points. */
export interface PointsProduct {
  id?: number
  name?: string
  img?: string
  /** Price in points. */
  integral?: Numeric
  /** Number of items in stock. Missing in product lists. */
  inventory?: Numeric
  /** Description as HTML. Missing in product lists. */
  details?: string
}

/** A product that the user has bought with points. */
export interface PointsExchange {
  id?: number
  name?: string
  img?: string
  /** Price in points. */
  integral?: Numeric
  create_time?: string
  /** Delivery type. 1: shipping, 2: pickup with a QR code. */
  type?: Numeric
  /** 1: not shipped or picked up yet, 2: shipped, 3: received or picked up. */
  status?: Numeric
  /** Name of the shipping company. */
  express?: string | null
  /** Tracking number. */
  express_number?: string | null
}

declare module '@/api/replies' {
  interface Replies {
    'Integral.getIntegralGoods': {
      /** Number of points that the user has. */
      integral?: Numeric
      IntegralGoods?: PointsProduct[] | null
    } | null
    'Integral.goodsDetails': PointsProduct | null
    'Integral.changeGoodsList': PointsExchange[] | null
    'Integral.orderDetails': PointsExchange | null
  }

  interface RequestParams {
    'Integral.getIntegralGoods': { keywords: string; page: Numeric; number: Numeric }
    'Integral.goodsDetails': { id: Numeric }
    'Integral.orderDetails': { id: Numeric }
    'Integral.doChange': { id: Numeric; type: Numeric; address_id: Numeric }
    'Integral.sureOrder': { id: Numeric }
    'Integral.ReceivingGoods': { id: Numeric }
  }
}
