import type { FarmFeeder, FarmVet } from '../../src/areas/farm/centre/replies.ts'
import type { FarmRole } from '../../src/areas/farm/roles.ts'
import { table } from '../tables.ts'
import type { Person } from './people.ts'
import { findShopByOwner, shops } from './shops.ts'

/** Farm admins, who manage a farm for its owner. The server recognises them by their phone numbers. */
export const farmAdmins = table('farmFeeders', (): (FarmFeeder & { id: number; farm: number })[] => [
  { id: 1, farm: 13, boss_name: '田有根', phone: '13800000014' },
  { id: 2, farm: 13, boss_name: '吴小满', phone: '13900000041' },
])
/** Farm vets. Each farm has at most one. */
export const farmVets = table('farmVets', (): (FarmVet & { id: number; farm: number })[] => [
  { id: 1, farm: 13, shouyi_name: '苏半夏', shouyi_phone: '13800000012' },
  { id: 2, farm: 20, shouyi_name: '孟远山', shouyi_phone: '13800000013' },
])

/** ID of the shop category for cattle farms. */
const cattleFarmCategory = 41
const isCattleFarm = (shopId?: number) =>
  shops.some(({ id, classify_two }) => id === shopId && classify_two === cattleFarmCategory)

/** Returns the ID of the cattle farm that a person owns, or undefined if the person doesn't own one. */
export function findOwnedFarmId(personId: number) {
  const shopId = findShopByOwner(personId)?.id
  return isCattleFarm(shopId) ? shopId : undefined
}

/** Returns the ID of the farm that a person manages as its owner or admin, or undefined if there is none. */
export function findManagedFarmId({ id, mobile }: Person) {
  const adminEntry = farmAdmins.find(({ phone }) => mobile && phone === mobile)
  return findOwnedFarmId(id) ?? adminEntry?.farm
}

/** Returns the IDs of all farms where a person is the vet. */
export function getFarmIdsOfVet({ mobile }: Person) {
  const vetEntries = farmVets.filter(({ shouyi_phone }) => mobile && shouyi_phone === mobile)
  return vetEntries.map(({ farm }) => farm)
}

/** Returns a person's role on a farm: admin, vet, both, or visitor. The farm's owner counts as an admin. */
export function getFarmRole(person: Person): FarmRole {
  const isOwnerOrAdmin = findManagedFarmId(person) !== undefined
  const isVet = getFarmIdsOfVet(person).length > 0
  if (isOwnerOrAdmin) return isVet ? '管理员和兽医' : '管理员'
  return isVet ? '兽医' : '游客'
}
