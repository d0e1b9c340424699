import type { Numeric } from '@/common/numeric'

/** One animal at the cattle market. Weights and prices are kept as somebody typed them. */
export interface MarketPenAnimal {
  id?: number
  /** Breed. */
  good_name?: string
  /** Number of its ear tag. */
  niu_bianhao?: string
  /** 公 or 母. */
  niu_color?: string
  /** Guessed when it came. */
  niu_weight?: Numeric
  unit_price?: Numeric
  good_img?: string
  /** Quarantine certificate. */
  dwjyhgzm?: string
  /** When it was penned in. */
  create_time?: string
  /** Once it has left: how, and to whom if it went by itself. */
  chulan?: { weight?: Numeric; unit_price?: Numeric; create_at?: string } | null
  address?: Receiver | null
}

interface Receiver {
  /** Name of the company. */
  detailed_address?: string
  nickname?: string
  phone?: Numeric
}

/** The animals that came, or left, on one lorry. */
export interface MarketTruckBatch extends Receiver {
  id?: number
  /** See `batches`. */
  type?: Numeric
  /** Number plate. */
  chepai?: string
  /** JSON of a list with an element for each animal. */
  erbiao?: string | unknown[]
  niu_info?: { niu_bianhao?: string; niu_cate?: string; zai_status?: Numeric }[] | null
  /** Of a load that came: how many are still here, and how many have left. */
  weichulan?: Numeric
  yichulan?: Numeric
  weight?: Numeric
  price?: Numeric
  all_price?: Numeric
  /** Weigh bill and quarantine certificate. */
  weight_img?: string
  dwjyhgzm?: string
  create_at?: string
}

export const batches = { in: 1, out: 2 } as const
/** Where animals stand that `goodListb` lists. */
export const standing = { penned: 1, added: 2 } as const

interface Listed<Row> {
  count?: Numeric
  list?: Row[] | null
}

declare module '@/api/replies' {
  interface Replies {
    'cattel.carlistBatch': (Listed<MarketTruckBatch> & { countniu?: Numeric }) | null
    'cattel.goodListb': Listed<MarketPenAnimal> | null
    'cattel.chulanlist': Listed<MarketPenAnimal> | null
    'cattel.chulancheck': MarketPenAnimal[] | null
    'cattel.addNiub': null
    'cattel.addNiubcar': null
    'cattel.shanchugood': null
    'cattel.rulan': null
    'cattel.rulancar': null
    'cattel.chulandd': null
    'cattel.chulandel': null
    'cattel.chulan': null
    'cattel.chulancar': null
  }

  interface RequestParams {
    'cattel.carlistBatch': { type: Numeric; page: Numeric }
    'cattel.goodListb': { xinpian_status: Numeric; page?: Numeric; niu_bianhao?: string }
    'cattel.chulanlist': { page: Numeric }
    'cattel.addNiub': {
      good_name: string
      niu_bianhao: string
      niu_color: string
      niu_weight: string
      unit_price: string
      good_img: string
    }
    'cattel.addNiubcar': { good_name: string; niu_bianhao: string }
    'cattel.shanchugood': { id: Numeric }
    'cattel.chulandd': { weight: string; unit_price: string; id: Numeric; niu_bianhao: string }
    'cattel.chulandel': { id: Numeric }
  }
}
