import { expect, test } from 'vitest'
import { decideTalentRegistration, decideTalentApplication, registrations } from '../server/areas/jobs/talent.ts'
import { talentAccounts, talentApplications } from '../server/data/talents.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { payments } from '../server/pay.ts'
import { createTalentPortalSession } from '../server/sessions.ts'
import { findLastSms } from '../server/sms.ts'
import { OrderKind } from '../src/records/orderKind.ts'
import { choosePicture, openPhone, photographQrCode, scanPhoto, type Phone } from './browser.ts'
import { choosePickerValues } from './pickers.ts'

const applicationPage = 'pages/userModule/talent/index/application'

/** Signs in on the login page of the talent portal, which has its own accounts. */
async function signInToPortal(phone: Phone, account: string, password: string) {
  await phone.fillIn('请输入账号', account)
  await phone.fillIn('请输入密码', password)
  await phone.tap('登录')
}

test('lets a user apply for a talent service, correct the refused application, and rate the service', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/userModule/talent/signIn/talentnav', { classify_id: 330 })
  // The user is signed in to the app, but not to the talent portal yet.
  await phone.tap('政策和商家')
  await phone.tap('我的')
  await signInToPortal(phone, 'xiaoman', 'wrong123')
  await phone.expectText('账号或密码不对')
  await signInToPortal(phone, 'xiaoman', 'rencai123')
  await phone.expectPage('pages/userModule/talent/mine/myIndex')
  await phone.tap('服务')
  await phone.tap('健康体检')
  await phone.tap('申请')
  await phone.fillIn('请输入姓名', '林小满')
  await phone.fillIn('请输入手机号', '13800000001')
  await phone.fillIn('请输入地址', '槐树街20号')
  await phone.tap('提交申请')
  await phone.expectText('请选择申请的资质图片')
  await choosePicture(phone, '添加图片', 2)
  setFault({ path: '/api/personnel/getClassifyDetail', stale: true, times: 1 })
  await phone.tap('提交申请')
  await phone.expectText('申请成功')
  await phone.tap('立即关闭')
  await phone.expectText('受理:审核中')
  await phone.expectNoText('提交申请')

  // The talent bureau refuses the application in the second step, and the user corrects the address.
  const { id, all_img } = talentApplications.at(-1)!
  expect(all_img?.split(',')).toHaveLength(2)
  /** Makes the talent bureau decide about one or more steps of the application, and reloads the page. */
  const decideSteps = async (...decisions: { status: number; text?: string }[]) => {
    for (const decision of decisions) decideTalentApplication({ id, ...decision })
    await phone.relaunch(applicationPage, { classify_id: 22 })
  }
  const [approved, refused] = [2, 3]
  await decideSteps({ status: approved }, { status: refused, text: '地址写到门牌和楼层' })
  await phone.expectText('复审:不通过')
  await phone.expectText('地址写到门牌和楼层')
  await phone.fillIn('请输入地址', '槐树街20号二楼')
  // The portal login expires. Then the home page in a second browser tab signs the user out of the portal. The app
  // signs the user in again and keeps the input.
  for (const token of ['"gone"', '""']) {
    await phone.page.evaluate((newToken) => {
      localStorage.setItem('talent_token', newToken)
      document.dispatchEvent(new Event('visibilitychange'))
    }, token)
    await phone.waitUntilLoaded()
  }
  await expect.poll(() => phone.page.evaluate(() => localStorage.talent_token)).not.toBe('""')
  await phone.expectPage(applicationPage)
  // Phones often close a tab in the background. If the user returns to the tab, the app restores the input after the
  // next login to the portal.
  await phone.page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await expect.poll(() => phone.page.evaluate(() => sessionStorage.left)).toContain('槐树街20号二楼')
  await phone.page.evaluate(() => localStorage.removeItem('talent_token'))
  await phone.page.reload()
  await signInToPortal(phone, 'xiaoman', 'rencai123')
  await phone.expectPage(applicationPage)
  await phone.tap('提交申请')
  await phone.expectText('受理:审核中')
  expect(talentApplications.filter(({ user_id, classify_id }) => user_id === 101 && classify_id === 22)).toHaveLength(2)
  expect(talentApplications.at(-1)).toMatchObject({ id, apply_address: '槐树街20号二楼', all_img })
  // Commas separate the pictures, so the URLs of the kept pictures must not contain any.
  const correction = receivedRequests.findLast(({ path }) => path.endsWith('/Apply'))!
  expect(String(correction.fields.all_img).split(',')).toHaveLength(2)

  // The user can rate the service after the bureau has approved all steps.
  await decideSteps(...Array(4).fill({ status: approved }))
  await phone.expectText('申请业务')
  await phone.relaunch(applicationPage, { classify_id: 22, apply_id: id })
  await phone.expectText('办结')
  await phone.tap('评价')
  await phone.tap('提交')
  await phone.expectText('请输入评价内容')
  await phone.fillIn('请输入评价内容', '很快')
  await phone.tap('提交')
  await phone.expectText('评价成功')
  await phone.page.getByRole('button', { name: '评价' }).waitFor({ state: 'hidden' })
  // The server saves the rating in the field `comment`.
  expect(talentApplications.at(-1)?.comment).toBe(3)
})

test('doesn’t sign the user in to the talent portal if the user leaves the login page before the server replies', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/userModule/talent/signIn/talentnav', { classify_id: 330 })
  await phone.tap('人才办事')
  await phone.expectPage('pages/userModule/talent/signIn/signIn')
  await phone.holdResponses()
  await signInToPortal(phone, 'xiaoman', 'rencai123')
  await phone.page.goBack()
  await phone.expectPage('pages/userModule/talent/signIn/talentnav')
  await phone.deliverResponses()
  expect(await phone.page.evaluate(() => localStorage.talent_token)).toBeUndefined()
})

test('charges the app’s user, and not the person who has used the talent portal on the same phone before', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/allclassifier/allclassifier')
  await phone.tap('人才服务')
  await phone.tap('人才办事')
  await signInToPortal(phone, 'xiaoman', 'rencai123')
  await phone.expectPage('pages/userModule/talent/index/allservice')
  const pagesBelow = [
    'pages/userModule/talent/signIn/signIn',
    'pages/userModule/talent/signIn/talentnav',
    'pages/allclassifier/allclassifier',
  ] as const
  for (const page of pagesBelow) {
    await phone.page.goBack()
    await phone.expectPage(page)
  }

  await phone.openPage('pages/ticket/ticketDetail', { id: 1 })
  await phone.tap('立即下单')
  await phone.payWithBalance()
  const merchantId = 102
  await expect.poll(() => payments.at(-1)).toMatchObject({ orderType: OrderKind.ticket, personId: merchantId })
})

test('lets a user register for the talent portal, and sign in after the approval', async () => {
  const phone = await openPhone({ as: '许木匠' })
  await phone.openPage('pages/userModule/talent/signIn/signIn')
  await phone.tap('注册账号')
  await phone.fillIn('姓名', '许木匠')
  await phone.tap('男')
  await phone.fillIn('手机号', '13800000005')
  await phone.tap('确认提交')
  await phone.expectText('审核中')
  decideTalentRegistration({ id: registrations.at(-1)!.id, status: 2 })
  await phone.relaunch('pages/userModule/talent/signIn/register')
  await phone.expectText('审核成功')
  await phone.relaunch('pages/userModule/talent/signIn/signIn')
  await signInToPortal(phone, '13800000005', 'rencai123')
  await phone.expectPage('pages/userModule/talent/index/allservice')

  // From now on, the app signs the user in to the portal automatically, until the user signs out of the portal.
  await phone.relaunch('pages/userModule/talent/signIn/signIn', { merchant_id: 11 })
  await phone.expectPage('pages/publicPage/payamount/payamount')
  await phone.relaunch('pages/userModule/talent/mine/myIndex')
  await phone.tap('退出人才服务平台账号')
  await phone.expectPage('pages/tabBar/index/index')
  await phone.relaunch('pages/userModule/talent/signIn/signIn')
  expect(await phone.page.getByPlaceholder('请输入账号').inputValue()).toBe('')
})

test('after an expired portal login was renewed, submits an application and redeems a code, but doesn’t repeat a payment', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/userModule/talent/signIn/signIn')
  await signInToPortal(phone, 'xiaoman', 'rencai123')
  await phone.expectPage('pages/userModule/talent/index/allservice')
  const expirePortalLogin = () => phone.page.evaluate(() => localStorage.setItem('talent_token', '"gone"'))

  await phone.openPage('pages/publicPage/payamount/payamount', { merchant_id: 11 })
  for (const digit of '18') await phone.tap(digit)
  await expirePortalLogin()
  await phone.tap('确认')
  await phone.tap('支付')
  // The app signs the user in again automatically.
  await phone.expectText('登录成功，刚才的订单尚未支付')
  await phone.expectPage('pages/publicPage/payamount/payamount')
  await phone.expectNoText('登录成功，刚才的订单尚未支付')
  await phone.tap('确认')
  await phone.tap('支付')
  await phone.expectPage('pages/publicPage/successpay')

  await phone.relaunch(applicationPage, { classify_id: 22 })
  await phone.fillIn('请输入姓名', '林小满')
  await phone.fillIn('请输入手机号', '13800000001')
  await phone.fillIn('请输入地址', '槐树街20号')
  await choosePicture(phone, '添加图片', 1)
  await expirePortalLogin()
  await phone.tap('提交申请')
  await phone.expectText('受理:审核中')
  expect(talentApplications.at(-1)).toMatchObject({ classify_id: 22, apply_address: '槐树街20号' })

  await expirePortalLogin()
  await phone.openPage('pages/coupon', { code: 'QINGHE2026' })
  await phone.tap('去登录')
  await phone.expectText('绑定成功')
})

test('doesn’t send an application from the account of the next person who signs in to the portal', async () => {
  talentAccounts.push({ ...talentAccounts[0]!, user_id: 105, user_account: 'mujiang' })
  const phone = await openPhone({ as: '林小满' })
  // Only the next person has already applied for this service. The application was refused.
  await phone.openPage(applicationPage, { classify_id: 21 })
  await signInToPortal(phone, 'mujiang', 'rencai123')
  await phone.fillIn('请输入姓名', '许木匠')
  await phone.fillIn('请输入手机号', '13800000005')
  await phone.fillIn('请输入地址', '槐树街26号')
  await choosePicture(phone, '添加图片', 1)
  // The saved password is no longer valid, so the app can't renew the expired login by itself.
  talentAccounts.at(-1)!.password = 'xinmima1'
  await phone.page.evaluate(() => localStorage.setItem('talent_token', '"gone"'))
  await phone.tap('提交申请')
  await phone.expectText('账号或密码不对')
  await signInToPortal(phone, 'xiaoman', 'rencai123')
  await phone.expectPage(applicationPage)
  await phone.waitUntilLoaded()
  await phone.expectNoText('申请成功')
  const getNameInForm = () => phone.page.getByPlaceholder('请输入姓名').inputValue()
  await expect.poll(getNameInForm).toBe('林小满')
  expect(talentApplications.filter(({ apply_name }) => apply_name === '许木匠')).toEqual([])

  // The first person signs in again in a second browser tab, and must see neither the application nor the new input.
  await phone.fillIn('请输入地址', '槐树街21号')
  await phone.setStoredValues({ talent_token: createTalentPortalSession(105), lastTalentAccount: 'mujiang' })
  await phone.holdResponses()
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await phone.expectNoText('提交申请')
  await phone.deliverResponses()
  await expect.poll(getNameInForm).toBe('')
  expect(await phone.page.getByPlaceholder('请输入地址').inputValue()).toBe('')
})

test('resets a forgotten portal password, but only after the user has entered an SMS code', async () => {
  const phone = await openPhone()
  await phone.relaunch('pages/userModule/talent/signIn/password')
  await phone.expectPage('pages/userModule/talent/signIn/V_phone')
  await phone.fillIn('请输入账号', 'xiaoman')
  await phone.fillIn('请输入手机号码', '13800000001')
  await phone.tap('获取')
  await phone.expectText(/^5\d$/)
  await phone.fillIn('请输入验证码', findLastSms('13800000001')!.code)
  await phone.tap('下一步')
  await phone.fillIn('请输入新密码', 'xinmima1')
  await phone.fillIn('请再次输入密码', 'xinmima1')
  await phone.tap('确认并登录')
  await phone.expectPage('pages/userModule/talent/index/allservice')
  await phone.expectText('xiaoman')
  await phone.relaunch('pages/userModule/talent/signIn/password')
  await phone.expectPage('pages/userModule/talent/signIn/V_phone')
})

test('pays from the talent wallet by payment code, in a shop and for a set meal, and lists all payments in the bill', async () => {
  const portalUser = await openPhone({ as: '林小满' })
  await portalUser.startApp()
  await portalUser.setStoredValues({ talent_token: createTalentPortalSession(101) })
  await portalUser.relaunch('pages/userModule/talent/mine/myIndex')
  await portalUser.tap('向商家付款')
  const paymentCode = await photographQrCode(portalUser)

  // A merchant scans the payment code and deducts an amount.
  const merchant = await openPhone({ as: '周德海' })
  await merchant.openPage('pages/appmerchant/index/index2')
  await merchant.tap('扫码核销')
  await merchant.tap('人才服务收款')
  await scanPhoto(merchant, paymentCode)
  await merchant.expectPage('pages/userModule/talent/mine/payamount')
  const collect = async (keys: string) => {
    for (const key of keys) await merchant.tap(key)
    await merchant.tap('确认')
    await merchant.tap('收款')
  }
  await collect('826·8')
  await merchant.expectText('人才钱包余额不足')
  for (let deletedCharacters = 0; deletedCharacters < '826·8'.length; deletedCharacters++) await merchant.tap('删除')
  await collect('26·8')
  await merchant.expectText('向林小满扣款26.8元成功')
  // The old error message must disappear. Otherwise, the merchant might think that this payment has failed, too.
  await merchant.expectNoText('人才钱包余额不足')

  // A tap outside the payment code closes it.
  await portalUser.page.touchscreen.tap(9, 99)
  await portalUser.expectText('余额：473.20元')

  // The user pays a shop without a code.
  await portalUser.relaunch('pages/userModule/talent/consume/shops')
  await portalUser.tap('万家大超市')
  await portalUser.tap('向他付款')
  for (const key of '30') await portalUser.tap(key)
  await portalUser.tap('确认')
  await portalUser.tap('支付')
  await portalUser.expectPage('pages/publicPage/successpay')
  // The button mustn't open the finished payment again.
  await portalUser.tap('返回')
  await portalUser.expectPage('pages/userModule/talent/consume/shopdetail')

  // The user buys a set meal.
  await portalUser.relaunch('pages/userModule/talent/index/allservice')
  await portalUser.tap('人才超值购')
  await portalUser.tap('米糕豆浆双人餐')
  await portalUser.tap('立即下单')
  await portalUser.expectPage('pages/merchant/place_order/place_order')
  await portalUser.tap('立即下单')
  await portalUser.tap('人才钱包')
  await portalUser.expectText('支付成功')

  await portalUser.relaunch('pages/userModule/talent/consume/mybill')
  for (const amount of ['26.80', '30.00', '12.50']) await portalUser.expectText(`-¥${amount}`)
  await portalUser.tap('筛选')
  await choosePickerValues(portalUser, '万家大超市')
  await portalUser.tap('确认')
  await portalUser.expectNoText('-¥26.80')
  await portalUser.expectText('-¥30.00')
  await portalUser.relaunch('pages/userModule/talent/mine/myIndex')
  await portalUser.expectText('余额：430.70元')
})
