import type { TaggedAnimal } from '../../../src/areas/farm/tags/taggedAnimal.ts'
import { speciesNames } from '../../../src/areas/farm/video/monitoredFarm.ts'
import { ok, paginate, refuse, type Area } from '../../area.ts'
import { breeds, sampleFarmId, getHerd } from '../../data/farm.ts'
import { findShopById } from '../../data/shops.ts'
import { nextId, nowInSeconds, table } from '../../tables.ts'
import { getMonitoredFarms, requireMonitoredFarms } from './video.ts'

interface StoredTaggedAnimal extends TaggedAnimal {
  id: number
  number: string
  /** ID of the merchant who owns the animal. */
  shop: number
  /** Number of the breed, starting at 1. `breedId` contains the breed's name, which the app shows. */
  breedNumber: number
  /** Whether the animal has left the farm. */
  isGone?: boolean
}

function getAgeInMonths(birthday = '') {
  const millisecondsPerDay = 86_400_000
  const averageDaysPerMonth = 30.4
  const ageInDays = (Date.now() - Date.parse(birthday)) / millisecondsPerDay
  return Math.round(ageInDays / averageDaysPerMonth)
}

/** Animals with electronic ear tags. In the sample data, these are all animals in the pens of the sample farm. */
const taggedAnimals = table('taggedAnimals', (): StoredTaggedAnimal[] =>
  getHerd(sampleFarmId).penned.map((animal) => ({
    id: animal.id,
    shop: sampleFarmId,
    number: `8610026${String(animal.id).padStart(5, '0')}`,
    femaleNumber: animal.xinpian_num ?? '',
    url: animal.good_img_thumbnail ?? '',
    farm_name: findShopById(sampleFarmId)!.merchant_name,
    house_name: animal.pen,
    breedNumber: breeds.indexOf(animal.niu_cate!) + 1,
    breedId: animal.niu_cate,
    typeId: speciesNames[2],
    age_year: Math.floor(getAgeInMonths(animal.niu_chus) / 12),
    age_month: getAgeInMonths(animal.niu_chus) % 12,
    weight: Number(animal.niu_weight) / 2,
  })),
)
/** Returns a merchant's tagged animals, except for those that have left the farm. */
const getTaggedAnimalsOnFarm = (merchantId: number) =>
  taggedAnimals.filter(({ shop, isGone }) => shop === merchantId && !isGone)

const padTwoDigits = (value: number) => String(value).padStart(2, '0')

/** Makes up a plausible skin temperature in °C, which differs between animals and changes during the day. */
function createSampleSkinTemperature(earTagNumber: string, minuteOfDay: number) {
  const animalOffset = Number(earTagNumber.slice(-2)) % 4
  // 3 °C colder at 3:00, and 3 °C warmer at 15:00.
  const timeOfDayOffset = -3 * Math.cos((minuteOfDay - 180) / 230)
  const smallFluctuation = Math.sin(minuteOfDay / 9) / 3
  return 27 + animalOffset + timeOfDayOffset + smallFluctuation
}

/** Makes up one temperature reading for each minute of a day. Today's readings end at the current time. */
function createSampleTemperatureReadings(earTagNumber: string, day: string) {
  const [year = 0, month = 0, date = 0] = day.split('-').map(Number)
  const startOfDay = new Date(year, month - 1, date).getTime() / 1000
  const minutesSinceStart = Math.floor((nowInSeconds() - startOfDay) / 60)
  // An invalid day gives NaN, and a future day a negative number. Neither has readings.
  const readingCount = Math.max(0, Math.min(24 * 60, minutesSinceStart || 0))
  return Array.from({ length: readingCount }, (_, minuteOfDay) => {
    const dayText = `${year}-${padTwoDigits(month)}-${padTwoDigits(date)}`
    const timeText = `${padTwoDigits(Math.floor(minuteOfDay / 60))}:${padTwoDigits(minuteOfDay % 60)}:00`
    return {
      collect_time: `${dayText} ${timeText}`,
      temperature: Number(createSampleSkinTemperature(earTagNumber, minuteOfDay).toFixed(1)),
    }
  })
}

/** API methods for animals with electronic ear tags. */
export const earTagArea: Area = {
  merchant: {
    getTypeList: requireMonitoredFarms(() =>
      ok({ data: Object.entries(speciesNames).map(([id, name]) => ({ id, name })) }),
    ),
    getBreedList: requireMonitoredFarms(() => ok({ data: breeds.map((name, index) => ({ id: index + 1, name })) })),
    labelRegister: requireMonitoredFarms((params, shop) => {
      const { farmName, placeName, typeId, type_label, breedId, breed_label, labelNumbers } = params
      const tag: TaggedAnimal = labelNumbers?.[0] ?? {}
      const isOwnFarm = getMonitoredFarms(shop).some(({ name }) => name === farmName)
      if (!isOwnFarm || !placeName) return refuse('请选择养殖场和栋舍')
      if (!breedId || !typeId) return refuse('请选择品种和类型')
      if (!tag.number || !tag.weight) return refuse('请输入体重和电子耳标号')
      if (taggedAnimals.some(({ number }) => number === tag.number)) return refuse('这个耳标已经登记过了')
      const { number, femaleNumber, url, age_year, age_month, weight } = tag
      taggedAnimals.unshift({
        id: nextId(),
        shop: shop.id,
        farm_name: farmName,
        house_name: placeName,
        breedNumber: Number(breedId),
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
    allGood: requireMonitoredFarms(({ page, number: searchText, breedId }, { id }) => {
      const matches = getTaggedAnimalsOnFarm(id)
        .filter(({ number }) => number.includes(searchText ?? ''))
        .filter(({ breedNumber }) => !breedId || breedNumber === Number(breedId))
      const rows = paginate(matches, page).map(({ shop, breedNumber, isGone, ...row }) => row)
      return ok({ count: matches.length, list: rows })
    }),
    niutype: requireMonitoredFarms((_params, { id }) => {
      const presentAnimals = getTaggedAnimalsOnFarm(id)
      const breedNames = new Map(presentAnimals.map(({ breedNumber, breedId }) => [breedNumber, String(breedId)]))
      const countAnimals = (number: number) => presentAnimals.filter(({ breedNumber }) => breedNumber === number).length
      return ok(
        [...breedNames].map(([number, name]) => ({ breedId: number, breed_name: name, count: countAnimals(number) })),
      )
    }),
    goodDetail: requireMonitoredFarms(({ number }, { id }) => {
      const animal = getTaggedAnimalsOnFarm(id).find((row) => row.number === number)
      if (!animal) return refuse('没有找到这个耳标')
      const now = new Date()
      const minuteOfDay = now.getHours() * 60 + now.getMinutes()
      // `wendu` is the current temperature, and `yundong` the number of hours that the animal has spent moving.
      return ok({
        wendu: createSampleSkinTemperature(animal.number, minuteOfDay).toFixed(1),
        yundong: (minuteOfDay / 150).toFixed(1),
      })
    }),
    chulan: requireMonitoredFarms((params, { id: shopId }) => {
      const { chu_mididi_type, chu_mididi_name, chu_mididi_address, chu_time, goodids } = params
      if (!chu_mididi_type || !chu_mididi_name || !chu_mididi_address || !chu_time) return refuse('请把出栏信息填完整')
      const leavingIds = [goodids].flat().map(Number)
      const leavingAnimals = getTaggedAnimalsOnFarm(shopId).filter(({ id }) => leavingIds.includes(id))
      if (!leavingAnimals.length) return refuse('这些牛已经出栏了')
      for (const animal of leavingAnimals) animal.isGone = true
      return ok(null, '出栏成功')
    }),
  },
  byPath: {
    /** Mocks the separate server for ear tag readings, which doesn't need a login. */
    '/index/index/getNiuInfoFromLabelOneday': ({ number: earTagNumber, start_time: day }) => {
      const isKnownTag = taggedAnimals.some(({ number }) => number === earTagNumber)
      return ok(isKnownTag ? createSampleTemperatureReadings(earTagNumber, String(day)) : [])
    },
  },
}
