import { arrayOrEmpty } from '@/common/coerce'
import { timeP } from '@/common/time'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { CattleArchive, HoldingPeriod } from '@/records/cattle'
import { namesOf, partyFacts, treatmentFacts, type FileBlock } from '../animalFile'

/** Who the animal is, and since when it has a record. */
export const basics = (archive: CattleArchive): KeyValueRow[] => [
  ...namesOf(archive),
  ['建档时间', timeP(archive.create_time)],
]

/** The animal's health at one farm, with its vet if it needed one there. */
export function healthFacts(holder: HoldingPeriod): KeyValueRow[] {
  if (!arrayOrEmpty(holder.health).length) return [['健康信息', '健康']]
  const [time, name, ...rest] = treatmentFacts(holder)
  return [name!, ['兽医电话', holder.shouyi_phone], time!, ...rest]
}

/** Every farm that held the animal, from its arrival to its departure. */
export const holders = ({ history }: CattleArchive): FileBlock => ({
  title: '养殖户信息',
  none: '暂无数据',
  boxes: arrayOrEmpty(history).map((holder, index) => [
    [`养殖户（${index + 1}）`, ' '],
    ...partyFacts(holder.merInfo),
    ['入栏时间', holder.rulan_time],
    ['入栏重量', holder.rulan_weight],
    ['出栏时间', holder.chulan_time],
    ['出栏重量', holder.chulan_weight],
    ...healthFacts(holder),
  ]),
})
