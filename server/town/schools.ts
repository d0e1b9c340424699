import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, nextId, now, table } from '../kept.ts'
import type { Place } from './places.ts'

/** Listed for 255 cards, 609 tuition, 1312 hours after class. */
interface School extends Place {
  /** How card systems and fees name it. */
  code: string
  /** 2: money goes through the mini program. */
  payType?: number
}

export const [sxSchool, dlSchool, donglSchool, fengxSchool, bashuSchool, ownSchool, apartSchool] = [
  2356, 2359, 2329, 2313, 2371, 2372, 3428,
] as const

/** The town's schools: one for each card system, and one that only sends bills. */
export const schools: School[] = [
  {
    id: ownSchool,
    name: '桑溪中心小学',
    sketch: '槐树街上的老学堂，六个年级，中午在校吃饭',
    picture: ['school', 'violet'],
    place: ['青禾县桑溪镇槐树街 2 号', 29.5485, 106.5561],
    code: '101',
    classes: [255, 609, 1312],
  },
  {
    id: sxSchool,
    name: '青禾县第一中学',
    sketch: '住校生多，一食堂六点开门',
    picture: ['books', 'blue'],
    place: ['青禾县人民路 88 号', 29.5409, 106.5541],
    code: '102',
    classes: [255],
  },
  {
    id: dlSchool,
    name: '桑溪中学',
    sketch: '初中三个年级，骑车的孩子从南门进',
    picture: ['backpack', 'teal'],
    place: ['青禾县桑溪镇学堂路 15 号', 29.5501, 106.5583],
    code: '103',
    classes: [255],
  },
  {
    id: donglSchool,
    name: '石桥中学',
    sketch: '过了石桥就是，校车早晚各一趟',
    picture: ['bus', 'amber'],
    place: ['青禾县石桥镇中学路 1 号', 29.5318, 106.5712],
    code: '104',
    classes: [255],
  },
  {
    id: fengxSchool,
    name: '南坡小学',
    sketch: '一个年级一个班，操场边就是果园',
    picture: ['seedling', 'green'],
    place: ['青禾县南坡村 1 组', 29.5671, 106.5402],
    code: '105',
    classes: [255, 609],
    payType: 2,
  },
  {
    id: bashuSchool,
    name: '河边小学',
    sketch: '六个年级，放学后有延时班',
    picture: ['pencil', 'sand'],
    place: ['青禾县河边路 7 号', 29.5398, 106.5599],
    code: '099',
    classes: [255],
  },
  {
    id: apartSchool,
    name: '青禾实验学校',
    sketch: '从一年级读到初三，学费按学期交',
    picture: ['microscope', 'pink'],
    place: ['青禾县人民路 120 号', 29.5392, 106.5517],
    code: '106',
    classes: [609, 1312],
  },
]

/** What was paid with a card, or put on it. */
interface Use {
  time: number
  kind: string
  place: string
  /** Less than nothing when it was spent. */
  cents: number
}

export interface PupilCard {
  school: number
  account: string
  password: string
  name: string
  cents: number
  lost: boolean
  /** Who said so. */
  missedBy?: number
  uses: Use[]
}

/** So many days ago, at that hour. */
const at = (days: number, hour: number) => Math.floor(new Date(hoursAgo(24 * days) * 1000).setHours(hour, 5, 20) / 1000)

/** Meals of the last days, the latest first, and the money they were paid with. */
const firstUses = (): Use[] => [
  ...Array.from({ length: 6 }, (_, index) => [
    { time: at(index + 1, 12), kind: '午餐', place: index % 2 ? '二食堂' : '一食堂', cents: -1250 - (index % 4) * 50 },
    { time: at(index + 1, 7), kind: '早餐', place: '一食堂', cents: -450 },
  ]).flat(),
  { time: at(7, 8), kind: '充值', place: '财务室', cents: 20000 },
]

const card = (school: number, account: string, name: string, cents: number, lost = false): PupilCard => ({
  school,
  account,
  name,
  cents,
  lost,
  password: '246810',
  uses: firstUses(),
})

export const cards = table('pupilCards', () => [
  card(ownSchool, '20260318', '林一诺', 8650),
  card(sxSchool, '100231', '周子轩', 12345),
  card(sxSchool, '100232', '周子涵', 300, true),
  card(dlSchool, '500101201203040012', '吴雨桐', 4520),
  card(dlSchool, '500101201109150020', '吴浩然', 1800, true),
  card(donglSchool, '6013', '许知远', 7705),
  card(donglSchool, '6014', '许知行', 0, true),
  card(fengxSchool, '3107', '何小禾', 2360),
  card(bashuSchool, '20260907', '罗小雨', 5140),
  card(bashuSchool, '20260908', '罗小满', 960, true),
])

export const cardOf = (school: unknown, account: unknown) =>
  cards.find((one) => one.school === Number(school) && one.account === String(account))

export function putOn(one: PupilCard, cents: number) {
  one.cents += cents
  one.uses.unshift({ time: now(), kind: '充值', place: '微信', cents })
}

/** A school's bill for a pupil. */
interface Fee {
  id: number
  merchant_id: number
  bill_name: string
  bill_number: string
  total_fee: string
  /** 1 open, 2 paid. */
  status: number
  /** The month in which it is paid; any if it names none. */
  water_month: string
}

/** So many months from now. */
function month(ahead: number) {
  const date = new Date(hoursAgo(0) * 1000)
  return formatTime(new Date(date.getFullYear(), date.getMonth() + ahead, 1).getTime() / 1000, 'YYYYMM')
}

const bills = (firstId: number, merchant_id: number, bill_name: string, bill_number: string): Fee[] =>
  (
    [
      ['180.00', 2, month(-1)],
      ['180.00', 1, month(0)],
      ['165.00', 1, month(-2)],
      ['180.00', 1, month(1)],
      ['620.00', 1, ''],
    ] as const
  ).map(([total_fee, status, water_month], index) => ({
    id: firstId + index,
    merchant_id,
    bill_name,
    bill_number,
    total_fee,
    status,
    water_month,
  }))

export const schoolFees = table('schoolFees', () => [
  ...bills(8801, ownSchool, '林一诺', '20260318'),
  ...bills(8811, fengxSchool, '何小禾', '3107'),
  ...bills(8821, apartSchool, '赵可心', '20250612'),
])
export const schoolFee = (id: unknown) => schoolFees.find((one) => one.id === Number(id))

/** Top-ups that the card system of 桑溪中学 expects. */
export const reservations = table('cardReservations', (): { id: number; account: string; cents: number }[] => [])
export function reserve(account: string, cents: number) {
  const id = nextId(reservations)
  reservations.push({ id, account, cents })
  return id
}
