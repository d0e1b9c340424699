/*
 * Follows patients and a doctor through registration, booking, the waiting list and treatment, and
 * checks how the pages cope with lost, refused or outdated responses. Patient and doctor use
 * separate phones but share the server's data, so a step on one phone, such as calling a patient
 * in, shows up on the other after a page is opened. New bookings are at the end of the bookings
 * array, where the tests read them or move their time back. Pages that reload when the user
 * returns are triggered with a visibilitychange event.
 */
import { expect, test } from 'vitest'
import { shiftClock } from '../scripts/shiftClock.ts'
import { bookings, findPatientByUser } from '../server/data/hospitals.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { findLastSms } from '../server/sms.ts'
import { AppointmentStatus } from '../src/areas/city/hospital/appointments.ts'
import { formatTime } from '../src/common/time.ts'
import { choosePicture, openPhone } from './browser.ts'

// The steps depend on each other: the records page asks for a patient and a hospital until both
// are set, and the doctor can only treat a patient whose booking has a bill.
test('lets a patient register, cancel one appointment and keep another, and a doctor treat the patient', async () => {
  const patient = await openPhone({ as: '赵大勇' })
  // Find the button by its role, because the page's title has the same text and appears earlier.
  const confirmAppointment = () => patient.page.getByRole('button', { name: '确认预约' }).tap()
  await patient.startApp()
  await patient.tap('卫生院')
  await patient.expectPage('pages/registration/registration')
  await patient.tap('预约记录')
  await patient.expectText('请绑定患者信息和医院')
  // Register the patient and choose a hospital.
  await patient.topPage.locator('.patient').tap({ position: { x: 20, y: 10 } })
  await patient.expectPage('pages/registration/information')
  await patient.fillIn('患者姓名', '赵大勇')
  await patient.page.getByText('男', { exact: true }).tap()
  await patient.fillIn('年龄', '35')
  await patient.tap('住址')
  await patient.tap('确认')
  await patient.expectText('北戴河区 秦皇岛市 河北省')
  await patient.fillIn('详细地址', '车站宿舍2单元301')
  await choosePicture(patient, '请上传人像面')
  await choosePicture(patient, '请上传国徽面')
  // The number ends in X, so the field has to accept a letter in the last place.
  await patient.fillIn('身份证号', '50010119880307001X')
  await patient.fillIn('手机号', '13800000004')
  // Submitting without an SMS code must be refused, and the entries have to survive, because only
  // the code is filled in afterwards.
  await patient.tap('确认提交')
  await patient.expectText('请填写验证码')
  await patient.tap('获取')
  await patient.expectText('发送成功')
  await patient.fillIn('验证码', findLastSms('13800000004')!.code)
  await patient.tap('确认提交')
  await patient.expectPage('pages/registration/registration')
  await patient.tap('选择医院')
  await patient.tap('桑溪镇卫生院')
  await patient.expectPage('pages/registration/registration')
  await patient.expectText('更换医院')

  // Book an appointment and cancel it.
  await patient.tap('预约挂号')
  await patient.tap('内科')
  await patient.expectPage('pages/registration/doctorList')
  // formatTime takes seconds, whereas Date.now() returns milliseconds. The last tab has to offer
  // the day exactly seven days from now.
  const inOneWeek = Date.now() / 1000 + 7 * 24 * 3600
  const lastDay = formatTime(inOneWeek, 'YYYY-MM-DD')
  await patient.topPage.getByRole('tab').last().tap()
  // Several clinics may offer 08:00, so the search is limited to the section of this one.
  await patient.topPage.locator('section', { hasText: '慢病门诊' }).getByText('08:00').tap()
  await confirmAppointment()
  await patient.expectPage('pages/registration/success')
  await patient.expectText(`${lastDay} 08:00`)
  await patient.tap('确认')
  // The app skips the confirmation page, where the patient could book the same time again.
  await patient.expectPage('pages/registration/doctorList')
  await patient.openPage('pages/registration/record')
  await patient.tap('取消预约')
  await patient.expectText('已取消')
  expect(bookings.at(-1)).toMatchObject({
    status: AppointmentStatus.cancelled,
    slot: { RegisterName: '慢病门诊', HBTime: '08:00', time: lastDay },
  })

  // Book another appointment, for today.
  await patient.openPage('pages/registration/notice', { type: 1 })
  await patient.tap('我已阅读并同意')
  await patient.tap('内科')
  await patient.tap('当天有效')
  await confirmAppointment()
  await patient.expectPage('pages/registration/success')
  const booking = bookings.at(-1)!
  // Pretend that a minute has passed, so that the hospital has issued the bill.
  booking.bookedAt -= 60

  // The doctor adds the patient to the waiting list and calls the patient in.
  const doctor = await openPhone({ as: '何青萍' })
  await doctor.openPage('pages/registration/registration')
  await doctor.tap('我是医生')
  // The locator is evaluated on each use, so it finds the patient's card in whichever list the
  // doctor has open.
  const patientCard = doctor.page.locator('article').filter({ hasText: '赵大勇' })
  // The exact match matters because 加入就诊 also contains 就诊, the name of another button.
  const tapCardButton = (name: string) => patientCard.getByRole('button', { name, exact: true }).tap()
  await patientCard.waitFor()
  // The list shows each change without a reload, because the server may still return the old data.
  setFault({ path: '/api/doctor/doctor_row_list', refuse: '系统繁忙' })
  await tapCardButton('确认缴费')
  await tapCardButton('加入就诊')
  await doctor.expectText('加入成功')
  await doctor.expectNoText('赵大勇')
  // Setting the path without options ends the refusal, so the waiting list can load from the
  // server again.
  setFault({ path: '/api/doctor/doctor_row_list' })
  await doctor.tap('候诊列表')
  await doctor.expectText('14号 赵大勇')
  await tapCardButton('叫号')
  await doctor.expectText('叫号成功')

  await patient.openPage('pages/registration/record')
  // The patient sees the room together with the number 14 that the doctor's list showed.
  await patient.expectText('2室 14号')

  // The doctor treats the patient, and unlocks the phone after the consultation. The server only returns patients who
  // are still waiting.
  await tapCardButton('就诊')
  await patientCard.getByText('就诊中').waitFor()
  // The handler passes on the server's response and only empties row_log, as if the patient in
  // treatment were missing. The card must stay in spite of this, because the diagnosis is entered
  // on it below.
  await doctor.page.route('**/doctor_row_list', async (route) => {
    const response = await route.fetch()
    const { data, ...reply } = await response.json()
    await route.fulfill({ response, json: { ...reply, data: { ...data, row_log: [] } } })
  })
  await doctor.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await doctor.waitUntilLoaded()
  // Later requests have to get the server's full answer again. The wait before this makes sure
  // that the reload used the shortened list.
  await doctor.page.unroute('**/doctor_row_list')
  // The patient leaves the list after the diagnosis, even if its response is lost.
  setFault({ path: '/api/doctor/editRowLog', drop: true, times: 1 })
  await tapCardButton('已确诊')
  await doctor.expectNoText('赵大勇')
  doctor.errors.length = 0
  await doctor.tap('就诊记录')
  // The entry in the treatment records shows that the server has saved the diagnosis although its
  // response was dropped.
  await doctor.expectText('赵大勇')

  await patient.openPage('pages/registration/registration')
  await patient.tap('预约记录')
  await patient.tap('立即评价')
  await patient.expectPage('pages/publicPage/evaluate/evaluate')
})

// Later appointments start tomorrow and same-day ones today. For type 2, the first chip thus leads
// to today plus 1, and after the night to today plus 2.
test.each([
  ['appointments for later days', 2, 1],
  ['same-day appointments', 1, 0],
])('offers %s for the next day after the page has stayed open overnight', async (_description, type, daysAhead) => {
  const patient = await openPhone({ as: '林小满' })
  // This runs on the test's own clock, which isn't shifted. That is why the last check adds 1 to
  // daysAhead.
  const getDay = (days: number) => formatTime(Date.now() / 1000 + days * 24 * 3600, 'YYYY-MM-DD')
  const expectBookingDay = async (day: string) => {
    await patient.topPage.locator('.lm-chip').first().tap()
    await patient.expectPage('pages/registration/confirmAppointment')
    expect(patient.page.url()).toContain(`time=${day}`)
  }
  await patient.openPage('pages/registration/doctorList', { department_id: 101, type, department_name: '内科' })
  await expectBookingDay(getDay(daysAhead))
  await patient.page.goBack()
  await patient.expectPage('pages/registration/doctorList')
  // Playwright's own clock would also restart the event times at 0, so the app would ignore the next tap as repeated.
  await patient.page.evaluate(shiftClock, 24 * 3_600_000)
  await patient.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await patient.waitUntilLoaded()
  await expectBookingDay(getDay(daysAhead + 1))
})

test('books only one appointment after several quick taps, and shows the booking', async () => {
  const patient = await openPhone({ as: '周德海' })
  await patient.openPage('pages/registration/doctorList', { department_id: 101, type: 2, department_name: '内科' })
  // After choosing another hospital on a second phone, the patient can't book a time at the first one.
  const patientRecord = findPatientByUser(102)!
  // The times must be on the screen before the record changes, so that the page still offers the
  // first hospital.
  await patient.expectText('08:00')
  patientRecord.merchant_id = 1162
  await patient.tap('08:00')
  await patient.expectText('就诊医院已更换')
  patientRecord.merchant_id = 1161
  await patient.page.goBack()
  await patient.tap('08:00')
  await patient.expectText('确认预约')
  await patient.waitUntilLoaded()
  // The pause between taps is longer than this delay, so a response may arrive before the next
  // tap. Blocking the button only during the request might therefore not prevent a second booking.
  setFault({ path: '/api/doctor/row', delay: 150 })
  // Other bookings may already exist, so the test compares the count before and after.
  const previousCount = bookings.length
  await patient.tapRepeatedly(patient.page.getByRole('button', { name: '确认预约' }), { times: 4, pause: 250 })
  await patient.waitUntilLoaded()
  await patient.expectPage('pages/registration/success')
  expect(bookings.length - previousCount).toBe(1)
})

test('keeps showing the patient if reloading fails, and sends users without a patient record to the page for adding one', async () => {
  const guest = await openPhone()
  await guest.openPage('pages/registration/registration')
  await guest.tap('当日挂号')
  await guest.signIn('13800000001')
  await guest.expectPage('pages/registration/registration')
  await guest.expectText('林小满')
  await guest.tap('查看')
  await guest.expectPage('pages/registration/rule')
  // The refusal is set while another page is open, so it hits the reload on the way back. The
  // patient shown before has to remain.
  setFault({ path: '/api/doctor/getPatient', refuse: '服务器忙' })
  await guest.page.goBack()
  await guest.expectPage('pages/registration/registration')
  // Without this wait, the name could be found before the failed reload had a chance to remove it.
  await guest.waitUntilLoaded()
  await guest.expectText('林小满')
  setFault({ path: '/api/doctor/getPatient' })

  const newcomer = await openPhone({ as: '赵大勇' })
  await newcomer.openPage('pages/registration/notice', { type: 1 })
  await newcomer.tap('我已阅读并同意')
  await newcomer.tap('去绑定')
  await newcomer.expectPage('pages/registration/registration')
})

test('asks before submitting a questionnaire again after a lost response', async () => {
  const doctor = await openPhone({ as: '何青萍' })
  await doctor.openPage('pages/registration/doctor_quest', { merchant_id: 1161 })
  await doctor.fillIn('手机号', '13800000025')
  const path = '/api/doctor/Examine'
  const countRequests = () => receivedRequests.filter((request) => request.path === path).length
  // The server receives the questionnaire but the app gets no response, so it can't know whether
  // the submission succeeded.
  setFault({ path, drop: true })
  await doctor.tap('提交')
  await doctor.expectText('操作可能已成功')
  expect(countRequests()).toBe(1)
  setFault({ path })
  await doctor.tap('提交')
  // Choosing to look at the result must not send anything. The count stays at 1 although the
  // server would now answer normally.
  await doctor.tap('去查看')
  expect(countRequests()).toBe(1)
  doctor.errors.length = 0
})
