import type { Numeric } from '@/common/numeric'

/** A supplier of doors, or one of his brands. No reply has every field. */
export interface DoorShop {
  id?: Numeric
  merchant_name?: string
  merchant_abbreviation_name?: string
  merchant_img?: string
  /** 1 gives credit, 2 makes to order, 3 has goods reserved. */
  merchant_type?: Numeric
  merchant_phone?: string
  merchant_introduce?: string
  /** HTML. */
  merchant_detail?: string
  merchant_address?: string
  /** Joined with ",". */
  merchant_imgs?: string
  /** A few of his goods, in lists. */
  goods?: { good_img_thumbnail?: string; min_price?: Numeric }[] | null
}

export interface DoorStore {
  merchantInfo?: DoorShop | null
  goodCate?: { id?: Numeric; title?: string }[] | null
  goods?: DoorTile[] | null
}
export interface DoorTile {
  id?: Numeric
  good_name?: string
  good_img_thumbnail?: string
  price?: Numeric
}

/** A size or finish of a door: what one buys. */
export interface DoorNorm {
  id?: Numeric
  good_id?: Numeric
  name?: string
  price?: Numeric
  /** The deposit for one. */
  start_num?: Numeric
  /** "无限大": as many as one likes. */
  inventory?: Numeric
}

export interface DoorGoods extends Omit<DoorTile, 'price'> {
  good_img?: string[] | null
  /** Materials and colours. */
  good_img_thumbnailb?: string
  min_price?: Numeric
  max_price?: Numeric
  good_price?: Numeric
  goods_product?: string
  /** HTML. */
  good_details?: string
  /** Freight of one piece. */
  postage?: Numeric
  inventory?: Numeric
  norm?: DoorNorm[] | null
  orderDiscuss?: DoorReview[] | null
  merchantInfo?: DoorShop | null
}

export interface DoorReview {
  user_nickname?: string
  discuss_time?: string
  good_name?: string
  content?: string
  /** Joined with ",", in older ones with "|". */
  discuss_img?: string
}

/** What one has put aside at a supplier. */
export interface DoorCart {
  merchant_info?: DoorShop | null
  list?: DoorCartLine[] | null
}
export interface DoorCartLine {
  id?: Numeric
  good_id?: Numeric
  norm_id?: Numeric
  good_name?: string
  good_img_thumbnail?: string
  norm_name?: string
  price?: Numeric
  start_num?: Numeric
  postage?: Numeric
  good_num?: Numeric
  inventory?: Numeric
}

export interface DoorContract {
  id?: Numeric
  title?: string
  /** HTML. */
  content?: string
}
