import { arrayOrEmpty } from '@/common/coerce'
import type { CattleRecord } from '@/records/cattle'
import { told, treated } from '../animalFile'

/** The treatments as the farm sees them: each with its own vet, whoever that was at the time. */
export const treatments = ({ health, shouyi_name, shouyi_phone }: CattleRecord) =>
  treated(
    '健康状况',
    arrayOrEmpty(health).map((entry) => [
      ['兽医名称', shouyi_name],
      ['兽医电话', shouyi_phone],
      ['治疗时间', told(entry.create_at, '(无)')],
      ['症状', told(entry.zhengzhuang, '(无)')],
      ['兽药', told(entry.chufang, '(无)')],
      ['结果', told(entry.result_descc, '(无)')],
      ['备注', told(entry.descc, '(无)')],
    ]),
  )
