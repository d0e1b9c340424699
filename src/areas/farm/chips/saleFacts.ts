/*
 * Turns a sale into what is shown of it: its animals with a price in cents, and the receiver as
 * rows of label and value. The weight shown and the weight multiplied go through the same
 * clean-up, so the two can't differ.
 */
import { arrayOrEmpty, toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { ChipSale } from './sale'

/**
 * Cuts off the unit: "612斤" gives "612", and at 30 yuan `worth` returns 612 * 30 * 100 = 1836000.
 * Empty text counts as "0"; other words become NaN in `worth`, which its `|| 0` turns into 0.
 */
const figureOf = (weight: unknown) => toText(weight).replace('斤', '').trim() || '0'

/** What an animal comes to, in cents. */
export const worth = (weight: Numeric | undefined, price: Numeric | undefined) =>
  Math.round(Number(figureOf(weight)) * Number(price || 0) * 100) || 0

/** The animals of a sale, as both sides see them. */
export const animalsOf = ({ order_data, good_data }: ChipSale) =>
  arrayOrEmpty(order_data ?? good_data).map(({ niu_cate, good_name, niu_color, niu_weight, weight, unit_price }) => ({
    breed: niu_cate ?? good_name,
    sex: niu_color,
    weight: `${figureOf(niu_weight ?? weight)}斤`,
    price: unit_price || 0,
    cents: worth(niu_weight ?? weight, unit_price),
  }))

export const receiverFacts = ({ address_data }: ChipSale): KeyValueRow[] => [
  ['收货人', address_data?.nickname],
  ['收货电话', address_data?.phone],
  ['收货地址', address_data?.detailed_address],
]
