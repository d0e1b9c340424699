/*
 * Checks the farmer's service centre from two sides: who may open the herd, and how a loan
 * application is sent. The first test uses two phones at once, since what the farmer changes on
 * one has to take effect on the other. The second fills in the whole form, sends it, and returns
 * to try again.
 */
import { expect, test } from 'vitest'
import { choosePicture, openPhone } from './browser.ts'

test('gives farm staff access to the herd until the farmer removes them from the staff list', async () => {
  const farmer = await openPhone({ as: '吴春生' })
  await farmer.openPage('pages/buysellcattle/servicecenter')
  await farmer.tap('系统设置')
  await farmer.tap('管理人员')
  await farmer.tap('添加管理员')
  await farmer.fillIn('姓名', '林小满')
  // Ten digits are one short of a mobile number, so the form has to stay open for the correction.
  await farmer.fillIn('电话', '1380000000')
  await farmer.tap('确认')
  await farmer.expectText('请输入正确的手机号')
  await farmer.fillIn('电话', '13800000001')
  await farmer.tap('确认')
  await farmer.expectPage('pages/guanliyuan/manage')
  await farmer.expectText('林小满')

  // The new employee can open the herd, but not the vet's cases.
  const staff = await openPhone({ as: '林小满' })
  await staff.openPage('pages/buysellcattle/servicecenter')
  await staff.waitUntilLoaded()
  await staff.tap('兽医未处理')
  await staff.expectText('暂无权限')
  await staff.tap('存栏信息')
  await staff.expectPage('pages/buysellcattle/cunlanmes')

  // The farmer removes the employee.
  await farmer.tap('林小满')
  await farmer.tap('删除')
  await farmer.expectPage('pages/guanliyuan/manage')
  await farmer.expectNoText('林小满')
  // This phone has been open since before the removal. Starting the app anew makes it ask for the
  // rights again, and the herd that was open a moment ago is now refused.
  await staff.relaunch('pages/buysellcattle/servicecenter')
  await staff.tap('存栏信息')
  await staff.expectText('暂无权限')
})

test('lets a farmer apply for a loan with all required pictures, but only once', async () => {
  const phone = await openPhone({ as: '吴春生' })
  await phone.openPage('pages/buysellcattle/daikuanapply')
  const { page, topPage } = phone
  await phone.fillIn('请输入姓名', '吴春生')
  // The label has white space between its two characters, and `\s` accepts it whatever kind it is.
  await phone.tap(/提\s交/)
  await phone.expectText('请填写手机号')
  const textFields = topPage.locator('input[type=text], textarea')
  for (const field of await textFields.all()) await field.fill('吴春生')
  // The three upload fields need two, one and three pictures.
  for (const fieldIndex of [0, 0, 1, 2, 2, 2]) {
    const uploadField = topPage.locator('.pictures').nth(fieldIndex)
    const previousCount = await uploadField.locator('img').count()
    await uploadField.getByLabel('添加图片').tap()
    await phone.expectText('读取存储权限申请说明')
    await choosePicture(phone, '允许')
    // Waits for one more picture before the next round, so the last field goes from 0 to 1, 2 and
    // 3. Without the wait, `previousCount` could be read too early in the next round.
    await expect.poll(() => uploadField.locator('img').count()).toBe(previousCount + 1)
  }
  await phone.tap('立即申请')
  await phone.expectPage('pages/publicPage/niusucessapply')
  // Returns to the form to apply a second time. Now the pending application has to stop it, and
  // the user ends up in the service centre.
  await page.goBack()
  await phone.expectPage('pages/buysellcattle/daikuanapply')
  await phone.tap('立即申请')
  await phone.expectText('您的申请正在审核中')
  await phone.expectPage('pages/buysellcattle/servicecenter')
})
