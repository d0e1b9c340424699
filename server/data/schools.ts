import { SchoolFeeStatus } from '../../src/areas/school/card/records.ts'
import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../tables.ts'
import type { Place } from './places.ts'

/** Ids of the categories in which the app lists schools. */
const [campusCardCategoryId, tuitionCategoryId, afterSchoolCareCategoryId] = [255, 609, 1312]

/** A school in the sample data. */
interface School extends Place {
  /** Identifies the school in requests about campus cards and fees. */
  code: string
  /** 2 if parents can only pay the school in the WeChat mini program. */
  payType?: number
}

export const sxSchoolId = 2356
export const dlSchoolId = 2359
export const donglSchoolId = 2329
export const fengxSchoolId = 2313
export const bashuSchoolId = 2371
/** Id of the school that uses the platform's own card system. */
export const platformSchoolId = 2372
/** Id of the only school that has its own API methods for fees. */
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
    categoryIds: [campusCardCategoryId, tuitionCategoryId, afterSchoolCareCategoryId],
  },
  {
    id: sxSchoolId,
    name: '青禾县第一中学',
    sketch: '住校生多，一食堂六点开门',
    picture: ['books', 'blue'],
    place: ['青禾县人民路 88 号', 29.5409, 106.5541],
    code: '102',
    categoryIds: [campusCardCategoryId],
  },
  {
    id: dlSchoolId,
    name: '桑溪中学',
    sketch: '初中三个年级，骑车的孩子从南门进',
    picture: ['backpack', 'teal'],
    place: ['青禾县桑溪镇学堂路 15 号', 29.5501, 106.5583],
    code: '103',
    categoryIds: [campusCardCategoryId],
  },
  {
    id: donglSchoolId,
    name: '石桥中学',
    sketch: '过了石桥就是，校车早晚各一趟',
    picture: ['bus', 'amber'],
    place: ['青禾县石桥镇中学路 1 号', 29.5318, 106.5712],
    code: '104',
    categoryIds: [campusCardCategoryId],
  },
  {
    id: fengxSchoolId,
    name: '南坡小学',
    sketch: '一个年级一个班，操场边就是果园',
    picture: ['seedling', 'green'],
    place: ['青禾县南坡村 1 组', 29.5671, 106.5402],
    code: '105',
    categoryIds: [campusCardCategoryId, tuitionCategoryId],
    payType: 2,
  },
  {
    id: bashuSchoolId,
    name: '河边小学',
    sketch: '六个年级，放学后有延时班',
    picture: ['pencil', 'sand'],
    place: ['青禾县河边路 7 号', 29.5398, 106.5599],
    code: '099',
    categoryIds: [campusCardCategoryId],
  },
  {
    id: separateApiSchoolId,
    name: '青禾实验学校',
    sketch: '从一年级读到初三，学费按学期交',
    picture: ['microscope', 'pink'],
    place: ['青禾县人民路 120 号', 29.5392, 106.5517],
    code: '106',
    categoryIds: [tuitionCategoryId, afterSchoolCareCategoryId],
  },
]

/** A campus card transaction: a purchase or a top-up. */
interface CardTransaction {
  /** Unix time in seconds. */
  time: number
  description: string
  place: string
  /** Negative for a purchase. */
  amountInCents: number
}

/** A student's campus card. */
export interface CampusCard {
  schoolId: number
  /** Account number for the card login, such as the student number or the student's ID card number. */
  account: string
  password: string
  studentName: string
  balanceInCents: number
  isLost: boolean
  /** Id of the user who reported the card as lost. */
  reportedBy?: number
  /** Newest first. */
  transactions: CardTransaction[]
}

/** Returns the Unix time of a sample purchase on an earlier day, a few minutes after the given hour. */
function getSamplePurchaseTime(daysAgo: number, hour: number) {
  const purchaseDate = new Date(hoursAgo(24 * daysAgo) * 1000)
  purchaseDate.setHours(hour, 5, 20)
  return Math.floor(purchaseDate.getTime() / 1000)
}

/** Creates the sample transactions of a card, newest first: a top-up a week ago, and the student's meals since then. */
function createSampleCardTransactions(): CardTransaction[] {
  const lunchPricesInCents = [1250, 1300, 1350, 1400, 1250, 1300]
  const meals = lunchPricesInCents.flatMap((lunchPrice, index) => {
    const daysAgo = index + 1
    const lunchPlace = index % 2 ? '二食堂' : '一食堂'
    return [
      { time: getSamplePurchaseTime(daysAgo, 12), description: '午餐', place: lunchPlace, amountInCents: -lunchPrice },
      { time: getSamplePurchaseTime(daysAgo, 7), description: '早餐', place: '一食堂', amountInCents: -450 },
    ]
  })
  return [...meals, { time: getSamplePurchaseTime(7, 8), description: '充值', place: '财务室', amountInCents: 20000 }]
}

const createSampleCampusCard = (
  schoolId: number,
  account: string,
  studentName: string,
  balanceInCents: number,
  { isLost = false } = {},
): CampusCard => ({
  schoolId,
  account,
  studentName,
  balanceInCents,
  isLost,
  password: '246810',
  transactions: createSampleCardTransactions(),
})

export const campusCards = table('pupilCards', () => [
  createSampleCampusCard(platformSchoolId, '20260318', '林一诺', 8650),
  createSampleCampusCard(sxSchoolId, '100231', '周子轩', 12345),
  createSampleCampusCard(sxSchoolId, '100232', '周子涵', 300, { isLost: true }),
  createSampleCampusCard(dlSchoolId, '500101201203040012', '吴雨桐', 4520),
  createSampleCampusCard(dlSchoolId, '500101201109150020', '吴浩然', 1800, { isLost: true }),
  createSampleCampusCard(donglSchoolId, '6013', '许知远', 7705),
  createSampleCampusCard(donglSchoolId, '6014', '许知行', 0, { isLost: true }),
  createSampleCampusCard(fengxSchoolId, '3107', '何小禾', 2360),
  createSampleCampusCard(bashuSchoolId, '20260907', '罗小雨', 5140),
  createSampleCampusCard(bashuSchoolId, '20260908', '罗小满', 960, { isLost: true }),
])

export const findCampusCard = (schoolId: unknown, account: unknown) =>
  campusCards.find((card) => card.schoolId === Number(schoolId) && card.account === String(account))

export function topUpCampusCard(card: CampusCard, amountInCents: number) {
  card.balanceInCents += amountInCents
  card.transactions.unshift({ time: nowInSeconds(), description: '充值', place: '微信', amountInCents })
}

/** A fee that a school charges one student. */
interface SchoolFee {
  id: number
  merchant_id: number
  /** The student's name. */
  bill_name: string
  /** The student number. */
  bill_number: string
  total_fee: string
  status: SchoolFeeStatus
  /** The only month in which the fee can be paid, such as "202612". Empty if the fee can be paid at any time. */
  water_month: string
}

/** Returns a month in the format "202612": the current month for 0, the next month for 1, the last month for -1. */
function getBillingMonth(monthsFromNow: number) {
  const today = new Date(hoursAgo(0) * 1000)
  const firstDay = new Date(today.getFullYear(), today.getMonth() + monthsFromNow, 1)
  return formatTime(firstDay.getTime() / 1000, 'YYYYMM')
}

/** Creates five fees of a student: one is paid, one is overdue, two can be paid now and one is due next month. */
function createSampleSchoolFees(
  firstId: number,
  schoolId: number,
  studentName: string,
  studentNumber: string,
): SchoolFee[] {
  const { paid, unpaid } = SchoolFeeStatus
  const student = { merchant_id: schoolId, bill_name: studentName, bill_number: studentNumber }
  return [
    { id: firstId, ...student, total_fee: '180.00', status: paid, water_month: getBillingMonth(-1) },
    { id: firstId + 1, ...student, total_fee: '180.00', status: unpaid, water_month: getBillingMonth(0) },
    { id: firstId + 2, ...student, total_fee: '165.00', status: unpaid, water_month: getBillingMonth(-2) },
    { id: firstId + 3, ...student, total_fee: '180.00', status: unpaid, water_month: getBillingMonth(1) },
    { id: firstId + 4, ...student, total_fee: '620.00', status: unpaid, water_month: '' },
  ]
}

export const schoolFees = table('schoolFees', () => [
  ...createSampleSchoolFees(8801, platformSchoolId, '林一诺', '20260318'),
  ...createSampleSchoolFees(8811, fengxSchoolId, '何小禾', '3107'),
  ...createSampleSchoolFees(8821, separateApiSchoolId, '赵可心', '20250612'),
])

export const findSchoolFee = (id: unknown) => schoolFees.find((fee) => fee.id === Number(id))

interface TopUpReservation {
  id: number
  /** The campus card's `account`. */
  account: string
  amountInCents: number
}

/** Top-ups that users have reserved but not paid yet. The DL card system requires a reservation before the payment. */
export const topUpReservations = table('cardReservations', (): TopUpReservation[] => [])

/** Reserves a campus card top-up and returns the reservation's id. */
export function createTopUpReservation(account: string, amountInCents: number) {
  const id = nextId()
  topUpReservations.push({ id, account, amountInCents })
  return id
}
