import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../tables.ts'
import type { Place } from './places.ts'

/**
 * School in the mock data. Its `classes` are the categories that list the school: 255 for campus cards, 609 for tuition
 * fees, and 1312 for after-school care.
 */
interface School extends Place {
  /** Code with which the app identifies the school in requests about campus cards and fees. */
  code: string
  /** 2 if the school only accepts payments in the WeChat mini program. */
  payType?: number
}

export const sxSchoolId = 2356
export const dlSchoolId = 2359
export const donglSchoolId = 2329
export const fengxSchoolId = 2313
export const bashuSchoolId = 2371
/** Id of the school whose campus cards the platform manages itself. */
export const platformSchoolId = 2372
/** Id of the school that has separate API methods for its fees. */
export const separateApiSchoolId = 3428

/** One school for each campus card system, and one school that only charges fees. */
export const schools: School[] = [
  {
    id: platformSchoolId,
    name: '桑溪中心小学',
    sketch: '槐树街上的老学堂，六个年级，中午在校吃饭',
    picture: ['school', 'violet'],
    place: ['青禾县桑溪镇槐树街 2 号', 29.5485, 106.5561],
    code: '101',
    categoryIds: [255, 609, 1312],
  },
  {
    id: sxSchoolId,
    name: '青禾县第一中学',
    sketch: '住校生多，一食堂六点开门',
    picture: ['books', 'blue'],
    place: ['青禾县人民路 88 号', 29.5409, 106.5541],
    code: '102',
    categoryIds: [255],
  },
  {
    id: dlSchoolId,
    name: '桑溪中学',
    sketch: '初中三个年级，骑车的孩子从南门进',
    picture: ['backpack', 'teal'],
    place: ['青禾县桑溪镇学堂路 15 号', 29.5501, 106.5583],
    code: '103',
    categoryIds: [255],
  },
  {
    id: donglSchoolId,
    name: '石桥中学',
    sketch: '过了石桥就是，校车早晚各一趟',
    picture: ['bus', 'amber'],
    place: ['青禾县石桥镇中学路 1 号', 29.5318, 106.5712],
    code: '104',
    categoryIds: [255],
  },
  {
    id: fengxSchoolId,
    name: '南坡小学',
    sketch: '一个年级一个班，操场边就是果园',
    picture: ['seedling', 'green'],
    place: ['青禾县南坡村 1 组', 29.5671, 106.5402],
    code: '105',
    categoryIds: [255, 609],
    payType: 2,
  },
  {
    id: bashuSchoolId,
    name: '河边小学',
    sketch: '六个年级，放学后有延时班',
    picture: ['pencil', 'sand'],
    place: ['青禾县河边路 7 号', 29.5398, 106.5599],
    code: '099',
    categoryIds: [255],
  },
  {
    id: separateApiSchoolId,
    name: '青禾实验学校',
    sketch: '从一年级读到初三，学费按学期交',
    picture: ['microscope', 'pink'],
    place: ['青禾县人民路 120 号', 29.5392, 106.5517],
    code: '106',
    categoryIds: [609, 1312],
  },
]

/** Purchase with a campus card, or a top-up of the card. */
interface CardTransaction {
  /** Unix time in seconds. */
  time: number
  description: string
  place: string
  /** Negative for a purchase. */
  amountInCents: number
}

/** Campus card of a student. */
export interface CampusCard {
  schoolId: number
  /** Number with which the student logs in to the card. */
  account: string
  password: string
  studentName: string
  balanceInCents: number
  isLost: boolean
  /** Id of the user who reported the card as lost. */
  reportedBy?: number
  /** Purchases and top-ups, with the newest first. */
  transactions: CardTransaction[]
}

/** Returns the Unix time shortly after an hour of a past day. */
function getPastTime(daysAgo: number, hour: number) {
  const sameTimeOfDay = new Date(hoursAgo(24 * daysAgo) * 1000)
  return Math.floor(sameTimeOfDay.setHours(hour, 5, 20) / 1000)
}

/** Returns the meals that a student bought in the last six days, and a top-up from the day before. */
function createSampleTransactions(): CardTransaction[] {
  const meals = [0, 1, 2, 3, 4, 5].flatMap((index) => [
    {
      time: getPastTime(index + 1, 12),
      description: '午餐',
      place: index % 2 ? '二食堂' : '一食堂',
      amountInCents: -1250 - (index % 4) * 50,
    },
    { time: getPastTime(index + 1, 7), description: '早餐', place: '一食堂', amountInCents: -450 },
  ])
  return [...meals, { time: getPastTime(7, 8), description: '充值', place: '财务室', amountInCents: 20000 }]
}

const createCampusCard = (
  schoolId: number,
  account: string,
  studentName: string,
  balanceInCents: number,
  isLost = false,
): CampusCard => ({
  schoolId,
  account,
  studentName,
  balanceInCents,
  isLost,
  password: '246810',
  transactions: createSampleTransactions(),
})

export const campusCards = table('pupilCards', () => [
  createCampusCard(platformSchoolId, '20260318', '林一诺', 8650),
  createCampusCard(sxSchoolId, '100231', '周子轩', 12345),
  createCampusCard(sxSchoolId, '100232', '周子涵', 300, true),
  createCampusCard(dlSchoolId, '500101201203040012', '吴雨桐', 4520),
  createCampusCard(dlSchoolId, '500101201109150020', '吴浩然', 1800, true),
  createCampusCard(donglSchoolId, '6013', '许知远', 7705),
  createCampusCard(donglSchoolId, '6014', '许知行', 0, true),
  createCampusCard(fengxSchoolId, '3107', '何小禾', 2360),
  createCampusCard(bashuSchoolId, '20260907', '罗小雨', 5140),
  createCampusCard(bashuSchoolId, '20260908', '罗小满', 960, true),
])

export const findCampusCard = (schoolId: unknown, account: unknown) =>
  campusCards.find((card) => card.schoolId === Number(schoolId) && card.account === String(account))

export function topUpCampusCard(card: CampusCard, amountInCents: number) {
  card.balanceInCents += amountInCents
  card.transactions.unshift({ time: nowInSeconds(), description: '充值', place: '微信', amountInCents })
}

/** Fee that a school charges for one student. */
interface SchoolFee {
  id: number
  merchant_id: number
  bill_name: string
  bill_number: string
  total_fee: string
  /** 1 for an unpaid fee, 2 for a paid fee. */
  status: number
  /** Month in which the fee can be paid, such as "202612". Empty if the fee can be paid at any time. */
  water_month: string
}

/** Returns a month in the format "202612". `monthsFromNow` is 0 for the current month and negative for a past month. */
function getBillingMonth(monthsFromNow: number) {
  const today = new Date(hoursAgo(0) * 1000)
  const firstDay = new Date(today.getFullYear(), today.getMonth() + monthsFromNow, 1)
  return formatTime(firstDay.getTime() / 1000, 'YYYYMM')
}

/** Returns five fees of a student: one is paid, two can be paid now, one is overdue and one is due next month. */
function createSampleFees(firstId: number, merchant_id: number, bill_name: string, bill_number: string): SchoolFee[] {
  const fees = [
    { total_fee: '180.00', status: 2, water_month: getBillingMonth(-1) },
    { total_fee: '180.00', status: 1, water_month: getBillingMonth(0) },
    { total_fee: '165.00', status: 1, water_month: getBillingMonth(-2) },
    { total_fee: '180.00', status: 1, water_month: getBillingMonth(1) },
    { total_fee: '620.00', status: 1, water_month: '' },
  ]
  return fees.map((fee, index) => ({ id: firstId + index, merchant_id, bill_name, bill_number, ...fee }))
}

export const schoolFees = table('schoolFees', () => [
  ...createSampleFees(8801, platformSchoolId, '林一诺', '20260318'),
  ...createSampleFees(8811, fengxSchoolId, '何小禾', '3107'),
  ...createSampleFees(8821, separateApiSchoolId, '赵可心', '20250612'),
])

export const findSchoolFee = (id: unknown) => schoolFees.find((fee) => fee.id === Number(id))

interface TopUpReservation {
  id: number
  /** Account of the campus card. */
  account: string
  amountInCents: number
}

/** Reserved top-ups. The DL card system only accepts payments for top-ups that were reserved before. */
export const topUpReservations = table('cardReservations', (): TopUpReservation[] => [])

/** Reserves a top-up and returns the id of the reservation. */
export function reserveTopUp(account: string, amountInCents: number) {
  const id = nextId(topUpReservations)
  topUpReservations.push({ id, account, amountInCents })
  return id
}
