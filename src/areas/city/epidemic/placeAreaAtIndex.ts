import { arrayOrEmpty } from '@/common/coerce'
import type { EpidemicAreaRecord } from './replies'

/**
 * Swaps an area with the one at `targetIndex`, so that users find their own region near the top of a table. Keeps the
 * order if there is no area with this name or at this index.
 */
export function placeAreaAtIndex(
  areas: readonly EpidemicAreaRecord[] | undefined,
  areaName: string,
  targetIndex: number,
) {
  const rows = arrayOrEmpty(areas)
  const area = rows.find(({ name }) => name === areaName)
  const displacedArea = rows[targetIndex]
  if (!area || !displacedArea) return rows
  const currentIndex = rows.indexOf(area)
  return rows.with(targetIndex, area).with(currentIndex, displacedArea)
}
