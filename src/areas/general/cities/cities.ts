import { areaList } from '@vant/area-data'
import { comparePinyin, getPinyinInitial } from './pinyin'

export interface City {
  cityName: string
  cityCode: string
}

const { province_list, city_list, county_list } = areaList as Record<string, Record<string, string>>

/** Returns the regions that match a filter as cities. `regions` contains region names, keyed by region code. */
const getCitiesFromRegions = (
  regions: Record<string, string> = {},
  matchesFilter: (code: string, name: string) => boolean,
): City[] =>
  Object.entries(regions)
    .filter(([code, name]) => matchesFilter(code, name))
    .map(([cityCode, cityName]) => ({ cityCode, cityName }))

const isHongKongOrMacau = (code: string) => code.startsWith('8')
/** Whether an entry of the city list isn't a city, but a group of counties. */
const isCountyGroup = (name: string) => /直辖|^县$/.test(name)

/** All cities of the country. */
export const cities = [
  ...getCitiesFromRegions(city_list, (code, name) => !isHongKongOrMacau(code) && !isCountyGroup(name)),
  // In these four provinces, some cities are listed as counties.
  ...getCitiesFromRegions(county_list, (code) => /^(41|42|46|65)90/.test(code)),
  // Hong Kong and Macau are listed as provinces.
  ...getCitiesFromRegions(province_list, isHongKongOrMacau),
]

const letters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ#']

/** Groups rows by the first letter of their names in pinyin, and sorts each group. Leaves out letters without rows. */
export function groupByPinyinInitial<Row>(rows: Row[], getName: (row: Row) => string) {
  const rowsByLetter = new Map<string, Row[]>()
  for (const row of rows) {
    const letter = getPinyinInitial(getName(row))
    rowsByLetter.set(letter, [...(rowsByLetter.get(letter) ?? []), row])
  }
  const compareRows = (a: Row, b: Row) => comparePinyin(getName(a), getName(b))
  return letters
    .filter((letter) => rowsByLetter.has(letter))
    .map((letter) => ({ letter, rows: rowsByLetter.get(letter)!.sort(compareRows) }))
}
