import type { Numeric } from '@/common/numeric'
import type { TradeParty } from '@/records/cattle'

/** An animal in a chip sale. `order_data` and `good_data` use different fields for the breed and the weight. */
interface SoldAnimalRecord {
  /** Breed, in `order_data`. */
  niu_cate?: string
  /** Breed, in `good_data`. */
  good_name?: string
  /** Sex, despite the field's name. */
  niu_color?: string
  /** Weight in 斤 (500 g), in `order_data`. */
  niu_weight?: Numeric
  /** Weight in 斤 (500 g), in `good_data`. It can include the unit: "612斤". */
  weight?: Numeric
  /** Price in yuan per 斤 (500 g). */
  unit_price?: Numeric
}

/** A farm's sale of one or more cattle, which are identified by their chip numbers. */
export interface ChipSale {
  id?: number
  order_number?: string
  /** One of the values of `ChipSaleStatus`. */
  status?: Numeric
  /** Total deposit in yuan. The buyer pays the price of the animals outside the app, as agreed in the contract. */
  order_price?: Numeric
  /** The animals. Only set in replies for the payment page. */
  order_data?: SoldAnimalRecord[] | null
  /** The animals. Only set in replies for the pages where the buyer signs for the delivery. */
  good_data?: SoldAnimalRecord[] | null
  /** The buyer, who receives the animals. */
  address_data?: { nickname?: string; phone?: Numeric; detailed_address?: string } | null
  /** The farm that sells the animals. */
  merchant_info?: (TradeParty & { merchant_img?: string; merchant_sketch?: string }) | null
  /** Address where the animals are picked up. */
  merchant_addressb?: string
}

export const ChipSaleStatus = {
  unpaid: 1,
  paid: 2,
  /** The buyer has signed for the delivery. */
  signed: 6,
  cancelled: 9,
} as const

/** Values of `xinpianStatus`, which tells whether the buyer of an animal has signed for its delivery. */
export const DeliveryStatus = { awaitingSignature: 0, signed: 1, neverSold: 2 } as const

/** Deposit for each animal, in yuan. */
export const depositPerAnimal = '100'

/** An animal in a farm's sales cart. The farm can sell several animals from the cart together. */
export interface ChipCartLine {
  id?: number
  xinpian_num?: string
  /** Breed. */
  niu_cate?: string
  /** Sex, despite the field's name. */
  niu_color?: string
  /** Weight in 斤 (500 g). */
  weight?: Numeric
  /** Price in yuan per 斤 (500 g). */
  unit_price?: Numeric
  /** Deposit, in yuan. */
  dingjin?: Numeric
}
