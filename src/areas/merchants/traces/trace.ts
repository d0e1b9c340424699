/** Where a product comes from, as `suyuan` tells it. */
export interface ProductTrace {
  product?: {
    img?: string
    name?: string
    content?: string
    collect_time?: string
    variety?: string
    type_id?: number
    latitude?: string | number
    longitude?: string | number
    address?: string
    merchant_id?: number
  } | null
  /** The product's type. */
  typeOne?: { name?: string } | null
  /** The grades of that type. */
  typeTwo?: { id?: number; img?: string; name?: string; level?: string | number; detail?: string }[] | null
  authoritative?: TestReport[] | null
  planting?: GrowingStep[] | null
  intoA?: { business_license_img?: string; customer_phone?: string | number } | null
  merchant?: {
    merchant_img?: string
    merchant_name?: string
    merchant_imgs?: string
    merchant_introduce?: string
    merchant_sketch?: string
  } | null
}

export interface TestReport {
  /** Joined with ",". */
  imgs?: string
  title?: string
  institutions?: string
  number?: string | number
  /** Unix seconds. */
  issues_time?: string | number
}

export interface GrowingStep {
  title?: string
  /** Who did it. */
  operation?: string
  content?: string
  img?: string
  /** Unix seconds, where the server knows the day. */
  create_time?: string | number
}

/** What the chip of a door remembers of its order. */
export interface ChipRecord {
  normList?: { good_name?: string; out_time?: string; in_time?: string }[] | null
  order_number?: string
  address_data?: { nickname?: string; phone?: string; address?: string } | null
  merchantInfo?: { merchant_name?: string; merchant_address?: string } | null
  merchant_addressb?: string
  order_pay_way?: string
}
