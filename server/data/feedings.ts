import { formatTime } from '../../src/common/time.ts'
import type { FeedingEntry } from '../../src/records/cattle.ts'
import { nowInSeconds, table, formatHoursAgo } from '../tables.ts'
import { animals, sampleFarmId } from './farm.ts'

interface Feeding extends FeedingEntry {
  id: number
  /** Farm ID. */
  farm: number
}

/** Counts the animals in a farm's pens, either now or at an earlier Unix time. */
export function countPennedAnimals(farmId: number, time = nowInSeconds()) {
  const formattedTime = formatTime(time)
  const pennedAnimals = animals.filter(({ farm, up_time: arrivalTime, toInfo: sale }) => {
    const hasArrived = arrivalTime && Number(arrivalTime) <= time
    // The time of a sale is a string such as "2026-03-05 07:10:00", so compare it with a string.
    const hasLeft = sale?.create_at && sale.create_at <= formattedTime
    return farm === farmId && hasArrived && !hasLeft
  })
  return pennedAnimals.length
}

/** Returns a day's feeding times. To look realistic, some days have an extra feeding and others have none. */
function createSampleFeedingTimes(daysAgo: number) {
  const isUnrecordedDay = daysAgo % 13 === 6
  if (isUnrecordedDay) return []
  const hasNoonFeeding = daysAgo % 4 === 1
  return hasNoonFeeding ? ['05:32', '12:15', '17:48'] : ['05:40', '17:35']
}

function createSampleFeeding(time: string, index: number): Feeding {
  const timeInSeconds = new Date(time.replace(' ', 'T')).getTime() / 1000
  const animalCount = countPennedAnimals(sampleFarmId, timeInSeconds)
  const hasSilage = index % 4 > 0
  return {
    id: index + 1,
    farm: sampleFarmId,
    create_at: time,
    caozuoyuan: index % 3 ? '田有根' : '吴春生',
    niu_num: animalCount,
    siliao: String(animalCount * 4 + (index % 5)),
    gancao: String(animalCount * 6),
    qingzhu: hasSilage ? String(animalCount * 9) : '',
    descc: index % 9 === 2 ? '下雨，都在棚里喂' : '',
    address: '重庆市青禾县桑溪镇南坡6组',
  }
}

/** Feedings on all farms, oldest first. The sample data covers the last 80 days. */
export const feedings = table('feedings', () => {
  const times: string[] = []
  for (let daysAgo = 79; daysAgo >= 0; daysAgo--) {
    const day = formatHoursAgo(24 * daysAgo).slice(0, 10)
    times.push(...createSampleFeedingTimes(daysAgo).map((timeOfDay) => `${day} ${timeOfDay}`))
  }
  const now = formatHoursAgo(0)
  return times.filter((time) => time <= now).map(createSampleFeeding)
})

/** Returns a farm's feedings, newest first. */
export function getFeedings(farmId: number): FeedingEntry[] {
  const feedingsNewestFirst = feedings.filter(({ farm }) => farm === farmId).toReversed()
  return feedingsNewestFirst.map(({ farm, ...feeding }) => feeding)
}
