import { areaList } from '@vant/area-data'
import { compareByPinyin, getPinyinInitial } from './pinyin'

export interface City {
  cityName: string
  cityCode: string
}

const { province_list, city_list, county_list } = areaList as Record<string, Record<string, string>>

type RegionFilter = (code: string, name: string) => boolean
/** Returns those regions that are cities according to `isCity`. `regions` contains names, keyed by region code. */
function getCitiesFromRegions(regions: Record<string, string> = {}, isCity: RegionFilter): City[] {
  const cityEntries = Object.entries(regions).filter(([code, name]) => isCity(code, name))
  return cityEntries.map(([cityCode, cityName]) => ({ cityCode, cityName }))
}

/** Whether a region code belongs to Hong Kong (81…) or Macau (82…). */
const isHongKongOrMacau = (code: string) => code.startsWith('8')
/** Whether a region in `city_list` isn't a city but a group of counties (县) or directly governed places (直辖). */
const isCountyGroup = (name: string) => /直辖|^县$/.test(name)

/** All cities in China. */
export const cities = [
  ...getCitiesFromRegions(city_list, (code, name) => !isHongKongOrMacau(code) && !isCountyGroup(name)),
  // In four provinces, `county_list` also contains cities. Their codes have "90" after the two digits of the province.
  ...getCitiesFromRegions(county_list, (code) => /^(41|42|46|65)90/.test(code)),
  // `province_list` contains Hong Kong and Macau.
  ...getCitiesFromRegions(province_list, isHongKongOrMacau),
]

const letters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ#']

/** Groups rows by the pinyin initial of their names, and sorts the rows in each group. Leaves out empty groups. */
export function groupByPinyinInitial<Row>(rows: Row[], getName: (row: Row) => string) {
  const rowsByLetter = new Map<string, Row[]>()
  for (const row of rows) {
    const letter = getPinyinInitial(getName(row))
    rowsByLetter.set(letter, [...(rowsByLetter.get(letter) ?? []), row])
  }
  const compareRows = (a: Row, b: Row) => compareByPinyin(getName(a), getName(b))
  return letters
    .filter((letter) => rowsByLetter.has(letter))
    .map((letter) => ({ letter, rows: rowsByLetter.get(letter)!.sort(compareRows) }))
}
