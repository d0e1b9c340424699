import type { VetCase } from '../../../src/areas/farm/vet/case.ts'
import { timeP } from '../../../src/common/time.ts'
import { ok, paged, refuse, signedIn, type Area } from '../../area.ts'
import { forFarm, forVet } from '../../forFarm.ts'
import { hoursAgo, now, table } from '../../kept.ts'
import { animals } from '../../town/farm.ts'
import { farmOf, farmsOfVet } from '../../town/farmPeople.ts'
import { shopById } from '../../town/shops.ts'

/** What is known of a sick animal besides its own record. */
interface Sick extends VetCase {
  id: number
  animal: number
}
type Told = [zhengzhuang: string, chufang?: string, result_descc?: string, descc?: string]

const sick = (id: number, animal: number, days: number, told: Told): Sick => {
  const [zhengzhuang, chufang = '', result_descc = '', descc = ''] = told
  const handled = Number(told.length > 1)
  const create_at = timeP(hoursAgo(24 * days + 2))
  return { id, animal, create_at, zhengzhuang, chufang, result_descc, descc, status: handled, result: handled }
}

/** Oldest first. */
const cases = table('vetCases', () => [
  sick(801, 112, 63, ['口角流涎，舌面有水泡', '碘甘油涂口', '一周后吃草正常', '同栏的都看过了']),
  sick(802, 119, 48, ['肚子胀，不反刍', '消胀片，灌植物油', '当晚消了']),
  sick(803, 127, 33, ['右眼流泪，怕光', '氯霉素眼膏', '']),
  sick(804, 115, 17, ['走路瘸，蹄缝烂', '硫酸铜泡蹄，三天一次', '换药两次后好了', '栏里垫干草']),
  sick(805, 130, 4, ['拉稀两天，精神差']),
  sick(806, 121, 2, ['咳嗽，体温 40.1℃']),
  sick(807, 133, 0, ['左肩蹭破，有脓']),
])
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
      const treated = { create_at: timeP(now()), shouyi: me.record.user_nickname, zhengzhuang, descc, ...told }
      const animal = animalOf(one)
      animal.health = [treated, ...(animal.health ?? [])]
      return ok(null, '处理成功')
    }),
  },
}
