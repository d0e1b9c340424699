import type { MerchantListRow } from '@/records/merchant'
import { push } from '@/runtime'

/** Lists that merchants keep in one text field: tags between "/", pictures between ",". */
const parts = (text: unknown, sign: string) =>
  String(text ?? '')
    .split(sign)
    .map((part) => part.trim())
    .filter(Boolean)

export const getShopTags = ({ merchant_label }: MerchantListRow) => parts(merchant_label, '/')
export const splitCommaImages = (paths?: string | null) => parts(paths, ',')

export const openShop = ({ id }: MerchantListRow) => push('pages/merchant/shop/shop', { id })
