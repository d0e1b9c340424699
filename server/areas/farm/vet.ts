import type { VetCase } from '../../../src/areas/farm/vet/case.ts'
import { formatTime } from '../../../src/common/time.ts'
import type { HealthEntry } from '../../../src/records/cattle.ts'
import { ok, paged, refuse, signedIn, type Area } from '../../area.ts'
import { forFarm, forVet } from '../../forFarm.ts'
import { nextId, now, table, timeAgo } from '../../kept.ts'
import { animals, treatments } from '../../town/farm.ts'
import { farmOf, farmsOfVet } from '../../town/farmPeople.ts'
import { shopById } from '../../town/shops.ts'

/** What is known of a sick animal besides its own record. */
interface Sick extends VetCase {
  id: number
  animal: number
}

const reported = (id: number, animal: number, days: number, zhengzhuang: string): Sick => ({
  id,
  animal,
  create_at: timeAgo(24 * days + 2),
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
  const { merchant_name, merchant_img, merchant_phone, merchant_address } = shopById(farm)!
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
    merHealthList: forFarm(({ status }, farm) => ok(listed(status, farm))),
    merHealthDetil: signedIn(({ id }, { me }) => {
      const one = caseOf(id, [farmOf(me), ...farmsOfVet(me)])
      return one ? ok(seen(one)) : refuse(missing)
    }),
    docHealthList: forVet(({ page, status }, farms) => ok(paged(listed(status, ...farms), page))),
    docHealthDetil: forVet(({ id }, farms) => {
      const one = caseOf(id, farms)
      return one ? ok(seen(one)) : refuse(missing)
    }),
    docUpInfo: forVet(({ id, chufang, result_descc }, farms, me) => {
      const one = caseOf(id, farms)
      if (!one) return refuse(missing)
      if (!isOpen(one)) return refuse('这头牛已经处理过了')
      const told = { chufang: String(chufang ?? ''), result_descc: String(result_descc ?? '') }
      Object.assign(one, { ...told, status: 1, result: 1 })
      // It stands in the animal's own record, too.
      const { zhengzhuang, descc } = one
      const treated = { create_at: formatTime(now()), shouyi: me.record.user_nickname, zhengzhuang, descc, ...told }
      const animal = animalOf(one)
      animal.health = [treated, ...(animal.health ?? [])]
      return ok(null, '处理成功')
    }),
  },
}
