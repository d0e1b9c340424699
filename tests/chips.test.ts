import { expect, test } from 'vitest'
import { findLastSms } from '../server/sms.ts'
import { setFault } from '../server/faults.ts'
import { findAnimalByChip } from '../server/data/farm.ts'
import { choosePicture, openPhone, photoOfCode, scanPhoto, type Phone } from './browser.ts'

const chip = (animal: number) => `1560026${String(animal).padStart(8, '0')}`

/** The chip reader opens the app by its link. */
async function holdChip(phone: Phone, animal: number) {
  await phone.page.evaluate((link) => window.lumaro.launch(link), `lumaro://chipnub=${chip(animal)}`)
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
}
async function read(phone: Phone, animal: number) {
  await holdChip(phone, animal)
  await phone.isAt('pages/buysellcattle/cardindex')
}

/** Fills in who gets the animals, and sends it. */
async function send(phone: Phone) {
  await phone.type('请输入姓名', '孟远山')
  await phone.type('请输入电话', '13800000013')
  await phone.type('请输入收货地址', '石桥镇五里坡 7 组')
  await choosePicture(phone, '添加图片')
  await phone.tap('获取验证码')
  await phone.sees('验证码已发送')
  await phone.type('请输入验证码', findLastSms('13800000003')!.code)
  await phone.tap('确认')
}
async function order(phone: Phone) {
  await send(phone)
  await phone.isAt('pages/buysellcattle/cardshare')
  return phone.page.evaluate(() => new URLSearchParams(location.hash.split('?')[1]).get('id'))
}

async function payFor(phone: Phone, orderid: string | null) {
  await phone.tap('立即支付')
  await phone.tap('微信')
  await phone.sees('微信小程序')
  await phone.page
    .getByRole('button', { name: /支付|付款/ })
    .last()
    .tap()
  await phone.isAt('pages/publicPage/successpay')
  await phone.open('pages/buysellcattle/cattleorderpay', { orderid: orderid! })
  await phone.sees('该订单已支付')
}

test('a farmer sells cattle by their chips; the buyer pays, signs and treats one, and keeps its whole archive', async () => {
  const seller = await openPhone({ as: '吴春生' })
  await seller.open('pages/tabBar/index/index')
  await read(seller, 120)
  await seller.tap('签收')
  await seller.sees('无权限')
  await seller.tap('销售')
  await seller.type('重量(斤)', '570')
  await seller.tap('加入销售车')
  await seller.sees('请输入单价')
  await seller.type('单价(元/斤)', '14.5')
  await seller.tap('立即销售')
  const one = await order(seller)
  await seller.misses('下单成功')
  const code = await photoOfCode(seller)

  await seller.open('pages/buysellcattle/cardcar')
  await seller.sees(chip(124))
  await seller.tap('提交订单')
  await seller.sees('未选择商品')
  await seller.tap('全选')
  await seller.tap('提交订单')
  const several = await order(seller)
  await seller.sees('200')
  await seller.open('pages/buysellcattle/cardcar')
  await seller.sees('销售车是空的')

  // Who pays needn't know the app.
  const guest = await openPhone()
  await guest.open('pages/buysellcattle/cattleorderpay', { orderid: several! })
  await guest.sees('重量')
  await payFor(guest, several)
  const buyer = await openPhone({ as: '孟远山' })
  await buyer.open('pages/tabBar/index/index')
  await buyer.tap('扫一扫')
  await scanPhoto(buyer, code)
  await buyer.isAt('pages/buysellcattle/cattleorderpay')
  await payFor(buyer, one)
  await read(seller, 120)
  await seller.tap('销售')
  await seller.sees('无权限')

  await buyer.open('pages/tabBar/index/index')
  await read(buyer, 120)
  await buyer.tap('签收')
  await buyer.tap('确认收货')
  await buyer.tap('获取验证码')
  await buyer.sees('验证码已发送')
  await buyer.type('请输入验证码', '1')
  await buyer.tap('确认')
  await buyer.sees('验证码不对')
  // Who comes back from his messages goes on with the form.
  await holdChip(buyer, 124)
  await buyer.page.waitForTimeout(1500)
  await buyer.isAt('pages/buysellcattle/cardqianshoudetail')
  await buyer.type('请输入验证码', findLastSms('13800000013')!.code)
  await buyer.tap('确认')
  await buyer.isAt('pages/buysellcattle/servicecenter')
  expect(findAnimalByChip(chip(120))).toMatchObject({ farm: 20, niu_weight: '570' })

  await read(buyer, 120)
  await buyer.tap('兽医')
  await buyer.type('症状', '路上受凉，流清鼻涕')
  await buyer.type('兽药', '板蓝根')
  await buyer.tap(/提.交/)
  await buyer.sees('提交成功')
  await buyer.isAt('pages/buysellcattle/cardindex')
  await buyer.tap('基础信息')
  await buyer.sees('路上受凉，流清鼻涕')
  await buyer.tap('保存档案')
  await buyer.sees('养殖户（2）')
  await buyer.tap('下载为图片')
  await buyer.sees('图片保存成功，请到手机相册查看')
  await buyer.relaunch('pages/buysellcattle/doctordone')
  await buyer.sees('路上受凉，流清鼻涕')
})

test('whoever opens the link of a sale in WeChat pays there, without the app', async () => {
  const guest = await openPhone()
  await guest.page.addInitScript(() => {
    Object.defineProperty(navigator, 'userAgent', { value: `${navigator.userAgent} MicroMessenger/8.0` })
    const invoke = async (_name: string, order: { package: string }, done: (answer: object) => void) => {
      const body = new URLSearchParams({ prepayid: order.package.replace('prepay_id=', '') })
      const { code } = await (await fetch('/standin/pay', { method: 'POST', body })).json()
      done({ err_msg: `get_brand_wcpay_request:${code === 1 ? 'ok' : 'fail'}` })
    }
    Object.assign(window, { WeixinJSBridge: { invoke } })
    sessionStorage.setItem('askedWeChat', 'q7')
  })
  // WeChat names the payer by a code in the address, and repeats what it was asked.
  await guest.page.goto(`${guest.app}?code=7&state=q7#/pages/buysellcattle/cattleorderpay?orderid=1500003`)
  await guest.tap('立即支付')
  await guest.tap('微信')
  await guest.sees('该订单已支付')
})

test('a farmer who leaves his cart before its answer still gets the code for the payment', async () => {
  const seller = await openPhone({ as: '吴春生' })
  await seller.open('pages/tabBar/index/index')
  await seller.open('pages/buysellcattle/cardcar')
  await seller.tap('全选')
  await seller.tap('提交订单')
  setFault({ path: '/api/niu/makeOrderFromXp', delay: 1500 })
  await send(seller)
  // The form lies over the cart.
  await seller.page.goBack()
  await seller.misses('请输入姓名')
  await seller.page.goBack()
  await seller.isAt('pages/tabBar/index/index')
  await seller.tap('打开付款码')
  await seller.isAt('pages/buysellcattle/cardshare')
  await seller.sees('200')
})

test('a sale that never arrived is not taken for an older one of the same animal', async () => {
  const seller = await openPhone({ as: '吴春生' })
  await seller.open('pages/buysellcattle/cardgooddetail', { id: chip(128) })
  await seller.type('重量(斤)', '570')
  await seller.type('单价(元/斤)', '14.5')
  await seller.tap('立即销售')
  setFault({ path: '/api/niu/makeOrderFromXp', lose: true })
  await send(seller)
  await seller.sees('可能已经下单了')
  await seller.settles()
  await seller.misses('下单成功')
  setFault({ path: '/api/niu/makeOrderFromXp' })
  await seller.tap('确认')
  await seller.tap('再办一次')
  await seller.isAt('pages/buysellcattle/cardshare')
  seller.errors.length = 0
})

test('a sale whose answer got lost still leads to the code for the payment', async () => {
  const seller = await openPhone({ as: '吴春生' })
  await seller.open('pages/buysellcattle/cardcar')
  await seller.tap('全选')
  await seller.tap('提交订单')
  setFault({ path: '/api/niu/makeOrderFromXp', drop: true })
  await send(seller)
  await seller.tap('打开付款码')
  await seller.isAt('pages/buysellcattle/cardshare')
  setFault({ path: '/api/niu/makeOrderFromXp' })
  seller.errors.length = 0
})
