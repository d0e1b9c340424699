import type { Numeric } from '@/common/numeric'
import type { ForumPost } from '../forum/replies'

export interface VillageRecord {
  id?: number
  /** What is said about it in a line. */
  title?: string
  name?: string
  cover_img?: string
  video?: string
  /** Further pictures, joined with ",". */
  img?: string
  /** HTML */
  content?: string
}

/** A merchant's goods that comes from a village. */
export interface VillageGoodsRecord {
  id?: number
  good_img?: string
  good_name?: string
  category?: string
  good_price?: Numeric
  /** Above 0 while there is an offer. */
  activity_price?: Numeric
}

export interface SpecialtyClassRecord {
  id?: Numeric
  name?: string
  classify_img?: string
  /** Opened in place of its goods. */
  url?: string
}

interface RuralHome {
  infoList?: ForumPost[]
  village?: VillageRecord[]
  goodsList?: VillageGoodsRecord[]
}

declare module '@/api/replies' {
  interface Replies {
    'Rural.RuralIndex': RuralHome | null
    'Rural.VillageList': VillageRecord[] | null
    'Rural.VillageDetail': { info?: VillageRecord | null; goods?: VillageGoodsRecord[] } | null
    'Rural.IlvaroVillage': { classify?: SpecialtyClassRecord[]; goods?: VillageGoodsRecord[] } | null
    'Rural.goodsType': VillageGoodsRecord[] | null
  }

  interface RequestParams {
    'Rural.RuralIndex': { type: Numeric }
    'Rural.VillageList': { page: Numeric; number: Numeric }
    'Rural.VillageDetail': { id: Numeric }
    'Rural.goodsType': { id: Numeric; page: Numeric; number: Numeric; keywords: string }
  }
}
