import type { FeedingEntry } from '../../src/records/cattle.ts'
import { formatTime } from '../../src/common/time.ts'
import { nowInSeconds, table, formatHoursAgo } from '../tables.ts'
import { animals, farmId } from './farm.ts'

export interface Feeding extends FeedingEntry {
  id: number
  farm: number
}

/** How many animals stood in the pen of a farm then; Unix seconds. */
export const pennedAt = (farm: number, time = nowInSeconds()) =>
  animals.filter(
    (one) =>
      one.farm === farm &&
      one.up_time &&
      Number(one.up_time) <= time &&
      !(one.toInfo?.create_at && one.toInfo.create_at <= formatTime(time)),
  ).length

/** Twice on most days, at noon too on some; now and then nobody wrote it down. */
const clocks = (day: number) => (day % 13 === 6 ? [] : day % 4 === 1 ? ['05:32', '12:15', '17:48'] : ['05:40', '17:35'])

/** Oldest first. */
export const feedings = table('feedings', () =>
  Array.from({ length: 80 }, (_, index) => 79 - index)
    .flatMap((day) => clocks(day).map((clock) => `${formatHoursAgo(24 * day).slice(0, 10)} ${clock}`))
    .filter((time) => time <= formatHoursAgo(0))
    .map((create_at, index): Feeding => {
      const niu_num = pennedAt(farmId, new Date(create_at.replace(' ', 'T')).getTime() / 1000)
      return {
        id: index + 1,
        farm: farmId,
        create_at,
        caozuoyuan: index % 3 ? '田有根' : '吴春生',
        niu_num,
        siliao: String(niu_num * 4 + (index % 5)),
        gancao: String(niu_num * 6),
        qingzhu: index % 4 ? String(niu_num * 9) : '',
        descc: index % 9 === 2 ? '下雨，都在棚里喂' : '',
        address: '重庆市青禾县桑溪镇南坡6组',
      }
    }),
)

/** The feedings of a farm, newest first, as the app gets them. */
export const getFeedings = (id: number): FeedingEntry[] =>
  feedings
    .filter(({ farm }) => farm === id)
    .toReversed()
    .map(({ farm, ...entry }) => entry)
