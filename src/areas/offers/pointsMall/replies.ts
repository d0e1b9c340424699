import type { Numeric } from '@/common/numeric'

/** Something that points buy. */
export interface PointsGoods {
  id?: number
  name?: string
  img?: string
  /** What it costs. */
  integral?: Numeric
  /** Known where one goods is asked for, like its description in HTML. */
  inventory?: Numeric
  details?: string
}

/** A goods that somebody has taken for his points. */
export interface PointsExchange {
  id?: number
  name?: string
  img?: string
  integral?: Numeric
  create_time?: string
  /** 1 is sent, 2 is fetched with a code. */
  type?: Numeric
  /** 1 not sent yet, 2 under way, 3 received or fetched. */
  status?: Numeric
  express?: string | null
  express_number?: string | null
}

declare module '@/api/replies' {
  interface Replies {
    'Integral.getIntegralGoods': {
      /** The user's points. */
      integral?: Numeric
      IntegralGoods?: PointsGoods[] | null
    } | null
    'Integral.goodsDetails': PointsGoods | null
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
