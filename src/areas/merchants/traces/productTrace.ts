/** A product with its origin, from `api.merchant.suyuan` (溯源: proof of origin). */
export interface ProductTrace {
  product?: {
    img?: string
    name?: string
    content?: string
    /** When the product was harvested or collected. */
    collect_time?: string
    variety?: string
    /** ID of the product's quality grade. `typeTwo` contains all grades. */
    type_id?: number
    latitude?: string | number
    longitude?: string | number
    address?: string
    merchant_id?: number
  } | null
  /** The product's type, such as rice. */
  typeOne?: { name?: string } | null
  /** All quality grades for this type of product. */
  typeTwo?: { id?: number; img?: string; name?: string; level?: string | number; detail?: string }[] | null
  authoritative?: TestReport[] | null
  planting?: CultivationStep[] | null
  /** Business licence and phone number from the producer's application to become a merchant. */
  intoA?: { business_license_img?: string; customer_phone?: string | number } | null
  merchant?: {
    merchant_img?: string
    merchant_name?: string
    merchant_imgs?: string
    merchant_introduce?: string
    merchant_sketch?: string
  } | null
}

/** A laboratory report about a product. */
export interface TestReport {
  /** Paths of the report's photos, separated by commas. */
  imgs?: string
  title?: string
  /** Name of the laboratory. */
  institutions?: string
  number?: string | number
  /** Date of issue as a Unix timestamp in seconds. */
  issues_time?: string | number
}

/** One step in growing a crop, such as sowing or harvesting. */
export interface CultivationStep {
  title?: string
  /** Name of the person who did the work. */
  operation?: string
  content?: string
  img?: string
  /** Unix timestamp in seconds. Missing if the server doesn't know the date. */
  create_time?: string | number
}

/** The order that a door belongs to. The chip inside the door contains the order number. */
export interface DoorChipRecord {
  normList?: { good_name?: string; out_time?: string; in_time?: string }[] | null
  order_number?: string
  address_data?: { nickname?: string; phone?: string; address?: string } | null
  merchantInfo?: { merchant_name?: string; merchant_address?: string } | null
  merchant_addressb?: string
  order_pay_way?: string
}
