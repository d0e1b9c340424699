import { AppointmentPayment, AppointmentStatus } from '../../src/areas/city/hospital/appointments.ts'
import { formatTime } from '../../src/common/time.ts'
import { getAvatarPath, getPicturePath, type Tint } from '../pictures/paths.ts'
import { hoursAgo, nowInSeconds, table } from '../tables.ts'

/** ID of the merchant category that contains all hospitals. */
export const hospitalCategoryId = 116

interface Hospital {
  id: number
  name: string
  sketch: string
  picture: [drawing: string, tint: Tint]
  place: [address: string, latitude: number, longitude: number]
}
export const hospitals: Hospital[] = [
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

/** Departments with their clinics. Each clinic has a name and a consultation fee in yuan. */
export const departments = [
  {
    id: '101',
    hospitalId: 1161,
    name: '内科',
    clinics: [
      ['内科普通门诊', 8],
      ['慢病门诊', 12],
    ],
  },
  { id: '102', hospitalId: 1161, name: '外科', clinics: [['外科普通门诊', 8]] },
  { id: '103', hospitalId: 1161, name: '儿科', clinics: [['儿科普通门诊', 8]] },
  {
    id: '104',
    hospitalId: 1161,
    name: '中医科',
    clinics: [
      ['中医门诊', 10],
      ['针灸推拿', 35],
    ],
  },
  { id: '105', hospitalId: 1161, name: '口腔科', clinics: [] },
  {
    id: '201',
    hospitalId: 1162,
    name: '心血管内科',
    clinics: [
      ['心内普通门诊', 15],
      ['心内专家门诊', 40],
    ],
  },
  {
    id: '202',
    hospitalId: 1162,
    name: '骨科',
    clinics: [
      ['骨科普通门诊', 15],
      ['骨科专家门诊', 40],
    ],
  },
  { id: '203', hospitalId: 1162, name: '眼科', clinics: [['眼科普通门诊', 15]] },
  { id: '204', hospitalId: 1162, name: '皮肤科', clinics: [['皮肤科普通门诊', 15]] },
] as const satisfies { id: string; hospitalId: number; name: string; clinics: [string, number][] }[]

export const getTodaysDate = () => formatTime(nowInSeconds(), 'YYYY-MM-DD')

const slotCapacity = 6
const morningHours = ['08:00', '08:30', '09:00', '09:30', '10:00', '10:30']
const afternoonHours = ['14:00', '14:30', '15:00']

/**
 * Returns a simulated number of bookings for a slot. The number varies by slot and day, so some slots are full. The
 * first slot of each day is always available.
 */
function getSimulatedBookingCount(slotIndex: number, day: string) {
  if (slotIndex === 0) return 2
  const dayOfMonth = Number(day.slice(-2))
  // This formula returns a number between 0 and the capacity, and always the same number for the same slot.
  return (slotIndex * 5 + dayOfMonth) % (slotCapacity + 1)
}

/** Returns the appointment slots of a department. For today, each clinic has one slot, which is valid all day. */
export function getAppointmentSlots(departmentId: unknown, day: string) {
  const clinics = departments.find(({ id }) => id === String(departmentId))?.clinics ?? []
  const hours = day === getTodaysDate() ? ['当天有效'] : [...morningHours, ...afternoonHours]
  return clinics.flatMap(([clinicName, price], clinicIndex) =>
    hours.map((hour, slotIndex) => ({
      RegisterNO: `${departmentId}-${clinicIndex}-${slotIndex}`,
      RegisterName: clinicName,
      Price: price.toFixed(2),
      HBTime: hour,
      StraPrice: '0.00',
      TimeRange: slotIndex < morningHours.length ? '上午' : '下午',
      RegCount: String(slotCapacity),
      ResCount: String(getSimulatedBookingCount(slotIndex, day)),
      Yuyoukz: '1',
    })),
  )
}
export const isAppointmentSlotFull = ({
  RegCount: capacity,
  ResCount: bookedCount,
}: ReturnType<typeof getAppointmentSlots>[number]) => bookedCount === capacity

export const doctors = [
  {
    id: 1,
    userId: 125,
    merchant_id: 1161,
    doctor_name: '何青萍',
    doctor_img: getAvatarPath('woman-health-worker-light', 'teal'),
    tag: '内科主治医师',
    descript: '在桑溪镇卫生院看了十六年内科，擅长高血压、糖尿病和老慢支。话不多，问得细。',
  },
]

interface Patient {
  userId: number
  /** The patient's hospital. Empty until the user chooses one. */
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
const createSamplePatient = (
  userId: number,
  name: string,
  sex: string,
  age: number,
  detail_address: string,
): Patient => ({
  userId,
  merchant_id: 1161,
  name,
  sex,
  age: String(age),
  address: '渝中区 重庆市 重庆市',
  detail_address,
  idcard_a: getPicturePath('identification-card', 'blue'),
  idcard_b: getPicturePath('identification-card', 'red'),
  idcard: '50010119900307002X',
  mobile: `13800000${String(userId - 100).padStart(3, '0')}`,
})
export const patients = table('patients', () => [
  createSamplePatient(101, '林小满', '女', 28, '槐树街18号3单元202'),
  createSamplePatient(102, '周德海', '男', 61, '槐树街12号'),
  createSamplePatient(105, '许木匠', '男', 47, '木器巷3号'),
  createSamplePatient(107, '陈阿婆', '女', 76, '槐花巷6号'),
  createSamplePatient(125, '何青萍', '女', 41, '槐花巷1号宿舍'),
  createSamplePatient(108, '何老师', '女', 29, '书院街8号'),
])
export const findPatientByUser = (userId: number) => patients.find((patient) => patient.userId === userId)

export interface Booking {
  id: number
  userId: number
  hospitalId: number
  slot: Record<string, string>
  /** Unix time at which the patient booked the appointment. */
  bookedAt: number
  /** See `AppointmentStatus`. */
  status: number
  isPaid: boolean
  /** The consulting room. Empty until the patient joins the queue. */
  room_number: string
  /** The patient's number in the queue. Empty until the patient joins the queue. */
  room_sort: string
}

export const consultingRoomNumber = '2'

/** How long the hospital takes to issue a bill after a booking. */
const billingDelayInSeconds = 15
/** Returns the number of the hospital's bill, or an empty string if the hospital hasn't issued the bill yet. */
export function getBillNumber(booking: Booking) {
  const isBilled = nowInSeconds() - booking.bookedAt >= billingDelayInSeconds
  return isBilled ? `GH${10_000 + booking.id}` : ''
}

export const bookings = table('bookings', (): Booking[] => {
  const today = formatTime(hoursAgo(0), 'YYYY-MM-DD')
  const yesterday = formatTime(hoursAgo(24), 'YYYY-MM-DD')
  const createBooking = (
    id: number,
    userId: number,
    status: number,
    isPaid: boolean,
    queueNumber = '',
    day = today,
  ): Booking => ({
    id,
    userId,
    hospitalId: 1161,
    bookedAt: hoursAgo(day === today ? 3 : 30),
    status,
    isPaid,
    room_number: queueNumber && consultingRoomNumber,
    room_sort: queueNumber,
    slot: { DepName: '内科', ...getAppointmentSlots('101', today)[0]!, department_id: '101', time: day },
  })
  return [
    createBooking(1, 101, AppointmentStatus.diagnosed, true, '4', yesterday),
    createBooking(2, 105, AppointmentStatus.diagnosed, true, '10'),
    createBooking(3, 107, AppointmentStatus.inConsultation, true, '11'),
    createBooking(4, 101, AppointmentStatus.waiting, true, '12'),
    createBooking(5, 108, AppointmentStatus.waiting, true, '13'),
    createBooking(6, 102, AppointmentStatus.booked, false),
    createBooking(7, 107, AppointmentStatus.booked, true),
  ]
})

/** Converts a booking to the record that the API returns. */
export const toAppointmentRecord = (booking: Booking) => ({
  id: booking.id,
  // The app sends `row_id` back whenever it changes the status.
  row_id: Number(booking.slot.department_id),
  merchant_id: booking.hospitalId,
  merchant_name: hospitals.find(({ id }) => id === booking.hospitalId)?.name,
  row_data: JSON.stringify(booking.slot),
  create_time: formatTime(booking.bookedAt),
  status: booking.status,
  row_type: booking.isPaid ? AppointmentPayment.paid : AppointmentPayment.unpaid,
  order_number: getBillNumber(booking),
  room_number: booking.room_number,
  room_sort: booking.room_sort,
})
