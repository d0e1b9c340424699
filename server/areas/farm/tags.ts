import type { TaggedAnimal } from '../../../src/areas/farm/tags/animal.ts'
import { species } from '../../../src/areas/farm/video/farms.ts'
import { ok, paginate, refuse, type Area } from '../../area.ts'
import { nextId, nowInSeconds, table } from '../../tables.ts'
import { breeds, farmId, getHerd } from '../../data/farm.ts'
import { findShopById, type Shop } from '../../data/shops.ts'
import { byFarmer, farmsOf } from './video.ts'

interface Tagged extends TaggedAnimal {
  id: number
  number: string
  shop: number
  breed: number
  /** It has left the pen. */
  gone?: boolean
}

const monthsSince = (day = '') => Math.round((Date.now() - Date.parse(day)) / 86_400_000 / 30.4)

/** Whoever stands in the pen with a chip has an electronic tag, too. */
const tagged = table('taggedAnimals', (): Tagged[] =>
  getHerd(farmId).penned.map((one) => ({
    id: one.id,
    shop: farmId,
    number: `8610026${String(one.id).padStart(5, '0')}`,
    femaleNumber: one.xinpian_num ?? '',
    url: one.good_img_thumbnail ?? '',
    farm_name: findShopById(farmId)!.merchant_name,
    house_name: one.pen,
    breed: breeds.indexOf(one.niu_cate!) + 1,
    breedId: one.niu_cate,
    typeId: species[2],
    age_year: Math.floor(monthsSince(one.niu_chus) / 12),
    age_month: monthsSince(one.niu_chus) % 12,
    weight: Number(one.niu_weight) / 2,
  })),
)
const stockOf = ({ id }: Shop) => tagged.filter(({ shop, gone }) => shop === id && !gone)

const two = (value: number) => String(value).padStart(2, '0')
/** An animal's skin is warmest in the afternoon. */
const warmth = (number: string, minute: number) =>
  27 + (Number(number.slice(-2)) % 4) - 3 * Math.cos((minute - 180) / 230) + Math.sin(minute / 9) / 3

/** A reading a minute, as far as the day has gone. */
function readingsOf(number: string, day: string) {
  const [year = 0, month = 0, date = 0] = day.split('-').map(Number)
  const start = new Date(year, month - 1, date).getTime() / 1000
  const minutes = Math.max(0, Math.min(1440, Math.floor((nowInSeconds() - start) / 60)))
  return Array.from({ length: minutes || 0 }, (_, minute) => ({
    collect_time: `${year}-${two(month)}-${two(date)} ${two(Math.floor(minute / 60))}:${two(minute % 60)}:00`,
    temperature: Number(warmth(number, minute).toFixed(1)),
  }))
}

/** Animals with electronic ear tags. */
export const earTagArea: Area = {
  merchant: {
    getTypeList: byFarmer(() => ok({ data: Object.entries(species).map(([id, name]) => ({ id, name })) })),
    getBreedList: byFarmer(() => ok({ data: breeds.map((name, index) => ({ id: index + 1, name })) })),
    labelRegister: byFarmer((fields, shop) => {
      const { farmName, placeName, typeId, type_label, breedId, breed_label, labelNumbers } = fields
      const tag: TaggedAnimal = labelNumbers?.[0] ?? {}
      if (!farmsOf(shop).some(({ name }) => name === farmName) || !placeName) return refuse('请选择养殖场和栋舍')
      if (!breedId || !typeId) return refuse('请选择品种和类型')
      if (!tag.number || !tag.weight) return refuse('请输入体重和电子耳标号')
      if (tagged.some(({ number }) => number === tag.number)) return refuse('这个耳标已经登记过了')
      const { number, femaleNumber, url, age_year, age_month, weight } = tag
      tagged.unshift({
        id: nextId(tagged),
        shop: shop.id,
        farm_name: farmName,
        house_name: placeName,
        breed: Number(breedId),
        breedId: breed_label,
        typeId: type_label,
        number,
        femaleNumber,
        url,
        age_year,
        age_month,
        weight,
      })
      return ok(null, '登记成功')
    }),
    allGood: byFarmer(({ page, number, breedId }, shop) => {
      const found = stockOf(shop).filter(
        (one) => one.number.includes(number ?? '') && (!breedId || one.breed === Number(breedId)),
      )
      return ok({ count: found.length, list: paginate(found, page).map(({ shop, breed, gone, ...row }) => row) })
    }),
    niutype: byFarmer((_fields, shop) => {
      const kinds = new Map(stockOf(shop).map(({ breed, breedId }) => [breed, String(breedId)]))
      const count = (breed: number) => stockOf(shop).filter((one) => one.breed === breed).length
      return ok([...kinds].map(([breedId, breed_name]) => ({ breedId, breed_name, count: count(breedId) })))
    }),
    goodDetail: byFarmer(({ number }, shop) => {
      const found = stockOf(shop).find((one) => one.number === number)
      if (!found) return refuse('没有找到这个耳标')
      const today = new Date()
      const minute = today.getHours() * 60 + today.getMinutes()
      return ok({ wendu: warmth(found.number, minute).toFixed(1), yundong: (minute / 150).toFixed(1) })
    }),
    chulan: byFarmer(({ chu_mididi_type, chu_mididi_name, chu_mididi_address, chu_time, goodids }, shop) => {
      if (!chu_mididi_type || !chu_mididi_name || !chu_mididi_address || !chu_time) return refuse('请把出栏信息填完整')
      const leaving = stockOf(shop).filter(({ id }) => [goodids].flat().map(Number).includes(id))
      if (!leaving.length) return refuse('这些牛已经出栏了')
      for (const one of leaving) one.gone = true
      return ok(null, '出栏成功')
    }),
  },
  byPath: {
    /** Stands for another host, which knows no users. */
    '/index/index/getNiuInfoFromLabelOneday': ({ number, start_time }) =>
      ok(tagged.some((one) => one.number === number) ? readingsOf(number, String(start_time)) : []),
  },
}
