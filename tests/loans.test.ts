import { expect, test } from 'vitest'
import { openPhone } from './browser.ts'

test('whoever wants a loan is led on to the bank once he has said how to reach him', async () => {
  const phone = await openPhone({ as: '周德海' })
  const handed = () => phone.page.evaluate(() => window.lumaro.getMockCalls('openInBrowser').length)
  await phone.open('pages/userModule/loans/loans')
  await phone.page.evaluate(() => window.lumaro.setMockResult('openInBrowser', undefined))
  await phone.type('请输入融资额度', '500000')
  await phone.type('请输入联系人', '周德海')
  await phone.type('请输入您的手机号', '1380000000')
  await phone.tap('立即申请')
  await phone.sees('手机格式不正确')
  await phone.type('请输入您的手机号', '13800000002')
  await phone.tap('立即申请')
  await expect.poll(handed, { timeout: 5000 }).toBe(1)
  expect(await phone.page.getByPlaceholder('请输入联系人').inputValue()).toBe('')
})

test('where the browser wants a tap before it opens the bank, it is asked for; who has left is not led there', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.open('pages/userModule/loans/loans')
  const opened = () => phone.page.evaluate(() => (window as unknown as { opened: string[] }).opened)
  await phone.page.evaluate(() => {
    const opened: string[] = []
    let tapped = 0
    addEventListener('click', () => (tapped = Date.now()), true)
    // Some browsers open nothing later than a second after a tap.
    window.open = (address) => (Date.now() - tapped < 1000 ? (opened.push(String(address)), window) : null)
    Object.assign(window, { opened })
  })
  const apply = async () => {
    await phone.type('请输入融资额度', '500000')
    await phone.type('请输入联系人', '周德海')
    await phone.type('请输入您的手机号', '13800000002')
    await phone.tap('立即申请')
  }
  await apply()
  await phone.sees('在新窗口打开网页？')
  expect(await opened()).toEqual([])
  await phone.tap('打开')
  await expect.poll(opened).toHaveLength(1)

  const answer = phone.page.waitForResponse('**/apply_loan')
  await apply()
  await phone.tap('返回')
  await answer
  // The bank comes a second after the answer.
  await phone.page.waitForTimeout(1500)
  expect(await opened()).toHaveLength(1)
})

test('who applies as a provider fills one form, wherever on the page he does it', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.open('pages/userModule/loans/loansServe')
  await phone.tap('提交资料')
  await phone.sees('请选择合作伙伴类型')
  await phone.page.getByText('请选择', { exact: true }).first().tap()
  await phone.tap('硬件设备类、通信服务')
  await phone.tap('确认')
  await phone.page.getByText('提交资料').last().tap()
  await phone.sees('请填写姓名')
  await phone.type('请输入姓名', '周德海')
  await phone.type('请输入手机号', '13800000002')
  const last = (hint: string) => phone.page.getByPlaceholder(hint).last().inputValue()
  expect([await last('请输入姓名'), await last('请输入手机号')]).toEqual(['周德海', '13800000002'])
  await phone.tap('提交资料')
  await phone.sees('请阅读并同意个人信息与隐私协议保护条款')
  await phone.tap('我已阅读并同意')

  const sent = phone.page.waitForRequest(/apply_loan/)
  await phone.tap('提交资料')
  expect((await sent).postData()).toContain('硬件设备类、通信服务')
  await phone.sees('提交成功，我们会给您打电话')
  expect(await last('请输入姓名')).toBe('')
  await phone.misses('请填写姓名')
})

test('an advance is named only by whoever needs one', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.open('pages/userModule/loans/inventoryDemandDurvey')
  await phone.type('企业名称:', '老槐树粮油铺')
  await phone.type('姓名:', '周德海')
  await phone.type('手机号:', '13800000002')
  await phone.tap('需要垫资')
  await phone.tap('提交')
  await phone.sees('请填写垫资额度')
  await phone.tap('不需要垫资')
  await phone.misses('请填写垫资额度')
  await phone.tap('提交')
  await phone.sees('提交成功，我们会给您打电话')
})
