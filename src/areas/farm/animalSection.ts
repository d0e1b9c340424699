import { toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { CattleRecord, HealthEntry, TradeParty } from '@/records/cattle'
import { createPhoneRow } from './createPhoneRow'

/** A section of an animal's details, for example the section about its treatments. */
export interface AnimalSection {
  title: string
  /** The section's entries, for example one per treatment. Each entry is a list of rows with a label and a value. */
  entries: readonly (readonly KeyValueRow[])[]
  /** Text to show if the section has no entries. */
  emptyText?: string
  /** Path of the section's picture. Pass `null` while the path is loading, to reserve space for the picture. */
  picture?: string | null
  /** Show a wide picture below the rows, instead of a small one beside the first rows. */
  hasWidePicture?: boolean
  /** Show the row with this label in bold. This also puts all entries into one card. */
  boldLabel?: string
}

/** Converts a value to text. Returns the fallback if the value is missing or empty. The default "无" means "none". */
export const toTextOrFallback = (value: unknown, fallback = '无') => toText(value) || fallback

export const getBasicAnimalRows = (animal: CattleRecord): KeyValueRow[] => [
  ['编号', toTextOrFallback(animal.niu_bianhao)],
  ['芯片', toTextOrFallback(animal.xinpian_num)],
  ['品种', toTextOrFallback(animal.niu_cate)],
  ['性别', toTextOrFallback(animal.niu_color)],
]

/**
 * Describes an animal by its breed, its sex and the last digits of its chip number, so that the user can find the
 * animal in the herd.
 */
export function describeAnimal({
  xinpian_num: chipNumber,
  niu_cate: breed,
  niu_color: sex,
}: Pick<CattleRecord, 'xinpian_num' | 'niu_cate' | 'niu_color'>) {
  const lastChipDigits = chipNumber ? `芯片尾号${String(chipNumber).slice(-4)}` : ''
  return [lastChipDigits, breed, sex].filter(Boolean).join('，')
}

export const getFarmerContactRows = (party?: TradeParty | null): KeyValueRow[] => [
  ['养殖户名称', party?.merchant_name],
  createPhoneRow('养殖户电话', party?.merchant_phone),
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

/** Creates a section with an animal's treatments. If there are none, the section says that the animal is healthy. */
export const createTreatmentSection = (title: string, treatments: AnimalSection['entries']): AnimalSection => ({
  title,
  emptyText: '健康',
  boldLabel: '症状',
  entries: treatments,
})

/** Calculates the price of an animal in yuan. Returns 0 if the weight or the price per jin (500 g) is missing. */
export function calculateAnimalPrice(weightInJin: Numeric | undefined, pricePerJin: Numeric | undefined) {
  const amount = Number(weightInJin || 0) * Number(pricePerJin || 0)
  // Round off floating-point errors: in JavaScript, 627 * 14.1 is 8840.699999999999.
  return Number(amount.toPrecision(15))
}
