/*
 * Holds slaughter and cutting orders with their animals, the labels stuck on the beef, and the
 * lookups that work on both. Each sample order starts from the common fields that `order` builds,
 * with animals from `line`, and then gets certificate fields spread over it. Labels point back to
 * an order and, on packs, to one of its lines by ID. `lineOf` searches the shared `orders`, and
 * `offered` calls it twice: to leave out animals that are already on an order, and to look up
 * their receiving codes.
 */
import type { ChipLine, MeatOrder } from '../../src/areas/farm/meatOrder.ts'
import { nextId, table, formatHoursAgo } from '../tables.ts'
import { getPicturePath, getQrCodePath } from '../pictures/paths.ts'
import { findAnimalByChip, animals, getChipNumber } from './farm.ts'
import { cuttingPlantId, slaughterhouseId } from './market.ts'
import type { Person } from './people.ts'
import { findShopById, findShopByOwner } from './shops.ts'

/**
 * TypeScript infers plain `number` for these, so it can't catch a type passed where a status
 * belongs: `slaughtered` and `finished` are both 1.
 */
export const [slaughtered, cut] = [1, 2]
export const [open, finished] = [0, 1]

/** What somebody does with cattle: 2 slaughters them, 3 cuts the beef. */
export function getMeatWorksRole(me: Person) {
  const roles: Record<number, number> = { [slaughterhouseId]: 2, [cuttingPlantId]: 3 }
  // A user without a shop looks up key 0, which has no entry as long as neither plant has that ID.
  // Owners of other shops get 0 too.
  return roles[findShopByOwner(me.id)?.id ?? 0] ?? 0
}

export interface Line extends ChipLine {
  id: number
  niu_xinpian: string
  jieliuma: string
}
export interface Order extends MeatOrder {
  id: number
  order_num: string
  type: number
  status: number
  detail: Line[]
}

/**
 * `order` also uses this date, without its hyphens, inside the order number.
 */
const day = (hours: number) => formatHoursAgo(hours).slice(0, 10)

/**
 * The prefix is itself the key of the picture, so `img_b` gives `img_b`, `img_b_num` and so on.
 * The keys are computed, so the type checker won't notice a misspelt prefix.
 */
const certificate = (prefix: string, office: string, number: string, hours: number) => ({
  [prefix]: `${getPicturePath('scroll', 'amber')}|`,
  [`${prefix}_jigou_name`]: office,
  [`${prefix}_num`]: number,
  [`${prefix}_result`]: '合格',
  [`${prefix}_time`]: day(hours),
})
/**
 * The result is filled in even here, so look at the picture or number to see whether a certificate
 * is missing.
 */
const blank = (prefix: string) => ({
  [prefix]: '',
  [`${prefix}_jigou_name`]: '',
  [`${prefix}_num`]: '',
  [`${prefix}_time`]: '',
  [`${prefix}_result`]: '合格',
})

/**
 * For animal 101 this gives the receiving code JN26101 and the test number QHJY260101. Without a
 * test, the five test fields stay present as empty strings.
 */
const line = (id: number, animal: number, tested = true): Line => ({
  id,
  niu_xinpian: getChipNumber(animal),
  jieliuma: `JN26${animal}`,
  this_jyjc: tested ? `GY-26-${4000 + animal}` : '',
  this_jyjc_jigou: tested ? '国内权威基因检测中心（QH-JY-2026-017）' : '',
  this_jyjc_num: tested ? `QHJY${260_000 + animal}` : '',
  this_jyjc_result: tested ? '与基因库原牛只匹配一致' : '',
  this_jyjc_time: tested ? day(170) : '',
})

/**
 * `good_num` is independent of the lines: order 2102 has 4 but lists one animal. Its `shiji_count`
 * is 0 because only finished orders count their lines.
 */
const order = (id: number, type: number, status: number, hours: number, good_num: number, detail: Line[]): Order => ({
  id,
  type,
  status,
  good_num,
  detail,
  order_num: `${type === slaughtered ? 'TZ' : 'FG'}${day(hours).replaceAll('-', '')}${id}`,
  shiji_count: status === finished ? detail.length : 0,
  create_at: formatHoursAgo(hours),
})

/**
 * Animals 101 and 102 are on both a slaughter and a cutting order, which works because `lineOf`
 * searches one type at a time.
 */
export const orders = table('meatOrders', (): Order[] => [
  {
    ...order(2101, slaughtered, finished, 190, 3, [line(1, 101), line(2, 102), line(3, 103)]),
    ...certificate('img', '青禾县动物卫生监督所', 'DJ51026101', 190),
    ...certificate('img_c', '桑溪牛羊屠宰点质检室', 'TZ2612-08', 188),
    img_other: `${getPicturePath('test-tube', 'teal')}|`,
    img_other_time: day(189),
  },
  {
    ...order(2102, slaughtered, open, 20, 4, [line(4, 104, false)]),
    ...certificate('img', '青禾县动物卫生监督所', 'DJ51026122', 20),
    ...blank('img_c'),
    img_other: '',
    img_other_time: '',
  },
  {
    ...order(2201, cut, finished, 160, 2, [line(5, 101), line(6, 102)]),
    ...certificate('img_a', '青禾县动物卫生监督所', '具体编号见包装上标识', 158),
    ...certificate('img_b', '青禾县肉品检验站', 'RP2612-0415', 158),
    ...certificate('img_c', '青禾鲜牛肉分割厂质检室', 'FG2612-03', 157),
  },
  {
    ...order(2202, cut, open, 8, 3, []),
    ...certificate('img_c', '青禾鲜牛肉分割厂质检室', 'FG2612-11', 8),
    ...blank('img_a'),
    ...blank('img_b'),
  },
])

/** A label for beef. Rolls of labels have a code of their own, which binds them all at once. */
interface Label {
  id: number
  patty: boolean
  roll?: number
  /** The order that it is bound to, and the line of the animal if it is on a pack. */
  order?: number
  line?: number
}
/**
 * The ID is set after the spread. Ranges must not overlap: the first row below ends at 880012 and
 * the next starts at 880013, so a higher count there would duplicate IDs.
 */
const labelRow = (from: number, count: number, more: Omit<Label, 'id'>): Label[] =>
  Array.from({ length: count }, (_, index) => ({ ...more, id: from + index }))
export const labels = table('beefLabels', () => [
  ...labelRow(880_001, 12, { patty: false, order: 2201, line: 5 }),
  ...labelRow(880_013, 2, { patty: false, order: 2201, line: 6 }),
  ...labelRow(880_021, 3, { patty: false }),
  ...labelRow(880_031, 5, { patty: false, roll: 990_003 }),
  ...labelRow(890_001, 3, { patty: true, order: 2201 }),
  ...labelRow(890_011, 3, { patty: true }),
  ...labelRow(890_021, 5, { patty: true, roll: 990_012 }),
])

/** What is printed on a label. */
export const labelText = (id: number, patty = false) =>
  patty
    ? `https://qinghe.example/index/index/downloadc?id=${id}`
    : `https://qinghe.example/index/index/#/pages/buysellcattle/info?id=${id}`
export const labelPicture = (id: number, patty = false) => `/img${getQrCodePath(labelText(id, patty))}`

/**
 * Line IDs run on across orders (1 to 6 in the samples), so the lines of all orders are passed
 * together.
 */
export const nextLine = () => nextId(orders.flatMap(({ detail }) => detail))
/**
 * Returns undefined if no order of the type has the chip. The status doesn't matter, so open
 * orders count too.
 */
export const lineOf = (chip: string, type: number) =>
  orders.filter((one) => one.type === type).flatMap(({ detail }) => detail.filter((one) => one.niu_xinpian === chip))[0]

/** Animals that farms have sold and that aren't on an order of this kind; those with a receiving code come first. */
export function offered(type: number) {
  // An animal has a record at each farm that it was at.
  const chips = new Set(animals.filter(({ toInfo }) => toInfo).map(({ xinpian_num = '' }) => xinpian_num))
  // Records without a chip number share the empty string, which the filter drops. The sort key is
  // 0 with a receiving code and 1 without, and the stable sort keeps the order within both groups.
  // For `slaughtered`, the filter has already removed the animals with a code, so the sort changes
  // nothing.
  return [...chips]
    .filter((chip) => chip && !lineOf(chip, type))
    .map((xinpian_num) => ({ xinpian_num, jieliuma: lineOf(xinpian_num, slaughtered)?.jieliuma ?? '' }))
    .toSorted((a, b) => Number(!a.jieliuma) - Number(!b.jieliuma))
}

const partyOf = (shop: number) => {
  // An unknown shop gives an object with three undefined fields instead of an error.
  const { merchant_name, merchant_phone, merchant_address } = findShopById(shop) ?? {}
  return { merchant_name, merchant_phone, merchant_address }
}
export const slaughterhouse = () => partyOf(slaughterhouseId)
export const cuttingPlant = () => partyOf(cuttingPlantId)
export const farmOfChip = (chip: string) => partyOf(findAnimalByChip(chip)?.farm ?? 0)
