import { parseJson, arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'

export interface LotteryCell {
  /** 1 wins nothing. */
  ids?: Numeric
  prize?: string
}

export interface MerchantLottery {
  /** Points for a draw, and how many draws a day. */
  integral?: Numeric
  number?: Numeric
  /** The cells as JSON, clockwise from the top. */
  prizes?: string
}

export interface MemberPrize {
  id?: Numeric
  create_time?: string
  prize?: string
  /** To the member 1 is collected; to the merchant 2 is still to be handed out. */
  status?: Numeric
  /** Who won it. */
  image?: string
  member_name?: string
}

export const cellsOf = (lottery?: MerchantLottery | null) => arrayOrEmpty<LotteryCell>(parseJson(lottery?.prizes))

/** How far the wheel has turned, in degrees, once a cell has come to rest under the pointer. */
export function turnTo(cell: number, cells: number, turned: number) {
  const whole = turned + 360 - (turned % 360)
  return whole + 4 * 360 - (cell * 360) / cells + 1
}
