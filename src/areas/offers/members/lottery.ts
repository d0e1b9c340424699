import { parseJson, arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'

/** Value of `ids` for the cell that wins nothing. */
export const noPrizeCellId = 1

/** A cell of the lottery wheel. */
export interface LotteryCell {
  ids?: Numeric
  /** Name of the prize. */
  prize?: string
}

/** The lottery of a merchant, in which members draw for prizes. */
export interface MerchantLottery {
  /** Price of a draw in points. */
  integral?: Numeric
  /** Maximum number of draws per day. */
  number?: Numeric
  /** JSON text of the wheel's cells, clockwise from the top. */
  prizes?: string
}

/** A prize that a member has won. */
export interface MemberPrize {
  id?: Numeric
  create_time?: string
  /** Name of the prize. */
  prize?: string
  /** 1: the member has collected the prize, 2: not collected yet. */
  status?: Numeric
  /** Avatar of the member. Only merchants receive this field. */
  image?: string
  /** Name of the member. Only merchants receive this field. */
  member_name?: string
}

/** Returns the cells of the lottery wheel, or an empty array if the merchant has no lottery. */
export const parseLotteryCells = (lottery?: MerchantLottery | null) =>
  arrayOrEmpty<LotteryCell>(parseJson(lottery?.prizes))

/**
 * Returns the rotation, in degrees, that moves a cell of the lottery wheel to the pointer at the top. The result is
 * always larger than `currentRotation`, because the wheel only turns clockwise.
 */
export function getWheelRotation(cellIndex: number, cellCount: number, currentRotation: number) {
  const nextFullTurn = currentRotation + 360 - (currentRotation % 360)
  const additionalTurns = 4 * 360
  const cellAngle = (cellIndex * 360) / cellCount
  // Stop one degree past the middle of the cell.
  return nextFullTurn + additionalTurns - cellAngle + 1
}
