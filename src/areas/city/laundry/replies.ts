import type { Numeric } from '@/common/numeric'

export interface LaundryCategory {
  categoryId?: Numeric
  categoryName?: string
  thumb?: string
}

/** One kind of garment, at a price for each piece. */
export interface Garment {
  clean_id?: Numeric
  name?: string
  sell_price?: Numeric
  /** For lists. */
  thumb?: string
  /** For the cart: a full address. */
  image?: string
}

export interface CartRow extends Garment {
  /** How many pieces. */
  sum?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'clean.getCleanCate': LaundryCategory[] | null
    'clean.getGoodsFormCate': Garment[] | null
    'clean.carList': { list?: CartRow[] | null } | null
    'clean.addCar': null
    'clean.delCar': null
    'clean.createCleanOrder': null
  }

  interface RequestParams {
    'clean.getGoodsFormCate': { category: string }
    'clean.addCar': { goodId: Numeric; status: Numeric }
    'clean.createCleanOrder': { goods: { clean_id?: Numeric; sum?: Numeric }[]; addressId: Numeric }
  }
}
