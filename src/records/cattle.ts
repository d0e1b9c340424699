import type { Numeric } from '@/common/numeric'

/** One medical treatment of an animal. */
export interface HealthEntry {
  create_at?: string
  /** The vet's name. */
  shouyi?: string
  /** Symptoms. */
  zhengzhuang?: string
  /** Medicine. */
  chufang?: string
  /** Result, or additional treatment. */
  result_descc?: string
  /** Remarks. */
  descc?: string
}

/** One feeding of the animals in a farm's pen. Amounts are in 斤 (500 g). */
export interface FeedingEntry {
  id?: number
  /** Date and time, such as "2026-03-05 07:10:00". */
  create_at?: string
  /** Name of the worker who fed the animals. */
  caozuoyuan?: string
  /** Number of animals in the pen at that time. */
  niu_num?: Numeric
  /** Amount of concentrated feed. */
  siliao?: Numeric
  /** Amount of hay. */
  gancao?: Numeric
  /** Amount of silage. */
  qingzhu?: Numeric
  /** Remarks. */
  descc?: string
  address?: string
}

/** Contact details of a farm that buys or sells cattle. */
export interface TradeParty {
  merchant_name?: string
  merchant_phone?: Numeric
  merchant_address?: string
}

/** The sale of an animal, with the contact details of the farm that is the trading partner. */
export interface HerdTradeEntry extends TradeParty {
  /** Weight in 斤 (500 g). */
  weight?: Numeric
  /** Price in yuan per 斤 (500 g). */
  unit_price?: Numeric
  create_at?: string
}

/** A farm's record of one animal. Each image field contains a single stored path. */
export interface CattleRecord {
  id?: number
  /** Ear tag number. Some animals have no ear tag. */
  niu_bianhao?: string
  /** Number of the cattle chip, which an animal gets when the farm moves it into the pen. */
  xinpian_num?: string
  /** Breed. */
  niu_cate?: string
  /** Sex, despite the field's name: 公牛 (male) or 母牛 (female). */
  niu_color?: string
  /** Weight at registration, in 斤 (500 g). */
  niu_weight?: Numeric
  /** Price that the farm paid for the animal, in yuan per 斤 (500 g). */
  unit_price?: Numeric
  /** Name of the ranch where the animal was raised. */
  yangzhimuchang?: string
  /** Date of birth. */
  niu_chus?: string
  /** Remarks. */
  niu_descc?: string
  /** Photo of the animal. */
  good_img_thumbnail?: string
  /** Photo of the ear tag. */
  good_img?: string
  /** Code of the quarantine certificate. */
  niu_jyhgz?: string
  /** Genetic test: barcode of the sample. */
  niu_jyjc?: string
  /** Genetic test: name of the laboratory. */
  niu_jyjc_jigou?: string
  /** Genetic test: report number. */
  niu_jyjc_num?: string
  /** Genetic test: result. */
  niu_jyjc_result?: string
  /** Genetic test: date of the report. */
  niu_jyjc_time?: string
  /** Photo of the genetic test report. */
  jyjcbg?: string
  /** Photo of the quarantine certificate for the live animal. */
  dwjyhgzm?: string
  /** Photo of the quarantine certificate for the meat. */
  dwcpjyhg?: string
  /** Photo of the certificate from the market supervision and agriculture authorities. */
  scjdj?: string
  /** Photo of the factory certificate. */
  gchgz?: string
  /** Time at which the farm registered the animal, in Unix seconds. */
  create_time?: Numeric
  /** Time at which the farm moved the animal into the pen, in Unix seconds. */
  up_time?: Numeric
  /** Name of the farm's vet. */
  shouyi_name?: string
  /** Phone number of the farm's vet. */
  shouyi_phone?: Numeric
  /** Treatments at the current farm, newest first. */
  health?: HealthEntry[] | null
  /** Treatments before the animal came to the current farm. */
  before_health?: HealthEntry[] | null
  /** Feedings, newest first. */
  weishi?: FeedingEntry[] | null
  /** The farm that sold the animal to the current farm. */
  from_merchant?: TradeParty | null
  /** The sale in which the current farm bought the animal. */
  fromInfo?: HerdTradeEntry | null
  /** The sale in which the current farm sold the animal. Missing if the farm still has the animal. */
  toInfo?: HerdTradeEntry | null
}

/** An animal's stay at one farm. The fields of `HealthEntry` describe the latest treatment at this farm. */
export interface HoldingPeriod extends HealthEntry {
  merInfo?: TradeParty | null
  /** Time of arrival at the farm, formatted for display. */
  rulan_time?: string
  /** Weight on arrival. */
  rulan_weight?: Numeric
  /** Time of departure from the farm, formatted for display. */
  chulan_time?: string
  /** Weight on departure. */
  chulan_weight?: Numeric
  /** All treatments at the farm. */
  health?: HealthEntry[] | null
  /** Phone number of the farm's vet. */
  shouyi_phone?: Numeric
}

/** Public record of an animal, looked up by its chip number. Includes the contact details of the current farm. */
export interface CattleArchive extends CattleRecord, TradeParty {
  /** Picture of the current farm. */
  merchant_img?: string
  /** Completeness of the feeding records over the last 120 days, in percent. */
  scalea?: Numeric
  /** Completeness of the feeding records over the last 300 days, in percent. */
  scaleb?: Numeric
  /** Completeness of the feeding records over the last 600 days, in percent. */
  scalec?: Numeric
  /** Completeness of the feeding records over the last 900 days, in percent. */
  scaled?: Numeric
  /** All farms that have kept the animal, in chronological order. */
  history?: HoldingPeriod[] | null
  /** Main nutrients in the animal's feed, such as protein and calcium. */
  yingyang?: string[] | null
  /** The user who requested this record. The app prints this user's name and phone number on the record. */
  userInfo?: { user_nickname?: string; mobile?: Numeric } | '' | null
}

/** Values for the `type` parameter of `cattel.goodList`, the API method that lists a farm's animals. */
export const cattleListTypes = {
  /** Animals in the pen. All of them have a chip. */
  penned: 1,
  /** Registered animals that have no chip yet. */
  registered: 2,
} as const
