import { arrayOrEmpty } from '@/common/coerce'
import type { EpidemicAreaRecord } from './replies'

/**
 * Swaps the named area with the one at the given index. This way, users see their own region among the first rows of a
 * table. The order stays the same if there is no such area or index.
 */
export function swapAreaToIndex(
  areas: readonly EpidemicAreaRecord[] | undefined,
  areaName: string,
  targetIndex: number,
) {
  const rows = arrayOrEmpty(areas)
  const area = rows.find(({ name }) => name === areaName)
  const displacedArea = rows[targetIndex]
  if (!area || !displacedArea) return rows
  return rows.with(rows.indexOf(area), displacedArea).with(targetIndex, area)
}
