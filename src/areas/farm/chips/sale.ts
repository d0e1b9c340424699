import type { Numeric } from '@/common/numeric'
import type { TradeParty } from '@/records/cattle'

/** An animal in a sale. Its buyer and who signs for it get the same under other names. */
interface SoldAnimal {
  niu_cate?: string
  good_name?: string
  niu_color?: string
  /** In 斤, which may stand behind the figure. */
  niu_weight?: Numeric
  weight?: Numeric
  /** Yuan for each 斤. */
  unit_price?: Numeric
}

/** Animals that a farm has sold by their chips. */
export interface ChipSale {
  id?: number
  order_number?: string
  status?: Numeric
  /** The deposit, in yuan; the animals themselves are paid by contract. */
  order_price?: Numeric
  order_data?: SoldAnimal[] | null
  good_data?: SoldAnimal[] | null
  address_data?: { nickname?: string; phone?: Numeric; detailed_address?: string } | null
  merchant_info?: (TradeParty & { merchant_img?: string; merchant_sketch?: string }) | null
  /** Where the animals are fetched. */
  merchant_addressb?: string
}

export const [unpaid, paid, signed, cancelled] = [1, 2, 6, 9] as const

/** Of one animal, in yuan. */
export const deposit = '100'

/** A farm's animal that waits to be sold together with others. */
export interface CartLine {
  id?: number
  xinpian_num?: string
  niu_cate?: string
  niu_color?: string
  weight?: Numeric
  unit_price?: Numeric
  /** The deposit, in yuan. */
  dingjin?: Numeric
}
