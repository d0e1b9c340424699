/*
 * Runs hospital appointments for both patients and doctors. A user saves a patient record, then
 * books a slot, and doctors of the same hospital move the booking on. The usual path is `row`,
 * `payd`, and then `editRowLog` for waiting, consultation and diagnosis, one step at a time. The
 * handlers share the `patients` and `bookings` arrays and edit their records in place, so each
 * step depends on the status and payment flag left by the one before.
 */
import { AppointmentStatus } from '../../../src/areas/city/hospital/appointments.ts'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import {
  bookings,
  consultingRoomNumber,
  departments,
  doctors,
  findPatientByUser,
  getBillNumber,
  getAppointmentSlots,
  getTodaysDate,
  hospitals,
  isAppointmentSlotFull,
  patients,
  toAppointmentRecord,
  type Booking,
} from '../../data/hospitals.ts'
import { notifyUser } from '../../data/notices.ts'
import type { Person } from '../../data/people.ts'
import { storePictureIfNew } from '../../files.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { redeemSmsCode } from '../../sms.ts'
import { nextId, nowInSeconds, table } from '../../tables.ts'

const questionnaireAnswers = table('staffAnswers', (): object[] => [])
/**
 * Returns undefined for users who aren't doctors. Callers compare `?.merchant_id` with a booking's
 * hospital, so one comparison refuses both non-doctors and doctors from other hospitals.
 */
const findDoctorByUser = (user: Person) => doctors.find(({ userId }) => userId === user.id)
const notADoctorMessage = '您还不是医生'
const findHospitalBooking = (id: unknown) => bookings.find((booking) => booking.id === Number(id))

/**
 * In the doctor's list, appointments have different IDs, which come from the hospital's own system. The local server
 * simulates these IDs by adding this offset to the booking's ID.
 */
const doctorListIdOffset = 70_000

/** The next status that a doctor can give an appointment, keyed by its current status. */
const nextStatuses: Record<number, number> = {
  [AppointmentStatus.booked]: AppointmentStatus.waiting,
  [AppointmentStatus.waiting]: AppointmentStatus.inConsultation,
  [AppointmentStatus.inConsultation]: AppointmentStatus.diagnosed,
}

/** Returns a department's appointment slots, or no slots if the department belongs to another hospital. */
function getSlotsAtHospital(hospitalId: unknown, departmentId: unknown, day: string) {
  // Department IDs are compared as strings, but hospital IDs as numbers. An unknown department has
  // no `hospitalId` to match, so it gives an empty list.
  const department = departments.find(({ id }) => id === String(departmentId))
  return department?.hospitalId === Number(hospitalId) ? getAppointmentSlots(departmentId, day) : []
}

/**
 * Only the user who made the booking can cancel it, and only before payment, billing or queueing.
 */
function cancelHospitalBooking(booking: Booking, me: Person) {
  const belongsToUser = booking.userId === me.id
  if (!belongsToUser || booking.status !== AppointmentStatus.booked) return refuse('这个预约不能取消')
  const hasBill = getBillNumber(booking) !== ''
  if (booking.isPaid || hasBill) return refuse('医院已经开单，请到窗口取消')
  // The booking stays in the array, so the user's history still shows it, while the duplicate
  // check in `row` ignores it.
  booking.status = AppointmentStatus.cancelled
  return ok(null, '已取消')
}

/** Puts the patient at the end of the queue for the consulting room. */
function addPatientToQueue(booking: Booking) {
  const queueNumbers = bookings.map(({ room_sort }) => Number(room_sort))
  // Comparing numbers rather than strings ranks 10 above 9. The 0 is a lower limit, so the first
  // patient gets number 1; after a highest number of 4, the next patient gets 5.
  const lastQueueNumber = Math.max(0, ...queueNumbers)
  booking.room_number = consultingRoomNumber
  booking.room_sort = String(lastQueueNumber + 1)
}

export const hospitalArea: Area = {
  registration: {
    getPatient: requireLogin((_fields, { me }) => {
      const patient = findPatientByUser(me.id)
      // Having no patient record yet is a normal answer with null, not an error.
      if (!patient) return ok(null)
      const { userId: _userId, ...record } = patient
      const hospital = hospitals.find(({ id }) => id === patient.merchant_id)
      // A patient who hasn't chosen a hospital through `BindHospital` gets the record without the
      // merchant fields.
      if (!hospital) return ok(record)
      const [address] = hospital.place
      return ok({
        ...record,
        merchant: { merchant_name: hospital.name, merchant_img: getPicturePath(...hospital.picture) },
        merchant_sketch: hospital.sketch,
        merchant_address: address,
      })
    }),
    patient: requireLogin((fields, { me }) => {
      const { name, sex, age, address, detail_address, idcard, mobile, code } = fields
      if (!name || !sex || !age || !address || !detail_address) return refuse('请填写完整')
      const idcard_a = storePictureIfNew(fields.idcard_a, 'idcard')
      const idcard_b = storePictureIfNew(fields.idcard_b, 'idcard')
      if (!idcard_a || !idcard_b) return refuse('请上传身份证照片')
      // The code is checked last, so a form with missing fields or pictures is refused before
      // `redeemSmsCode` is called.
      if (!redeemSmsCode(mobile, code)) return refuse('验证码不正确')
      const newValues = {
        name,
        sex,
        age: String(age),
        address,
        detail_address,
        idcard: idcard ?? '',
        mobile,
        idcard_a,
        idcard_b,
      }
      const existingPatient = findPatientByUser(me.id)
      // `newValues` has no `merchant_id`, so saving the form again keeps the hospital that the
      // patient is bound to.
      if (existingPatient) Object.assign(existingPatient, newValues)
      else patients.push({ userId: me.id, merchant_id: '', ...newValues })
      return ok(null, '保存成功')
    }),
    BindHospital: requireLogin(({ merchant_id }, { me }) => {
      const patient = findPatientByUser(me.id)
      if (!patient) return refuse('请先绑定患者信息')
      const hospital = hospitals.find(({ id }) => id === Number(merchant_id))
      if (!hospital) return refuse('没有找到这家医院')
      patient.merchant_id = hospital.id
      return ok(null, '绑定成功')
    }),

    getDepartment({ keyword, merchant_id }) {
      const searchText = String(keyword ?? '').trim()
      // An empty search text is part of every name, so it returns all departments of the hospital.
      const matches = departments.filter(
        ({ hospitalId, name }) => hospitalId === Number(merchant_id) && name.includes(searchText),
      )
      return ok({ List: matches.map(({ id, name }) => ({ DepID: id, DepName: name })) })
    },
    getDepartmentList({ merchant_id, department_id, time: day }) {
      const slots = getSlotsAtHospital(merchant_id, department_id, String(day))
      // Full slots are hidden here, but `row` tests again, because a slot can fill up between
      // listing and booking.
      return ok({ ResulList: slots.filter((slot) => !isAppointmentSlotFull(slot)) })
    },
    getDoctor({ doctor_id }) {
      const doctor = doctors.find(({ id }) => id === Number(doctor_id))
      if (!doctor) return refuse('没有找到这位医生')
      // Keeps the ID of the doctor's user account out of the reply.
      const { userId: _userId, ...record } = doctor
      return ok(record)
    },

    row: requireLogin(({ merchant_id, row_data, time }, { me }) => {
      if (!findPatientByUser(me.id)) return refuse('请先绑定患者信息')
      const day = String(time)
      const chosenSlot = JSON.parse(String(row_data)) as Record<string, string>
      const isChosenSlot = ({ RegisterNO }: { RegisterNO?: string }) => RegisterNO === chosenSlot.RegisterNO
      // Looks the submitted slot up again by `RegisterNO` among those offered for this hospital,
      // department and day. A number that isn't offered there finds nothing and is refused below.
      const offeredSlot = getSlotsAtHospital(merchant_id, chosenSlot.department_id, day).find(isChosenSlot)
      const hospital = hospitals.find(({ id }) => id === Number(merchant_id))
      if (!offeredSlot || !hospital || day < getTodaysDate()) return refuse('这个时段不能预约')
      if (isAppointmentSlotFull(offeredSlot)) return refuse('这个时段已经约满，请换一个')
      // A duplicate is the same user, slot number and day. Cancelled bookings don't count, so the
      // user can book the slot again after cancelling.
      const isAlreadyBooked = bookings.some(
        ({ userId, status, slot }) =>
          userId === me.id && status !== AppointmentStatus.cancelled && isChosenSlot(slot) && slot.time === day,
      )
      if (isAlreadyBooked) return refuse('您已经预约过这个时段')
      bookings.push({
        id: nextId(),
        userId: me.id,
        hospitalId: hospital.id,
        slot: chosenSlot,
        bookedAt: nowInSeconds(),
        status: AppointmentStatus.booked,
        isPaid: false,
        room_number: '',
        room_sort: '',
      })
      return ok(null, '预约成功')
    }),
    getRowLog: requireLogin((_fields, { me }) => {
      const myBookings = bookings.filter(({ userId }) => userId === me.id)
      // New bookings are appended, so reversing shows the latest first. `toReversed` returns a new
      // array.
      return ok(myBookings.map(toAppointmentRecord).toReversed())
    }),
    editRowLog: requireLogin(({ rowlog_id, status }, { me }) => {
      const booking = findHospitalBooking(rowlog_id)
      const newStatus = Number(status)
      if (!booking) return refuse('没有找到这个预约')
      // Cancelling is the patient's action, so it must branch off before the doctor check below,
      // which would refuse ordinary users.
      if (newStatus === AppointmentStatus.cancelled) return cancelHospitalBooking(booking, me)
      if (findDoctorByUser(me)?.merchant_id !== booking.hospitalId) return refuse(notADoctorMessage)
      // A booked appointment can become `waiting` only once `payd` has marked it as paid. Jumping
      // from `waiting` to `diagnosed` is refused, and so is any change to a diagnosed or cancelled
      // appointment, because neither has a next status.
      if (nextStatuses[booking.status] !== newStatus || !booking.isPaid) return refuse('这个预约已经变了，请刷新')
      booking.status = newStatus
      // Statuses never go back to `waiting`, so a booking gets its queue number once.
      if (newStatus === AppointmentStatus.waiting) addPatientToQueue(booking)
      return ok()
    }),

    isDoctor: requireLogin((_fields, { me }) => (findDoctorByUser(me) ? ok() : refuse(notADoctorMessage))),
    doctor_row_list: requireLogin(({ time: day, status }, { me }) => {
      const doctor = findDoctorByUser(me)
      if (!doctor) return refuse(notADoctorMessage)
      const { userId: _userId, ...doctorRecord } = doctor
      const { waiting, inConsultation } = AppointmentStatus
      // Asking for waiting patients also returns those in consultation, so a patient stays on that
      // list after being called in.
      const listedStatuses: number[] = Number(status) === waiting ? [waiting, inConsultation] : [Number(status)]
      const listedBookings = bookings.filter(
        (booking) =>
          booking.hospitalId === doctor.merchant_id &&
          booking.slot.time === String(day) &&
          listedStatuses.includes(booking.status),
      )
      return ok({
        doctor: doctorRecord,
        row_log: listedBookings.map((booking) => {
          // `row` refuses users without a patient record and no handler here removes one, so a
          // booking made there has a patient.
          const { name, sex, age } = findPatientByUser(booking.userId)!
          // Booking 25 is listed as 70,025, and `payd` subtracts the offset again. `result`
          // carries the appointment record alongside it.
          return {
            id: doctorListIdOffset + booking.id,
            RegName: booking.slot.RegisterName,
            Name: name,
            Sex: sex,
            Age: age,
            RegTime: `${booking.slot.time} ${booking.slot.HBTime}`,
            result: toAppointmentRecord(booking),
          }
        }),
      })
    }),
    payd: requireLogin(({ id }, { me }) => {
      const booking = findHospitalBooking(Number(id) - doctorListIdOffset)
      if (!booking || findDoctorByUser(me)?.merchant_id !== booking.hospitalId) return refuse(notADoctorMessage)
      // Payment is accepted once, and only while the appointment is still booked. It opens the way
      // to `waiting` and also blocks cancelling.
      if (booking.isPaid || booking.status !== AppointmentStatus.booked) return refuse('这个预约已经变了，请刷新')
      booking.isPaid = true
      return ok(null, '缴费成功')
    }),
    CallNumberList: requireLogin(({ row_log_id }, { me }) => {
      // Unlike `payd`, this takes the booking's own ID, without the offset.
      const booking = findHospitalBooking(row_log_id)
      if (!booking || findDoctorByUser(me)?.merchant_id !== booking.hospitalId) return refuse(notADoctorMessage)
      if (booking.status !== AppointmentStatus.waiting) return refuse('病人不在候诊')
      // Calling doesn't change the status, so a doctor can call the same patient again until
      // `editRowLog` starts the consultation.
      notifyUser(booking.userId, '轮到你了，请进诊室', '/pages/registration/record')
      return ok(null, '叫号成功')
    }),
    Examine: requireLogin(({ merchant_id, token: _token, ...answers }, { me }) => {
      if (!findDoctorByUser(me)) return refuse(notADoctorMessage)
      // The rest pattern stores whatever other fields the form sends, but leaves the login token
      // out of the saved answers.
      questionnaireAnswers.push({ merchant_id, ...answers })
      return ok(null, '提交成功')
    }),
  },
}
