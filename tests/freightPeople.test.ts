import { expect, test } from 'vitest'
import { updateFreightOrderStatuses } from '../server/areas/freight/orders.ts'
import { controlHandlers } from '../server/controls.ts'
import { drivers, driverStatus } from '../server/data/freightPeople.ts'
import { findPersonByMobile } from '../server/data/people.ts'
import { setFault } from '../server/faults.ts'
import { freightOffered } from '../src/records/freight.ts'
import { choosePicture, openPhone } from './browser.ts'

test('lets a merchant add a freight address from the phone’s contacts, edit it and delete it', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/my/driverorder/address-list', { type: 2 })
  await phone.tap('十 添加新地址')
  await phone.expectText('新增收货方地址')
  await phone.page.evaluate(() => {
    const createContact = (displayName: string, ...numbers: string[]) => ({
      displayName,
      phoneNumbers: numbers.map((value) => ({ value })),
    })
    const contacts = [createContact('镇上的老表'), createContact('赵大勇', '+86 138-0000-0004')]
    window.lumaro.setMockResult('contacts', contacts)
  })
  await phone.fillIn('收货人电话', '023-1234')
  await phone.tap('通讯录')
  // This contact has no phone number, so the form keeps the one that the merchant has typed.
  await phone.tap('镇上的老表')
  // The first two rows of the form contain the address.
  const [, , nameRow, phoneNumberRow] = await phone.topPage.locator('.lm-row').all()
  const getNameAndNumber = () =>
    Promise.all([nameRow!, phoneNumberRow!].map((row) => row.locator('input').inputValue()))
  await expect.poll(getNameAndNumber).toEqual(['镇上的老表', '0231234'])
  await phone.tap('通讯录')
  await phone.tap('赵大勇')
  await expect.poll(getNameAndNumber).toEqual(['赵大勇', '13800000004'])
  // Leaving the contact list without another choice must not undo changes to the name.
  await phone.fillIn('收货人', '赵师傅')
  await phone.tap('通讯录')
  await phone.expectText('选择联系人')
  await phone.page.goBack()
  await phone.expectText('新增收货方地址')
  expect(await getNameAndNumber()).toEqual(['赵师傅', '13800000004'])

  await phone.tap('确定新增')
  await phone.expectText('请填写地址')
  await phone.tap('收货地址')
  await phone.tap('确认')
  await phone.tap('确定新增')
  await phone.expectText('赵师傅 13800000004')

  const card = phone.page.locator('.lm-card', { hasText: '赵师傅' })
  await card.getByText('修改').tap()
  await phone.fillIn('街道门牌号', '南坡路2号')
  await phone.tap('确认修改')
  await phone.expectText(/南坡路2号/)
  await card.getByText('删除').tap()
  await phone.expectNoText(/南坡路2号/)
})

test('lets a user apply as a driver, and locks the driver’s name after the approval', async () => {
  const phone = await openPhone({ as: '许木匠' })
  await phone.openPage('pages/my/driverorder/drverorderApply')
  await phone.page.getByLabel('承运人', { exact: true }).fill('许木匠')
  await phone.page.getByPlaceholder('车辆牌照').first().fill('渝B·2K771')
  await phone.tap('保存')
  await phone.expectText('请填写身份证正面')
  for (const name of ['身份证正面', '身份证背面', '驾驶证', '行驶证']) {
    await phone.tap(`添加${name}`)
    await choosePicture(phone, '相册图片')
    await phone.expectNoText('相册图片')
  }
  await phone.tap('保存')
  await phone.expectText('已提交申请！')

  const applicant = findPersonByMobile('13800000005')!
  expect(drivers.at(-1)).toMatchObject({ user_id: applicant.id, phone: '13800000005', car_num: '渝B·2K771' })
  // The operator approves the application.
  const approval = { id: applicant.id, status: driverStatus.approved }
  controlHandlers['/standin/driver']!(approval, { request: new Request('http://localhost') })
  await phone.relaunch('pages/my/driverorder/driverInformation')
  await phone.expectText('许木匠')
  expect(await phone.topPage.locator('.lm-row input').count()).toBe(3)
  await phone.page.getByPlaceholder('承运人单位').fill('桑溪木器')
  await phone.tap('保存')
  await phone.expectText('修改成功！')
  expect(drivers.at(-1)!.chengyundanwei).toBe('桑溪木器')
})

test('lets a merchant publish a freight order with saved addresses, and asks before publishing it again', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/my/driverorder/createdriverOrder')
  await phone.fillIn('推荐司机姓名', '老赵')
  await phone.tap('选择发货方信息')
  await phone.tap(/小周/)
  await phone.expectText('小周 13900000021 重庆市 重庆市 江津区 桑溪镇粮站2号库')
  // The form keeps the driver's name while the merchant chooses an address.
  const driverName = phone.page.getByLabel('推荐司机姓名')
  expect(await driverName.inputValue()).toBe('老赵')
  await phone.tap('选择收货方信息')
  await phone.tap(/秦素芬/)
  // If the merchant edits the selected address, the form shows the new version without another selection.
  await phone.tap(/秦素芬/)
  await phone.expectPage('pages/my/driverorder/address-list')
  const card = phone.topPage.locator('.lm-card', { hasText: '秦素芬' })
  await card.getByText('修改').tap()
  await phone.fillIn('街道门牌号', '桑溪镇新码头1号')
  await phone.tap('确认修改')
  await phone.expectPage('pages/my/driverorder/address-list')
  await phone.page.goBack()
  await phone.expectText(/桑溪镇新码头1号/)
  // The form shows the new version even if the response to the change is lost.
  await phone.tap(/秦素芬/)
  await card.getByText('修改').tap()
  await phone.fillIn('街道门牌号', '桑溪镇新码头2号')
  setFault({ path: '/api/door/makeUserAdd', drop: true })
  await phone.tap('确认修改')
  await phone.expectText('网络不太好，操作可能已成功，请确认后再重试')
  await phone.page.goBack()
  await card.getByText(/新码头2号/).waitFor()
  await phone.page.goBack()
  await phone.expectText(/桑溪镇新码头2号/)
  phone.errors.length = 0
  setFault({ path: '/api/door/makeUserAdd' })
  // The merchant can choose the new version before the address book has reloaded.
  await phone.tap(/秦素芬/)
  await card.getByText('修改').tap()
  await phone.fillIn('街道门牌号', '桑溪镇新码头3号')
  setFault({ path: '/api/door/getUserAdd', delay: 2000 })
  await phone.tap('确认修改')
  await phone.expectPage('pages/my/driverorder/address-list')
  await phone.tap(/秦素芬/)
  // The address book shows the new version, too, so wait until it has closed.
  await phone.expectPage('pages/my/driverorder/createdriverOrder')
  await phone.expectText(/桑溪镇新码头3号/)
  // The order gets the new version even if the address book still shows the old one, whether the merchant chooses the
  // address again or only goes back.
  for (const [street, returnToOrder] of [
    ['桑溪镇新码头4号', () => phone.page.goBack()],
    ['桑溪镇新码头3号', () => phone.tap(/秦素芬/)],
  ] as const) {
    await phone.tap(/秦素芬/)
    await phone.waitUntilLoaded()
    await card.getByText('修改').tap()
    await phone.fillIn('街道门牌号', street)
    setFault({ path: '/api/door/getUserAdd', stale: true, times: 1 })
    await phone.tap('确认修改')
    await phone.expectPage('pages/my/driverorder/address-list')
    await phone.waitUntilLoaded()
    await returnToOrder()
    await phone.expectPage('pages/my/driverorder/createdriverOrder')
    await phone.expectText(street)
  }
  setFault({ path: '/api/door/getUserAdd' })

  const getTruckLength = () => phone.page.getByLabel('厢长').inputValue()
  await phone.fillIn('厢长', '4米')
  await phone.tap('承运车辆要求')
  await phone.tap('3米8')
  await phone.tap('确认')
  await expect.poll(getTruckLength).toBe('3.8～4.1米')
  await phone.expectText('厢式')

  // The merchant tries to publish an incomplete order, and then completes it.
  await phone.tap('确定发布')
  await phone.page.locator('.van-dialog').getByText('确定发布').tap()
  await phone.expectText('还没有填写货物名称、装货时间、运费')
  expect(await driverName.inputValue()).toBe('老赵')
  await phone.fillIn('货物名称', '桑溪镇一季稻')
  await phone.tap('请选择装货时间')
  await phone.tap('下一步')
  await phone.tap('确认')
  await phone.fillIn('运费金额', '480')
  await phone.fillIn('技术服务费', '36.5')
  // The server publishes the order, but the response is lost. So the app asks before it publishes the order again.
  setFault({ path: '/api/door/upSelfOrderData', drop: true })
  await phone.tap('确定发布')
  await phone.page.locator('.van-dialog').getByText('确定发布').tap()
  await phone.expectText('网络不太好，可能已发布，请先查看“我的订单”')
  setFault({ path: '/api/door/upSelfOrderData' })
  await expect.poll(() => updateFreightOrderStatuses().at(-1)!.status).toBe(freightOffered)
  expect(updateFreightOrderStatuses().at(-1)).toMatchObject({
    merchant_user_phone: '13900000021',
    get_user_name: '秦素芬',
    get_user_phone: '13900000022',
    postage: '480',
    jishufei: '36.5',
  })
  await phone.tap('确定发布')
  await phone.page.locator('.van-dialog').getByText('确定发布').tap()
  await phone.tap('去查看')
  await phone.expectPage('pages/appmerchant/index/order/order-list')
  await phone.expectText(/新码头3号/)
  await phone.page.goBack()
  await phone.tap('确定发布')
  await phone.page.locator('.van-dialog').getByText('确定发布').tap()
  await phone.tap('再次提交')
  await phone.expectText('发布成功')
  phone.errors.length = 0
  // The form is empty now, so another tap can't publish the same order again.
  expect(await driverName.inputValue()).toBe('')
})
