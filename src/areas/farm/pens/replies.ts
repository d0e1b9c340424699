import type { Numeric } from '@/common/numeric'

/** An animal at the cattle market. Weights and prices are strings because users type them freely. */
export interface MarketPenAnimal {
  id?: number
  /** Breed. */
  good_name?: string
  /** Ear tag number. */
  niu_bianhao?: string
  /** Sex: 公 (male) or 母 (female). */
  niu_color?: string
  /** Estimated weight and price on arrival. */
  niu_weight?: Numeric
  unit_price?: Numeric
  good_img?: string
  /** Picture of the quarantine certificate. */
  dwjyhgzm?: string
  /** Time at which the animal entered the pen. */
  create_time?: string
  /** Weight, price and time when the animal left the pen. */
  chulan?: { weight?: Numeric; unit_price?: Numeric; create_at?: string } | null
  /** Buyer of an animal that left the pen on its own instead of with a truckload. */
  address?: Receiver | null
}

interface Receiver {
  /** Company name, although the field is called "address". */
  detailed_address?: string
  nickname?: string
  phone?: Numeric
}

/** A truckload of animals that entered or left the pen together. */
export interface MarketTruckBatch extends Receiver {
  id?: number
  /** One of the values of `TruckBatchType`. */
  type?: Numeric
  /** The truck's number plate. */
  chepai?: string
  /** The truckload's animals as a JSON array. The app only uses its length. */
  erbiao?: string | unknown[]
  /** Ear tag, breed and status of each animal. The status is `leftPenStatus` if the animal has left the pen. */
  niu_info?: { niu_bianhao?: string; niu_cate?: string; zai_status?: Numeric }[] | null
  /** Number of animals that are still in the pen. Only for trucks that arrived. */
  weichulan?: Numeric
  /** Number of animals that have left the pen. Only for trucks that arrived. */
  yichulan?: Numeric
  weight?: Numeric
  price?: Numeric
  all_price?: Numeric
  /** Picture of the weigh bill. */
  weight_img?: string
  /** Picture of the quarantine certificate. */
  dwjyhgzm?: string
  create_at?: string
}

/** Values of `MarketTruckBatch.type`: whether a truckload of animals entered (`in`) or left (`out`) the pen. */
export const TruckBatchType = { in: 1, out: 2 } as const
/** Value of `zai_status` for an animal that has left the pen. With any other value, the animal is still there. */
export const leftPenStatus = 1
/** Values of `xinpian_status`, which selects animals by whether they have entered the pen. */
export const PenStatus = { inPen: 1, waitingForPen: 2 } as const

interface ListReply<Row> {
  count?: Numeric
  list?: Row[] | null
}

interface ReceiverParams {
  detailed_address: string
  nickname: string
  phone: string
}

/** A truckload of animals. `id` contains the IDs of all animals. */
interface TruckParams {
  id: (Numeric | undefined)[]
  chepai: string
  weight: string
  price: string
  all_price: string
  weight_img: string
}

declare module '@/api/replies' {
  interface Replies {
    'cattel.carlistBatch': (ListReply<MarketTruckBatch> & { countniu?: Numeric }) | null
    'cattel.goodListb': ListReply<MarketPenAnimal> | null
    'cattel.chulanlist': ListReply<MarketPenAnimal> | null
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
    /** `id` contains the IDs of all animals. */
    'cattel.rulan': { id: (Numeric | undefined)[]; dwjyhgzm: string }
    'cattel.rulancar': TruckParams & { dwjyhgzm: string }
    'cattel.chulan': { id: (Numeric | undefined)[] } & ReceiverParams
    'cattel.chulancar': TruckParams & ReceiverParams
  }
}
