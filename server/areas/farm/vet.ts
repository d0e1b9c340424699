import type { VetCase } from '../../../src/areas/farm/vet/case.ts'
import { formatTime } from '../../../src/common/time.ts'
import type { HealthEntry } from '../../../src/records/cattle.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { requireFarm, requireVet } from '../../requireFarm.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'
import { animals, treatments } from '../../data/farm.ts'
import { findFarmId, getFarmIdsOfVet } from '../../data/farmPeople.ts'
import { findShopById } from '../../data/shops.ts'

/** What is known of a sick animal besides its own record. */
interface Sick extends VetCase {
  id: number
  animal: number
}

const reported = (id: number, animal: number, days: number, zhengzhuang: string): Sick => ({
  id,
  animal,
  create_at: formatHoursAgo(24 * days + 2),
  zhengzhuang,
  chufang: '',
  result_descc: '',
  descc: '',
  status: 0,
  result: 0,
})

/** Oldest first. */
const cases = table('vetCases', () => [
  ...treatments.map(({ shouyi, ...told }, index): Sick => ({ id: 801 + index, ...told, status: 1, result: 1 })),
  reported(821, 130, 4, '拉稀两天，精神差'),
  reported(822, 121, 2, '咳嗽，体温 40.1℃'),
  reported(823, 133, 0, '左肩蹭破，有脓'),
])
/** The vet has treated an animal that nobody had reported. */
export const addHandled = (animal: number, told: HealthEntry) =>
  void cases.push({ id: nextId(cases), animal, ...told, status: 1, result: 1 })

const animalOf = ({ animal }: Sick) => animals.find(({ id }) => id === animal)!
const isOpen = ({ result }: Sick) => !result

/** Sick animals of a farm that no vet has seen yet. */
export const openCases = (farm: number) => cases.filter((one) => isOpen(one) && animalOf(one).farm === farm)

function seen(one: Sick): VetCase {
  const { animal, ...told } = one
  const { farm, xinpian_num, niu_cate, niu_color } = animalOf(one)
  const { merchant_name, merchant_img, merchant_phone, merchant_address } = findShopById(farm)!
  return { ...told, xinpian_num, niu_cate, niu_color, merchant_name, merchant_img, merchant_phone, merchant_address }
}
const missing = '没有找到这头牛'
const listed = (status: unknown, ...farms: number[]) =>
  cases
    .filter((one) => one.status === Number(status) && farms.includes(animalOf(one).farm))
    .toReversed()
    .map(seen)
const caseOf = (id: unknown, farms: (number | undefined)[]) =>
  cases.find((one) => one.id === Number(id) && farms.includes(animalOf(one).farm))

/** Sick animals: their farm sees what its vet has done about them. */
export const vetArea: Area = {
  cattel: {
    merHealthList: requireFarm(({ status }, farm) => ok(listed(status, farm))),
    merHealthDetil: requireLogin(({ id }, { me }) => {
      const one = caseOf(id, [findFarmId(me), ...getFarmIdsOfVet(me)])
      return one ? ok(seen(one)) : refuse(missing)
    }),
    docHealthList: requireVet(({ page, status }, farms) => ok(paginate(listed(status, ...farms), page))),
    docHealthDetil: requireVet(({ id }, farms) => {
      const one = caseOf(id, farms)
      return one ? ok(seen(one)) : refuse(missing)
    }),
    docUpInfo: requireVet(({ id, chufang, result_descc }, farms, me) => {
      const one = caseOf(id, farms)
      if (!one) return refuse(missing)
      if (!isOpen(one)) return refuse('这头牛已经处理过了')
      const told = { chufang: String(chufang ?? ''), result_descc: String(result_descc ?? '') }
      Object.assign(one, { ...told, status: 1, result: 1 })
      // It stands in the animal's own record, too.
      const { zhengzhuang, descc } = one
      const treated = {
        create_at: formatTime(nowInSeconds()),
        shouyi: me.record.user_nickname,
        zhengzhuang,
        descc,
        ...told,
      }
      const animal = animalOf(one)
      animal.health = [treated, ...(animal.health ?? [])]
      return ok(null, '处理成功')
    }),
  },
}
