import { formatTime } from '../../../src/common/time.ts'
import type { CattleArchive, HealthEntry, HoldingPeriod } from '../../../src/records/cattle.ts'
import { ok, refuse, type Area } from '../../area.ts'
import { requireVet } from '../../requireFarm.ts'
import { hoursAgo, nowInSeconds } from '../../tables.ts'
import { findAnimalByChip, animals, type Animal } from '../../data/farm.ts'
import { findShopById } from '../../data/shops.ts'
import { toCattleRecord } from './herd.ts'
import { addHandledCase } from './vet.ts'

/** Returns the treatments at one farm, together with the fields of the latest treatment. */
const getHealthFields = (treatments: HealthEntry[]): Partial<HoldingPeriod> => ({
  ...treatments[0],
  health: treatments,
})

/** Returns the time that an animal spent at the farm that sold it, or undefined if the animal wasn't bought. */
function findSellersHoldingPeriod({ fromInfo: purchase, before_health }: Animal): HoldingPeriod | undefined {
  if (!purchase) return undefined
  const { weight, create_at, unit_price, ...seller } = purchase
  return {
    merInfo: seller,
    chulan_time: create_at,
    chulan_weight: weight,
    ...getHealthFields(before_health ?? []),
  }
}

function getHoldingPeriod(animal: Animal): HoldingPeriod {
  const { health, shouyi_phone } = toCattleRecord(animal)
  const { merchant_name, merchant_phone, merchant_address } = findShopById(animal.farm) ?? {}
  return {
    merInfo: { merchant_name, merchant_phone, merchant_address },
    rulan_time: formatTime(animal.up_time),
    rulan_weight: animal.niu_weight,
    chulan_time: animal.toInfo?.create_at ?? '',
    chulan_weight: animal.toInfo?.weight ?? '',
    ...getHealthFields(health ?? []),
    shouyi_phone,
  }
}

/** Returns how complete an animal's feeding records are over the last 120, 300, 600 and 900 days, in percent. */
export function getFeedingCompleteness({ up_time }: Animal) {
  const daysAtFarm = (hoursAgo(0) - Number(up_time)) / 86_400
  function getPercentage(days: number) {
    // In the sample data, the farm has recorded 97 % of the days since the animal arrived.
    const percentage = Math.round((97 * daysAtFarm) / days)
    return String(Math.max(0, Math.min(100, percentage)))
  }
  return {
    scalea: getPercentage(120),
    scaleb: getPercentage(300),
    scalec: getPercentage(600),
    scaled: getPercentage(900),
  }
}

/** Returns what anybody who knows an animal's chip number may see. */
function getPublicArchive(animal: Animal): CattleArchive {
  // Don't show the prices that the farms have paid.
  const { unit_price, from_merchant, fromInfo, toInfo, ...publicRecord } = toCattleRecord(animal)
  const { merchant_name, merchant_phone, merchant_address, merchant_img } = findShopById(animal.farm) ?? {}
  // Each farm that has kept the animal has a separate record of it.
  const farmRecords = animals.filter(({ xinpian_num }) => xinpian_num === animal.xinpian_num)
  const sellersHoldingPeriod = findSellersHoldingPeriod(farmRecords[0]!)
  const holdingPeriods = farmRecords.map(getHoldingPeriod)
  return {
    ...publicRecord,
    merchant_name,
    merchant_phone,
    merchant_address,
    merchant_img,
    ...getFeedingCompleteness(animal),
    history: sellersHoldingPeriod ? [sellersHoldingPeriod, ...holdingPeriods] : holdingPeriods,
    yingyang: ['粗蛋白', '粗纤维', '钙', '磷', '赖氨酸', '维生素A'],
  }
}

/** The public archive of an animal, and the treatments that its vet adds. */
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
      addHandledCase(animal.id, treatment)
      return ok(null, '提交成功')
    }),
  },
}
