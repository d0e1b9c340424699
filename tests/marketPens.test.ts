import { expect, test } from 'vitest'
import { setFault } from '../server/faults.ts'
import { choosePicture, openPhone } from './browser.ts'

test('adds a truckload of cattle to the market’s pens, then sells one of the animals', async () => {
  const phone = await openPhone({ as: '吴春生' })
  const { page, topPage } = phone
  await phone.openPage('pages/buysellcattle/jiaoyishichang/jiaoyishichang')
  await phone.expectText('存栏总数:20')
  setFault({ path: '/api/niu/goodListb', refuse: '系统繁忙' })
  await phone.tap('添加入栏')
  await phone.expectText(/目前入栏数量：–/)
  await phone.tap('确认')
  await phone.expectText('牛只列表尚未加载，请稍后再试')
  setFault({ path: '/api/niu/goodListb' })
  await phone.tap('重试')
  await phone.expectText('目前入栏数量：2')
  await phone.fillIn('车牌号', '渝C66888')
  await phone.fillIn('重量', '120')
  await phone.expectText('0.00')
  await phone.fillIn('单价', '2.5')
  await phone.expectText('300.00')

  // Add another animal to the truckload by its ear tag.
  await phone.tap('品种')
  await phone.expectText('西门塔尔牛')
  await phone.tap('确认')
  await phone.fillIn('耳标号', 'ZZ-1')
  // The farmer enters the next ear tag before the reply arrives.
  let sendReply = () => {}
  setFault({ path: '/api/niu/addNiubcar', delay: new Promise<void>((resolve) => (sendReply = resolve)) })
  const request = page.waitForRequest('**/addNiubcar')
  await phone.tap('添加')
  await request
  await phone.fillIn('耳标号', 'ZZ-2')
  sendReply()
  // A message with an icon would cover the field for the next ear tag.
  await phone.expectText('添加成功')
  expect(await page.locator('.van-toast .van-icon').count()).toBe(0)
  await phone.expectText('目前入栏数量：3')
  for (const documentName of ['磅单', '检疫证']) {
    await topPage.getByRole('button', { name: `添加上传${documentName}` }).tap()
    await choosePicture(phone, '相册图片')
    await phone.expectNoText(`添加上传${documentName}`)
  }

  // The farmer has forgotten to add the second animal.
  await phone.tap('确认')
  await phone.expectText('耳标ZZ-2还没有添加，是否继续？')
  await phone.tap('再想想')
  // If the response is lost after adding an animal, its ear tag stays in the field. The app must not ask about it.
  await phone.fillIn('耳标号', 'ZZ-1')

  // The quarantine certificate of a truckload isn't valid for animals that arrive one at a time.
  await phone.tap('单头')
  await phone.expectText('目前入栏数量：3')
  await phone.tap('确认')
  await phone.expectText('请上传检疫证')
  await phone.tap('整车')
  await phone.tap('确认')
  await phone.expectText('入栏成功')
  await phone.expectText('存栏总数:23')
  await phone.expectText(/渝C66888/)
  await phone.expectText(/未出栏\s*3/)

  // Add an animal to a truckload by mistake. Although the response is lost, the animal can't leave on its own without a
  // weight.
  await phone.tap('出栏')
  await phone.tap('添加出栏')
  await phone.tap('请选择耳标号')
  await phone.expectText('1/3')
  await page.getByPlaceholder('请输入牛耳标查询').fill('ZZ')
  await phone.tap('搜索')
  await phone.expectText('1/1')
  await phone.tap('ZZ-1')
  await page.getByRole('button', { name: 'ZZ-1', pressed: true }).waitFor()
  await page.locator('.van-popup:visible', { hasText: '1/1' }).getByText('确认').tap()
  setFault({ path: '/api/niu/chulandd', drop: true })
  await phone.tap('添加')
  await phone.expectText('目前出栏数量：1')
  setFault({ path: '/api/niu/chulandd' })
  await phone.tap('单头')
  await phone.tap('确认')
  await phone.expectText('耳标ZZ-1没有出栏重量，请删除后重新添加')
  await phone.tap('移除')
  await phone.expectText('目前出栏数量：0')

  // Sell the animal on its own.
  await phone.tap('+ 添加牛只')
  await phone.fillIn('出栏重量', '530')
  await page.locator('.van-popup:visible', { hasText: '出栏重量' }).getByText('确认').tap()
  await phone.expectText('目前出栏数量：1')
  // The form for the next animal is empty.
  await phone.tap('+ 添加牛只')
  expect(await page.getByPlaceholder('请输入出栏重量').inputValue()).toBe('')
  await page.goBack()
  await phone.expectNoText('出栏重量')
  await phone.fillIn('收货方公司名称', '丰谷牧业')
  await phone.fillIn('收货方联系人', '丁保田')
  await phone.fillIn('收货方联系电话', '13900000033')
  await phone.tap('确认')
  await phone.expectText('出栏成功')
  await phone.tap('单头')
  await phone.expectText('出栏总数4')
  await phone.expectText(/收货方\s*丰谷牧业/)
  await topPage.getByText('详情').first().tap()
  await phone.expectText('收货方公司名称')
  await phone.expectText('530')
  phone.errors.length = 0
})
