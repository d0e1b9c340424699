/*
 * Follows the epidemic cases from the list to the details, the visit to the hospital and the text
 * message, and checks who may see them. Staff work through a case while the test compares the
 * server's data; residents and guests are turned away. The last test leaves the page while a check
 * or login is pending, because a late answer must not move the user elsewhere.
 */
import { expect, test } from 'vitest'
import { epidemicCases } from '../server/data/epidemic.ts'
import { setFault } from '../server/faults.ts'
import { EpidemicCaseStatus } from '../src/areas/city/epidemic/epidemicCaseStatus.ts'
import { openPhone, type Phone } from './browser.ts'

test('lets staff confirm a high temperature, record the visit to the hospital, and prepare a text message to a patient', async () => {
  const staff = await openPhone({ as: '何老师' })
  await staff.openPage('pages/userModule/epidemic/index')
  await staff.tap('槐树街 3 号 1 单元')
  // Wait for the details page, because the list has a tab whose name contains the text of the next button.
  await staff.expectPage('pages/userModule/epidemic/epidemicDetail')
  await staff.tap('体温异常')
  await staff.expectText('请确认核验结果')
  await staff.tap('取消')
  // Cancelling must leave the case untouched. The server's data is read directly, since the page
  // alone couldn't show that nothing was stored.
  expect(epidemicCases[0]!.status).toBe(EpidemicCaseStatus.unchecked)
  await staff.tap('体温异常')
  await staff.tap('确认提交')
  await staff.expectText('已督促其尽快到医院发热门诊就诊')
  await staff.tap('已就诊')
  await staff.expectPage('pages/userModule/epidemic/treatment')
  await staff.fillIn('就诊地址:', '县人民医院')
  await staff.fillIn('就诊时间:', '今天上午')
  await staff.fillIn('就诊结果:', '普通感冒')
  await staff.tap('确认')
  await staff.expectText('提交成功')
  await staff.page.goBack()
  await staff.expectText('就诊状态：已就诊')
  await staff.expectText('普通感冒')
  // The first step back led from the form to the details, this one leads to the list. The case is
  // settled now and has to be missing there, although the list was opened before the change.
  await staff.page.goBack()
  await staff.expectNoText('槐树街 3 号 1 单元')

  // Record the text message instead of opening the phone's messaging app.
  await staff.page.evaluate(() => window.lumaro.setMockResult('message', undefined))
  await staff.tap('发短信')
  await staff.expectText('蒋国平')
  // The number and temperature both come from the second case, so the check below notices if the
  // message goes to another patient.
  await staff.fillIn('短信内容', `你的体温是${epidemicCases[1]!.temperature}℃，请尽快去医院。`.repeat(3))
  await staff.tap('确认发送')
  const [message] = (await staff.page.evaluate(() => window.lumaro.getMockCalls('message'))) as { number: string }[]
  expect(message).toMatchObject({
    number: epidemicCases[1]!.phone,
    text: expect.stringContaining(epidemicCases[1]!.temperature),
  })
  // The messaging app has the text now, so the page closes without asking about unsent input.
  await staff.page.goBack()
  await staff.expectPage('pages/userModule/epidemic/index')
})

test('sends users who aren’t community staff from the epidemic cases back to the previous page', async () => {
  const resident = await openPhone({ as: '林小满' })
  await resident.openPage('pages/registration/registration')
  // Changing the hash moves within the running app, so the registration page stays in the history
  // as the place to return to.
  await resident.page.evaluate(() => (location.hash = '#/pages/userModule/epidemic/index'))
  await resident.expectText('您不是社区工作人员')
  await resident.expectPage('pages/registration/registration')
})

test('doesn’t open another page if the user leaves the epidemic cases during the access check or the login', async () => {
  const [resident, guest] = [await openPhone({ as: '林小满' }), await openPhone()]
  for (const phone of [resident, guest]) await phone.openPage('pages/userModule/park/parklist')
  const openCases = (phone: Phone) => phone.page.evaluate(() => (location.hash = '#/pages/userModule/epidemic/index'))
  await openCases(guest)
  await guest.expectPage('pages/login/login')
  await guest.page.goBack()
  await guest.expectPage('pages/userModule/park/parklist')

  // The delay keeps the access check pending long enough to leave the page in the meantime.
  setFault({ path: '/api/Epidemic/epidemicList', delay: 1500 })
  await openCases(resident)
  await resident.expectPage('pages/userModule/epidemic/index')
  // Starts listening before the user leaves and is awaited later. If it started afterwards, the
  // answer could already have passed, and the test would wait in vain.
  const response = resident.page.waitForResponse('**/epidemicList')
  await resident.page.evaluate(() => (location.hash = '#/pages/cloud/cloud'))
  await response
  // Gives the app time to react to the late answer. Checking the page right after the response
  // could miss a redirect that is just about to happen.
  await resident.waitUntilLoaded()
  await resident.expectPage('pages/cloud/cloud')
})
