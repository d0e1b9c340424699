import { unitsOf, type ConfirmGoodsLine } from '@/areas/merchants/shops/goods'

const each = 2

/** What a shop takes for boxes, in yuan. Its own figure only says that it takes nothing, and only as "0.00". */
export const packagingFee = (takefood_bz: string | undefined, lines: ConfirmGoodsLine[]) =>
  takefood_bz === '0.00' ? 0 : each * unitsOf(lines)
