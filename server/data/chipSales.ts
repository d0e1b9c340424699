import type { FarmRole } from '../../src/areas/farm/roles.ts'
import { deposit, paid, signed, unpaid, cancelled, type CartLine } from '../../src/areas/farm/chips/sale.ts'
import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../tables.ts'
import { firstChipSaleId } from '../pay.ts'
import { findAnimalByChip, animals, pens, type Animal } from './farm.ts'
import { findFarmId, getFarmIdsOfVet } from './farmPeople.ts'
import { people, type Person } from './people.ts'
import { findShopById } from './shops.ts'

/** An animal on its way to a buyer, with what it weighed and cost. */
export interface Sold {
  xinpian_num: string
  weight: string
  unit_price: string
}
export interface Sale {
  id: number
  farm: number
  status: number
  sold: Sold[]
  created: number
  nickname: string
  /** Who has it is the buyer. */
  phone: string
  address: string
  message: string
}

const chipOf = (id: number) => animals.find((one) => one.id === id)!.xinpian_num!
const sale = (
  id: number,
  farm: number,
  status: number,
  animal: number,
  [nickname, phone, address]: string[],
): Sale => ({
  id,
  farm,
  status,
  nickname: nickname!,
  phone: phone!,
  address: address!,
  message: '',
  created: hoursAgo(30 + id - firstChipSaleId),
  sold: [{ xinpian_num: chipOf(animal), weight: '612', unit_price: '14.6' }],
})
const wu = ['吴春生', '13800000003', '青禾县桑溪镇南坡 6 组']
const meng = ['孟远山', '13800000013', '青禾县石桥镇五里坡 7 组']

/** One waits to be signed for, one has been, one isn't paid yet. */
export const sales = table('chipSales', () => [
  sale(firstChipSaleId, 20, signed, 130, wu),
  sale(firstChipSaleId + 1, 20, paid, 201, wu),
  sale(firstChipSaleId + 2, 13, unpaid, 128, meng),
])

interface Line extends CartLine {
  id: number
  farm: number
  xinpian_num: string
}
export const createChipCartLine = (id: number, animal: number, weight: string, unit_price: string): Line => {
  const { farm, xinpian_num = '', niu_cate, niu_color } = animals.find((one) => one.id === animal)!
  return { id, farm, xinpian_num, niu_cate, niu_color, weight, unit_price, dingjin: deposit }
}
export const cart = table('chipCart', () => [
  createChipCartLine(1, 124, '586', '14.2'),
  createChipCartLine(2, 125, '540', '13.8'),
])

export const findSaleByChip = (chip: unknown, ...states: number[]) =>
  sales.findLast(({ sold, status }) => states.includes(status) && sold.some((one) => one.xinpian_num === String(chip)))

/** Who has paid for an animal runs it from then on, also while it is on its way. */
export function getRoleForAnimal(me: Person, { farm, toInfo }: Animal): FarmRole {
  const runs = toInfo ? toInfo.merchant_phone === me.mobile : findFarmId(me) === farm
  const heals = !toInfo && getFarmIdsOfVet(me).includes(farm)
  if (runs) return heals ? '管理员和兽医' : '管理员'
  return heals ? '兽医' : '游客'
}
/** 0: waits to be signed for; 1: has been; 2: never came by such a sale. */
export function getDeliveryStatus(chip: unknown) {
  const status = findSaleByChip(chip, paid, signed)?.status
  return status === paid ? 0 : status === signed ? 1 : 2
}

/** The animal of a farm that can still be sold. */
export const findSellableAnimal = (farm: number, chip: unknown) => {
  const found = findAnimalByChip(chip)
  return found?.farm === farm && !found.toInfo ? found : undefined
}

/** The animals change their owner. */
export function transferSoldAnimals(one: Sale) {
  one.status = paid
  for (const { xinpian_num, weight, unit_price } of one.sold) {
    const animal = findSellableAnimal(one.farm, xinpian_num)
    if (!animal) continue
    const buyer = { merchant_name: one.nickname, merchant_phone: one.phone, merchant_address: one.address }
    animal.toInfo = { id: 7000 + animal.id, ...buyer, weight, unit_price, create_at: formatTime(nowInSeconds()) }
  }
}

/** They stand in the pen of the buyer, if he has one. */
export function deliverSoldAnimals(one: Sale) {
  one.status = signed
  const buyer = people.find(({ mobile }) => mobile === one.phone)
  const farm = buyer && findFarmId(buyer)
  const { merchant_name, merchant_phone, merchant_address } = findShopById(one.farm)!
  for (const { xinpian_num, weight, unit_price } of farm ? one.sold : []) {
    const old = findAnimalByChip(xinpian_num)!
    const seller = { merchant_name, merchant_phone, merchant_address }
    animals.push({
      ...old,
      id: nextId(animals),
      farm: farm!,
      pen: pens[0],
      niu_weight: weight,
      unit_price,
      up_time: nowInSeconds(),
      toInfo: null,
      health: [],
      before_health: [...(old.health ?? []), ...(old.before_health ?? [])],
      from_merchant: seller,
      fromInfo: { ...seller, weight, unit_price, create_at: formatTime(nowInSeconds()) },
    })
  }
}

/** They are sold, or gone. */
export function removeFromChipCart(chips: string[]) {
  const rest = cart.filter(({ xinpian_num }) => !chips.includes(xinpian_num))
  cart.splice(0, Infinity, ...rest)
}

/** Nobody pays for an animal that has been offered to somebody else since. */
export function cancelUnpaidSales(chips: string[]) {
  for (const one of sales) {
    if (one.status === unpaid && one.sold.some(({ xinpian_num }) => chips.includes(xinpian_num))) one.status = cancelled
  }
}
