import {
  ChipSaleStatus,
  DeliveryStatus,
  depositPerAnimal,
  type ChipCartLine,
} from '../../src/areas/farm/chips/chipSale.ts'
import type { FarmRole } from '../../src/areas/farm/roles.ts'
import { formatTime } from '../../src/common/time.ts'
import type { HerdTradeEntry } from '../../src/records/cattle.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../tables.ts'
import { findAnimalByChip, animals, penNames, type Animal } from './farm.ts'
import { findManagedFarmId, getFarmIdsOfVet } from './farmPeople.ts'
import { people, type Person } from './people.ts'
import { findShopById } from './shops.ts'

/** An animal in a sale, with its weight in 斤 (500 g) and its price in yuan per 斤. */
export interface SoldAnimal {
  xinpian_num: string
  weight: string
  unit_price: string
}
/** A farm's sale of one or more cattle, which are identified by their chip numbers. */
export interface StoredChipSale {
  id: number
  /** ID of the farm that sells the animals. */
  farmId: number
  status: number
  soldAnimals: SoldAnimal[]
  /** Unix time in seconds. */
  createdAt: number
  /** Name of the buyer. */
  nickname: string
  /** Phone number of the buyer. The user with this number can sign for the delivery. */
  phone: string
  /** Address to which the animals are delivered. */
  address: string
  /** The seller's note. */
  message: string
}

interface SampleSale {
  id: number
  farmId: number
  status: number
  animalId: number
  ageInHours: number
  buyer: Pick<StoredChipSale, 'nickname' | 'phone' | 'address'>
}
function createSampleChipSale({ animalId, ageInHours, buyer, ...sale }: SampleSale): StoredChipSale {
  const animal = animals.find(({ id }) => id === animalId)!
  return {
    ...sale,
    ...buyer,
    message: '',
    createdAt: hoursAgo(ageInHours),
    soldAnimals: [{ xinpian_num: animal.xinpian_num!, weight: '612', unit_price: '14.6' }],
  }
}
const wuChunsheng = { nickname: '吴春生', phone: '13800000003', address: '青禾县桑溪镇南坡 6 组' }
const mengYuanshan = { nickname: '孟远山', phone: '13800000013', address: '青禾县石桥镇五里坡 7 组' }

export const chipSales = table('chipSales', () => [
  createSampleChipSale({
    id: 1_500_001,
    farmId: 20,
    status: ChipSaleStatus.signed,
    animalId: 130,
    ageInHours: 30,
    buyer: wuChunsheng,
  }),
  createSampleChipSale({
    id: 1_500_002,
    farmId: 20,
    status: ChipSaleStatus.paid,
    animalId: 201,
    ageInHours: 31,
    buyer: wuChunsheng,
  }),
  createSampleChipSale({
    id: 1_500_003,
    farmId: 13,
    status: ChipSaleStatus.unpaid,
    animalId: 128,
    ageInHours: 32,
    buyer: mengYuanshan,
  }),
])

interface StoredCartLine extends ChipCartLine {
  id: number
  farmId: number
  xinpian_num: string
}

interface NewCartLine {
  id: number
  animalId: number
  /** Weight in 斤 (500 g). */
  weight: string
  /** Price in yuan per 斤. */
  unit_price: string
}

/** Creates the entry for one animal in its farm's sales cart. */
export function createChipCartLine({ id, animalId, weight, unit_price }: NewCartLine): StoredCartLine {
  const { farm, xinpian_num = '', niu_cate, niu_color } = animals.find((animal) => animal.id === animalId)!
  return { id, farmId: farm, xinpian_num, niu_cate, niu_color, weight, unit_price, dingjin: depositPerAnimal }
}
/** Animals in the sales carts of all farms. */
export const chipCartLines = table('chipCart', () => [
  createChipCartLine({ id: 1, animalId: 124, weight: '586', unit_price: '14.2' }),
  createChipCartLine({ id: 2, animalId: 125, weight: '540', unit_price: '13.8' }),
])

/** Finds the latest sale that includes the animal with this chip number and has one of these statuses. */
export function findLatestSaleByChip(chip: unknown, ...statuses: number[]) {
  const includesAnimal = ({ soldAnimals }: StoredChipSale) =>
    soldAnimals.some(({ xinpian_num }) => xinpian_num === String(chip))
  return chipSales.findLast((sale) => statuses.includes(sale.status) && includesAnimal(sale))
}

/**
 * Returns whether the user is an animal's manager, its vet, both, or only a visitor. After a sale, the buyer is the
 * manager, and the seller's vet loses access.
 */
export function getRoleForAnimal(me: Person, { farm: farmId, toInfo: buyer }: Animal): FarmRole {
  const isManager = buyer ? buyer.merchant_phone === me.mobile : findManagedFarmId(me) === farmId
  const isVet = !buyer && getFarmIdsOfVet(me).includes(farmId)
  if (isManager && isVet) return '管理员和兽医'
  if (isManager) return '管理员'
  return isVet ? '兽医' : '游客'
}
/** Returns whether an animal was never sold, is on its way to the buyer, or has been signed for. */
export function getAnimalDeliveryStatus(chip: unknown) {
  const sale = findLatestSaleByChip(chip, ChipSaleStatus.paid, ChipSaleStatus.signed)
  if (!sale) return DeliveryStatus.neverSold
  return sale.status === ChipSaleStatus.paid ? DeliveryStatus.awaitingSignature : DeliveryStatus.signed
}

/** Finds an animal that a farm can sell. Returns undefined if it belongs to another farm or is already sold. */
export function findSellableAnimal(farmId: number, chip: unknown) {
  const animal = findAnimalByChip(chip)
  const isAlreadySold = Boolean(animal?.toInfo)
  return animal?.farm === farmId && !isAlreadySold ? animal : undefined
}

/** Records that a farm has sold an animal. `sale` contains the buyer's contact details, the weight and the price. */
export function recordAnimalSale(animal: Animal, sale: Omit<HerdTradeEntry, 'create_at'>) {
  withdrawAnimalsFromSale([animal.xinpian_num!])
  // Derive the sale's ID from the animal's ID, as the sample data does.
  const saleId = 7000 + animal.id
  animal.toInfo = { id: saleId, ...sale, create_at: formatTime(nowInSeconds()) }
}

/** Marks a sale as paid. From then on, the animals belong to the buyer. */
export function markChipSaleAsPaid(sale: StoredChipSale) {
  sale.status = ChipSaleStatus.paid
  const buyer = { merchant_name: sale.nickname, merchant_phone: sale.phone, merchant_address: sale.address }
  for (const { xinpian_num, weight, unit_price } of sale.soldAnimals) {
    recordAnimalSale(findAnimalByChip(xinpian_num)!, { ...buyer, weight, unit_price })
  }
}

/** Marks a sale as delivered. If the buyer has a farm, adds the animals to its herd. */
export function markChipSaleAsDelivered(sale: StoredChipSale) {
  sale.status = ChipSaleStatus.signed
  const buyer = people.find(({ mobile }) => mobile === sale.phone)
  const buyerFarmId = buyer && findManagedFarmId(buyer)
  if (!buyerFarmId) return
  const { merchant_name, merchant_phone, merchant_address } = findShopById(sale.farmId)!
  const seller = { merchant_name, merchant_phone, merchant_address }
  for (const { xinpian_num, weight, unit_price } of sale.soldAnimals) {
    const sellersRecord = findAnimalByChip(xinpian_num)!
    animals.push({
      ...sellersRecord,
      id: nextId(),
      farm: buyerFarmId,
      pen: penNames[0],
      niu_weight: weight,
      unit_price,
      up_time: nowInSeconds(),
      toInfo: null,
      health: [],
      before_health: [...(sellersRecord.health ?? []), ...(sellersRecord.before_health ?? [])],
      from_merchant: seller,
      fromInfo: { ...seller, weight, unit_price, create_at: formatTime(nowInSeconds()) },
    })
  }
}

/**
 * Removes animals from the sales carts, and cancels their unpaid sales. Call this when a farm sells or deletes animals,
 * so that nobody else can sell or pay for them.
 */
export function withdrawAnimalsFromSale(chips: string[]) {
  const remainingLines = chipCartLines.filter(({ xinpian_num }) => !chips.includes(xinpian_num))
  // Other modules hold a reference to this array, so change it in place.
  chipCartLines.splice(0, chipCartLines.length, ...remainingLines)
  for (const sale of chipSales) {
    const includesChip = sale.soldAnimals.some(({ xinpian_num }) => chips.includes(xinpian_num))
    if (includesChip && sale.status === ChipSaleStatus.unpaid) sale.status = ChipSaleStatus.cancelled
  }
}
