import { expect, test } from 'vitest'
import { getChipNumber } from '../server/data/farm.ts'
import { getBeefLabelUrl, meatOrders } from '../server/data/meatPlants.ts'
import { pageUrl } from '../src/runtime/pageUrl.ts'
import { choosePicture, openPhone, type Phone } from './browser.ts'
import { choosePickerValues } from './pickers.ts'
import { sampleQueries } from './samples.ts'

const chipNumber = getChipNumber(141)
const lastYear = new Date().getFullYear() - 1

/** Sets the text of the QR code that the scanner reads next. */
const setScannedCode = (phone: Phone, text: string) =>
  phone.page.evaluate((code) => window.lumaro.setMockResult('scan', code), text)

/** Opens the picker of a field and confirms the preselected value. */
async function confirmPreselectedValue({ page }: Phone, field: string, fieldIndex = 0) {
  await page.getByText(field).filter({ visible: true }).nth(fieldIndex).tap()
  // The orders have buttons called 确认 as well, so find the picker's button by its class.
  await page.locator('.van-picker__confirm').filter({ visible: true }).tap()
}

async function createMeatOrder(phone: Phone, certificateIndex: number) {
  await phone.tap('创建订单')
  await phone.fillIn('请输入数量', '2')
  await confirmPreselectedValue(phone, '请输入检测机构名称', certificateIndex)
  await phone.tap('创建订单')
  await phone.expectText('创建成功')
}

async function addGeneTest(phone: Phone, geneCode: string) {
  await phone.tap('添加基因编码')
  // Enter a wrong code, add the correct one, and delete the wrong one.
  await phone.fillIn('请输入基因编码', '写错了')
  await phone.tap('请选择报告时间')
  await choosePickerValues(phone, String(lastYear))
  await phone.page.locator('.van-picker__confirm').filter({ visible: true }).tap()
  await phone.tap('添加更多基因编码')
  await phone.page.getByPlaceholder('请输入基因编码').last().fill(geneCode)
  // The picker of the second date starts at the first date.
  await confirmPreselectedValue(phone, '请选择报告时间')
  await phone.page.getByRole('button', { name: '删除' }).first().tap()
  await phone.tap('确认添加')
  await phone.expectText('请填写完整的数据')
  await phone.fillIn('请输入报告编号', `${geneCode}-1`)
  await phone.tap('确认添加')
  await phone.expectText('添加成功')
}

async function completeOpenOrder(phone: Phone) {
  await phone.tap('确认')
  await phone.expectText('确认成功')
}

async function scanLabelOnHomeTab(phone: Phone, labelId: number) {
  await setScannedCode(phone, getBeefLabelUrl(labelId))
  await phone.openPage('pages/tabBar/index/index')
  await phone.tap('扫一扫')
  await phone.expectPage('pages/buysellcattle/info')
}

test('tracks an animal through the slaughterhouse and the cutting plant, and shows the origin of the beef to a customer', async () => {
  // The slaughterhouse records the animal and its gene test.
  const slaughterhouse = await openPhone({ as: '卢大海' })
  await slaughterhouse.openPage('pages/slaughter/slaughter')
  await createMeatOrder(slaughterhouse, 1)
  await slaughterhouse.expectPage('pages/slaughter/slaughter')
  await slaughterhouse.expectText(meatOrders.at(-1)!.order_num!)
  await slaughterhouse.tap('添加芯片')
  await slaughterhouse.fillIn('请输入芯片编号', chipNumber)
  await expect.poll(() => slaughterhouse.page.getByPlaceholder('请输入接牛码').count()).toBe(1)
  await slaughterhouse.fillIn('请输入接牛码', 'JN-1')
  await slaughterhouse.tap('选择')
  // After correcting the code, the user has to select the animal again.
  await slaughterhouse.fillIn('请输入接牛码', 'JN-7')
  await slaughterhouse.tap('确认添加')
  await slaughterhouse.expectText(`芯片${chipNumber}填了接牛码，但还没有选择，是否继续？`)
  await slaughterhouse.tap('再想想')
  await slaughterhouse.tap('选择')
  await slaughterhouse.tap('确认添加')
  await slaughterhouse.expectText('添加成功')
  await addGeneTest(slaughterhouse, 'GY-7')
  expect(meatOrders.at(-1)!.detail[0]!.this_jyjc_time).toContain(lastYear)
  await completeOpenOrder(slaughterhouse)

  // The cutting plant receives the same animal.
  const cuttingPlant = await openPhone({ as: '韩玉琴' })
  await cuttingPlant.openPage('pages/segmentation/segmentation')
  await createMeatOrder(cuttingPlant, 0)
  await cuttingPlant.expectPage('pages/segmentation/segmentation')
  await cuttingPlant.expectText(meatOrders.at(-1)!.order_num!)
  // The user first selects another animal for an older order, but doesn't add it.
  const olderOrder = cuttingPlant.topPage.locator('.lm-card', { hasText: /FG\d+2202/ })
  await olderOrder.getByText('添加芯片').tap()
  await cuttingPlant.tap('选择')
  await cuttingPlant.expectText('已选')
  await cuttingPlant.tap('关闭')
  await cuttingPlant.tap('添加芯片')
  await cuttingPlant.fillIn('请输入芯片编号', chipNumber)
  await cuttingPlant.expectText('接牛码:JN-7')
  await cuttingPlant.tap('选择')
  await cuttingPlant.tap('确认添加')
  await cuttingPlant.expectText('添加成功')
  expect(meatOrders.at(-1)!.detail).toMatchObject([{ niu_xinpian: chipNumber }])
  await completeOpenOrder(cuttingPlant)

  // The cutting plant uploads the meat inspection certificate.
  await cuttingPlant.tap('已完成')
  await cuttingPlant.tap('上传合格证')
  await confirmPreselectedValue(cuttingPlant, '请输入检测机构名称')
  await cuttingPlant.fillIn('请输入报告编号', 'RP-7')
  await confirmPreselectedValue(cuttingPlant, '请选择报告时间')
  await cuttingPlant.tap('确认上传')
  await cuttingPlant.expectText('肉品品质检验合格证>图片必填')
  await cuttingPlant.tap('添加选择图片')
  await choosePicture(cuttingPlant, '相册图片')
  await cuttingPlant.tap('确认上传')
  await cuttingPlant.expectText('上传成功')

  // The cutting plant links a label to the beef.
  await cuttingPlant.expectPage('pages/segmentation/segmentation')
  await cuttingPlant.tap('牛肉绑码')
  await setScannedCode(cuttingPlant, getBeefLabelUrl(880_021))
  await cuttingPlant.tap('单个绑定')
  await cuttingPlant.expectText('绑定成功')
  await cuttingPlant.tap('关闭')
  await cuttingPlant.expectText('NO:880021')

  // The customer scans a label without beef, and then the label of this animal's beef.
  const customer = await openPhone({ as: '林小满' })
  await customer.openPage('pages/tabBar/index/index')
  await scanLabelOnHomeTab(customer, 880_022)
  await customer.expectText('牛肉码未绑定')
  await scanLabelOnHomeTab(customer, 880_021)
  for (const text of [`${chipNumber}-880021`, 'RP-7', 'GY-7-1', '石桥孟家牛场']) await customer.expectText(text)
})

test('shows the title of a scanned certificate, even after the page is reloaded', async () => {
  const phone = await openPhone({ as: '林小满' })
  const certificatePage = 'pages/buysellcattle/infoDeil'
  await phone.openPage('pages/tabBar/index/index')
  const certificateUrl = pageUrl(certificatePage, sampleQueries[certificatePage])
  await setScannedCode(phone, `https://qinghe.example/index/index/#${certificateUrl}`)
  await phone.tap('扫一扫')
  await phone.expectPage(certificatePage)
  await phone.expectText('动物检疫合格证明')
  await phone.page.reload()
  await phone.expectPage(certificatePage)
  await phone.expectText('动物检疫合格证明')
})
