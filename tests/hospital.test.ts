import { expect, test } from 'vitest'
import { findLastSms } from '../server/sms.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { bookings } from '../server/data/hospitals.ts'
import { choosePicture, openPhone } from './browser.ts'

test('a patient enters his record, books, cancels, books for today; the doctor sees him, and he rates', async () => {
  const patient = await openPhone({ as: '赵大勇' })
  /** The page is called like its button, and is there before it. */
  const book = () => patient.page.getByRole('button', { name: '确认预约' }).tap()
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
  await book()
  await patient.isAt('pages/registration/success')
  await patient.sees('08:00')
  await patient.tap('确认')
  // Not the page that would book the same hour again.
  await patient.isAt('pages/registration/doctorList')
  await patient.open('pages/registration/record')
  await patient.tap('取消预约')
  await patient.sees('已取消')
  expect(bookings.at(-1)!.status).toBe(5)

  await patient.open('pages/registration/notice', { type: 1 })
  await patient.tap('我已阅读并同意')
  await patient.tap('内科')
  await patient.tap('当天有效')
  await book()
  await patient.isAt('pages/registration/success')
  const booking = bookings.at(-1)!
  // As if the hospital had made out its bill.
  booking.made -= 60

  const doctor = await openPhone({ as: '何青萍' })
  await doctor.open('pages/registration/registration')
  await doctor.tap('我是医生')
  const card = doctor.page.locator('article').filter({ hasText: '赵大勇' })
  const act = (deed: string) => card.getByRole('button', { name: deed, exact: true }).tap()
  await act('确认缴费')
  await act('加入就诊')
  await doctor.sees('加入成功')
  await doctor.misses('赵大勇')
  await doctor.tap('候诊列表')
  await act('叫号')
  await doctor.sees('叫号成功')

  await patient.open('pages/registration/record')
  await patient.sees('2室 14号')

  await act('就诊')
  await act('已确诊')
  await doctor.misses('赵大勇')
  await doctor.tap('就诊记录')
  await doctor.sees('赵大勇')

  await patient.open('pages/registration/registration')
  await patient.tap('预约记录')
  await patient.tap('立即评价')
  await patient.isAt('pages/publicPage/evaluate/evaluate')
})

test('quick taps book once, and what was booked can be read', async () => {
  const patient = await openPhone({ as: '周德海' })
  await patient.open('pages/registration/doctorList', { department_id: 101, type: 2, department_name: '内科' })
  await patient.tap('08:00')
  await patient.sees('确认预约')
  await patient.settles()
  setFault({ path: '/api/doctor/row', delay: 150 })
  const before = bookings.length
  await patient.tapFast(patient.page.getByRole('button', { name: '确认预约' }), { times: 4, pause: 250 })
  await patient.settles()
  await patient.isAt('pages/registration/success')
  expect(bookings.length - before).toBe(1)
})

test('a guest signs in and finds his patient, whom no refusal takes away; who has none is led to where one binds', async () => {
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

test('an answer that gets lost sends no questionnaire twice, nor without a question again', async () => {
  const doctor = await openPhone({ as: '何青萍' })
  await doctor.open('pages/registration/doctor_quest', { merchant_id: 1161 })
  await doctor.type('手机号', '13800000025')
  const path = '/api/doctor/Examine'
  const sent = () => receivedRequests.filter((call) => call.path === path).length
  setFault({ path, drop: true })
  await doctor.tap('提交')
  await doctor.sees('可能已经办好了')
  expect(sent()).toBe(1)
  setFault({ path })
  await doctor.tap('提交')
  await doctor.tap('先看看')
  expect(sent()).toBe(1)
  doctor.errors.length = 0
})
