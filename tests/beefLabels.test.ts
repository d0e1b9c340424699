import { expect, test } from 'vitest'
import { labelText } from '../server/data/meatWorks.ts'
import { getChipNumber } from '../server/data/farm.ts'
import { pageUrl } from '../src/runtime/pageUrl.ts'
import { choosePicture, openPhone, type Phone } from './browser.ts'
import { samples } from './samples.ts'

const chip = getChipNumber(141)

const scan = (phone: Phone, text: string) =>
  phone.page.evaluate((code) => window.lumaro.setMockResult('scan', code), text)

/** Takes what the picker of a field opens at. Orders have a button of the same name. */
async function pick({ page }: Phone, field: string, at = 0) {
  await page.getByText(field).filter({ visible: true }).nth(at).tap()
  await page.locator('.van-picker__confirm').filter({ visible: true }).tap()
}

async function create(phone: Phone, issuer: number) {
  await phone.tap('创建订单')
  await phone.type('请输入数量', '2')
  await pick(phone, '请输入检测机构名称', issuer)
  await phone.tap('创建订单')
  await phone.sees('创建成功')
}

async function addTest(phone: Phone, code: string) {
  await phone.tap('添加基因编码')
  await phone.type('请输入基因编码', '写错了')
  await phone.tap('添加更多基因编码')
  await phone.page.getByPlaceholder('请输入基因编码').last().fill(code)
  await phone.page.getByRole('button', { name: '删除' }).first().tap()
  await phone.type('请输入报告编号', `${code}-1`)
  await phone.tap('确认添加')
  await phone.sees('请填写完整的数据')
  await pick(phone, '请选择报告时间')
  await phone.tap('确认添加')
  await phone.sees('添加成功')
}

async function finish(phone: Phone) {
  await phone.tap('确认')
  await phone.sees('确认成功')
}

async function scanAtHome(phone: Phone, label: number) {
  await scan(phone, labelText(label))
  await phone.open('pages/tabBar/index/index')
  await phone.tap('扫一扫')
  await phone.isAt('pages/buysellcattle/info')
}

test('an animal goes through slaughterhouse and cutting plant, and whoever scans its beef reads where it comes from', async () => {
  const slaughterhouse = await openPhone({ as: '卢大海' })
  await slaughterhouse.open('pages/slaughter/slaughter')
  await create(slaughterhouse, 1)
  await slaughterhouse.isAt('pages/slaughter/slaughter')
  await slaughterhouse.tap('添加芯片')
  await slaughterhouse.type('请输入芯片编号', chip)
  await expect.poll(() => slaughterhouse.page.getByPlaceholder('请输入接牛码').count()).toBe(1)
  await slaughterhouse.type('请输入接牛码', 'JN-7')
  await slaughterhouse.tap('选择')
  await slaughterhouse.tap('确认添加')
  await slaughterhouse.sees('添加成功')
  await addTest(slaughterhouse, 'GY-7')
  await finish(slaughterhouse)

  const plant = await openPhone({ as: '韩玉琴' })
  await plant.open('pages/segmentation/segmentation')
  await create(plant, 0)
  await plant.isAt('pages/segmentation/segmentation')
  await plant.tap('添加芯片')
  await plant.type('请输入芯片编号', chip)
  await plant.sees('接牛码:JN-7')
  await plant.tap('选择')
  await plant.tap('确认添加')
  await plant.sees('添加成功')
  await finish(plant)

  await plant.tap('已完成')
  await plant.tap('上传合格证')
  await pick(plant, '请输入检测机构名称')
  await plant.type('请输入报告编号', 'RP-7')
  await pick(plant, '请选择报告时间')
  await plant.tap('确认上传')
  await plant.sees('肉品品质检验合格证>图片必填')
  await plant.tap('添加选择图片')
  await choosePicture(plant, '相册图片')
  await plant.tap('确认上传')
  await plant.sees('上传成功')

  await plant.isAt('pages/segmentation/segmentation')
  await plant.tap('牛肉绑码')
  await scan(plant, labelText(880_021))
  await plant.tap('单个绑定')
  await plant.sees('绑定成功')
  await plant.tap('关闭')
  await plant.sees('NO:880021')

  const eater = await openPhone({ as: '林小满' })
  await eater.open('pages/tabBar/index/index')
  await scanAtHome(eater, 880_022)
  await eater.sees('牛肉码未绑定')
  await scanAtHome(eater, 880_021)
  for (const told of [`${chip}-880021`, 'RP-7', 'GY-7-1', '石桥孟家牛场']) await eater.sees(told)
})

test('a certificate code that is scanned in the app shows which certificate it is, also after a reload', async () => {
  const phone = await openPhone({ as: '林小满' })
  const certificates = 'pages/buysellcattle/infoDeil'
  await phone.open('pages/tabBar/index/index')
  await scan(phone, `https://qinghe.example/index/index/#${pageUrl(certificates, samples[certificates])}`)
  await phone.tap('扫一扫')
  await phone.isAt(certificates)
  await phone.sees('动物检疫合格证明')
  await phone.page.reload()
  await phone.isAt(certificates)
  await phone.sees('动物检疫合格证明')
})
