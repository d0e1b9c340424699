import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { CattleRecord, HealthEntry, TradeParty } from '@/records/cattle'

/** A section of the page about an animal. */
export interface AnimalSection {
  title: string
  /** The entries of the section, for example one for each treatment. Each entry is a list of rows. */
  entries: readonly (readonly KeyValueRow[])[]
  /** Text to show if the section has no entries. */
  emptyText?: string
  /** Path of the section's picture. Set it to `null` while the path is loading, to reserve space for the picture. */
  picture?: string | null
  /** Show a wide picture below the rows, instead of a small one beside the first rows. */
  hasWidePicture?: boolean
  /** Label of the row to show in bold. If it is set, all entries share one card. */
  boldLabel?: string
}

/** Converts a value to text. If the value is missing or empty, returns the fallback, which means "none" by default. */
export const toTextOrFallback = (value: unknown, fallback = '无') => toText(value) || fallback

export const getBasicAnimalRows = (animal: CattleRecord): KeyValueRow[] => [
  ['编号', toTextOrFallback(animal.niu_bianhao)],
  ['芯片', toTextOrFallback(animal.xinpian_num)],
  ['品种', toTextOrFallback(animal.niu_cate)],
  ['性别', toTextOrFallback(animal.niu_color)],
]

export const getTradePartyRows = (party?: TradeParty | null): KeyValueRow[] => [
  ['养殖户名称', party?.merchant_name],
  ['养殖户电话', party?.merchant_phone],
  ['养殖户地址', party?.merchant_address],
]

export const getTreatmentRows = (treatment: HealthEntry): KeyValueRow[] => [
  ['治疗时间', treatment.create_at],
  ['兽医姓名', treatment.shouyi],
  ['症状', treatment.zhengzhuang],
  ['用药', treatment.chufang],
  ['辅助', toTextOrFallback(treatment.result_descc)],
  ['备注', toTextOrFallback(treatment.descc)],
]

/** Creates the section that lists an animal's treatments. Without treatments, it says that the animal is healthy. */
export const createTreatmentSection = (title: string, treatments: AnimalSection['entries']): AnimalSection => ({
  title,
  emptyText: '健康',
  boldLabel: '症状',
  entries: treatments,
})

/** Returns the price of an animal in yuan. A missing weight or price per jin (500 g) counts as 0. */
export function calculateTradeAmount(weightInJin: Numeric | undefined, pricePerJin: Numeric | undefined) {
  const amount = Number(weightInJin || 0) * Number(pricePerJin || 0)
  // Remove floating-point errors: 627 * 14.1 is 8840.699999999999 in JavaScript.
  return Number(amount.toPrecision(15))
}
