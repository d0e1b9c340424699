import { formatTime } from '../../../src/common/time.ts'
import type { CattleArchive, HealthEntry, HoldingPeriod } from '../../../src/records/cattle.ts'
import { ok, refuse, type Area } from '../../area.ts'
import { findAnimalByChip, animals, type Animal } from '../../data/farm.ts'
import { findShopById } from '../../data/shops.ts'
import { requireVet } from '../../requireFarm.ts'
import { hoursAgo, nowInSeconds } from '../../tables.ts'
import { toCattleRecord } from './herd.ts'
import { addHandledVetCase } from './vet.ts'

/**
 * Creates the fields about an animal's treatments at one farm. `health` contains all treatments, newest first. The
 * other fields describe the latest one.
 */
function createTreatmentFields(treatments: HealthEntry[]): Partial<HoldingPeriod> {
  const [latestTreatment] = treatments
  return { ...latestTreatment, health: treatments }
}

/** Describes an animal's stay at the farm that it was bought from. Returns undefined if the animal wasn't bought. */
function findHoldingPeriodAtSeller({ fromInfo: purchase, before_health }: Animal): HoldingPeriod | undefined {
  if (!purchase) return undefined
  // Leave out the price, which isn't public.
  const { weight, create_at: saleTime, unit_price, ...seller } = purchase
  return {
    merInfo: seller,
    chulan_time: saleTime,
    chulan_weight: weight,
    ...createTreatmentFields(before_health ?? []),
  }
}

/** Describes an animal's stay at one farm: its arrival (`rulan`), its departure (`chulan`) and its treatments. */
function createHoldingPeriod(animal: Animal): HoldingPeriod {
  const { health, shouyi_phone: vetPhone } = toCattleRecord(animal)
  const { merchant_name, merchant_phone, merchant_address } = findShopById(animal.farm) ?? {}
  return {
    merInfo: { merchant_name, merchant_phone, merchant_address },
    rulan_time: formatTime(animal.up_time),
    rulan_weight: animal.niu_weight,
    chulan_time: animal.toInfo?.create_at ?? '',
    chulan_weight: animal.toInfo?.weight ?? '',
    ...createTreatmentFields(health ?? []),
    shouyi_phone: vetPhone,
  }
}

/** In the sample data, farms have recorded the feeding on 97 % of the days since an animal's arrival. */
const percentOfDaysWithFeedingRecord = 97
const secondsPerDay = 24 * 3600

/** Returns the percentage of days with a feeding record, over the last 120, 300, 600 and 900 days. */
export function getSampleFeedingCompleteness({ up_time: arrivalTime }: Animal) {
  // All times in the sample data are relative to the start of the server.
  const serverStartTime = hoursAgo(0)
  const daysAtFarm = (serverStartTime - Number(arrivalTime)) / secondsPerDay
  function getPercentage(days: number) {
    const percentage = Math.round((percentOfDaysWithFeedingRecord * daysAtFarm) / days)
    return String(Math.max(0, Math.min(100, percentage)))
  }
  return {
    scalea: getPercentage(120),
    scaleb: getPercentage(300),
    scalec: getPercentage(600),
    scaled: getPercentage(900),
  }
}

/** Returns the archive that anybody who knows the animal's chip number can see. */
function getPublicArchive(animal: Animal): CattleArchive {
  // Leave out the purchase and the sale, because their prices aren't public.
  const { unit_price, from_merchant, fromInfo, toInfo, ...publicRecord } = toCattleRecord(animal)
  const { merchant_name, merchant_phone, merchant_address, merchant_img } = findShopById(animal.farm) ?? {}
  // Each farm in the sample data has its own record of the animal. The first of these farms
  // may have bought the animal from a farm outside the sample data.
  const farmRecords = animals.filter(({ xinpian_num }) => xinpian_num === animal.xinpian_num)
  const periodAtFirstSeller = findHoldingPeriodAtSeller(farmRecords[0]!)
  const holdingPeriods = farmRecords.map(createHoldingPeriod)
  return {
    ...publicRecord,
    merchant_name,
    merchant_phone,
    merchant_address,
    merchant_img,
    ...getSampleFeedingCompleteness(animal),
    history: periodAtFirstSeller ? [periodAtFirstSeller, ...holdingPeriods] : holdingPeriods,
    yingyang: ['粗蛋白', '粗纤维', '钙', '磷', '赖氨酸', '维生素A'],
  }
}

/** API methods for an animal's public archive, and for adding treatments to it. */
export const cattleArchiveArea: Area = {
  cattel: {
    goodDetailFromXp({ xinpian_num }, { me }) {
      const animal = findAnimalByChip(xinpian_num)
      if (!animal) return refuse('没有找到这个芯片')
      const { user_nickname = '' } = me?.record ?? {}
      return ok({ ...getPublicArchive(animal), userInfo: { user_nickname, mobile: me?.mobile ?? '' } })
    },
    upHealth: requireVet(({ xinpian_num, zhengzhuang, chufang, resultDescc, descc }, farmIds, me) => {
      const animal = findAnimalByChip(xinpian_num)
      const isAnimalOfVet = animal && !animal.toInfo && farmIds.includes(animal.farm)
      if (!isAnimalOfVet) return refuse('无权限')
      if (!zhengzhuang) return refuse('请输入症状')
      const treatment = {
        create_at: formatTime(nowInSeconds()),
        zhengzhuang,
        chufang,
        result_descc: resultDescc,
        descc,
      }
      animal.health = [{ ...treatment, shouyi: me.record.user_nickname }, ...(animal.health ?? [])]
      addHandledVetCase(animal.id, treatment)
      return ok(null, '提交成功')
    }),
  },
}
