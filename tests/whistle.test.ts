/*
 * Drives the app by its visible Chinese labels and checks the outcome twice: on the screen, and in
 * the server's own modules, which the tests import for the received requests, the SMS codes and
 * the faults. Three of the tests use the whistle account of 槐花巷小区党支部. One resets its password to
 * chuishao456, and the next signs in with chuishao123 again, so each test needs server data that
 * an earlier one hasn't changed.
 */
import { expect, test } from 'vitest'
import { receivedRequests, setFault } from '../server/faults.ts'
import { findLastSms, sendSmsCode } from '../server/sms.ts'
import { choosePicture, openPhone, type Phone } from './browser.ts'

/** Pages of the whistle service. Residential communities use it to report their problems to the authorities. */
const whistleFolder = 'pages/userModule/community/whistle'

/** Signs in to the whistle account of a residential community, which is separate from the user's account in the app. */
async function signInToWhistle(phone: Phone, password: string) {
  await phone.fillIn('请输入账号', '槐花巷小区党支部')
  await phone.fillIn('请输入密码', password)
  await phone.tap('登录')
}

test('lets a community submit an appeal with a picture, and rate an appeal that has been handled', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage(`${whistleFolder}/whistle`)
  await phone.tap('发起诉求')
  // A wrong password has to leave the form open, because the next call fills in both fields again
  // on the same page.
  await signInToWhistle(phone, 'wrong')
  await phone.expectText('账号或密码不对')
  await signInToWhistle(phone, 'chuishao123')
  await phone.fillIn('诉求名称', '消防栓没有水')
  await phone.fillIn('联系人', '程立群')
  // This number differs from the accepted one only in its second digit, 2 instead of 3. Both have
  // eleven digits, so a check of the length alone would let it through.
  await phone.fillIn('联系电话', '12800000001')
  await phone.tap('提交')
  await phone.expectText('电话格式错误')
  await phone.fillIn('联系电话', '13800000001')
  await phone.tap('诉求类别')
  await phone.tap('消防安全')
  await phone.tap('确认')
  await phone.fillIn('诉求内容', '3栋每层都试过了')
  await choosePicture(phone, '上传附件')
  await phone.tap('提交')
  await phone.expectText('请填写单位名称')
  await phone.fillIn('单位名称', '消防大队')
  await phone.tap('提交')
  await phone.expectText('提交成功')
  // The user goes back and submits the appeal to the joint office, too.
  await phone.page.goBack()
  // Nothing else is filled in again, so the form must have kept its fields and the picture while
  // the success page was open.
  await phone.tap('建议转区联席办统筹协调受理')
  await phone.tap('提交')
  await phone.expectText('提交成功')
  const submittedAppeals = receivedRequests.filter(({ path }) => path.endsWith('/addAppeal'))
  const appeal = { appeal_type: 4, appeal_files: expect.stringMatching(/^\/.+\.png$/) }
  // The arrays must have the same length. The two attempts that the form refused, for the phone
  // number and the missing 单位名称, therefore must not have sent a request.
  expect(submittedAppeals.map(({ fields }) => fields)).toMatchObject([
    { ...appeal, appeal_opinion: '建议消防大队直接受理' },
    { ...appeal, appeal_opinion: '建议转区联席办统筹协调受理' },
  ])

  await phone.tap('返回首页')
  await phone.tap('我的诉求')
  await phone.expectText('消防栓没有水')
  await phone.tap('雨水井盖坏了两个')
  await phone.tap('去评价')
  await phone.tap('基本满意')
  await phone.fillIn('可以在这里写出你的评价', '换得快')
  await phone.tap('提交')
  await phone.expectPage(`${whistleFolder}/appeal`)
  await phone.tap('雨水井盖坏了两个')
  await phone.expectText('已评价')
})

test('changes the password and the phone number of a whistle account by SMS code, and signs out', async () => {
  const phone = await openPhone()
  await phone.openPage(`${whistleFolder}/setting`)
  await phone.tap('忘记密码')
  await phone.fillIn('填写绑定的手机号', '13800000002')
  await phone.tap('获取验证码')
  // The countdown shows that the tap has worked. `findLastSms` reads the code once, without
  // waiting, so the request has to finish first. Otherwise there may be no code yet.
  await phone.expectText('秒')
  await phone.waitUntilLoaded()
  await phone.fillIn('输入验证码', findLastSms('13800000002')!.code)
  await phone.fillIn('请设置新密码', 'chuishao456')
  await phone.tap('确认重置')
  await phone.expectPage(`${whistleFolder}/setting`)
  await signInToWhistle(phone, 'chuishao456')

  // The server refuses a wrong code, so the old phone number stays.
  await phone.tap('手机绑定')
  await phone.fillIn('输入手机号', '13800000001')
  await phone.fillIn('输入验证码', '000000')
  await phone.tap('提交')
  await phone.expectText('验证码不正确')
  await phone.page.goBack()
  await phone.expectPage(`${whistleFolder}/setting`)
  await phone.expectText('13800000002')

  await phone.tap('手机绑定')
  await phone.fillIn('输入手机号', '13800000001')
  await phone.tap('获取验证码')
  await phone.expectText('秒')
  await phone.waitUntilLoaded()
  await phone.fillIn('输入验证码', findLastSms('13800000001')!.code)
  await phone.tap('提交')
  await phone.expectPage(`${whistleFolder}/setting`)
  await phone.expectText('13800000001')

  await phone.tap('退出登录')
  // The button that confirms has the same label as the one that opened the dialog, so the search
  // is limited to the dialog.
  await phone.page.getByRole('dialog').getByRole('button', { name: '退出登录' }).tap()
  await phone.expectText('请输入账号')
})

test('after a late reply, shows the new phone number of a whistle account, but doesn’t sign a user in who has signed out', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage(`${whistleFolder}/setting`)
  await signInToWhistle(phone, 'chuishao123')
  async function submitAndGoBack(mobile: string) {
    await phone.tap('手机绑定')
    sendSmsCode(mobile)
    await phone.fillIn('输入手机号', mobile)
    await phone.fillIn('输入验证码', findLastSms(mobile)!.code)
    // Hold the replies only now, so that the form itself can still load. The user then leaves the
    // page while the reply to the new number is under way.
    await phone.holdResponses()
    await phone.topPage.locator('[aria-disabled=false]', { hasText: '提交' }).tap()
    await phone.page.goBack()
    await phone.expectPage(`${whistleFolder}/setting`)
  }
  await submitAndGoBack('13800000001')
  await phone.deliverResponses()
  await phone.expectText('13800000001')

  // The number differs from the one just saved, so this is a real change again. This time the user
  // signs out before the reply arrives.
  await submitAndGoBack('13800000004')
  await phone.tap('退出登录')
  await phone.page.getByRole('dialog').getByRole('button', { name: '退出登录' }).tap()
  await phone.deliverResponses()
  // This message proves that the app has handled the late reply. Without waiting for it, the check
  // after the relaunch could pass too early.
  await phone.expectText('修改成功')
  await phone.relaunch(`${whistleFolder}/setting`)
  await phone.expectText('请输入账号')
})

test('checks the user in at the chosen department if the list of communities doesn’t load', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/userModule/sign/index')
  await phone.expectText('财政局')
  setFault({ path: '/api/User/departmentList', drop: true })
  await phone.tap('小区签到')
  await phone.tap('财政局')
  await phone.tap('确定')
  await phone.expectText('年货节')
  // Without such a request, `findLast` returns undefined and the comparison fails, so a check-in
  // that was never sent can't pass.
  expect(receivedRequests.findLast(({ path }) => path.endsWith('/departmentSign'))?.fields).toMatchObject({
    id: 1,
    type: 1,
  })
  // The browser has logged an error for each lost response.
  phone.errors.length = 0
})
