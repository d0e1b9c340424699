import type { Numeric } from '@/common/numeric'

export interface Homestay {
  id?: number
  garden_title?: string
  garden_img?: string
  /** Picture paths, separated by commas. */
  garden_imgs?: string
  /** Tags, separated by `#`. */
  garden_tag?: string
  garden_address?: string
  /** HTML description of the rooms and their amenities. */
  garden_detail?: string
  type_id?: Numeric
  type_name?: string
  /** Price per night in yuan. */
  total_fee?: Numeric
  /** Note about the price, such as "breakfast included". */
  expect_money?: string
  merchant?: { id?: number } | null
}

declare module '@/api/replies' {
  interface Replies {
    'rural.getGardenList': Homestay[] | null
    'rural.getGardenDetail': Homestay[] | null
    'rural.getTypeList': { id?: Numeric; type_name?: string }[] | null
  }

  interface RequestParams {
    'rural.getGardenList': { page: Numeric; type_id: Numeric; name: string; order: string }
    'rural.getGardenDetail': { garden_id: Numeric }
  }
}
