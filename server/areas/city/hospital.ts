import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { toPicturePath } from '../../files.ts'
import { nextId, nowInSeconds, table } from '../../tables.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { redeemSmsCode } from '../../sms.ts'
import {
  billOf,
  bookingRecord,
  bookings,
  departments,
  doctors,
  hospitals,
  isFull,
  patientOf,
  patients,
  slotsOn,
  today,
  type Booking,
} from '../../data/hospitals.ts'
import { notify } from '../../data/notices.ts'
import type { Person } from '../../data/people.ts'

const answers = table('staffAnswers', (): object[] => [])
const doctorOf = (me: Person) => doctors.find(({ user }) => user === me.id)
const noDoctor = () => refuse('您还不是医生')
const byId = (id: unknown) => bookings.find((one) => one.id === Number(id))
/** The hospital's own system numbers its visits in its own way. */
const visit = 70_000

/** What the doctor does with a booking: from which state it leads to which. */
const moves: Record<number, number> = { 1: 3, 3: 4, 4: 2 }

export const hospitalArea: Area = {
  registration: {
    getPatient: requireLogin((_fields, { me }) => {
      const patient = patientOf(me.id)
      if (!patient) return ok(null)
      const { user: _user, ...record } = patient
      const hospital = hospitals.find(({ id }) => id === patient.merchant_id)
      if (!hospital) return ok(record)
      const { name, sketch, picture, place } = hospital
      return ok({
        ...record,
        merchant: { merchant_name: name, merchant_img: getPicturePath(...picture) },
        merchant_sketch: sketch,
        merchant_address: place[0],
      })
    }),
    patient: requireLogin((fields, { me }) => {
      const { name, sex, age, address, detail_address, idcard, mobile, code } = fields
      if (!name || !sex || !age || !address || !detail_address) return refuse('请填写完整')
      const idcard_a = toPicturePath(fields.idcard_a, 'idcard')
      const idcard_b = toPicturePath(fields.idcard_b, 'idcard')
      if (!idcard_a || !idcard_b) return refuse('请上传身份证照片')
      if (!redeemSmsCode(mobile, code)) return refuse('验证码不正确')
      const told = { name, sex, age: String(age), address, detail_address, idcard: idcard ?? '', mobile }
      const old = patientOf(me.id)
      if (old) Object.assign(old, told, { idcard_a, idcard_b })
      else patients.push({ user: me.id, merchant_id: '', ...told, idcard_a, idcard_b })
      return ok(null, '保存成功')
    }),
    BindHospital: requireLogin(({ merchant_id }, { me }) => {
      const patient = patientOf(me.id)
      if (!patient) return refuse('请先绑定患者信息')
      const hospital = hospitals.find(({ id }) => id === Number(merchant_id))
      if (!hospital) return refuse('没有找到这家医院')
      patient.merchant_id = hospital.id
      return ok(null, '绑定成功')
    }),

    getDepartment: ({ keyword, merchant_id }) =>
      ok({
        List: departments
          .filter(
            ({ hospital, name }) => hospital === Number(merchant_id) && name.includes(String(keyword ?? '').trim()),
          )
          .map(({ id, name }) => ({ DepID: id, DepName: name })),
      }),
    getDepartmentList: ({ department_id, time }) => ok({ ResulList: slotsOn(department_id, String(time)) }),
    getDoctor({ doctor_id }) {
      const doctor = doctors.find(({ id }) => id === Number(doctor_id))
      if (!doctor) return refuse('没有找到这位医生')
      const { user: _user, ...record } = doctor
      return ok(record)
    },

    row: requireLogin(({ merchant_id, row_data, time }, { me }) => {
      if (!patientOf(me.id)) return refuse('请先绑定患者信息')
      const slot = JSON.parse(String(row_data)) as Record<string, string>
      const offered = slotsOn(slot.department_id, String(time)).find((one) => one.RegisterNO === slot.RegisterNO)
      const hospital = hospitals.find(({ id }) => id === Number(merchant_id))
      if (!offered || !hospital || String(time) < today()) return refuse('这个时段不能预约')
      if (isFull(offered)) return refuse('这个时段已经约满，请换一个')
      const same = (one: Booking) => one.slot.RegisterNO === slot.RegisterNO && one.slot.time === String(time)
      if (bookings.some((one) => one.user === me.id && one.status !== 5 && same(one)))
        return refuse('您已经预约过这个时段')
      bookings.push({
        id: nextId(bookings),
        user: me.id,
        hospital: hospital.id,
        slot,
        made: nowInSeconds(),
        status: 1,
        paid: false,
        room_number: '',
        room_sort: '',
      })
      return ok(null, '预约成功')
    }),
    getRowLog: requireLogin((_fields, { me }) =>
      ok(
        bookings
          .filter(({ user }) => user === me.id)
          .map(bookingRecord)
          .toReversed(),
      ),
    ),
    editRowLog: requireLogin(({ rowlog_id, status }, { me }) => {
      const booking = byId(rowlog_id)
      if (!booking) return refuse('没有找到这个预约')
      if (Number(status) === 5) {
        if (booking.user !== me.id || booking.status !== 1) return refuse('这个预约不能取消')
        if (booking.paid || billOf(booking)) return refuse('医院已经开单，请到窗口取消')
        booking.status = 5
        return ok(null, '已取消')
      }
      if (doctorOf(me)?.merchant_id !== booking.hospital) return noDoctor()
      if (moves[booking.status] !== Number(status) || !booking.paid) return refuse('这个预约已经变了，请刷新')
      booking.status = Number(status)
      if (booking.status === 3) {
        const last = Math.max(0, ...bookings.map(({ room_sort }) => Number(room_sort)))
        Object.assign(booking, { room_number: '2', room_sort: String(last + 1) })
      }
      return ok()
    }),

    isDoctor: requireLogin((_fields, { me }) => (doctorOf(me) ? ok() : noDoctor())),
    doctor_row_list: requireLogin(({ time, status }, { me }) => {
      const doctor = doctorOf(me)
      if (!doctor) return noDoctor()
      const { user: _user, ...record } = doctor
      const wanted = Number(status) === 3 ? [3, 4] : [Number(status)]
      const ofDay = bookings.filter(
        (one) => one.hospital === doctor.merchant_id && one.slot.time === String(time) && wanted.includes(one.status),
      )
      return ok({
        doctor: record,
        row_log: ofDay.map((one) => {
          const { name, sex, age } = patientOf(one.user)!
          return {
            id: visit + one.id,
            RegName: one.slot.RegisterName,
            Name: name,
            Sex: sex,
            Age: age,
            RegTime: `${one.slot.time} ${one.slot.HBTime}`,
            result: bookingRecord(one),
          }
        }),
      })
    }),
    payd: requireLogin(({ id }, { me }) => {
      const booking = byId(Number(id) - visit)
      if (!booking || doctorOf(me)?.merchant_id !== booking.hospital) return noDoctor()
      if (booking.paid || booking.status !== 1) return refuse('这个预约已经变了，请刷新')
      booking.paid = true
      return ok(null, '缴费成功')
    }),
    CallNumberList: requireLogin(({ row_log_id }, { me }) => {
      const booking = byId(row_log_id)
      if (!booking || doctorOf(me)?.merchant_id !== booking.hospital) return noDoctor()
      if (booking.status !== 3) return refuse('病人不在候诊')
      notify(booking.user, '轮到你了，请进诊室', '/pages/registration/record')
      return ok(null, '叫号成功')
    }),
    Examine: requireLogin(({ merchant_id, token: _token, ...given }, { me }) => {
      if (!doctorOf(me)) return noDoctor()
      answers.push({ merchant_id, ...given })
      return ok(null, '提交成功')
    }),
  },
}
