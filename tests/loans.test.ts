/*
 * Fills in the loan, service provider and inventory forms as a signed-in user and checks what
 * follows: messages about wrong or missing fields, the request that goes out, and the state of the
 * form afterwards. The loan form has one more stage, because the bank's website opens only some
 * time after the server's reply. Its two tests therefore count opened websites, once through the
 * mocked `openInBrowser` and once through a replaced `window.open`.
 */
import { expect, test } from 'vitest'
import { openPhone } from './browser.ts'

test('opens the bank’s website after a loan application, and clears the form', async () => {
  const phone = await openPhone({ as: '周德海' })
  const countOpenedWebsites = () => phone.page.evaluate(() => window.lumaro.getMockCalls('openInBrowser').length)
  await phone.openPage('pages/userModule/loans/loans')
  await phone.page.evaluate(() => window.lumaro.setMockResult('openInBrowser', undefined))
  await phone.fillIn('请输入融资额度', '500000')
  await phone.fillIn('请输入联系人', '周德海')
  // Ten digits, one fewer than in the number below, so this tap must lead to the format message.
  await phone.fillIn('请输入您的手机号', '1380000000')
  await phone.tap('立即申请')
  await phone.expectText('手机格式不正确')
  await phone.fillIn('请输入您的手机号', '13800000002')
  await phone.tap('立即申请')
  await expect.poll(countOpenedWebsites, { timeout: 5000 }).toBe(1)
  expect(await phone.page.getByPlaceholder('请输入联系人').inputValue()).toBe('')
})

test('asks for another tap if the browser blocks the bank’s website, and doesn’t open the website after the user has left', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/userModule/loans/loans')
  const getOpenedUrls = () => phone.page.evaluate(() => (window as unknown as { openedUrls: string[] }).openedUrls)
  await phone.page.evaluate(() => {
    const openedUrls: string[] = []
    let lastTapTime = 0
    // Listening in the capture phase records the tap before the app's own click handlers run, so a
    // window opened directly by such a handler counts as recent.
    addEventListener('click', () => (lastTapTime = Date.now()), true)
    // Some browsers only open a new window within a second after a tap.
    window.open = (url) => {
      // A reply after 50 ms plus the app's delay of one second makes 1050 ms, so the first attempt
      // returns null and isn't recorded. The tap on 打开 starts the second anew.
      if (Date.now() - lastTapTime >= 1000) return null
      openedUrls.push(String(url))
      return window
    }
    Object.assign(window, { openedUrls })
  })
  const submitApplication = async () => {
    await phone.fillIn('请输入融资额度', '500000')
    await phone.fillIn('请输入联系人', '周德海')
    await phone.fillIn('请输入您的手机号', '13800000002')
    await phone.tap('立即申请')
  }
  await submitApplication()
  await phone.expectText('在新窗口打开网页？')
  expect(await getOpenedUrls()).toEqual([])
  await phone.tap('打开')
  await expect.poll(getOpenedUrls).toHaveLength(1)

  // Waiting starts before the form is sent, since a quick reply could otherwise be missed.
  const reply = phone.page.waitForResponse('**/apply_loan')
  await submitApplication()
  await phone.tap('返回')
  await reply
  // The app opens the bank's website one second after the server's reply.
  await phone.page.waitForTimeout(1500)
  expect(await getOpenedUrls()).toHaveLength(1)
})

test('keeps all copies of the service provider form on the page in sync, and submits the application', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/userModule/loans/loansServe')
  await phone.tap('提交资料')
  await phone.expectText('请选择合作伙伴类型')
  await phone.page.getByText('请选择', { exact: true }).first().tap()
  await phone.tap('硬件设备类、通信服务')
  await phone.tap('确认')
  // The type was chosen in the first copy of the form. If the last copy now asks for the name
  // instead of the type, the choice has reached it too.
  await phone.page.getByText('提交资料').last().tap()
  await phone.expectText('请填写姓名')
  await phone.fillIn('请输入姓名', '周德海')
  await phone.fillIn('请输入手机号', '13800000002')
  const getValueInLastForm = (placeholder: string) => phone.page.getByPlaceholder(placeholder).last().inputValue()
  expect([await getValueInLastForm('请输入姓名'), await getValueInLastForm('请输入手机号')]).toEqual([
    '周德海',
    '13800000002',
  ])
  await phone.tap('提交资料')
  await phone.expectText('请阅读并同意个人信息与隐私协议保护条款')
  await phone.tap('我已阅读并同意')

  const request = phone.page.waitForRequest(/apply_loan/)
  await phone.tap('提交资料')
  expect((await request).postData()).toContain('硬件设备类、通信服务')
  await phone.expectText('提交成功，我们会给您打电话')
  expect(await getValueInLastForm('请输入姓名')).toBe('')
  // Clearing the form after a successful submission must not count as leaving the name empty.
  await phone.expectNoText('请填写姓名')
})

test('requires the amount of an advance only if the company needs one', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/userModule/loans/inventoryDemandDurvey')
  await phone.fillIn('企业名称:', '老槐树粮油铺')
  await phone.fillIn('姓名:', '周德海')
  await phone.fillIn('手机号:', '13800000002')
  await phone.tap('需要垫资')
  await phone.tap('提交')
  await phone.expectText('请填写垫资额度')
  await phone.tap('不需要垫资')
  // The message has to go as soon as the choice changes, before the form is submitted again.
  await phone.expectNoText('请填写垫资额度')
  await phone.tap('提交')
  await phone.expectText('提交成功，我们会给您打电话')
})
