import { expect, test } from 'vitest'
import { chipSales, withdrawAnimalsFromSale } from '../server/data/chipSales.ts'
import { findAnimalByChip, getChipNumber } from '../server/data/farm.ts'
import { setFault } from '../server/faults.ts'
import { createTokenForUser } from '../server/sessions.ts'
import { findLastSms } from '../server/sms.ts'
import { callApi } from '../server/testing.ts'
import { choosePicture, openPhone, photographQrCode, scanPhoto, type Phone } from './browser.ts'
import { openInWeChatBrowser } from './weChatBrowser.ts'

/** Opens the link that the chip reader app sends to this app after reading an animal's chip. */
async function openReaderLink(phone: Phone, animalId: number) {
  await phone.page.evaluate((link) => window.lumaro.launch(link), `lumaro://chipnub=${getChipNumber(animalId)}`)
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
}

/** Reads an animal's chip, which opens a menu with everything that the user can do with the animal. */
async function openChipMenu(phone: Phone, animalId: number) {
  await openReaderLink(phone, animalId)
  await phone.expectPage('pages/buysellcattle/cardindex')
}

/** Fills in the buyer's address and the SMS code, and submits the sale. */
async function submitSale(phone: Phone) {
  await phone.fillIn('请输入姓名', '孟远山')
  await phone.fillIn('请输入电话', '13800000013')
  await phone.fillIn('请输入收货地址', '石桥镇五里坡 7 组')
  await choosePicture(phone, '添加图片')
  await phone.tap('获取验证码')
  await phone.expectText('验证码已发送')
  await phone.fillIn('请输入验证码', findLastSms('13800000003')!.code)
  await phone.tap('确认')
}

async function getNewSaleId(phone: Phone) {
  await phone.expectPage('pages/buysellcattle/cardshare')
  return phone.page.evaluate(() => new URLSearchParams(location.hash.split('?')[1]).get('id'))
}

async function payForSale(phone: Phone, saleId: string | null) {
  await phone.tap('立即支付')
  await phone.tap('微信')
  await phone.expectText('微信小程序')
  await phone.page
    .getByRole('button', { name: /支付|付款/ })
    .last()
    .tap()
  await phone.expectPage('pages/publicPage/successpay')
  await phone.openPage('pages/buysellcattle/cattleorderpay', { orderid: saleId! })
  await phone.expectText('该订单已支付')
}

test('lets a farmer sell cattle after reading their chips, and the buyer pay, sign for an animal and record its treatment', async () => {
  const seller = await openPhone({ as: '吴春生' })
  await seller.openPage('pages/tabBar/index/index')
  // The farmer sells a single animal.
  await openChipMenu(seller, 120)
  await seller.tap('签收')
  await seller.expectText('无权限')
  await seller.tap('销售')
  await seller.fillIn('重量(斤)', '570')
  await seller.tap('加入销售车')
  await seller.expectText('请输入单价')
  await seller.fillIn('单价(元/斤)', '14.5')
  await seller.tap('立即销售')
  await submitSale(seller)
  const singleSaleId = await getNewSaleId(seller)
  await seller.expectNoText('下单成功')
  const paymentCode = await photographQrCode(seller)

  // The farmer sells all animals in the cart.
  await seller.openPage('pages/buysellcattle/cardcar')
  await seller.expectText(getChipNumber(124))
  await seller.tap('提交订单')
  await seller.expectText('未选择商品')
  await seller.page.getByRole('checkbox', { name: `选择${getChipNumber(124)}` }).tap()
  await seller.topPage.locator('.lm-bar').getByText('¥100').waitFor()
  await seller.tap('全选')
  await seller.tap('提交订单')
  await submitSale(seller)
  const cartSaleId = await getNewSaleId(seller)
  await seller.expectText('200')
  await seller.openPage('pages/buysellcattle/cardcar')
  await seller.expectText('还没有待售的牛')

  // Anybody with the link can pay, even without an account.
  const guest = await openPhone()
  await guest.openPage('pages/buysellcattle/cattleorderpay', { orderid: cartSaleId! })
  await guest.expectText('重量')
  await payForSale(guest, cartSaleId)
  // The buyer scans the code for the single animal and pays.
  const buyer = await openPhone({ as: '孟远山' })
  await buyer.openPage('pages/tabBar/index/index')
  await buyer.tap('扫一扫')
  await scanPhoto(buyer, paymentCode)
  await buyer.expectPage('pages/buysellcattle/cattleorderpay')
  await payForSale(buyer, singleSaleId)
  // The farmer can't sell the same animal again.
  await openChipMenu(seller, 120)
  await seller.tap('销售')
  await seller.expectText('无权限')

  // The buyer signs for the animal with an SMS code.
  await buyer.openPage('pages/tabBar/index/index')
  await openChipMenu(buyer, 120)
  await buyer.tap('签收')
  await buyer.tap('确认收货')
  await buyer.tap('获取验证码')
  await buyer.expectText('验证码已发送')
  await buyer.fillIn('请输入验证码', '1')
  await buyer.tap('确认')
  await buyer.expectText('验证码不对')
  // A link from the chip reader must not close the form when the buyer returns from looking up the SMS code.
  await openReaderLink(buyer, 124)
  await buyer.page.waitForTimeout(1500)
  await buyer.expectPage('pages/buysellcattle/cardqianshoudetail')
  await buyer.fillIn('请输入验证码', findLastSms('13800000013')!.code)
  await buyer.tap('确认')
  await buyer.expectPage('pages/buysellcattle/servicecenter')
  expect(findAnimalByChip(getChipNumber(120))).toMatchObject({ farm: 20, niu_weight: '570' })

  // The buyer records a treatment, and saves the animal's record as a picture.
  await openChipMenu(buyer, 120)
  await buyer.tap('兽医')
  await buyer.fillIn('症状', '路上受凉，流清鼻涕')
  await buyer.fillIn('兽药', '板蓝根')
  await buyer.tap(/提.交/)
  await buyer.expectText('提交成功')
  await buyer.expectPage('pages/buysellcattle/cardindex')
  await buyer.tap('基础信息')
  await buyer.expectText('路上受凉，流清鼻涕')
  await buyer.tap('保存档案')
  await buyer.expectText('养殖户（2）')
  await buyer.tap('下载为图片')
  await buyer.expectText('图片保存成功，请到手机相册查看')
  await buyer.relaunch('pages/buysellcattle/doctordone')
  await buyer.expectText('路上受凉，流清鼻涕')
})

test('lets a guest pay for cattle in WeChat’s own browser', async () => {
  const guest = await openPhone()
  await openInWeChatBrowser(guest, 'pages/buysellcattle/cattleorderpay', { orderid: 1500003 })
  await guest.tap('立即支付')
  // After the payment, the server still returns the unpaid sale.
  setFault({ path: '/api/niu/orderInfo', stale: true })
  await guest.tap('微信')
  await guest.expectText('该订单已支付')
})

test('offers the payment code to a farmer who has left the page before the server confirms the sale', async () => {
  const seller = await openPhone({ as: '吴春生' })
  await seller.openPage('pages/tabBar/index/index')
  await seller.openPage('pages/buysellcattle/cardcar')
  await seller.tap('全选')
  await seller.tap('提交订单')
  setFault({ path: '/api/niu/makeOrderFromXp', delay: 1500 })
  await submitSale(seller)
  // Go back twice, because the form covers the cart.
  await seller.page.goBack()
  await seller.expectNoText('请输入姓名')
  await seller.page.goBack()
  await seller.expectPage('pages/tabBar/index/index')
  await seller.tap('打开收款码')
  await seller.expectPage('pages/buysellcattle/cardshare')
  await seller.expectText('200')
})

test('lets a farmer submit a sale again if the server never received it, although the same animal was sold before', async () => {
  const seller = await openPhone({ as: '吴春生' })
  await seller.openPage('pages/buysellcattle/cardgooddetail', { id: getChipNumber(128) })
  await seller.fillIn('重量(斤)', '570')
  await seller.fillIn('单价(元/斤)', '14.5')
  await seller.tap('立即销售')
  setFault({ path: '/api/niu/makeOrderFromXp', lose: true })
  await submitSale(seller)
  await seller.expectText('网络不太好，可能已下单，请确认后再提交')
  await seller.waitUntilLoaded()
  await seller.expectNoText('下单成功')
  setFault({ path: '/api/niu/makeOrderFromXp' })
  // The button waits until the app knows whether the server has created the sale.
  await seller.page.locator('button[aria-busy=false]', { hasText: '确认' }).tap()
  await seller.tap('再次提交')
  await seller.expectPage('pages/buysellcattle/cardshare')
  // The next sale doesn't contain the previous buyer. If the farmer calls it off, the chip reader works again.
  await seller.page.goBack()
  await seller.tap('立即销售')
  expect(await seller.page.getByPlaceholder('请输入姓名').inputValue()).toBe('')
  await seller.fillIn('请输入验证码', '1')
  await seller.tap('关闭')
  await openChipMenu(seller, 124)
  seller.errors.length = 0
})

test('offers the payment code for a sale even if the server’s response is lost', async () => {
  const seller = await openPhone({ as: '吴春生' })
  await seller.openPage('pages/buysellcattle/cardcar')
  await seller.tap('全选')
  await seller.tap('提交订单')
  setFault({ path: '/api/niu/makeOrderFromXp', drop: true })
  await submitSale(seller)
  await seller.tap('打开收款码')
  await seller.expectPage('pages/buysellcattle/cardshare')
  setFault({ path: '/api/niu/makeOrderFromXp' })
  seller.errors.length = 0
})

test('sells and charges for neither an animal that a colleague has just sold nor one that has died', async () => {
  const seller = await openPhone({ as: '吴春生' })
  await seller.openPage('pages/buysellcattle/cardcar')
  await seller.tap('全选')
  await seller.tap('提交订单')
  setFault({ path: '/api/niu/makeOrderFromXp', refuse: '系统繁忙' })
  await submitSale(seller)
  await seller.expectText('系统繁忙')
  setFault({ path: '/api/niu/makeOrderFromXp' })

  // A colleague sells one of the animals to the same buyer. The cart reloads when the seller returns to the app.
  const soldAnimal = { xinpian_num: getChipNumber(124), weight: '586', unit_price: '14.2' }
  withdrawAnimalsFromSale([soldAnimal.xinpian_num])
  chipSales.push({ ...chipSales.at(-1)!, id: 1500004, soldAnimals: [soldAnimal] })
  await seller.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await seller.waitUntilLoaded()
  await seller.tap('确认')
  await seller.expectText('牛只有变动，请核对后再提交')

  // The seller checks the cart, and sells the other animal. The form still contains the buyer.
  await seller.tap('关闭')
  await seller.expectNoText(soldAnimal.xinpian_num)
  await seller.tap('提交订单')
  await seller.tap('确认')
  const orderid = (await getNewSaleId(seller))!
  await seller.expectText('100')

  await callApi('/api/niu/delGood', { xinpian_num: getChipNumber(125) }, createTokenForUser('吴春生'))
  await seller.openPage('pages/buysellcattle/cattleorderpay', { orderid })
  await seller.expectText('该订单已取消')
  expect((await callApi('/standin/pay', { orderid, type: 1 })).msg).toBe('该订单已取消')
})
