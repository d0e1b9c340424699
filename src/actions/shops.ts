import type { MerchantListRow } from '@/records/merchant'
import { push } from '@/runtime'

/** Splits a field that contains several values. Returns an empty array if the field is missing or empty. */
const splitAndTrim = (field: unknown, separator: string) =>
  String(field ?? '')
    .split(separator)
    .map((value) => value.trim())
    .filter(Boolean)

export const getShopTags = ({ merchant_label }: MerchantListRow) => splitAndTrim(merchant_label, '/')
export const splitCommaSeparatedImages = (paths?: string | null) => splitAndTrim(paths, ',')

export const openShop = ({ id }: MerchantListRow) => push('pages/merchant/shop/shop', { id })
