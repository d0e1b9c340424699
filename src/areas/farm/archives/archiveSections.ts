import { arrayOrEmpty } from '@/common/coerce'
import { timeP } from '@/common/time'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { CattleArchive, HoldingPeriod } from '@/records/cattle'
import { getBasicAnimalRows, getTradePartyRows, getTreatmentRows, type AnimalSection } from '../animalSection'

/** Returns the rows that identify an animal, followed by its registration date. */
export const getAnimalOverviewRows = (archive: CattleArchive): KeyValueRow[] => [
  ...getBasicAnimalRows(archive),
  ['建档时间', timeP(archive.create_time)],
]

/** Returns rows about an animal's latest treatment at one farm, or a single row if it was always healthy there. */
function getHealthRows(holdingPeriod: HoldingPeriod): KeyValueRow[] {
  const hasBeenTreated = arrayOrEmpty(holdingPeriod.health).length > 0
  if (!hasBeenTreated) return [['健康信息', '健康']]
  const [timeRow, vetNameRow, ...otherRows] = getTreatmentRows(holdingPeriod)
  return [vetNameRow!, ['兽医电话', holdingPeriod.shouyi_phone], timeRow!, ...otherRows]
}

const getHoldingPeriodRows = (holdingPeriod: HoldingPeriod, index: number): KeyValueRow[] => [
  [`养殖户（${index + 1}）`, ' '],
  ...getTradePartyRows(holdingPeriod.merInfo),
  ['入栏时间', holdingPeriod.rulan_time],
  ['入栏重量', holdingPeriod.rulan_weight],
  ['出栏时间', holdingPeriod.chulan_time],
  ['出栏重量', holdingPeriod.chulan_weight],
  ...getHealthRows(holdingPeriod),
]

/** Creates the section about all farms that have kept an animal, with its arrival, departure and health there. */
export const createFarmHistorySection = ({ history }: CattleArchive): AnimalSection => ({
  title: '养殖户信息',
  emptyText: '暂无数据',
  entries: arrayOrEmpty(history).map(getHoldingPeriodRows),
})
