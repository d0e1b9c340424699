import type { Numeric } from '@/common/numeric'
import type { ForumPost } from '../forum/replies'

export interface VillageRecord {
  id?: number
  /** Short description of the village. */
  title?: string
  name?: string
  cover_img?: string
  video?: string
  /** Paths of further pictures, separated with commas. */
  img?: string
  /** Long description, as HTML. */
  content?: string
}

/** A merchant's product from a village. */
export interface VillageGoodsRecord {
  id?: number
  good_img?: string
  good_name?: string
  /** Short description of the product. */
  category?: string
  good_price?: Numeric
  /** Reduced price during a special offer, otherwise 0. */
  activity_price?: Numeric
}

/** A category of village products. */
export interface SpecialtyClassRecord {
  id?: Numeric
  name?: string
  classify_img?: string
  /** URL to open instead of the category's list of products. */
  url?: string
}

/** Content of the village home page. */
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
