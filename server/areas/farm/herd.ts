import type { HerdRow } from '../../../src/areas/farm/herd/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { cattleListTypes, type CattleRecord } from '../../../src/records/cattle.ts'
import { ok, paginate, refuse, pickTexts, type Area, type Fields } from '../../area.ts'
import { requireFarm } from '../../requireFarm.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { findAnimalByChip, animals, breeds, getHerd, pens, type Animal } from '../../data/farm.ts'
import { vets } from '../../data/farmPeople.ts'
import { getFeedings } from '../../data/feedings.ts'

/** What the farm tells when it registers an animal, and what it can add later. */
const told = [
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
]
const added = [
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
]

const unknown = () => refuse('没有找到这头牛')
const withoutChip = (farm: number, id: unknown) => getHerd(farm).registered.find((one) => one.id === Number(id))
const isTaken = (farm: number, number: unknown, id?: number) =>
  !!number && animals.some((one) => one.farm === farm && one.niu_bianhao === number && one.id !== id)

/** Who came in or went out, the last first, between two days if these are given. */
function moves(farm: number, out: boolean, { startTime, endTime }: Fields): HerdRow[] {
  const { penned, sold } = getHerd(farm)
  const rows = out
    ? sold.map(({ toInfo, niu_bianhao }) => ({ id: toInfo!.id, niu_bianhao, create_at: toInfo!.create_at ?? '' }))
    : [...penned, ...sold].map(({ id, niu_bianhao, up_time }) => ({
        id,
        niu_bianhao,
        create_at: formatTime(up_time ?? 0),
      }))
  return rows
    .filter(({ create_at }) => {
      const day = create_at.slice(0, 10)
      return (!startTime || day >= startTime) && (!endTime || day <= endTime)
    })
    .toSorted((one, other) => other.create_at.localeCompare(one.create_at))
}

/** A record as the farm sees it, with its vet and what was fed while the animal stood in its pen. */
export function recordOf(animal: Animal): CattleRecord {
  const { shouyi_name = '', shouyi_phone = '' } = vets.find(({ farm }) => farm === animal.farm) ?? {}
  const [from, to = formatTime(nowInSeconds())] = [
    formatTime(animal.up_time || nowInSeconds()),
    animal.toInfo?.create_at,
  ]
  const weishi = getFeedings(animal.farm).filter(({ create_at = '' }) => create_at >= from && create_at <= to)
  return { ...animal, shouyi_name, shouyi_phone, weishi }
}

/** The animals of a farm, from their registration to their sale. */
export const herdArea: Area = {
  cattel: {
    addNiuType: () => ok(breeds.map((title) => ({ title }))),
    addNius: requireFarm((fields, farm) => {
      if (!fields.good_name || !fields.niu_color || !fields.niu_weight) return refuse('请填写品种、性别和重量')
      if (isTaken(farm, fields.niu_bianhao)) return refuse('这个编号已经登记过了')
      animals.push({
        ...pickTexts({} as Fields, [...added, 'xinpian_num', 'unit_price', 'up_time']),
        ...pickTexts(fields, told),
        id: nextId(animals),
        farm,
        niu_cate: String(fields.good_name),
        create_time: nowInSeconds(),
        health: [],
        before_health: [],
      })
      return ok()
    }),
    goodList: requireFarm(({ page, type }, farm) => {
      const own = getHerd(farm)
      return ok(paginate(Number(type) === cattleListTypes.registered ? own.registered : own.penned, page))
    }),
    goodDetail: requireFarm(({ goodid }, farm) => {
      const found = animals.find((one) => one.farm === farm && one.id === Number(goodid))
      return found ? ok(recordOf(found)) : unknown()
    }),
    xiugai: requireFarm((fields, farm) => {
      const found = withoutChip(farm, fields.id)
      if (!found) return unknown()
      if (isTaken(farm, fields.niu_bianhao, found.id)) return refuse('这个编号已经登记过了')
      Object.assign(found, pickTexts(fields, [...told, ...added]))
      return ok(null, '修改成功')
    }),
    niuRulan: requireFarm(({ id, xinpian_num }, farm) => {
      const found = withoutChip(farm, id)
      if (!found) return unknown()
      if (!xinpian_num) return refuse('请输入芯片号')
      if (findAnimalByChip(xinpian_num)) return refuse('这个芯片已经用过了')
      Object.assign(found, {
        xinpian_num: String(xinpian_num),
        up_time: nowInSeconds(),
        pen: pens[0],
      } satisfies Partial<Animal>)
      return ok()
    }),
    delNiub: requireFarm(({ id }, farm) => {
      const found = withoutChip(farm, id)
      if (!found) return unknown()
      animals.splice(animals.indexOf(found), 1)
      return ok()
    }),
    chukuList: requireFarm(({ page }, farm) => ok(paginate(moves(farm, true, {}), page))),
    chukuGoodDetail: requireFarm(({ id }, farm) => {
      const found = getHerd(farm).sold.find(({ toInfo }) => toInfo!.id === Number(id))
      return found ? ok(recordOf(found)) : unknown()
    }),
    merDataCencus: requireFarm((fields, farm) => {
      const rows = moves(farm, Number(fields.type) === 2, fields)
      return ok({ count: rows.length, list: paginate(rows, fields.page) })
    }),
  },
}
