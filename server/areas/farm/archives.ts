import { formatTime } from '../../../src/common/time.ts'
import type { CattleArchive, HealthEntry, HoldingPeriod } from '../../../src/records/cattle.ts'
import { ok, refuse, type Area } from '../../area.ts'
import { requireVet } from '../../requireFarm.ts'
import { hoursAgo, nowInSeconds } from '../../tables.ts'
import { findAnimalByChip, animals, type Animal } from '../../data/farm.ts'
import { findShopById } from '../../data/shops.ts'
import { recordOf } from './herd.ts'
import { addHandled } from './vet.ts'

const unknown = () => refuse('没有找到这个芯片')

const withHealth = (health: HealthEntry[]): Partial<HoldingPeriod> => ({ ...health[0], health })

/** The farm from which the first one with this chip had the animal. */
function before({ fromInfo, before_health }: Animal): HoldingPeriod[] {
  if (!fromInfo) return []
  const { weight, create_at, unit_price, ...merInfo } = fromInfo
  return [{ merInfo, chulan_time: create_at, chulan_weight: weight, ...withHealth(before_health ?? []) }]
}

function holderOf(animal: Animal): HoldingPeriod {
  const { health, shouyi_phone } = recordOf(animal)
  const { merchant_name, merchant_phone, merchant_address } = findShopById(animal.farm) ?? {}
  return {
    merInfo: { merchant_name, merchant_phone, merchant_address },
    rulan_time: formatTime(animal.up_time),
    rulan_weight: animal.niu_weight,
    chulan_time: animal.toInfo?.create_at ?? '',
    chulan_weight: animal.toInfo?.weight ?? '',
    ...withHealth(health ?? []),
    shouyi_phone,
  }
}

/** How complete its feeding records are: the longer an animal has been in the pen, the more of each span has been written down. */
export function completenessOf({ up_time }: Animal) {
  const daysHere = (hoursAgo(0) - Number(up_time)) / 86_400
  const share = (days: number) => String(Math.max(0, Math.min(100, Math.round((97 * daysHere) / days))))
  return { scalea: share(120), scaleb: share(300), scalec: share(600), scaled: share(900) }
}

/** What anybody learns by a chip. */
function archiveOf(animal: Animal): CattleArchive {
  // What was paid for it is between the farms.
  const { unit_price, from_merchant, fromInfo, toInfo, ...open } = recordOf(animal)
  const { merchant_name, merchant_phone, merchant_address, merchant_img } = findShopById(animal.farm) ?? {}
  const held = animals.filter(({ xinpian_num }) => xinpian_num === animal.xinpian_num)
  return {
    ...open,
    merchant_name,
    merchant_phone,
    merchant_address,
    merchant_img,
    ...completenessOf(animal),
    history: [...before(held[0]!), ...held.map(holderOf)],
    yingyang: ['粗蛋白', '粗纤维', '钙', '磷', '赖氨酸', '维生素A'],
  }
}

/** What is known of an animal by its chip, and what its vet adds. */
export const cattleArchiveArea: Area = {
  cattel: {
    goodDetailFromXp({ xinpian_num }, { me }) {
      const found = findAnimalByChip(xinpian_num)
      const { user_nickname = '' } = me?.record ?? {}
      return found ? ok({ ...archiveOf(found), userInfo: { user_nickname, mobile: me?.mobile ?? '' } }) : unknown()
    },
    upHealth: requireVet(({ xinpian_num, zhengzhuang, chufang, resultDescc, descc }, farms, me) => {
      const found = findAnimalByChip(xinpian_num)
      if (!found || found.toInfo || !farms.includes(found.farm)) return refuse('无权限')
      if (!zhengzhuang) return refuse('请输入症状')
      const [shouyi, create_at] = [me.record.user_nickname, formatTime(nowInSeconds())]
      const told = { zhengzhuang, chufang, result_descc: resultDescc, descc }
      found.health = [{ create_at, shouyi, ...told }, ...(found.health ?? [])]
      addHandled(found.id, { create_at, ...told })
      return ok(null, '提交成功')
    }),
  },
}
