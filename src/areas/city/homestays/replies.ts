import type { Numeric } from '@/common/numeric'

export interface Homestay {
  id?: number
  garden_title?: string
  garden_img?: string
  /** Joined with ",". */
  garden_imgs?: string
  /** Joined with "#". */
  garden_tag?: string
  garden_address?: string
  /** What there is in the rooms; HTML. */
  garden_detail?: string
  type_id?: Numeric
  type_name?: string
  /** Yuan for a night. */
  total_fee?: Numeric
  /** What else is said about the price. */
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
