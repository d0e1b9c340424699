import { formatTime } from '../../src/common/time.ts'
import type { CattleRecord, HealthEntry, HerdTradeEntry } from '../../src/records/cattle.ts'
import { hoursAgo, table } from '../tables.ts'
import { getPicturePath, type Tint } from '../pictures/paths.ts'

/** 桑溪吴家牛场, the town's cattle farm, is a shop like others. */
export const farmId = 13
/** Where its animals stand. */
export const pens = ['母牛栏', '育肥一栏', '育肥二栏'] as const

/**
 * An animal is registered first, penned in when it gets a chip, and sold once `toInfo` tells the buyer. Sales have ids of
 * their own.
 */
export interface Animal extends CattleRecord {
  id: number
  /** The shop that keeps it, or has sold it. */
  farm: number
  pen?: (typeof pens)[number]
  toInfo?: (HerdTradeEntry & { id: number }) | null
}

export const breeds = ['西门塔尔牛', '安格斯牛', '夏洛莱牛', '利木赞牛', '鲁西黄牛', '川南山地牛']
const looks: [string, Tint][] = [
  ['cow', 'green'],
  ['ox', 'amber'],
  ['cow', 'sand'],
  ['ox', 'green'],
  ['water-buffalo', 'blue'],
]

/** Animals come and go in the morning. */
const morning = (days: number) => new Date(hoursAgo(24 * days) * 1000).setHours(8, (days * 17) % 60) / 1000
const time = (days: number) => formatTime(morning(days))
const day = (days: number) => time(days).slice(0, 10)

const sellers = [
  { merchant_name: '石桥镇何家牛场', merchant_phone: '13900000031', merchant_address: '青禾县石桥镇五里坡 2 组' },
  { merchant_name: '南坡村养牛合作社', merchant_phone: '13900000032', merchant_address: '青禾县南坡村 4 组' },
]
const buyers = [
  { merchant_name: '河湾肉牛合作社', merchant_phone: '13900000033', merchant_address: '青禾县河湾镇牛市路 9 号' },
  { merchant_name: '丰谷牧业', merchant_phone: '13900000034', merchant_address: '青禾县丰谷镇工业园 3 号' },
]

/** Animals come in by two or three, a fortnight apart; the newest have no chip yet. */
function animal(id: number, daysHere: number, sold?: number): Animal {
  const [breed, cow] = [breeds[id % breeds.length]!, id % 3 > 0]
  const [drawing, tint] = looks[id % looks.length]!
  const weight = 420 + ((id * 37) % 260)
  const bought = id % 4 < 2
  const price = 13.5 + (id % 5) * 0.4
  const from = bought && { ...sellers[id % 2]!, weight, unit_price: price.toFixed(1), create_at: time(daysHere) }
  return {
    id,
    farm: farmId,
    niu_bianhao: id % 9 === 4 ? '' : `SX26${String(id).padStart(4, '0')}`,
    xinpian_num: '',
    niu_cate: breed,
    niu_color: cow ? '母牛' : '公牛',
    niu_weight: String(weight),
    unit_price: from ? from.unit_price : '',
    yangzhimuchang: '桑溪南坡草场',
    niu_chus: day(daysHere + 240 + ((id * 29) % 200)),
    niu_descc: '',
    good_img_thumbnail: getPicturePath(drawing, tint),
    good_img: getPicturePath('label', 'amber'),
    niu_jyhgz: `JY51${260_000 + id}`,
    niu_jyjc: '',
    niu_jyjc_jigou: '',
    niu_jyjc_num: '',
    niu_jyjc_result: '',
    niu_jyjc_time: '',
    jyjcbg: '',
    dwjyhgzm: '',
    dwcpjyhg: '',
    scjdj: '',
    gchgz: '',
    create_time: morning(daysHere),
    up_time: '',
    health: [],
    before_health: [],
    from_merchant: from ? sellers[id % 2]! : null,
    fromInfo: from || null,
    toInfo: null,
    ...(sold === undefined ? {} : soldFor(id, weight + (daysHere - sold), price + 1.2, sold)),
  }
}

const soldFor = (id: number, weight: number, price: number, days: number): Partial<Animal> => ({
  toInfo: { id: 7000 + id, ...buyers[id % 2]!, weight, unit_price: price.toFixed(1), create_at: time(days) },
})

export const getChipNumber = (id: number) => `1560026${String(id).padStart(8, '0')}`
const penned = (one: Animal): Animal => ({
  ...one,
  xinpian_num: getChipNumber(one.id),
  up_time: Number(one.create_time) + 3 * 3600,
  pen: one.niu_color === '母牛' ? pens[0] : pens[1 + (one.id % 2)]!,
})
/** Its genes are known, as the labels on its beef tell. */
const tested = (one: Animal): Animal => ({
  ...one,
  niu_jyjc_jigou: '国内权威基因检测中心（QH-JY-2026-017）',
  niu_jyjc_num: `QHJY25${one.id}`,
  niu_jyjc_result: '已存入基因库',
  niu_jyjc_time: formatTime(one.up_time, 'YYYY-MM-DD'),
})

const count = (from: number, to: number) => Array.from({ length: to - from }, (_, index) => from + index)

const treated = (days: number, zhengzhuang: string, chufang: string, result_descc = '', descc = ''): HealthEntry => ({
  create_at: time(days),
  shouyi: '苏半夏',
  zhengzhuang,
  chufang,
  result_descc,
  descc,
})
/** What the vet has done in the pen so far, oldest first. */
export const treatments = [
  { animal: 112, ...treated(63, '口角流涎，舌面有水泡', '碘甘油涂口', '一周后吃草正常', '同栏的都看过了') },
  { animal: 119, ...treated(48, '肚子胀，不反刍', '消胀片，灌植物油', '当晚消了') },
  { animal: 127, ...treated(33, '右眼流泪，怕光', '氯霉素眼膏') },
  { animal: 122, ...treated(30, '拉稀', '黄连素片') },
  { animal: 118, ...treated(21, '咳嗽，流清鼻涕', '板蓝根注射液', '三天后不咳了', '单独喂温水') },
  { animal: 115, ...treated(17, '走路瘸，蹄缝烂', '硫酸铜泡蹄，三天一次', '换药两次后好了', '栏里垫干草') },
  { animal: 122, ...treated(9, '左后蹄肿', '土霉素，碘伏清洗', '消肿') },
]
const healthOf = (id: number) =>
  treatments
    .filter((one) => one.animal === id)
    .toReversed()
    .map(({ animal, ...entry }) => entry)
/** Where it stood before. */
const before = { animal: 122, health: [treated(160, '疥螨', '伊维菌素', '结痂脱落')] }

/** Sold by its chip, and not signed for yet. */
const onItsWay: Partial<Animal> = {
  toInfo: {
    id: 7201,
    merchant_name: '桑溪吴家牛场',
    merchant_phone: '13800000003',
    weight: 612,
    unit_price: '14.6',
    merchant_address: '青禾县桑溪镇南坡 6 组',
    create_at: time(1),
  },
}

export const animals = table('animals', (): Animal[] => [
  ...count(101, 109).map((id) => tested(penned(animal(id, 420 - (id - 101) * 8, 12 + (109 - id) * 17)))),
  // Of another farm, which has sold them all.
  ...count(141, 151).map((id) => ({ ...penned(animal(id, 420, 10 + (id - 141))), farm: 20 })),
  ...count(109, 135).map((id) => ({
    ...penned(animal(id, 330 - (id - 109) * 12)),
    health: healthOf(id),
    before_health: id === before.animal ? before.health : [],
  })),
  ...count(135, 140).map((id) => animal(id, 140 - id)),
  ...count(201, 204).map((id) => ({
    ...penned(animal(id, 260 - (id - 201) * 9)),
    farm: 20,
    ...(id === 201 && onItsWay),
  })),
])

const isSold = ({ toInfo }: Animal) => !!toInfo
/** The animals of a farm: without a chip yet, in the pen, and sold; the newest first. */
export function getHerd(farm: number) {
  const own = animals.filter((one) => one.farm === farm).toReversed()
  return {
    registered: own.filter((one) => !one.xinpian_num),
    penned: own.filter((one) => one.xinpian_num && !isSold(one)),
    sold: own.filter(isSold),
  }
}

/** Chip numbers are given once, and go with the animal: the farm that has it now. */
export const findAnimalByChip = (chip: unknown) =>
  animals.findLast((one) => one.xinpian_num && one.xinpian_num === String(chip))
