import { arrayOrEmpty } from '@/common/coerce'
import type { CattleRecord } from '@/records/cattle'
import { toTextOrFallback, createTreatmentSection } from '../animalSection'
import { createPhoneRow } from '../createPhoneRow'

/**
 * Creates a section with an animal's treatments and the vet's contact details. The contact details are always those of
 * the farm's current vet, even if another vet treated the animal.
 */
export const createTreatmentSectionWithVet = ({ health, shouyi_name, shouyi_phone }: CattleRecord) =>
  createTreatmentSection(
    '健康状况',
    arrayOrEmpty(health).map((treatment) => [
      ['兽医名称', shouyi_name],
      createPhoneRow('兽医电话', shouyi_phone),
      ['治疗时间', toTextOrFallback(treatment.create_at, '(无)')],
      ['症状', toTextOrFallback(treatment.zhengzhuang, '(无)')],
      ['兽药', toTextOrFallback(treatment.chufang, '(无)')],
      ['结果', toTextOrFallback(treatment.result_descc, '(无)')],
      ['备注', toTextOrFallback(treatment.descc, '(无)')],
    ]),
  )
