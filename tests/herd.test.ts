import { expect, test } from 'vitest'
import { animals } from '../server/data/farm.ts'
import { choosePicture, openPhone } from './browser.ts'

test('lets a farmer register an animal, complete its record, add its chip and find it among the current stock', async () => {
  const phone = await openPhone({ as: '吴春生' })
  const { page } = phone
  await phone.openPage('pages/buysellcattle/addcunlan')
  await phone.tap('提交')
  await phone.expectText('请选择品种')
  await phone.fillIn('编号', 'SX-99')
  await phone.tap('品种')
  await phone.expectText('西门塔尔牛')
  await phone.tap('确认')
  await phone.tap('母牛')
  await phone.fillIn('重量', '500')
  await phone.tap('提交')
  await phone.expectText('牛照片和牛耳标须上传其一')
  await phone.tap('添加耳标照片')
  await choosePicture(phone, '相册图片')
  await phone.expectNoText('相册图片')
  await phone.tap('提交')
  await phone.expectText('添加成功')
  await expect.poll(() => page.getByLabel('编号').inputValue()).toBe('')
  const animal = animals.at(-1)!
  expect(animal).toMatchObject({ niu_bianhao: 'SX-99', niu_cate: '西门塔尔牛', niu_color: '母牛', niu_weight: '500' })

  // The form must keep this result, which another laboratory has entered.
  animal.niu_jyjc_result = '未检出致病基因'
  await phone.openPage('pages/buysellcattle/rulanmes')
  const card = phone.topPage.locator('.lm-card', { hasText: 'SX-99' })
  await card.getByText('修改').tap()
  await phone.fillIn('重量', '512')
  await phone.tap('确认修改')
  await phone.expectText('修改成功')
  await phone.expectText(/重量\s*512/)
  // Reports print the stored laboratory, so it must stay empty until the animal has a gene test.
  expect(animal.niu_jyjc_jigou).toBe('')

  await card.getByText('修改').tap()
  await phone.fillIn('请输入基因检测编码', 'GY-99')
  // Meanwhile, another manager of the farm weighs the animal.
  animal.niu_weight = '530'
  await phone.tap('确认修改')
  await phone.expectText('修改成功')
  await phone.expectPage('pages/buysellcattle/rulanmes')
  expect(animal.niu_jyjc_result).toBe('未检出致病基因')
  expect(animal.niu_weight).toBe('530')
  expect(animal.niu_jyjc_jigou).toMatch(/^国内权威基因检测中心/)

  // Add a chip. The first number belongs to another animal's chip.
  await card.getByText('录入芯片').tap()
  await phone.fillIn('请输入芯片', animals[0]!.xinpian_num!)
  await phone.tap('确认')
  await phone.expectText('这个芯片已经用过了')
  expect(await page.getByPlaceholder('请输入芯片').inputValue()).toBe(animals[0]!.xinpian_num)
  await phone.fillIn('请输入芯片', '900123')
  await phone.tap('确认')
  await phone.expectText('操作成功')
  await phone.tap('确定')
  await phone.expectNoText(/SX-99/)
  // The dialog for the next animal must not contain the same number.
  await phone.tap('录入芯片')
  await expect.poll(() => page.getByPlaceholder('请输入芯片').inputValue()).toBe('')

  await phone.openPage('pages/buysellcattle/cunlanmes')
  await phone.tap(/SX-99/)
  await phone.expectText('900123')
  await phone.expectText('暂无数据')
})
