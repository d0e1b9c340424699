import { areaList } from '@vant/area-data'
import { byReading, firstLetter } from './firstLetter'

export interface City {
  cityName: string
  cityCode: string
}

const { province_list, city_list, county_list } = areaList as Record<string, Record<string, string>>

const pick = (list: Record<string, string> = {}, wanted: (code: string, name: string) => boolean): City[] =>
  Object.entries(list)
    .filter(([code, name]) => wanted(code, name))
    .map(([cityCode, cityName]) => ({ cityCode, cityName }))

/** Every city of the country. */
export const cities = [
  ...pick(city_list, (code, name) => !/^8/.test(code) && !/直辖|^县$/.test(name)),
  // Towns that belong to no city, and the two regions that are one.
  ...pick(county_list, (code) => /^(41|42|46|65)90/.test(code)),
  ...pick(province_list, (code) => /^8/.test(code)),
]

const letters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ#']

/** Records by the first letter of their names, in the order of their reading; letters without any are left out. */
export function byLetter<Row>(rows: Row[], nameOf: (row: Row) => string) {
  const groups = new Map<string, Row[]>()
  for (const row of rows) {
    const letter = firstLetter(nameOf(row))
    groups.set(letter, [...(groups.get(letter) ?? []), row])
  }
  return letters
    .filter((letter) => groups.has(letter))
    .map((letter) => ({ letter, rows: groups.get(letter)!.sort((a, b) => byReading(nameOf(a), nameOf(b))) }))
}
