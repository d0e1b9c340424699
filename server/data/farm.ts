import { formatTime } from '../../src/common/time.ts'
import type { CattleRecord, HerdTradeEntry } from '../../src/records/cattle.ts'
import { getPicturePath, type Tint } from '../pictures/paths.ts'
import { hoursAgo, table } from '../tables.ts'

/** ID of the main cattle farm in the sample data. The farm is also a shop with the same ID. */
export const sampleFarmId = 13
/** Names of the sample farm's pens. */
export const penNames = ['母牛栏', '育肥一栏', '育肥二栏'] as const

/** A farm's animal. It gets a chip number (`xinpian_num`) when it enters a pen, and `toInfo` when it is sold. */
export interface Animal extends CattleRecord {
  id: number
  /** ID of the farm that keeps the animal, or that has sold it. */
  farm: number
  pen?: (typeof penNames)[number]
  /** The animal's sale, including the buyer. `id` is the ID of the sale. */
  toInfo?: (HerdTradeEntry & { id: number }) | null
}

export const breeds = ['西门塔尔牛', '安格斯牛', '夏洛莱牛', '利木赞牛', '鲁西黄牛', '川南山地牛']
const animalPictures: [drawing: string, tint: Tint][] = [
  ['cow', 'green'],
  ['ox', 'amber'],
  ['cow', 'sand'],
  ['ox', 'green'],
  ['water-buffalo', 'blue'],
]

/**
 * Returns a Unix time between 8:00 and 8:59 on an earlier day. In the sample data, animals arrive at farms and leave
 * them at this time of day.
 */
function getSampleMorningTime(daysAgo: number) {
  // A different minute each day looks more realistic.
  const minute = (daysAgo * 17) % 60
  return new Date(hoursAgo(24 * daysAgo) * 1000).setHours(8, minute) / 1000
}
const formatSampleMorningTime = (daysAgo: number) => formatTime(getSampleMorningTime(daysAgo))
const formatDateDaysAgo = (daysAgo: number) => formatSampleMorningTime(daysAgo).slice(0, 10)

const sellers = [
  { merchant_name: '石桥镇何家牛场', merchant_phone: '13900000031', merchant_address: '青禾县石桥镇五里坡 2 组' },
  { merchant_name: '南坡村养牛合作社', merchant_phone: '13900000032', merchant_address: '青禾县南坡村 4 组' },
]
const buyers = [
  { merchant_name: '河湾肉牛合作社', merchant_phone: '13900000033', merchant_address: '青禾县河湾镇牛市路 9 号' },
  { merchant_name: '丰谷牧业', merchant_phone: '13900000034', merchant_address: '青禾县丰谷镇工业园 3 号' },
]

/** Creates an animal without a chip. Derives its details from the ID, so that the animals differ. */
function createSampleAnimal(id: number, daysOnFarm: number, daysSinceSale?: number): Animal {
  const [drawing, tint] = animalPictures[id % animalPictures.length]!
  const weightInJin = 420 + ((id * 37) % 260)
  const pricePerJin = 13.5 + (id % 5) * 0.4
  const seller = sellers[id % 2]!
  const wasBought = id % 4 < 2
  const purchase = wasBought
    ? {
        ...seller,
        weight: weightInJin,
        unit_price: pricePerJin.toFixed(1),
        create_at: formatSampleMorningTime(daysOnFarm),
      }
    : null
  const animal: Animal = {
    id,
    farm: sampleFarmId,
    niu_bianhao: id % 9 === 4 ? '' : `SX26${String(id).padStart(4, '0')}`,
    xinpian_num: '',
    niu_cate: breeds[id % breeds.length]!,
    niu_color: id % 3 ? '母牛' : '公牛',
    niu_weight: String(weightInJin),
    unit_price: purchase?.unit_price ?? '',
    yangzhimuchang: '桑溪南坡草场',
    niu_chus: formatDateDaysAgo(daysOnFarm + 240 + ((id * 29) % 200)),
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
    create_time: getSampleMorningTime(daysOnFarm),
    up_time: '',
    health: [],
    before_health: [],
    from_merchant: wasBought ? seller : null,
    fromInfo: purchase,
    toInfo: null,
  }
  if (daysSinceSale === undefined) return animal
  const weightAtSale = weightInJin + (daysOnFarm - daysSinceSale)
  return { ...animal, toInfo: createSampleCattleSale(id, weightAtSale, pricePerJin + 1.2, daysSinceSale) }
}

const createSampleCattleSale = (animalId: number, weightInJin: number, pricePerJin: number, daysAgo: number) => ({
  // Sales have their own IDs, starting at 7000.
  id: 7000 + animalId,
  ...buyers[animalId % 2]!,
  weight: weightInJin,
  unit_price: pricePerJin.toFixed(1),
  create_at: formatSampleMorningTime(daysAgo),
})

export const getChipNumber = (animalId: number) => `1560026${String(animalId).padStart(8, '0')}`

/** Copies an animal, and gives the copy a chip and a pen. Animals enter their pen 3 hours after their registration. */
function addChipAndPen(animal: Animal): Animal {
  const [cowPen, ...fatteningPens] = penNames
  const threeHoursInSeconds = 3 * 3600
  return {
    ...animal,
    xinpian_num: getChipNumber(animal.id),
    up_time: Number(animal.create_time) + threeHoursInSeconds,
    pen: animal.niu_color === '母牛' ? cowPen : fatteningPens[animal.id % 2]!,
  }
}
/** Copies an animal, and gives the copy a genetic test. Customers who scan the beef's label see the test's result. */
const addGeneticTest = (animal: Animal): Animal => ({
  ...animal,
  niu_jyjc_jigou: '国内权威基因检测中心（QH-JY-2026-017）',
  niu_jyjc_num: `QHJY25${animal.id}`,
  niu_jyjc_result: '已存入基因库',
  niu_jyjc_time: formatTime(animal.up_time, 'YYYY-MM-DD'),
})

/** Returns all IDs from `firstId` to `endId - 1`. */
const createIdRange = (firstId: number, endId: number) =>
  Array.from({ length: endId - firstId }, (_, index) => firstId + index)

const createSampleTreatment = (daysAgo: number, symptoms: string, medicine: string, result = '', remark = '') => ({
  create_at: formatSampleMorningTime(daysAgo),
  shouyi: '苏半夏',
  zhengzhuang: symptoms,
  chufang: medicine,
  result_descc: result,
  descc: remark,
})
/** The vet's treatments on the sample farm, oldest first. */
export const treatments = [
  {
    animalId: 112,
    ...createSampleTreatment(63, '口角流涎，舌面有水泡', '碘甘油涂口', '一周后吃草正常', '同栏的都看过了'),
  },
  { animalId: 119, ...createSampleTreatment(48, '肚子胀，不反刍', '消胀片，灌植物油', '当晚消了') },
  { animalId: 127, ...createSampleTreatment(33, '右眼流泪，怕光', '氯霉素眼膏') },
  { animalId: 122, ...createSampleTreatment(30, '拉稀', '黄连素片') },
  { animalId: 118, ...createSampleTreatment(21, '咳嗽，流清鼻涕', '板蓝根注射液', '三天后不咳了', '单独喂温水') },
  {
    animalId: 115,
    ...createSampleTreatment(17, '走路瘸，蹄缝烂', '硫酸铜泡蹄，三天一次', '换药两次后好了', '栏里垫干草'),
  },
  { animalId: 122, ...createSampleTreatment(9, '左后蹄肿', '土霉素，碘伏清洗', '消肿') },
]
/** Returns an animal's treatments, newest first. */
function getTreatmentsOfAnimal(id: number) {
  const treatmentsNewestFirst = treatments.filter(({ animalId }) => animalId === id).toReversed()
  return treatmentsNewestFirst.map(({ animalId, ...treatment }) => treatment)
}
/** ID of the animal that was already treated before it came to the sample farm. */
const animalIdWithEarlierTreatment = 122
const earlierTreatment = createSampleTreatment(160, '疥螨', '伊维菌素', '结痂脱落')

/** The sale of an animal to the sample farm. The animal is on its way, and its arrival isn't confirmed yet. */
const unconfirmedSale = {
  id: 7201,
  merchant_name: '桑溪吴家牛场',
  merchant_phone: '13800000003',
  weight: 612,
  unit_price: '14.6',
  merchant_address: '青禾县桑溪镇南坡 6 组',
  create_at: formatSampleMorningTime(1),
}

/** ID of a second farm, which sells cattle to the sample farm. */
const secondFarmId = 20

export const animals = table('animals', (): Animal[] => [
  // Animals that the sample farm has sold.
  ...createIdRange(101, 109).map((id) => {
    const daysSinceSale = 12 + (109 - id) * 17
    return addGeneticTest(addChipAndPen(createSampleAnimal(id, 420 - (id - 101) * 8, daysSinceSale)))
  }),
  // Animals that the second farm has sold.
  ...createIdRange(141, 151).map((id) => {
    const daysSinceSale = 10 + (id - 141)
    return { ...addChipAndPen(createSampleAnimal(id, 420, daysSinceSale)), farm: secondFarmId }
  }),
  // Animals in the pens of the sample farm. A new one arrived every 12 days.
  ...createIdRange(109, 135).map((id) => ({
    ...addChipAndPen(createSampleAnimal(id, 330 - (id - 109) * 12)),
    health: getTreatmentsOfAnimal(id),
    before_health: id === animalIdWithEarlierTreatment ? [earlierTreatment] : [],
  })),
  // Animals that the sample farm has registered recently. They have no chip yet.
  ...createIdRange(135, 140).map((id) => createSampleAnimal(id, 140 - id)),
  // Animals in the pens of the second farm. One of them is on its way to the sample farm.
  ...createIdRange(201, 204).map((id) => ({
    ...addChipAndPen(createSampleAnimal(id, 260 - (id - 201) * 9)),
    farm: secondFarmId,
    ...(id === 201 && { toInfo: unconfirmedSale }),
  })),
])

/** Returns a farm's animals grouped by status, newest first. Animals in `registered` have no chip yet. */
export function getHerd(farmId: number) {
  const herd = animals.filter(({ farm }) => farm === farmId).toReversed()
  return {
    registered: herd.filter(({ xinpian_num }) => !xinpian_num),
    penned: herd.filter(({ xinpian_num, toInfo }) => xinpian_num && !toInfo),
    sold: herd.filter(({ toInfo }) => toInfo),
  }
}

/**
 * Finds an animal by its chip number. Animals keep their chip when they are sold, so several farms may have a record of
 * the same animal. Returns the newest record, which belongs to the latest owner.
 */
export const findAnimalByChip = (chipNumber: unknown) =>
  animals.findLast(({ xinpian_num }) => xinpian_num && xinpian_num === String(chipNumber))
