import type { Numeric } from '@/common/numeric'

/** One treatment of an animal. */
export interface HealthEntry {
  create_at?: string
  /** The vet's name. */
  shouyi?: string
  /** Symptom, medicine, what else was done or came of it, and a remark. */
  zhengzhuang?: string
  chufang?: string
  result_descc?: string
  descc?: string
}

/** One feeding of a farm's pen. Amounts are in 斤 (500 g). */
export interface FeedingEntry {
  id?: number
  /** "2026-03-05 07:10:00" */
  create_at?: string
  /** Who fed, and how many animals stood there. */
  caozuoyuan?: string
  niu_num?: Numeric
  /** Concentrate, hay and silage. */
  siliao?: Numeric
  gancao?: Numeric
  qingzhu?: Numeric
  descc?: string
  address?: string
}

/** A farm as trades name it. */
export interface TradeParty {
  merchant_name?: string
  merchant_phone?: Numeric
  merchant_address?: string
}

/** A purchase or sale of one animal, with the other side. */
export interface HerdTradeEntry extends TradeParty {
  /** In 斤. */
  weight?: Numeric
  /** Yuan for each 斤. */
  unit_price?: Numeric
  create_at?: string
}

/** A farm's record of one animal. Pictures hold one stored path each. */
export interface CattleRecord {
  id?: number
  /** The number on its ear tag; not every animal has one. */
  niu_bianhao?: string
  /** Number of its chip, which it gets when it is penned in. */
  xinpian_num?: string
  /** Breed. */
  niu_cate?: string
  /** 公牛 or 母牛. */
  niu_color?: string
  /** In 斤, as registered. */
  niu_weight?: Numeric
  /** What the farm paid, in yuan for each 斤. */
  unit_price?: Numeric
  yangzhimuchang?: string
  /** Birth. */
  niu_chus?: string
  niu_descc?: string
  /** The animal, and its ear tag. */
  good_img_thumbnail?: string
  good_img?: string
  /** Code of the quarantine certificate. */
  niu_jyhgz?: string
  /** Gene test: code of the sample, laboratory, report number, result and date. */
  niu_jyjc?: string
  niu_jyjc_jigou?: string
  niu_jyjc_num?: string
  niu_jyjc_result?: string
  niu_jyjc_time?: string
  /** Certificates: gene test, quarantine of the animal and of its meat, the two authorities, factory. */
  jyjcbg?: string
  dwjyhgzm?: string
  dwcpjyhg?: string
  scjdj?: string
  gchgz?: string
  /** When the record was made, and when the animal was penned in; Unix seconds. */
  create_time?: Numeric
  up_time?: Numeric
  /** The farm's vet. */
  shouyi_name?: string
  shouyi_phone?: Numeric
  /** Treatments in this pen, and before. */
  health?: HealthEntry[] | null
  before_health?: HealthEntry[] | null
  /** Feedings, newest first. */
  weishi?: FeedingEntry[] | null
  /** Who sold it to this farm. */
  from_merchant?: TradeParty | null
  /** The purchase that brought it here, and the sale that took it away. */
  fromInfo?: HerdTradeEntry | null
  toInfo?: HerdTradeEntry | null
}

/** One farm's time with an animal. Of its treatments the latest is told at length. */
export interface HoldingPeriod extends HealthEntry {
  merInfo?: TradeParty | null
  /** When it was penned in and out, as text, and what it weighed then. */
  rulan_time?: string
  rulan_weight?: Numeric
  chulan_time?: string
  chulan_weight?: Numeric
  health?: HealthEntry[] | null
  shouyi_phone?: Numeric
}

/** What is known of a chip: the animal's record, the farm that holds it, and how complete its feeding records are. */
export interface CattleArchive extends CattleRecord, TradeParty {
  merchant_img?: string
  /** Over the last 120, 300, 600 and 900 days, in percent. */
  scalea?: Numeric
  scaleb?: Numeric
  scalec?: Numeric
  scaled?: Numeric
  /** Every farm that held it, the first one first. */
  history?: HoldingPeriod[] | null
  /** The main substances that it took in. */
  yingyang?: string[] | null
  /** Who asks. */
  userInfo?: { user_nickname?: string; mobile?: Numeric } | '' | null
}

/** What `goodList` can list: animals in the pen, and those without a chip yet. */
export const cattleListTypes = { penned: 1, registered: 2 } as const
