import { arrayOrEmpty } from '@/common/coerce'
import type { EpidemicAreaRecord } from './replies'

/** Brings the place that readers look for to the front, in exchange for the one that stood there. */
export function placed(areas: readonly EpidemicAreaRecord[] | undefined, name: string, place: number) {
  const rows = arrayOrEmpty(areas)
  const at = rows.findIndex((row) => row.name === name)
  const [wanted, other] = [rows[at], rows[place]]
  return wanted && other ? rows.with(at, other).with(place, wanted) : rows
}
