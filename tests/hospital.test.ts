import { expect, test } from 'vitest'
import { findLastSms } from '../server/sms.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { bookings } from '../server/data/hospitals.ts'
import { choosePicture, openPhone } from './browser.ts'

test('lets a patient register, cancel one appointment and keep another, and a doctor treat the patient', async () => {
  const patient = await openPhone({ as: '赵大勇' })
  // Find the button by its role, because the page's title has the same text and appears earlier.
  const confirmAppointment = () => patient.page.getByRole('button', { name: '确认预约' }).tap()
  await patient.start()
  await patient.tap('卫生院')
  await patient.isAt('pages/registration/registration')
  await patient.tap('预约记录')
  await patient.sees('请绑定患者信息和医院')
  await patient.top.locator('.patient').tap({ position: { x: 20, y: 10 } })
  await patient.isAt('pages/registration/information')
  await patient.type('患者姓名', '赵大勇')
  await patient.page.getByText('男', { exact: true }).tap()
  await patient.type('年龄', '35')
  await patient.tap('住址')
  await patient.tap('确认')
  await patient.sees('北戴河区 秦皇岛市 河北省')
  await patient.type('详细地址', '车站宿舍2单元301')
  await choosePicture(patient, '请上传人像面')
  await choosePicture(patient, '请上传国徽面')
  await patient.type('身份证号', '50010119880307001X')
  await patient.type('手机号', '13800000004')
  await patient.tap('确认提交')
  await patient.sees('请填写验证码')
  await patient.tap('获取')
  await patient.sees('发送成功')
  await patient.type('验证码', findLastSms('13800000004')!.code)
  await patient.tap('确认提交')
  await patient.isAt('pages/registration/registration')
  await patient.tap('选择医院')
  await patient.tap('桑溪镇卫生院')
  await patient.isAt('pages/registration/registration')
  await patient.sees('更换医院')

  await patient.tap('预约挂号')
  await patient.tap('内科')
  await patient.isAt('pages/registration/doctorList')
  await patient.tap('08:00')
  await confirmAppointment()
  await patient.isAt('pages/registration/success')
  await patient.sees('08:00')
  await patient.tap('确认')
  // The app skips the confirmation page, where the patient could book the same time again.
  await patient.isAt('pages/registration/doctorList')
  await patient.open('pages/registration/record')
  await patient.tap('取消预约')
  await patient.sees('已取消')
  expect(bookings.at(-1)!.status).toBe(5)

  await patient.open('pages/registration/notice', { type: 1 })
  await patient.tap('我已阅读并同意')
  await patient.tap('内科')
  await patient.tap('当天有效')
  await confirmAppointment()
  await patient.isAt('pages/registration/success')
  const booking = bookings.at(-1)!
  // Pretend that a minute has passed, so that the hospital has issued the bill.
  booking.made -= 60

  const doctor = await openPhone({ as: '何青萍' })
  await doctor.open('pages/registration/registration')
  await doctor.tap('我是医生')
  const patientCard = doctor.page.locator('article').filter({ hasText: '赵大勇' })
  const tapCardButton = (name: string) => patientCard.getByRole('button', { name, exact: true }).tap()
  await tapCardButton('确认缴费')
  await tapCardButton('加入就诊')
  await doctor.sees('加入成功')
  await doctor.misses('赵大勇')
  await doctor.tap('候诊列表')
  await tapCardButton('叫号')
  await doctor.sees('叫号成功')

  await patient.open('pages/registration/record')
  await patient.sees('2室 14号')

  await tapCardButton('就诊')
  await tapCardButton('已确诊')
  await doctor.misses('赵大勇')
  await doctor.tap('就诊记录')
  await doctor.sees('赵大勇')

  await patient.open('pages/registration/registration')
  await patient.tap('预约记录')
  await patient.tap('立即评价')
  await patient.isAt('pages/publicPage/evaluate/evaluate')
})

test('books a single appointment after several quick taps, and shows it', async () => {
  const patient = await openPhone({ as: '周德海' })
  await patient.open('pages/registration/doctorList', { department_id: 101, type: 2, department_name: '内科' })
  await patient.tap('08:00')
  await patient.sees('确认预约')
  await patient.settles()
  setFault({ path: '/api/doctor/row', delay: 150 })
  const previousCount = bookings.length
  await patient.tapFast(patient.page.getByRole('button', { name: '确认预约' }), { times: 4, pause: 250 })
  await patient.settles()
  await patient.isAt('pages/registration/success')
  expect(bookings.length - previousCount).toBe(1)
})

test('keeps showing the patient if reloading fails, and leads users without a patient record to the page that adds one', async () => {
  const guest = await openPhone()
  await guest.open('pages/registration/registration')
  await guest.tap('当日挂号')
  await guest.signIn('13800000001')
  await guest.isAt('pages/registration/registration')
  await guest.sees('林小满')
  await guest.tap('查看')
  await guest.isAt('pages/registration/rule')
  setFault({ path: '/api/doctor/getPatient', refuse: '服务器忙' })
  await guest.page.goBack()
  await guest.isAt('pages/registration/registration')
  await guest.settles()
  await guest.sees('林小满')
  setFault({ path: '/api/doctor/getPatient' })

  const newcomer = await openPhone({ as: '赵大勇' })
  await newcomer.open('pages/registration/notice', { type: 1 })
  await newcomer.tap('我已阅读并同意')
  await newcomer.tap('去绑定')
  await newcomer.isAt('pages/registration/registration')
})

test('asks before submitting a questionnaire again after a lost response', async () => {
  const doctor = await openPhone({ as: '何青萍' })
  await doctor.open('pages/registration/doctor_quest', { merchant_id: 1161 })
  await doctor.type('手机号', '13800000025')
  const path = '/api/doctor/Examine'
  const countRequests = () => receivedRequests.filter((request) => request.path === path).length
  setFault({ path, drop: true })
  await doctor.tap('提交')
  await doctor.sees('可能已经办好了')
  expect(countRequests()).toBe(1)
  setFault({ path })
  await doctor.tap('提交')
  await doctor.tap('先看看')
  expect(countRequests()).toBe(1)
  doctor.errors.length = 0
})
