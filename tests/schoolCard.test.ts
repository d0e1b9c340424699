/*
 * Drives campus cards and school fees in a phone browser, from the list of schools to the finished
 * payment. The tests also read and change the server's own tables and its log of requests, to set
 * up a case or to check more than the screen shows. `signInToCampusCard` starts on the school list
 * and ends on the card's home page, so a test must open the list first. The test of the remembered
 * password skips the list and opens the login page directly.
 */
import { expect, test } from 'vitest'
import { findSchoolFee, platformSchoolId, sxSchoolId } from '../server/data/schools.ts'
import { findShopById } from '../server/data/shops.ts'
import { receivedRequests } from '../server/faults.ts'
import { catalogue } from '../src/api/catalogue.ts'
import { SchoolFeeStatus } from '../src/areas/school/card/records.ts'
import { openPhone, type Phone } from './browser.ts'

/**
 * Waits for the page after each step, so that callers can tap the entries of the card's home page
 * right away. It fills in no password, because these schools accept the number alone.
 */
async function signInToCampusCard(phone: Phone, school: string, cardNumber: string) {
  await phone.tap(school)
  await phone.expectPage('pages/userModule/school/login')
  await phone.fillIn('账号', cardNumber)
  await phone.tap('确认')
  await phone.expectPage('pages/userModule/school/school')
}

test('lets a guest open a campus card, sign in to top up the card, and report the card as lost', async () => {
  const phone = await openPhone()
  await phone.openPage('pages/userModule/school/schoollist', { twoId: 255 })
  await phone.fillIn('按名称搜索', '桑溪')
  await phone.expectNoText('石桥中学')
  await phone.tap('桑溪中学')
  // This number differs from the valid one below only in its last digit. After the refusal the
  // login page is still open, so one step back leads to the list where `signInToCampusCard` has to
  // start.
  await phone.fillIn('账号', '500101201203040013')
  await phone.tap('确认')
  await phone.expectText('没有找到这张卡')
  await phone.page.goBack()
  await signInToCampusCard(phone, '桑溪中学', '500101201203040012')
  await phone.tap('消费记录')
  await phone.expectText('-12.5')
  await phone.page.goBack()

  // Top up the card.
  await phone.tap('余额')
  await phone.expectText('45.20')
  await phone.tap('去充值')
  // The guest could see the card and its balance without an account. Only the top-up asks for a
  // login.
  await phone.signIn('13800000001')
  await phone.expectText('正在为***0012充值')
  await phone.tap('300')
  // The chosen amount must stay selected when the user returns from another app.
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await phone.waitUntilLoaded()
  // Both conditions must hold for the same element, so this times out if 300 is still listed but
  // no longer selected.
  await phone.page.getByRole('radio', { name: '300' }).and(phone.page.locator('[aria-checked=true]')).waitFor()
  await phone.tap('自定义金额')
  // The locator is evaluated again at each tap, so it serves both the refused amount and the
  // accepted one.
  const confirmButton = phone.page.getByRole('button', { name: '确认充值' }).last()
  await phone.fillIn('请输入金额', '0.5')
  await confirmButton.tap()
  await phone.expectText('充值金额必须为整数')
  await phone.fillIn('请输入金额', '20')
  await confirmButton.tap()
  await phone.tap('微信')
  // The card system reserves the top-up before the payment opens.
  await phone.expectText('微信支付')
  await phone.tap('支付')
  await phone.expectText('支付成功')
  await phone.tap('返回')
  // Only the custom amount is paid, not the 300 chosen before it: 45.20 + 20 = 65.20.
  await phone.expectText('65.20')

  // Report the card as lost.
  await phone.page.goBack()
  await phone.tap('挂失')
  await phone.tap('立即挂失')
  await phone.expectText('是否继续挂失')
  // The page behind the dialog has a button with the same text, so the search is limited to the
  // dialog.
  await phone.page.getByRole('dialog').getByRole('button', { name: '立即挂失' }).tap()
  await phone.expectText('您已处于挂失状态')
  await phone.expectNoText('立即挂失')
})

test('loads a campus card from the card system of its school', async () => {
  // From now on, this school uses the Bashu card system.
  findShopById(platformSchoolId)!.bashu = 1
  const phone = await openPhone()
  await phone.openPage('pages/userModule/school/schoollist', { twoId: 255 })
  await signInToCampusCard(phone, '桑溪中心小学', '20260318')
  await phone.tap('余额')
  await phone.expectText('86.50')
  // The balance alone doesn't tell which card system has answered, so the test looks for the
  // request itself.
  expect(receivedRequests.map(({ path }) => path)).toContain(catalogue.school.searchBashuStudent)
})

test('remembers the account and password of a campus card until the user turns this off', async () => {
  const phone = await openPhone()
  const openLoginPage = () =>
    phone.relaunch('pages/userModule/school/login', { merchant_id: sxSchoolId, school_code: 102 })
  // `evaluateAll` doesn't wait for anything, so callers have to poll. The values come in the order
  // of the inputs: account, then password.
  const getPrefilledValues = () =>
    phone.topPage.locator('input').evaluateAll((inputs) => inputs.map((input) => (input as HTMLInputElement).value))
  // This flips the option instead of setting it: the first call turns it on, the second turns it
  // off. The second call types nothing, so it also relies on the prefilled account and password to
  // sign in.
  const toggleOptionAndSignIn = async () => {
    await phone.tap('记住账号密码')
    await phone.tap('确认')
    await phone.expectPage('pages/userModule/school/school')
  }
  await openLoginPage()
  await phone.fillIn('账号', '100231')
  await phone.fillIn('密码', '246810')
  await toggleOptionAndSignIn()
  await openLoginPage()
  await expect.poll(getPrefilledValues).toEqual(['100231', '246810'])
  await toggleOptionAndSignIn()
  await openLoginPage()
  await expect.poll(getPrefilledValues).toEqual(['', ''])
})

test('offers only the current school fees for payment, and doesn’t offer a paid fee again', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/userModule/school/schoollist', { twoId: 609 })
  // Waiting for a fee that hasn't started and for an expired one makes sure that the list has
  // loaded before the buttons are counted, as `count` doesn't wait.
  const searchStudent = async (school: string, studentNumber: string) => {
    await phone.tap(school)
    await phone.fillIn('请输入学生学号', studentNumber)
    await phone.tap('搜索')
    await phone.expectText('未开始')
    await phone.expectText('已过期')
  }
  const findPayButtons = () => phone.page.getByRole('button', { name: '去缴费' }).filter({ visible: true })

  await searchStudent('桑溪中心小学', '20260318')
  expect(await findPayButtons().count()).toBe(2)
  await findPayButtons().last().tap()
  await phone.tap('微信')
  await phone.tap('支付')
  await phone.expectText('支付成功')
  expect(findSchoolFee(8805)!.status).toBe(SchoolFeeStatus.paid)
  await phone.tap('返回')
  await searchStudent('桑溪中心小学', '20260318')
  // Two fees were payable and one has been paid, so one button is left.
  expect(await findPayButtons().count()).toBe(1)

  // This school doesn't offer a choice of payment methods. The app opens the mini program directly.
  await phone.relaunch('pages/userModule/school/schoollist', { twoId: 609 })
  await searchStudent('青禾实验学校', '20250612')
  await phone.tap('去缴费')
  await phone.tap('支付')
  await phone.expectText('支付成功')
  await phone.tap('返回')
  await searchStudent('青禾实验学校', '20250612')
  expect(await findPayButtons().count()).toBe(1)
  expect(phone.refusedRequests).toEqual([])
})
