import { batches, standing, type MarketPenAnimal, type MarketTruckBatch } from '../../../src/areas/farm/pens/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, pickTexts, type Area, type Fields } from '../../area.ts'
import { requireFarm } from '../../requireFarm.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { breeds, farmId } from '../../data/farm.ts'
import type { Person } from '../../data/people.ts'

interface Animal extends MarketPenAnimal {
  id: number
  farm: number
  /** Who has it on his list, to be penned in or out. */
  of?: number
  at: 'added' | 'penned' | 'picked' | 'gone'
  /** The lorries that brought it and took it away. */
  came?: number
  left?: number
}
interface Batch extends MarketTruckBatch {
  id: number
  farm: number
  type: number
}

const papers = { dwjyhgzm: getPicturePath('scroll', 'green') }
const buyer = { detailed_address: '河湾肉牛合作社', nickname: '丁保田', phone: '13900000033' }

function animal(id: number, at: Animal['at'], hours: number, more: Partial<Animal> = {}): Animal {
  return {
    id,
    farm: farmId,
    at,
    good_name: breeds[id % breeds.length]!,
    niu_bianhao: `QH26${String(id).padStart(4, '0')}`,
    niu_color: id % 3 ? '母' : '公',
    niu_weight: String(430 + ((id * 31) % 190)),
    unit_price: '',
    good_img: getPicturePath(id % 2 ? 'cow' : 'ox', 'green'),
    create_time: at === 'added' ? '' : formatHoursAgo(hours),
    ...(at === 'added' ? { dwjyhgzm: '' } : papers),
    ...more,
  }
}
/** Of what comes by lorry only breed and tag are known. */
const byLorry = (came: number) => ({ came, niu_color: '', niu_weight: '', good_img: '' })
const several = (from: number, to: number, make: (id: number) => Animal) =>
  Array.from({ length: to - from }, (_, index) => make(from + index))

const animals = table('marketAnimals', (): Animal[] => [
  ...several(1, 7, (id) => animal(id, 'gone', 120, { ...byLorry(1), left: 3 })),
  ...several(7, 13, (id) => animal(id, 'penned', 120, byLorry(1))),
  ...several(13, 21, (id) => animal(id, 'penned', 50, byLorry(2))),
  ...several(21, 33, (id) => animal(id, 'penned', 54 - id, { unit_price: (13.2 + (id % 4) * 0.3).toFixed(1) })),
  ...several(33, 36, (id) =>
    animal(id, 'gone', 76, {
      chulan: { weight: String(505 + id), unit_price: '14.2', create_at: formatHoursAgo(30) },
      address: buyer,
    }),
  ),
  animal(36, 'added', 0, { of: 103 }),
  animal(37, 'added', 0, { of: 103 }),
])

const batch = (id: number, type: number, hours: number, chepai: string, weight: string, price: string): Batch => ({
  id,
  farm: farmId,
  type,
  chepai,
  weight,
  price,
  all_price: (Number(weight) * Number(price)).toFixed(2),
  weight_img: getPicturePath('receipt', 'sand'),
  create_at: formatHoursAgo(hours),
  ...(type === batches.in ? papers : buyer),
})
const lorries = table('marketBatches', (): Batch[] => [
  batch(1, batches.in, 120, '渝A7K326', '5880', '13.4'),
  batch(2, batches.in, 50, '渝B52Q18', '4016', '13.2'),
  batch(3, batches.out, 26, '川E90T57', '3150', '14.1'),
])

const seen = ({ farm: _farm, of: _of, at: _at, came: _came, left: _left, ...told }: Animal): MarketPenAnimal => told
const loadOf = ({ id, type }: Batch) => animals.filter((one) => (type === batches.in ? one.came : one.left) === id)

function told(lorry: Batch): MarketTruckBatch {
  const { farm: _farm, ...record } = lorry
  const load = loadOf(lorry)
  const gone = load.filter(({ at }) => at === 'gone').length
  return {
    ...record,
    erbiao: JSON.stringify(load.map(({ niu_bianhao }) => niu_bianhao)),
    niu_info: load.map(({ niu_bianhao, good_name, at }) => ({
      niu_bianhao,
      niu_cate: good_name,
      zai_status: at === 'gone' ? 1 : 0,
    })),
    ...(lorry.type === batches.in ? { weichulan: load.length - gone, yichulan: gone } : {}),
  }
}

const listOf = (me: Person, at: 'added' | 'picked') => animals.filter((one) => one.at === at && one.of === me.id)

function add(farm: number, me: Person, more: Partial<Animal>) {
  if (!more.good_name || !more.niu_bianhao) return refuse('请填写品种和耳标号')
  const taken = animals.some((one) => one.at !== 'gone' && one.niu_bianhao === more.niu_bianhao)
  if (taken) return refuse('这个耳标已经添加过了')
  animals.push({ ...more, id: nextId(animals), farm, of: me.id, at: 'added', dwjyhgzm: '', create_time: '' })
  return ok(null, '添加成功')
}

/** Takes all that stands on the user's list, as long as that is what he saw. */
function whole(me: Person, at: 'added' | 'picked', { id }: Fields) {
  const found = listOf(me, at)
  const asked = [id].flat().map(Number)
  return found.length && found.length === asked.length && found.every((one) => asked.includes(one.id))
    ? found
    : undefined
}
const changed = () => refuse('牛只有变动，请核对后再确认')

function drive(farm: number, type: number, more: Partial<Batch>) {
  const lorry = { ...more, id: nextId(lorries), farm, type, create_at: formatTime(nowInSeconds()) }
  lorries.push(lorry)
  return lorry.id
}

/** Animals at the cattle market: who comes into the pen, and who leaves it. */
export const marketPenArea: Area = {
  cattel: {
    carlistBatch: requireFarm(({ type, page }, farm) => {
      const found = lorries.filter((one) => one.farm === farm && one.type === Number(type)).toReversed()
      const countniu = found.reduce((sum, one) => sum + loadOf(one).length, 0)
      return ok({ count: found.length, countniu, list: paginate(found, page).map(told) })
    }),
    goodListb: requireFarm(({ xinpian_status, page, niu_bianhao }, farm, me) => {
      if (Number(xinpian_status) === standing.added) {
        const own = listOf(me, 'added')
        return ok({ count: own.length, list: own.map(seen) })
      }
      const typed = String(niu_bianhao ?? '').trim()
      const found = animals
        .filter((one) => one.farm === farm && one.at === 'penned' && one.niu_bianhao?.includes(typed))
        .toReversed()
      return ok({ count: found.length, list: paginate(found, page).map(seen) })
    }),
    chulanlist: requireFarm(({ page }, farm) => {
      const found = animals.filter((one) => one.farm === farm && one.at === 'gone' && !one.left).toReversed()
      return ok({ count: found.length, list: paginate(found, page).map(seen) })
    }),
    addNiub: requireFarm((fields, farm, me) => {
      const told = ['good_name', 'niu_bianhao', 'niu_color', 'niu_weight', 'unit_price', 'good_img'] as const
      const more = pickTexts(fields, told)
      return more.niu_color && more.niu_weight && more.good_img ? add(farm, me, more) : refuse('请填写完整')
    }),
    addNiubcar: requireFarm((fields, farm, me) => add(farm, me, pickTexts(fields, ['good_name', 'niu_bianhao']))),
    shanchugood: requireFarm(({ id }, _farm, me) => {
      const found = listOf(me, 'added').find((one) => one.id === Number(id))
      if (!found) return refuse('没有找到这头牛')
      animals.splice(animals.indexOf(found), 1)
      return ok()
    }),
    rulan: requireFarm((fields, _farm, me) => {
      const found = whole(me, 'added', fields)
      if (!found) return changed()
      const more = { ...pickTexts(fields, ['dwjyhgzm']), create_time: formatTime(nowInSeconds()) }
      for (const one of found) Object.assign(one, more, { at: 'penned', of: undefined })
      return ok(null, '入栏成功')
    }),
    rulancar: requireFarm((fields, farm, me) => {
      const found = whole(me, 'added', fields)
      if (!found) return changed()
      const papers = pickTexts(fields, ['dwjyhgzm'])
      const load = pickTexts(fields, ['chepai', 'weight', 'price', 'all_price', 'weight_img'])
      const came = drive(farm, batches.in, { ...load, ...papers })
      const more = { ...papers, came, create_time: formatTime(nowInSeconds()) }
      for (const one of found) Object.assign(one, more, { at: 'penned', of: undefined })
      return ok(null, '入栏成功')
    }),
    chulancheck: requireFarm((_fields, _farm, me) => ok(listOf(me, 'picked').map(seen))),
    chulandd: requireFarm((fields, farm, me) => {
      const found = animals.find((one) => one.id === Number(fields.id) && one.farm === farm && one.at === 'penned')
      if (!found) return refuse('这头牛已经不在栏里了')
      Object.assign(found, { at: 'picked', of: me.id, chulan: pickTexts(fields, ['weight', 'unit_price']) })
      return ok(null, '添加成功')
    }),
    chulandel: requireFarm(({ id }, _farm, me) => {
      const found = listOf(me, 'picked').find((one) => one.id === Number(id))
      if (!found) return refuse('没有找到这头牛')
      Object.assign(found, { at: 'penned', of: undefined, chulan: undefined })
      return ok()
    }),
    chulan: requireFarm((fields, _farm, me) => {
      const found = whole(me, 'picked', fields)
      if (!found) return changed()
      const address = pickTexts(fields, ['detailed_address', 'nickname', 'phone'])
      for (const one of found) {
        Object.assign(one, {
          at: 'gone',
          of: undefined,
          address,
          chulan: { ...one.chulan, create_at: formatTime(nowInSeconds()) },
        })
      }
      return ok(null, '出栏成功')
    }),
    chulancar: requireFarm((fields, farm, me) => {
      const found = whole(me, 'picked', fields)
      if (!found) return changed()
      const load = pickTexts(fields, ['chepai', 'weight', 'price', 'all_price', 'weight_img'])
      const left = drive(farm, batches.out, {
        ...load,
        ...pickTexts(fields, ['detailed_address', 'nickname', 'phone']),
      })
      for (const one of found) Object.assign(one, { at: 'gone', of: undefined, left, chulan: undefined })
      return ok(null, '出栏成功')
    }),
  },
}
