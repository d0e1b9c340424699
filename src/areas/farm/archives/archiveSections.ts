import { arrayOrEmpty } from '@/common/coerce'
import { timeP } from '@/common/time'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { CattleArchive, HoldingPeriod } from '@/records/cattle'
import { getBasicAnimalRows, getFarmerContactRows, getTreatmentRows, type AnimalSection } from '../animalSection'

/** Returns rows with an animal's basic data and its registration date. */
export const getAnimalOverviewRows = (archive: CattleArchive): KeyValueRow[] => [
  ...getBasicAnimalRows(archive),
  ['建档时间', timeP(archive.create_time)],
]

/** Returns rows about an animal's latest treatment at one farm. If there was none, a single row says "healthy". */
function getLatestTreatmentRows(holdingPeriod: HoldingPeriod): KeyValueRow[] {
  const hasBeenTreated = arrayOrEmpty(holdingPeriod.health).length > 0
  if (!hasBeenTreated) return [['健康信息', '健康']]
  // `holdingPeriod` also contains the fields of the latest treatment. Show the vet before the time of the treatment.
  const [timeRow, vetNameRow, ...otherRows] = getTreatmentRows(holdingPeriod)
  return [vetNameRow!, ['兽医电话', holdingPeriod.shouyi_phone], timeRow!, ...otherRows]
}

/** Removes the call button of a row. The archive can be saved as a picture, in which nobody can tap a button. */
const removeCallButton = ([label, value]: KeyValueRow): KeyValueRow => [label, value]

/** Returns rows about an animal's stay at one farm: the farm's contact details, arrival, departure and health. */
const getHoldingPeriodRows = (holdingPeriod: HoldingPeriod, index: number): KeyValueRow[] => [
  // This row is a heading. It needs a space as its value, because rows without a value are hidden.
  [`养殖户（${index + 1}）`, ' '],
  ...getFarmerContactRows(holdingPeriod.merInfo).map(removeCallButton),
  ['入栏时间', holdingPeriod.rulan_time],
  ['入栏重量', holdingPeriod.rulan_weight],
  ['出栏时间', holdingPeriod.chulan_time],
  ['出栏重量', holdingPeriod.chulan_weight],
  ...getLatestTreatmentRows(holdingPeriod),
]

/** Creates the section that lists all farms where an animal has lived. */
export const createFarmHistorySection = ({ history }: CattleArchive): AnimalSection => ({
  title: '养殖户信息',
  emptyText: '暂无数据',
  entries: arrayOrEmpty(history).map(getHoldingPeriodRows),
})
