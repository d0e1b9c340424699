import type { Numeric } from '@/common/numeric'

export interface LaundryCategory {
  categoryId?: Numeric
  categoryName?: string
  thumb?: string
}

/** A type of item that can be cleaned, such as a shirt. `sell_price` is the price for cleaning one piece. */
export interface LaundryItem {
  clean_id?: Numeric
  name?: string
  sell_price?: Numeric
  /** Picture for the list of items. */
  thumb?: string
  /** Picture for the cart, as a complete URL. */
  image?: string
}

export interface CartRow extends LaundryItem {
  /** Number of pieces. */
  sum?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'clean.getCleanCate': LaundryCategory[] | null
    'clean.getGoodsFormCate': LaundryItem[] | null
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
