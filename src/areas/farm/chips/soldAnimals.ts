import { arrayOrEmpty, toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { ChipSale } from './chipSale'

/** Removes the unit from a weight: "612斤" becomes "612". Returns "0" if there is no weight. */
const removeWeightUnit = (weight: unknown) => toText(weight).replace('斤', '').trim() || '0'

/** Returns the price of an animal in cents, or 0 if its weight or its price per 斤 is missing or invalid. */
export function getAnimalPriceInCents(weight: Numeric | undefined, unitPrice: Numeric | undefined) {
  const priceInYuan = Number(removeWeightUnit(weight)) * Number(unitPrice || 0)
  const priceInCents = Math.round(priceInYuan * 100)
  // An invalid weight or price results in NaN.
  return priceInCents || 0
}

/** Returns the animals of a sale for display. The server sends them in either `order_data` or `good_data`. */
export const getSoldAnimals = ({ order_data, good_data }: ChipSale) =>
  arrayOrEmpty(order_data ?? good_data).map((animal) => {
    const weight = animal.niu_weight ?? animal.weight
    return {
      breed: animal.niu_cate ?? animal.good_name,
      sex: animal.niu_color,
      weight: `${removeWeightUnit(weight)}斤`,
      unitPrice: animal.unit_price || 0,
      priceInCents: getAnimalPriceInCents(weight, animal.unit_price),
    }
  })

/** Returns rows with the buyer's name, phone number and address. */
export const getReceiverRows = ({ address_data: receiver }: ChipSale): KeyValueRow[] => [
  ['收货人', receiver?.nickname],
  ['收货电话', receiver?.phone],
  ['收货地址', receiver?.detailed_address],
]
