/*
 * Plays both sides of the job market: a company registers, publishes and pays for positions, and
 * an applicant writes a résumé and applies. The long test keeps two phones open at the same time,
 * and what one side does on its phone has to show up on the other. Steps without a page in these
 * tests, such as the approval of a company, go straight to the server's functions. The later tests
 * cover unpaid positions and repeated taps on a decision.
 */
import { expect, test } from 'vitest'
import { decideCompanyProfile } from '../server/areas/jobs/recruitment.ts'
import { companies, jobPostings } from '../server/data/recruiters.ts'
import { setFault } from '../server/faults.ts'
import { choosePicture, findSheetAmount, openPhone, type Phone } from './browser.ts'

/** Opens the picker of a form field and confirms the preselected value. */
async function choosePreselectedValue(phone: Phone, field: string) {
  // Waits at the end until the picker has gone. Otherwise the next field's tap on “确认” could hit
  // the picker that is still closing.
  await phone.tap(field)
  await phone.tap('确认')
  await phone.expectNoText('确认')
}
/**
 * Taps a button that only appears after a swipe over the row with this text. A right click has the same effect as a
 * swipe.
 */
async function tapSwipeButton(phone: Phone, rowText: string, button: string) {
  const row = phone.topPage.locator('.van-swipe-cell', { hasText: rowText }).first()
  await row.getByText(rowText).click({ button: 'right' })
  // The name has to match exactly, so that a button whose longer label merely contains this word
  // isn't tapped instead.
  await row.getByRole('button', { name: button, exact: true }).tap()
}

test('lets a company publish positions, and an applicant write a résumé, apply and get an interview', async () => {
  const company = await openPhone({ as: '罗四妹' })
  // The company registers, and can publish positions after its approval.
  await company.openPage('pages/recruitment/index')
  await company.tap('我是企业，我要招人')
  await company.expectPage('pages/recruitment/enterprise/companyInfo')
  // Submits the form while it is still empty, to see that the app asks for the company name before
  // it sends the user on.
  await company.tap('提交')
  await company.expectText('请填写公司名称')
  await company.fillIn('公司名称', '桑溪早点铺')
  await choosePreselectedValue(company, '规模选择')
  await company.fillIn('所属行业', '餐饮')
  await company.fillIn('联系人', '罗四妹')
  await company.fillIn('联系电话', '13800000009')
  await company.fillIn('法人代表', '罗四妹')
  await company.fillIn('成立时间', '2019年')
  await company.fillIn('注册资本', '5万元')
  await company.topPage.locator('textarea').fill('五点半开门，豆浆油条热乎着送。')
  await choosePicture(company, '添加图片')
  await company.tap('提交')
  await company.expectPage('pages/recruitment/index')
  await company.tap('我是企业，我要招人')
  await company.expectText('公司资料正在审核中')
  const approved = 2
  // The company that has just registered is the last one in the server's list. The decision is
  // made on the server while the company's phone stays on the same page, so the next tap also
  // shows that the app notices the approval without a restart.
  expect(decideCompanyProfile({ id: companies.at(-1)!.id, status: approved }).code).toBe(1)
  await company.tap('我是企业，我要招人')
  await company.expectPage('pages/recruitment/enterprise/index')

  // Fills in what both positions have in common. It leaves out the workplace, which has to be
  // entered for the first position only, and it stops before the form is submitted, because the
  // first position is published at once while the second one leads to the checkout.
  const fillInPosition = async (description: string) => {
    await company.topPage.getByRole('button', { name: '发布招聘' }).first().tap()
    await company.expectPage('pages/recruitment/enterprise/addPosition')
    await company.tap('请选择岗位')
    // Chooses just the category. The confirmation then takes the occupation that is preselected
    // within it, which is “厨师”.
    await company.page.locator('.van-picker').getByText('餐饮').tap()
    await company.tap('确认')
    await company.expectText('厨师')
    await company.fillIn('职位描述', description)
    await choosePreselectedValue(company, '经验要求')
    await choosePreselectedValue(company, '学历要求')
    await company.fillIn('最低', '5000')
    await company.fillIn('最高', '6000')
  }
  await fillInPosition('凌晨四点和面')
  await company.tap('获取定位')
  await company.tap('青禾县中学')
  await company.fillIn('详细地址', '3-2-501')
  await company.tap('发布招聘')
  await company.expectPage('pages/recruitment/enterprise/index')
  await company.expectText('该岗位暂无简历')

  // Companies have to pay for a second open position. Its form already contains the workplace of the first one.
  await fillInPosition('中午炒菜')
  await company.tap('发布招聘')
  await company.expectPage('pages/recruitment/enterprise/checkstand')
  await company.tap('30天')
  // The button's label contains the price of the chosen package, so the test waits for the choice
  // to take effect first. The tap on ¥29.90 then also checks the price.
  await company.page.getByRole('radio', { name: '30天', checked: true }).waitFor()
  await company.tap('立即付款：¥29.90')
  await company.tap('微信')
  expect(await findSheetAmount(company, '微信小程序').innerText()).toBe('¥29.90')
  await company.tap('支付')
  await company.expectPage('pages/publicPage/successpay')
  // The paid position is published, so the app skips its form on the way back.
  await company.page.goBack()
  await company.expectPage('pages/recruitment/enterprise/index')
  await expect.poll(() => company.topPage.getByRole('tab').count()).toBe(2)

  // An applicant finds the first position, but can't apply without a résumé.
  const applicant = await openPhone({ as: '何老师' })
  await applicant.openPage('pages/recruitment/index')
  await applicant.tap('立即开始，遇见好工作')
  await applicant.tap('选择岗位')
  await applicant.page.locator('.van-picker').getByText('餐饮').tap()
  await applicant.tap('确认')
  await expect.poll(() => applicant.topPage.locator('.lm-card.lm-pad').count()).toBe(2)
  // The last card is the older position, as the description from the first form shows on the next
  // page.
  await applicant.topPage.locator('.lm-card.lm-pad').last().getByText('厨师').tap()
  await applicant.expectText('凌晨四点和面')
  // The address consists of the place chosen on the map, followed directly by the typed detail
  // “3-2-501”.
  await applicant.expectText('重庆市青禾县书院街8号3-2-501')
  await applicant.tap('投递简历')
  await applicant.tap('投递')
  await applicant.expectText('请先完善简历')

  // The applicant writes a résumé, even if the server returns an error because there is none yet.
  const resumePaths = ['/api/Recruit/userMine', '/api/Recruit/getInfoDetail']
  // Both requests for the résumé are refused until the form is open. A call of `setFault` with
  // nothing but the path ends the fault again, which has to happen before the applicant saves
  // anything.
  for (const path of resumePaths) setFault({ path, refuse: '没有找到简历' })
  await applicant.page.goBack()
  await applicant.tap('我的')
  await applicant.tap('填写')
  await applicant.tap('个人信息')
  await applicant.expectPage('pages/recruitment/user/MyInfo')
  await applicant.tap('填写')
  for (const path of resumePaths) setFault({ path })
  await choosePicture(applicant, '添加头像')
  await applicant.fillIn('姓名', '何静')
  await applicant.fillIn('年龄', '29')
  await applicant.topPage.getByText('女', { exact: true }).tap()
  await choosePreselectedValue(applicant, '学历')
  await applicant.fillIn('工作年限', '7')
  await applicant.fillIn('现居住城市', '青禾县')
  await applicant.fillIn('手机号码', '13800000008')
  await applicant.fillIn('电子邮箱', 'he.jing@example.com')
  await applicant.tap('完成')
  await applicant.expectText('何静')
  await applicant.tap('修改求职意向')
  await applicant.fillIn('工作城市', '青禾县')
  await choosePreselectedValue(applicant, '期望岗位')
  await applicant.fillIn('最低', '5000')
  // A maximum of 4000 below the minimum of 5000 has to be rejected. With 6500, the same form is
  // accepted and the résumé shows 5000-6500.
  await applicant.fillIn('最高', '4000')
  await applicant.tap('完成')
  await applicant.expectText('请正确填写期望薪资')
  await applicant.fillIn('最高', '6500')
  await applicant.tap('完成')
  await applicant.expectText('5000-6500')
  await applicant.tap('添加获得证书')
  await applicant.fillIn('证书名称', '中式面点师')
  await applicant.fillIn('获得时间', '去年')
  await applicant.tap('完成')
  await applicant.expectText('中式面点师')
  // Each month picker says which month it sets.
  await applicant.tap('添加工作/实习经历')
  for (const title of ['开始时间', '结束时间']) {
    await applicant.tap(title)
    // Several pickers can be in the document at once, so this one is found by its title and by
    // being visible. Waiting until it is hidden keeps the two rounds apart.
    const picker = applicant.page.locator('.van-picker').filter({ hasText: title, visible: true })
    await picker.getByText('取消').tap()
    await picker.waitFor({ state: 'hidden' })
  }
  await applicant.page.goBack()

  // Now the applicant can apply.
  await applicant.tap('职位')
  await applicant.topPage.getByText('桑溪早点铺').last().tap()
  await applicant.tap('投递简历')
  await applicant.tap('投递')
  await applicant.expectText('投递成功')
  await applicant.tap('通知')
  await applicant.expectText('还未查看你的简历')

  // The company invites the applicant to an interview, and later marks the interview as done.
  await company.tap('通知')
  await company.tap(/何静/)
  await company.expectText('中式面点师')
  await company.tap('邀请面试')
  await company.tap('邀请')
  await company.expectText('已邀请面试')
  await company.page.goBack()
  await company.tap('我的')
  await company.topPage.getByText('待面试').tap()
  await tapSwipeButton(company, '何静', '完成')
  await company.expectNoText('何静')

  // The applicant's phone has been showing the notifications since before the invitation. Leaving
  // the tab and coming back gives the app a reason to load them again.
  await applicant.tap('职位')
  await applicant.tap('通知')
  await applicant.expectText('已完成')
  await applicant.expectText('查看了你的简历')
})

test('reuses an unpaid position unless its occupation changes, publishes it after the payment, and takes down another', async () => {
  const company = await openPhone({ as: '周德海' })
  await company.openPage('pages/recruitment/enterprise/positionManagement')
  await company.tap('发布招聘')
  await choosePreselectedValue(company, '请选择岗位')
  await company.fillIn('职位描述', '周末来两天')
  await choosePreselectedValue(company, '经验要求')
  await choosePreselectedValue(company, '学历要求')
  await company.fillIn('最低', '3000')
  await company.fillIn('最高', '4000')
  await company.tap('获取定位')
  await company.tap('青禾县中学')
  await company.fillIn('详细地址', '1号')
  // The part of the checkout's address after the # tells which position is being paid for. Equal
  // results therefore mean that the app has reused the unpaid position, and different results mean
  // that it has created another one. Going back and waiting for the form prepares the next
  // submission.
  const submitAndGetPaymentUrl = async () => {
    await company.tap('发布招聘')
    await company.expectPage('pages/recruitment/enterprise/checkstand')
    const { hash } = new URL(company.page.url())
    await company.page.goBack()
    await company.expectPage('pages/recruitment/enterprise/addPosition')
    await company.waitUntilLoaded()
    return hash
  }
  const firstPaymentUrl = await submitAndGetPaymentUrl()
  expect(await submitAndGetPaymentUrl()).toBe(firstPaymentUrl)
  await company.topPage.getByText('岗位').first().tap()
  await company.page.locator('.van-picker').getByText('餐饮').tap()
  await company.tap('确认')
  await company.expectText('厨师')
  expect(await submitAndGetPaymentUrl()).not.toBe(firstPaymentUrl)

  // Pay for the preselected package.
  await company.tap('发布招聘')
  await company.tap('立即付款：¥19.90')
  await company.tap('微信')
  await company.tap('支付')
  await company.expectPage('pages/publicPage/successpay')
  // This is the server's own object, not a copy. If the app overwrote the paid position later, the
  // check of its description would notice.
  const paidPosting = jobPostings.at(-1)!

  // If the app can't check the payment, the form stays open. The next job doesn't replace the one that was paid for.
  setFault({ path: '/api/Recruit/getPositionList', refuse: '系统繁忙' })
  await company.page.goBack()
  await company.expectPage('pages/recruitment/enterprise/addPosition')
  await company.waitUntilLoaded()
  // The fault covers just the return from the payment. It ends before the next submission, so that
  // this one runs under normal conditions.
  setFault({ path: '/api/Recruit/getPositionList' })
  await company.fillIn('职位描述', '每天早上来')
  await company.tap('发布招聘')
  await company.expectPage('pages/recruitment/enterprise/checkstand')
  expect([paidPosting.detail, jobPostings.at(-1)!.detail]).toEqual(['周末来两天', '每天早上来'])
  await company.relaunch('pages/recruitment/enterprise/positionManagement')
  await company.expectText('厨师')

  // Take down the position below the new one.
  await tapSwipeButton(company, '店长', '下架')
  // The button in the dialog has the same label as the one behind the row, so the search is
  // limited to the dialog.
  await company.page.getByRole('dialog').getByRole('button', { name: '下架' }).tap()
  await company.topPage.locator('section', { hasText: '店长' }).getByText('已停招').waitFor()
})

// The taps are 500 ms apart. With a delay of 50 ms, the first decision is finished by then and the
// next résumé has moved up under the finger. With 1500 ms, the second tap comes while the first
// decision is still waiting for its reply.
test.each([
  ['the next résumé', 50],
  ['the same résumé, because the server is slow', 1500],
])('ignores the second of two quick taps on a decision, which would hit %s', async (_description, delay) => {
  const company = await openPhone({ as: '周德海' })
  await company.openPage('pages/recruitment/enterprise/message')
  await company.topPage.getByText('许春禾').click({ button: 'right' })
  const row = company.topPage.locator('.van-swipe-cell', { hasText: '许春禾' })
  setFault({ path: '/api/Recruit/refuseResume', delay })
  await company.tapRepeatedly(row.getByRole('button', { name: '合适', exact: true }), { pause: 500 })
  await company.expectNoText('许春禾')
  // Waits for requests that are still running, so that a second decision would have had its effect
  // before the checks below look for the other résumé.
  await company.waitUntilLoaded()
  await company.expectPage('pages/recruitment/enterprise/message')
  await company.expectText('秦素芬')
})
