import { parseJson, arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'

/** Id of the cell on the lottery wheel that wins nothing. */
export const noPrizeCellId = 1

/** A cell of the lottery wheel. */
export interface LotteryCell {
  /** Id of the cell. */
  ids?: Numeric
  /** Name of the prize. */
  prize?: string
}

/** A shop's lottery, in which members draw prizes. */
export interface MerchantLottery {
  /** Points that a draw costs. */
  integral?: Numeric
  /** Maximum number of draws per day. */
  number?: Numeric
  /** The wheel's cells as a JSON array, clockwise from the top. */
  prizes?: string
}

export const PrizeStatus = { collected: 1, notCollected: 2 } as const

/** A prize that a member has won. */
export interface MemberPrize {
  id?: Numeric
  create_time?: string
  /** Name of the prize. */
  prize?: string
  /** One of `PrizeStatus`. */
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
 * Returns the rotation, in degrees, at which the lottery wheel stops with the given cell at the pointer. The wheel only
 * turns clockwise, so its rotation grows with each draw.
 */
export function getWheelRotation(cellIndex: number, cellCount: number, currentRotation: number) {
  const nextFullTurn = currentRotation + 360 - (currentRotation % 360)
  const additionalTurns = 4 * 360
  const angleFromFirstCell = (cellIndex * 360) / cellCount
  const degreesPastCellCentre = 1
  return nextFullTurn + additionalTurns - angleFromFirstCell + degreesPastCellCentre
}
