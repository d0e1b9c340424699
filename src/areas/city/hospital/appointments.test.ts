/*
 * Checks, for each stage of an appointment from booking to diagnosis or cancellation, what the
 * patient and the doctor see and can do. The fixtures build on each other by spreading, and the
 * table rows override only the status or the queue number.
 */
import { expect, test } from 'vitest'
import {
  formatQueueNumber,
  getAppointmentActions,
  getAppointmentStatusTag,
  isAppointmentInDoctorTab,
} from './appointments'

const unpaid = { status: 1, row_type: 1 }
const billed = { ...unpaid, order_number: 'GH1' }
/**
 * `row_type` is a string here because the functions convert it with `Number` before they compare
 * it.
 */
const paid = { ...billed, row_type: '2' }
const queued = { ...paid, room_number: 2, room_sort: '12' }

test.each([
  [unpaid, '暂无排号', ['取消预约'], '', ['确认缴费'], undefined],
  [billed, '暂无排号', [], '', ['确认缴费'], 1],
  [paid, '暂无排号', [], '', ['加入就诊'], 1],
  [{ ...queued, status: '3' }, '2室 12号', [], '待就诊', ['叫号', '就诊'], 3],
  [{ ...queued, status: 3, room_sort: '0' }, '2室', [], '待就诊', ['叫号', '就诊'], 3],
  [{ ...queued, status: 3, room_sort: '' }, '2室', [], '待就诊', ['叫号', '就诊'], 3],
  [{ ...queued, status: 4 }, '2室 12号', [], '就诊中', ['已确诊'], 3],
  [{ ...queued, status: 2 }, '已确诊', ['立即评价'], '已完成', [], 2],
  [{ ...unpaid, status: 5 }, '已取消', [], '', [], undefined],
])(
  '%o shows the patient "%s" and offers %j; it shows the doctor "%s" and offers %j in tab %s',
  (appointment, ...then) => {
    const getButtonTexts = (user: 'patient' | 'doctor') =>
      getAppointmentActions(user, appointment).map(({ text }) => text)
    // The order must match the columns of the table above. `find` gives undefined if no tab shows
    // the appointment, such as an unpaid one without a bill.
    expect([
      getAppointmentStatusTag('patient', appointment).text,
      getButtonTexts('patient'),
      getAppointmentStatusTag('doctor', appointment).text,
      getButtonTexts('doctor'),
      [1, 3, 2].find((tabStatus) => isAppointmentInDoctorTab(tabStatus, appointment)),
    ]).toEqual(then)
  },
)

test('shows no queue number if the server sends 0', () => {
  const queueNumbers = ['12', 12, '0', 0, '', undefined].map((room_sort) => formatQueueNumber({ room_sort }))
  expect(queueNumbers).toEqual(['12号', '12号', '', '', '', ''])
})
