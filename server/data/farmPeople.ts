import type { FarmFeeder, FarmVet } from '../../src/areas/farm/centre/replies.ts'
import type { FarmRole } from '../../src/areas/farm/roles.ts'
import { table } from '../tables.ts'
import type { Person } from './people.ts'
import { findShopByOwner, shops } from './shops.ts'

/** Who is of a farm's people is known by his phone number. */
export const feeders = table('farmFeeders', (): (FarmFeeder & { id: number; farm: number })[] => [
  { id: 1, farm: 13, boss_name: '田有根', phone: '13800000014' },
  { id: 2, farm: 13, boss_name: '吴小满', phone: '13900000041' },
])
/** Each farm has one at most. */
export const vets = table('farmVets', (): (FarmVet & { id: number; farm: number })[] => [
  { id: 1, farm: 13, shouyi_name: '苏半夏', shouyi_phone: '13800000012' },
  { id: 2, farm: 20, shouyi_name: '孟远山', shouyi_phone: '13800000013' },
])

/** The shops that keep cattle. */
const cattle = 41
const isFarm = (id?: number) => shops.some((one) => one.id === id && one.classify_two === cattle)

/** The farm that somebody owns. */
export const findOwnedFarmId = (personId: number) => {
  const id = findShopByOwner(personId)?.id
  return isFarm(id) ? id : undefined
}
/** The farm that somebody runs, as its owner or one of its staff. */
export const findFarmId = ({ id, mobile }: Person) =>
  findOwnedFarmId(id) ?? feeders.find(({ phone }) => mobile && phone === mobile)?.farm
/** The farms that somebody looks after as their vet. */
export const getFarmIdsOfVet = ({ mobile }: Person) =>
  vets.filter(({ shouyi_phone }) => mobile && shouyi_phone === mobile).map(({ farm }) => farm)

export function getFarmRole(me: Person): FarmRole {
  const [runs, heals] = [findFarmId(me), getFarmIdsOfVet(me).length > 0]
  if (runs) return heals ? '管理员和兽医' : '管理员'
  return heals ? '兽医' : '游客'
}
