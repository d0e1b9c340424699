import type { Numeric } from '@/common/numeric'
import type { OrderKind } from '@/records/orderKind'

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

  interface PaymentParams {
    homestay: {
      order_type: typeof OrderKind.homestay
      merchant_id: Numeric
      /** Price of the whole stay in yuan. */
      money: Numeric
      garden_type_name: string
      /** First and last day, joined with 至: "2027-01-04至2027-01-06". */
      garden_arrive_time: string
      /** Day on which the guest arrives. */
      garden_expect_time: string
      garden_people_num: Numeric
      garden_name: string
      garden_phone: string
      garden_remarks: string
    }
  }
}
