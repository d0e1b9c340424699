import type { MeatOrderAnimal, MeatOrder } from '../../src/areas/farm/meatOrder.ts'
import { getPicturePath, getQrCodePath } from '../pictures/paths.ts'
import { table, formatHoursAgo } from '../tables.ts'
import { findAnimalByChip, animals, getChipNumber } from './farm.ts'
import type { Person } from './people.ts'
import { findShopById, findShopByOwner } from './shops.ts'
import { cuttingPlantId, slaughterhouseId } from './stalls.ts'

/** Slaughter orders belong to the slaughterhouse, cutting orders to the cutting plant. */
export const MeatOrderType = { slaughter: 1, cutting: 2 } as const
export type MeatOrderType = (typeof MeatOrderType)[keyof typeof MeatOrderType]

export const MeatOrderStatus = { open: 0, finished: 1 } as const

/** Codes that tell the app which plant the user owns. */
export const MeatPlantRole = { none: 0, slaughterhouse: 2, cuttingPlant: 3 } as const

/** Returns which plant the user owns, as one of the values of `MeatPlantRole`. */
export function getMeatPlantRole(me: Person) {
  const shopId = findShopByOwner(me.id)?.id
  if (shopId === slaughterhouseId) return MeatPlantRole.slaughterhouse
  if (shopId === cuttingPlantId) return MeatPlantRole.cuttingPlant
  return MeatPlantRole.none
}

/** An animal in an order, with its chip number (`niu_xinpian`) and its receiving code (`jieliuma`). */
export interface StoredOrderAnimal extends MeatOrderAnimal {
  id: number
  niu_xinpian: string
  jieliuma: string
}
export interface StoredMeatOrder extends MeatOrder {
  id: number
  order_num: string
  type: MeatOrderType
  status: number
  detail: StoredOrderAnimal[]
}

const formatDateHoursAgo = (hours: number) => formatHoursAgo(hours).slice(0, 10)

/** Creates the fields of a passed certificate. Their names start with the certificate's key, such as `img_b`. */
const createSampleCertificate = (name: string, institution: string, number: string, ageInHours: number) => ({
  [name]: `${getPicturePath('scroll', 'amber')}|`,
  [`${name}_jigou_name`]: institution,
  [`${name}_num`]: number,
  [`${name}_result`]: '合格',
  [`${name}_time`]: formatDateHoursAgo(ageInHours),
})
/** Creates the fields of a certificate that hasn't been uploaded yet. The form for new orders prefills its result. */
const createMissingSampleCertificate = (name: string) => ({
  [name]: '',
  [`${name}_jigou_name`]: '',
  [`${name}_num`]: '',
  [`${name}_time`]: '',
  [`${name}_result`]: '合格',
})

/** Creates an animal for a sample order, including the fields of its genetic test (`this_jyjc`). */
const createSampleAnimalWithGeneticTest = (id: number, animalId: number): StoredOrderAnimal => ({
  id,
  niu_xinpian: getChipNumber(animalId),
  jieliuma: `JN26${animalId}`,
  this_jyjc: `GY-26-${4000 + animalId}`,
  this_jyjc_jigou: '国内权威基因检测中心（QH-JY-2026-017）',
  this_jyjc_num: `QHJY${260_000 + animalId}`,
  this_jyjc_result: '与基因库原牛只匹配一致',
  this_jyjc_time: formatDateHoursAgo(170),
})
const createSampleAnimalWithoutGeneticTest = (id: number, animalId: number): StoredOrderAnimal => ({
  ...createSampleAnimalWithGeneticTest(id, animalId),
  this_jyjc: '',
  this_jyjc_jigou: '',
  this_jyjc_num: '',
  this_jyjc_result: '',
  this_jyjc_time: '',
})

type SampleOrder = Pick<StoredMeatOrder, 'id' | 'type' | 'status' | 'good_num' | 'detail'> & {
  ageInHours: number
}
function createSampleMeatOrder({ ageInHours, ...order }: SampleOrder): StoredMeatOrder {
  const orderDate = formatDateHoursAgo(ageInHours).replaceAll('-', '')
  const slaughteredCount = order.status === MeatOrderStatus.finished ? order.detail.length : 0
  return {
    ...order,
    order_num: `${getMeatOrderNumberPrefix(order.type)}${orderDate}${order.id}`,
    shiji_count: slaughteredCount,
    create_at: formatHoursAgo(ageInHours),
  }
}
/** Returns the start of an order number: the initials of the Chinese word for slaughter (tuzai) or cutting (fenge). */
export const getMeatOrderNumberPrefix = (type: MeatOrderType) => (type === MeatOrderType.slaughter ? 'TZ' : 'FG')

export const meatOrders = table('meatOrders', (): StoredMeatOrder[] => [
  {
    ...createSampleMeatOrder({
      id: 2101,
      type: MeatOrderType.slaughter,
      status: MeatOrderStatus.finished,
      ageInHours: 190,
      good_num: 3,
      detail: [
        createSampleAnimalWithGeneticTest(1, 101),
        createSampleAnimalWithGeneticTest(2, 102),
        createSampleAnimalWithGeneticTest(3, 103),
      ],
    }),
    ...createSampleCertificate('img', '青禾县动物卫生监督所', 'DJ51026101', 190),
    ...createSampleCertificate('img_c', '桑溪牛羊屠宰点质检室', 'TZ2612-08', 188),
    img_other: `${getPicturePath('test-tube', 'teal')}|`,
    img_other_time: formatDateHoursAgo(189),
  },
  {
    ...createSampleMeatOrder({
      id: 2102,
      type: MeatOrderType.slaughter,
      status: MeatOrderStatus.open,
      ageInHours: 20,
      good_num: 4,
      detail: [createSampleAnimalWithoutGeneticTest(4, 104)],
    }),
    ...createSampleCertificate('img', '青禾县动物卫生监督所', 'DJ51026122', 20),
    ...createMissingSampleCertificate('img_c'),
    img_other: '',
    img_other_time: '',
  },
  {
    ...createSampleMeatOrder({
      id: 2201,
      type: MeatOrderType.cutting,
      status: MeatOrderStatus.finished,
      ageInHours: 160,
      good_num: 2,
      detail: [createSampleAnimalWithGeneticTest(5, 101), createSampleAnimalWithGeneticTest(6, 102)],
    }),
    ...createSampleCertificate('img_a', '青禾县动物卫生监督所', '具体编号见包装上标识', 158),
    ...createSampleCertificate('img_b', '青禾县肉品检验站', 'RP2612-0415', 158),
    ...createSampleCertificate('img_c', '青禾鲜牛肉分割厂质检室', 'FG2612-03', 157),
  },
  {
    ...createSampleMeatOrder({
      id: 2202,
      type: MeatOrderType.cutting,
      status: MeatOrderStatus.open,
      ageInHours: 8,
      good_num: 3,
      detail: [],
    }),
    ...createSampleCertificate('img_c', '青禾鲜牛肉分割厂质检室', 'FG2612-11', 8),
    ...createMissingSampleCertificate('img_a'),
    ...createMissingSampleCertificate('img_b'),
  },
])

/** Type of product that a label is for. Packs of beef and beef patties have different labels. */
export type BeefProduct = 'pack' | 'patty'
/** A label with a QR code, which the cutting plant puts on beef. */
export interface BeefLabel {
  id: number
  product: BeefProduct
  /** ID of the roll that the label belongs to. Scanning the roll's own code binds all of its labels at once. */
  rollId?: number
  /** ID of the cutting order that the label is bound to. */
  orderId?: number
  /** ID of the animal in the cutting order. Missing for patties, which contain beef from several animals. */
  orderAnimalId?: number
}
/** Creates several labels with consecutive IDs. */
const createSampleLabels = (firstId: number, count: number, label: Omit<BeefLabel, 'id'>): BeefLabel[] =>
  Array.from({ length: count }, (_, index) => ({ ...label, id: firstId + index }))
export const beefLabels = table('beefLabels', () => [
  ...createSampleLabels(880_001, 12, { product: 'pack', orderId: 2201, orderAnimalId: 5 }),
  ...createSampleLabels(880_013, 2, { product: 'pack', orderId: 2201, orderAnimalId: 6 }),
  ...createSampleLabels(880_021, 3, { product: 'pack' }),
  ...createSampleLabels(880_031, 5, { product: 'pack', rollId: 990_003 }),
  ...createSampleLabels(890_001, 3, { product: 'patty', orderId: 2201 }),
  ...createSampleLabels(890_011, 3, { product: 'patty' }),
  ...createSampleLabels(890_021, 5, { product: 'patty', rollId: 990_012 }),
])
export const findBeefLabel = (id: unknown, product: BeefProduct) =>
  beefLabels.find((label) => label.id === Number(id) && label.product === product)

/** Returns the URL in a label's QR code, which opens the report about the beef. */
export const getBeefLabelUrl = (id: number, isPatty = false) =>
  isPatty
    ? `https://qinghe.example/index/index/downloadc?id=${id}`
    : `https://qinghe.example/index/index/#/pages/buysellcattle/info?id=${id}`
/** Returns the path of a picture with a label's QR code. */
export const getBeefLabelQrCodePath = (id: number, isPatty = false) =>
  `/img${getQrCodePath(getBeefLabelUrl(id, isPatty))}`

/** Finds an animal by its chip number in the orders of one type: slaughter or cutting. */
export const findAnimalInOrders = (chip: string, type: MeatOrderType) =>
  meatOrders
    .filter((order) => order.type === type)
    .flatMap(({ detail }) => detail)
    .find((animal) => animal.niu_xinpian === chip)

/**
 * Returns the animals that can be added to an order: all sold animals that aren't in another order of the same type.
 * Animals that the slaughterhouse has already received come first. These have a receiving code (`jieliuma`).
 */
export function getAnimalsAvailableForOrder(type: MeatOrderType) {
  const soldAnimals = animals.filter(({ toInfo }) => toInfo)
  // An animal has a separate record at each farm that has kept it, so use each chip number only once.
  const chips = new Set(soldAnimals.map(({ xinpian_num = '' }) => xinpian_num))
  const availableChips = [...chips].filter((chip) => chip && !findAnimalInOrders(chip, type))
  const availableAnimals = availableChips.map((chip) => ({
    xinpian_num: chip,
    jieliuma: findAnimalInOrders(chip, MeatOrderType.slaughter)?.jieliuma ?? '',
  }))
  const receivedAnimals = availableAnimals.filter(({ jieliuma }) => jieliuma)
  const otherAnimals = availableAnimals.filter(({ jieliuma }) => !jieliuma)
  return [...receivedAnimals, ...otherAnimals]
}

function getShopContact(shopId: number) {
  const { merchant_name, merchant_phone, merchant_address } = findShopById(shopId) ?? {}
  return { merchant_name, merchant_phone, merchant_address }
}
export const getSlaughterhouseContact = () => getShopContact(slaughterhouseId)
export const getCuttingPlantContact = () => getShopContact(cuttingPlantId)
/** Returns the contact details of the last farm that kept an animal. */
export const getFarmContactByChip = (chip: string) => getShopContact(findAnimalByChip(chip)?.farm ?? 0)
