import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, nowInSeconds, table } from '../tables.ts'
import { getAvatarPath, getPicturePath, type Tint } from '../pictures/paths.ts'

/** For what hospitals are listed among the merchants. */
export const hospitalClass = 116

export const hospitals: {
  id: number
  name: string
  sketch: string
  picture: [string, Tint]
  place: [string, number, number]
}[] = [
  {
    id: 1161,
    name: '桑溪镇卫生院',
    sketch: '街上的老卫生院，看常见病，周末也开门',
    picture: ['hospital', 'teal'],
    place: ['青禾县桑溪镇槐花巷 1 号', 29.5489, 106.5558],
  },
  {
    id: 1162,
    name: '青禾县人民医院',
    sketch: '县里最大的医院，专科齐，门口就是公交站',
    picture: ['ambulance', 'red'],
    place: ['青禾县人民路 120 号', 29.5403, 106.5547],
  },
]

/** Departments, with their clinics and what a visit costs. */
export const departments = [
  {
    id: '101',
    hospital: 1161,
    name: '内科',
    clinics: [
      ['内科普通门诊', 8],
      ['慢病门诊', 12],
    ],
  },
  { id: '102', hospital: 1161, name: '外科', clinics: [['外科普通门诊', 8]] },
  { id: '103', hospital: 1161, name: '儿科', clinics: [['儿科普通门诊', 8]] },
  {
    id: '104',
    hospital: 1161,
    name: '中医科',
    clinics: [
      ['中医门诊', 10],
      ['针灸推拿', 35],
    ],
  },
  { id: '105', hospital: 1161, name: '口腔科', clinics: [] },
  {
    id: '201',
    hospital: 1162,
    name: '心血管内科',
    clinics: [
      ['心内普通门诊', 15],
      ['心内专家门诊', 40],
    ],
  },
  {
    id: '202',
    hospital: 1162,
    name: '骨科',
    clinics: [
      ['骨科普通门诊', 15],
      ['骨科专家门诊', 40],
    ],
  },
  { id: '203', hospital: 1162, name: '眼科', clinics: [['眼科普通门诊', 15]] },
  { id: '204', hospital: 1162, name: '皮肤科', clinics: [['皮肤科普通门诊', 15]] },
] as const satisfies { id: string; hospital: number; name: string; clinics: [string, number][] }[]

export const today = () => formatTime(nowInSeconds(), 'YYYY-MM-DD')

const places = 6
const hours = ['08:00', '08:30', '09:00', '09:30', '10:00', '10:30', '14:00', '14:30', '15:00']

/** What a department offers on a day. Some hours are taken; today one simply waits for one's turn. */
export function slotsOn(department: unknown, time: string) {
  const clinics = departments.find(({ id }) => id === String(department))?.clinics ?? []
  return clinics.flatMap(([RegisterName, price], clinic) =>
    (time === today() ? ['当天有效'] : hours).map((hour, at) => ({
      RegisterNO: `${department}-${clinic}-${at}`,
      RegisterName,
      Price: price.toFixed(2),
      HBTime: hour,
      StraPrice: '0.00',
      TimeRange: at < 6 ? '上午' : '下午',
      RegCount: String(places),
      ResCount: String(at ? (at * 5 + Number(time.slice(-2))) % (places + 1) : 2),
      Yuyoukz: '1',
    })),
  )
}
export const isFull = ({ RegCount, ResCount }: ReturnType<typeof slotsOn>[number]) => ResCount === RegCount

export const doctors = [
  {
    id: 1,
    user: 125,
    merchant_id: 1161,
    doctor_name: '何青萍',
    doctor_img: getAvatarPath('woman-health-worker-light', 'teal'),
    tag: '内科主治医师',
    descript: '在桑溪镇卫生院看了十六年内科，擅长高血压、糖尿病和老慢支。话不多，问得细。',
  },
]

interface Patient {
  user: number
  merchant_id: number | ''
  name: string
  sex: string
  age: string
  address: string
  detail_address: string
  idcard_a: string
  idcard_b: string
  idcard: string
  mobile: string
}
const patient = (user: number, name: string, sex: string, age: number, detail_address: string): Patient => ({
  user,
  merchant_id: 1161,
  name,
  sex,
  age: String(age),
  address: '渝中区 重庆市 重庆市',
  detail_address,
  idcard_a: getPicturePath('identification-card', 'blue'),
  idcard_b: getPicturePath('identification-card', 'red'),
  idcard: '50010119900307002X',
  mobile: `13800000${String(user - 100).padStart(3, '0')}`,
})
export const patients = table('patients', () => [
  patient(101, '林小满', '女', 28, '槐树街18号3单元202'),
  patient(102, '周德海', '男', 61, '槐树街12号'),
  patient(105, '许木匠', '男', 47, '木器巷3号'),
  patient(107, '陈阿婆', '女', 76, '槐花巷6号'),
  patient(125, '何青萍', '女', 41, '槐花巷1号宿舍'),
  patient(108, '何老师', '女', 29, '书院街8号'),
])
export const patientOf = (user: number) => patients.find((one) => one.user === user)

export interface Booking {
  id: number
  user: number
  hospital: number
  slot: Record<string, string>
  /** Unix seconds. */
  made: number
  status: number
  paid: boolean
  room_number: string
  room_sort: string
}

const billedAfter = 15
/** The hospital makes out its bill some seconds after the booking. */
export const billOf = ({ id, made }: Booking) => (nowInSeconds() - made < billedAfter ? '' : `GH${10_000 + id}`)

export const bookings = table('bookings', (): Booking[] => {
  const [day, yesterday] = [0, 24].map((hours) => formatTime(hoursAgo(hours), 'YYYY-MM-DD'))
  const booked = (id: number, user: number, status: number, paid: boolean, sort = '', time = day!): Booking => ({
    id,
    user,
    hospital: 1161,
    made: hoursAgo(time === day ? 3 : 30),
    status,
    paid,
    room_number: sort && '2',
    room_sort: sort,
    slot: { DepName: '内科', ...slotsOn('101', day!)[0]!, department_id: '101', time },
  })
  return [
    booked(1, 101, 2, true, '4', yesterday),
    booked(2, 105, 2, true, '10'),
    booked(3, 107, 4, true, '11'),
    booked(4, 101, 3, true, '12'),
    booked(5, 108, 3, true, '13'),
    booked(6, 102, 1, false),
    booked(7, 107, 1, true),
  ]
})

export const bookingRecord = (booking: Booking) => ({
  id: booking.id,
  row_id: Number(booking.slot.department_id),
  merchant_id: booking.hospital,
  merchant_name: hospitals.find(({ id }) => id === booking.hospital)?.name,
  row_data: JSON.stringify(booking.slot),
  create_time: formatTime(booking.made),
  status: booking.status,
  row_type: booking.paid ? 2 : 1,
  order_number: billOf(booking),
  room_number: booking.room_number,
  room_sort: booking.room_sort,
})
