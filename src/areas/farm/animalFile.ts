import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { CattleRecord, HealthEntry, TradeParty } from '@/records/cattle'

/** A part of an animal's file. */
export interface FileBlock {
  title: string
  /** What is known, each list in a box of its own, such as one for each treatment. */
  boxes: readonly (readonly KeyValueRow[])[]
  /** Stands there when there is no box. */
  none?: string
  /** The animal beside the first facts, or a wide picture below them; `null` keeps its place until it is known. */
  picture?: string | null
  wide?: boolean
  /** What counts in each of several entries, which then stand below each other in one card. */
  bold?: string
}

/** What the farm hasn't told. */
export const told = (value: unknown, otherwise = '无') => toText(value) || otherwise

export const namesOf = (animal: CattleRecord): KeyValueRow[] => [
  ['编号', told(animal.niu_bianhao)],
  ['芯片', told(animal.xinpian_num)],
  ['品种', told(animal.niu_cate)],
  ['性别', told(animal.niu_color)],
]

export const partyFacts = (party?: TradeParty | null): KeyValueRow[] => [
  ['养殖户名称', party?.merchant_name],
  ['养殖户电话', party?.merchant_phone],
  ['养殖户地址', party?.merchant_address],
]

export const treatmentFacts = (entry: HealthEntry): KeyValueRow[] => [
  ['治疗时间', entry.create_at],
  ['兽医姓名', entry.shouyi],
  ['症状', entry.zhengzhuang],
  ['用药', entry.chufang],
  ['辅助', told(entry.result_descc)],
  ['备注', told(entry.descc)],
]

/** What a vet has done about an animal, each time with its facts. */
export const treated = (title: string, boxes: FileBlock['boxes']): FileBlock => ({
  title,
  none: '健康',
  bold: '症状',
  boxes,
})

/** What an animal cost, with all decimals that it has and none that come from reckoning in halves. */
export const tradeSum = (weight: Numeric | undefined, price: Numeric | undefined) =>
  Number((Number(weight || 0) * Number(price || 0)).toPrecision(15))
