import type { VetCase } from '../../../src/areas/farm/vet/vetCase.ts'
import { formatTime } from '../../../src/common/time.ts'
import type { HealthEntry } from '../../../src/records/cattle.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { requireFarm, requireVet } from '../../requireFarm.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'
import { animals, treatments } from '../../data/farm.ts'
import { findFarmId, getFarmIdsOfVet } from '../../data/farmPeople.ts'
import { findShopById } from '../../data/shops.ts'

/** A case as the server stores it. The details of the animal and the farm are added to each reply. */
interface StoredCase extends VetCase {
  id: number
  animalId: number
}

const createSampleOpenCase = (id: number, animalId: number, daysAgo: number, symptoms: string): StoredCase => ({
  id,
  animalId,
  create_at: formatHoursAgo(24 * daysAgo + 2),
  zhengzhuang: symptoms,
  chufang: '',
  result_descc: '',
  descc: '',
  status: 0,
  result: 0,
})

/** The cases of all farms, from old to new. */
const cases = table('vetCases', () => [
  ...treatments.map(({ shouyi, ...treatment }, index): StoredCase => ({
    id: 801 + index,
    ...treatment,
    status: 1,
    result: 1,
  })),
  createSampleOpenCase(821, 130, 4, '拉稀两天，精神差'),
  createSampleOpenCase(822, 121, 2, '咳嗽，体温 40.1℃'),
  createSampleOpenCase(823, 133, 0, '左肩蹭破，有脓'),
])
/** Adds a case for an animal that the vet has treated although the farm hadn't reported it. */
export function addHandledCase(animalId: number, treatment: HealthEntry) {
  cases.push({ id: nextId(cases), animalId, ...treatment, status: 1, result: 1 })
}

const getAnimalOfCase = ({ animalId }: StoredCase) => animals.find(({ id }) => id === animalId)!
const isOpenCase = ({ result }: StoredCase) => !result

/** Returns the sick animals of a farm that the vet hasn't treated yet. */
export const getOpenCases = (farmId: number) =>
  cases.filter((storedCase) => isOpenCase(storedCase) && getAnimalOfCase(storedCase).farm === farmId)

/** Adds the details of the animal and of the farm to a case. */
function toVetCase(storedCase: StoredCase): VetCase {
  const { animalId, ...caseDetails } = storedCase
  const { farm, xinpian_num, niu_cate, niu_color } = getAnimalOfCase(storedCase)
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

/** Returns all cases of the given farms that have a certain status (0 open, 1 handled), from new to old. */
function getCasesByStatus(caseStatus: unknown, ...farmIds: number[]) {
  const matches = cases.filter((storedCase) => {
    const { farm } = getAnimalOfCase(storedCase)
    return storedCase.status === Number(caseStatus) && farmIds.includes(farm)
  })
  return matches.toReversed().map(toVetCase)
}
const findCase = (caseId: unknown, farmIds: (number | undefined)[]) =>
  cases.find((storedCase) => storedCase.id === Number(caseId) && farmIds.includes(getAnimalOfCase(storedCase).farm))

/** Sick animals, and how the farm's vet has treated them. */
export const vetArea: Area = {
  cattel: {
    merHealthList: requireFarm(({ status }, farmId) => ok(getCasesByStatus(status, farmId))),
    merHealthDetil: requireLogin(({ id }, { me }) => {
      const storedCase = findCase(id, [findFarmId(me), ...getFarmIdsOfVet(me)])
      return storedCase ? ok(toVetCase(storedCase)) : refuse(unknownCaseMessage)
    }),
    docHealthList: requireVet(({ page, status }, farmIds) => ok(paginate(getCasesByStatus(status, ...farmIds), page))),
    docHealthDetil: requireVet(({ id }, farmIds) => {
      const storedCase = findCase(id, farmIds)
      return storedCase ? ok(toVetCase(storedCase)) : refuse(unknownCaseMessage)
    }),
    docUpInfo: requireVet(({ id, chufang, result_descc }, farmIds, me) => {
      const storedCase = findCase(id, farmIds)
      if (!storedCase) return refuse(unknownCaseMessage)
      if (!isOpenCase(storedCase)) return refuse('这头牛已经处理过了')
      const input = { chufang: String(chufang ?? ''), result_descc: String(result_descc ?? '') }
      Object.assign(storedCase, { ...input, status: 1, result: 1 })
      // The treatment also becomes part of the animal's own record.
      const { zhengzhuang, descc } = storedCase
      const treatment = {
        create_at: formatTime(nowInSeconds()),
        shouyi: me.record.user_nickname,
        zhengzhuang,
        descc,
        ...input,
      }
      const animal = getAnimalOfCase(storedCase)
      animal.health = [treatment, ...(animal.health ?? [])]
      return ok(null, '处理成功')
    }),
  },
}
