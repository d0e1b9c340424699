import type { HerdRow } from '../../../src/areas/farm/herd/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { cattleListTypes, type CattleRecord } from '../../../src/records/cattle.ts'
import { ok, paginate, refuse, pickTrimmedStrings, type Area, type Fields } from '../../area.ts'
import { findAnimalByChip, animals, breeds, getHerd, penNames, type Animal } from '../../data/farm.ts'
import { farmVets } from '../../data/farmPeople.ts'
import { getFeedings } from '../../data/feedings.ts'
import { requireFarm } from '../../requireFarm.ts'
import { nextId, nowInSeconds } from '../../tables.ts'

/** Fields of the request that registers an animal. The breed is missing, because the app sends it as `good_name`. */
const registrationFields = [
  'niu_bianhao',
  'niu_color',
  'niu_chus',
  'niu_weight',
  'yangzhimuchang',
  'niu_jyjc',
  'niu_jyhgz',
  'niu_descc',
  'good_img_thumbnail',
  'good_img',
] as const
/** Additional fields of an animal's record, which farmers can edit after the registration. */
const additionalFields = [
  'niu_cate',
  'niu_jyjc_jigou',
  'niu_jyjc_num',
  'niu_jyjc_result',
  'niu_jyjc_time',
  'jyjcbg',
  'dwjyhgzm',
  'dwcpjyhg',
  'scjdj',
  'gchgz',
] as const

const createAnimalNotFoundReply = () => refuse('没有找到这头牛')
/** Finds an animal that has no chip yet. Farmers can't edit or delete animals that have one. */
const findAnimalWithoutChip = (farmId: number, animalId: unknown) =>
  getHerd(farmId).registered.find(({ id }) => id === Number(animalId))

/** Whether another animal on the farm already has this number. Several animals can have no number. */
function isAnimalNumberTaken(farmId: number, animalNumber: unknown, editedAnimalId?: number) {
  if (!animalNumber) return false
  return animals.some(
    ({ id, farm, niu_bianhao }) => farm === farmId && niu_bianhao === animalNumber && id !== editedAnimalId,
  )
}

/** Returns when each of the farm's animals entered its pen. Includes animals that have since been sold. */
function getPenArrivals(farmId: number): HerdRow[] {
  const { penned, sold } = getHerd(farmId)
  return [...penned, ...sold].map(({ id, niu_bianhao, up_time: arrivalTime }) => ({
    id,
    niu_bianhao,
    create_at: formatTime(arrivalTime ?? 0),
  }))
}
/** Returns when each of the farm's sold animals left its pen. Each row has the sale's ID, not the animal's. */
const getPenDepartures = (farmId: number): HerdRow[] =>
  getHerd(farmId).sold.map(({ niu_bianhao, toInfo }) => ({
    id: toInfo!.id,
    niu_bianhao,
    create_at: toInfo!.create_at ?? '',
  }))
const sortHerdRowsNewestFirst = (rows: HerdRow[]) => rows.toSorted((a, b) => b.create_at!.localeCompare(a.create_at!))

/** Converts an animal to the app's format. Adds the farm's vet, and all feedings while the animal was penned. */
export function toCattleRecord(animal: Animal): CattleRecord {
  const { shouyi_name = '', shouyi_phone = '' } = farmVets.find(({ farm }) => farm === animal.farm) ?? {}
  const now = nowInSeconds()
  // An animal without a chip hasn't entered the pen yet. Use the current time, so that the record contains no feedings.
  const arrivalTime = formatTime(animal.up_time || now)
  const departureTime = animal.toInfo?.create_at ?? formatTime(now)
  const feedingsWhilePenned = getFeedings(animal.farm).filter(
    ({ create_at: feedingTime = '' }) => feedingTime >= arrivalTime && feedingTime <= departureTime,
  )
  return { ...animal, shouyi_name, shouyi_phone, weishi: feedingsWhilePenned }
}

/** API methods for the animals of a farm, from their registration to their sale. */
export const herdArea: Area = {
  cattel: {
    addNiuType: () => ok(breeds.map((title) => ({ title }))),
    addNius: requireFarm((params, farmId) => {
      if (!params.good_name || !params.niu_color || !params.niu_weight) return refuse('请填写品种、性别和重量')
      if (isAnimalNumberTaken(farmId, params.niu_bianhao)) return refuse('这个编号已经登记过了')
      const emptyFields = pickTrimmedStrings({} as Fields, [
        ...additionalFields,
        'xinpian_num',
        'unit_price',
        'up_time',
      ])
      animals.push({
        ...emptyFields,
        ...pickTrimmedStrings(params, registrationFields),
        id: nextId(),
        farm: farmId,
        niu_cate: String(params.good_name),
        create_time: nowInSeconds(),
        health: [],
        before_health: [],
      })
      return ok()
    }),
    goodList: requireFarm(({ page, type }, farmId) => {
      const { registered, penned } = getHerd(farmId)
      return ok(paginate(Number(type) === cattleListTypes.registered ? registered : penned, page))
    }),
    goodDetail: requireFarm(({ goodid }, farmId) => {
      const animal = animals.find(({ id, farm }) => farm === farmId && id === Number(goodid))
      return animal ? ok(toCattleRecord(animal)) : createAnimalNotFoundReply()
    }),
    xiugai: requireFarm((params, farmId) => {
      const animal = findAnimalWithoutChip(farmId, params.id)
      if (!animal) return createAnimalNotFoundReply()
      if (isAnimalNumberTaken(farmId, params.niu_bianhao, animal.id)) return refuse('这个编号已经登记过了')
      Object.assign(animal, pickTrimmedStrings(params, [...registrationFields, ...additionalFields]))
      return ok(null, '修改成功')
    }),
    niuRulan: requireFarm(({ id, xinpian_num }, farmId) => {
      const animal = findAnimalWithoutChip(farmId, id)
      if (!animal) return createAnimalNotFoundReply()
      if (!xinpian_num) return refuse('请输入芯片号')
      if (findAnimalByChip(xinpian_num)) return refuse('这个芯片已经用过了')
      animal.xinpian_num = String(xinpian_num)
      animal.up_time = nowInSeconds()
      animal.pen = penNames[0]
      return ok()
    }),
    delNiub: requireFarm(({ id }, farmId) => {
      const animal = findAnimalWithoutChip(farmId, id)
      if (!animal) return createAnimalNotFoundReply()
      animals.splice(animals.indexOf(animal), 1)
      return ok()
    }),
    chukuList: requireFarm(({ page }, farmId) => ok(paginate(sortHerdRowsNewestFirst(getPenDepartures(farmId)), page))),
    chukuGoodDetail: requireFarm(({ id }, farmId) => {
      const animal = getHerd(farmId).sold.find(({ toInfo }) => toInfo!.id === Number(id))
      return animal ? ok(toCattleRecord(animal)) : createAnimalNotFoundReply()
    }),
    merDataCencus: requireFarm(({ type, startTime, endTime, page }, farmId) => {
      const showsDepartures = Number(type) === 2
      const rows = showsDepartures ? getPenDepartures(farmId) : getPenArrivals(farmId)
      const rowsInPeriod = rows.filter(({ create_at }) => {
        const day = create_at!.slice(0, 10)
        return (!startTime || day >= startTime) && (!endTime || day <= endTime)
      })
      return ok({ count: rowsInPeriod.length, list: paginate(sortHerdRowsNewestFirst(rowsInPeriod), page) })
    }),
  },
}
