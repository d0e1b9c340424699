import type { VetCase } from '../../../src/areas/farm/vet/vetCase.ts'
import { formatTime } from '../../../src/common/time.ts'
import type { HealthEntry } from '../../../src/records/cattle.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { animals, treatments } from '../../data/farm.ts'
import { findManagedFarmId, getFarmIdsOfVet } from '../../data/farmPeople.ts'
import { findShopById } from '../../data/shops.ts'
import { requireFarm, requireVet } from '../../requireFarm.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'

/** A vet case without the details of the animal and the farm, which are added to each reply. */
interface StoredCase extends VetCase {
  id: number
  animalId: number
}

/** Status fields of a case before and after the vet has entered a treatment. */
const openCaseStatus = { status: 0, result: 0 }
const handledCaseStatus = { status: 1, result: 1 }

const createSampleOpenVetCase = (id: number, animalId: number, daysAgo: number, symptoms: string): StoredCase => ({
  id,
  animalId,
  // Today's case was reported two hours ago.
  create_at: formatHoursAgo(24 * daysAgo + 2),
  zhengzhuang: symptoms,
  chufang: '',
  result_descc: '',
  descc: '',
  ...openCaseStatus,
})

/** Vet cases of all farms, oldest first. */
const cases = table('vetCases', () => [
  ...treatments.map(({ shouyi, ...treatment }, index): StoredCase => ({
    id: 801 + index,
    ...treatment,
    ...handledCaseStatus,
  })),
  createSampleOpenVetCase(821, 130, 4, '拉稀两天，精神差'),
  createSampleOpenVetCase(822, 121, 2, '咳嗽，体温 40.1℃'),
  createSampleOpenVetCase(823, 133, 0, '左肩蹭破，有脓'),
])
/** Adds a handled case for a treatment that the vet has entered without a report from the farm. */
export function addHandledVetCase(animalId: number, treatment: HealthEntry) {
  cases.push({ id: nextId(), animalId, ...treatment, ...handledCaseStatus })
}

const getAnimalOfVetCase = ({ animalId }: StoredCase) => animals.find(({ id }) => id === animalId)!
const isVetCaseOpen = ({ result }: StoredCase) => result === openCaseStatus.result

/** Returns a farm's open cases, which still need treatment by the vet. */
export const getOpenVetCases = (farmId: number) =>
  cases.filter((storedCase) => isVetCaseOpen(storedCase) && getAnimalOfVetCase(storedCase).farm === farmId)

/** Converts a stored case to the app's format, and adds the details of the animal and the farm. */
function toVetCase(storedCase: StoredCase): VetCase {
  const { animalId, ...caseDetails } = storedCase
  const { farm, xinpian_num, niu_cate, niu_color } = getAnimalOfVetCase(storedCase)
  const { merchant_name, merchant_img, merchant_phone, merchant_address } = findShopById(farm)!
  return {
    ...caseDetails,
    xinpian_num,
    niu_cate,
    niu_color,
    merchant_name,
    merchant_img,
    merchant_phone,
    merchant_address,
  }
}
const unknownCaseMessage = '没有找到这头牛'

/** Returns the open (status 0) or handled (status 1) cases of these farms, newest first. */
function getVetCasesByStatus(caseStatus: unknown, ...farmIds: number[]) {
  const matches = cases.filter((storedCase) => {
    const { farm } = getAnimalOfVetCase(storedCase)
    return storedCase.status === Number(caseStatus) && farmIds.includes(farm)
  })
  return matches.toReversed().map(toVetCase)
}
const findVetCase = (caseId: unknown, farmIds: (number | undefined)[]) =>
  cases.find((storedCase) => storedCase.id === Number(caseId) && farmIds.includes(getAnimalOfVetCase(storedCase).farm))

/** API methods for sick animals and their treatment. The `doc…` methods are for vets, the others for farms. */
export const vetArea: Area = {
  cattel: {
    merHealthList: requireFarm(({ status }, farmId) => ok(getVetCasesByStatus(status, farmId))),
    merHealthDetil: requireLogin(({ id }, { me }) => {
      const storedCase = findVetCase(id, [findManagedFarmId(me), ...getFarmIdsOfVet(me)])
      return storedCase ? ok(toVetCase(storedCase)) : refuse(unknownCaseMessage)
    }),
    docHealthList: requireVet(({ page, status }, farmIds) =>
      ok(paginate(getVetCasesByStatus(status, ...farmIds), page)),
    ),
    docHealthDetil: requireVet(({ id }, farmIds) => {
      const storedCase = findVetCase(id, farmIds)
      return storedCase ? ok(toVetCase(storedCase)) : refuse(unknownCaseMessage)
    }),
    docUpInfo: requireVet(({ id, chufang, result_descc }, farmIds, me) => {
      const storedCase = findVetCase(id, farmIds)
      if (!storedCase) return refuse(unknownCaseMessage)
      if (!isVetCaseOpen(storedCase)) return refuse('这头牛已经处理过了')
      const input = { chufang: String(chufang ?? ''), result_descc: String(result_descc ?? '') }
      Object.assign(storedCase, { ...input, ...handledCaseStatus })
      // Add the treatment to the animal's record, too.
      const { zhengzhuang, descc } = storedCase
      const treatment = {
        create_at: formatTime(nowInSeconds()),
        shouyi: me.record.user_nickname,
        zhengzhuang,
        descc,
        ...input,
      }
      const animal = getAnimalOfVetCase(storedCase)
      animal.health = [treatment, ...(animal.health ?? [])]
      return ok(null, '处理成功')
    }),
  },
}
