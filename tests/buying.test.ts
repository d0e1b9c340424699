import { test } from 'vitest'
import { openPhone, type Phone } from './browser.ts'

async function payFromBalance(phone: Phone) {
  await phone.tap(/余额/)
  for (const key of '123456')
    await phone.page
      .locator('button, a')
      .filter({ hasText: new RegExp(`^${key}$`) })
      .last()
      .tap()
}

test('a shop’s goods are found, chosen, ordered and paid', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/publicPage/search/search', { type: 1 })
  await phone.type('请输入关键字进行搜索', '粮油')
  await phone.tap('确认')
  await phone.tap('店铺')
  await phone.tap('老槐树粮油铺')
  await phone.isAt('pages/merchant/shop/shop')
  await phone.tap('选择规格')
  await phone.tap('10 公斤')
  await phone.page.getByLabel('增加').last().tap()
  await phone.page.getByLabel('关闭').last().tap()
  await phone.tap('价格确认')
  await phone.isAt('pages/merchant/place_order/place_order')
  await phone.sees('桑溪镇一季稻')
  await phone.tap('立即下单')
  await phone.tap('微信')
  await phone.sees('微信小程序')
  await phone.tap('支付')
  await phone.isAt('pages/publicPage/successpay')

  await phone.open('pages/my/order/order', { status: 0 })
  await phone.page
    .locator('.page:not(.away) .lm-card', { hasText: '桑溪镇一季稻' })
    .first()
    .getByText('待发货')
    .waitFor()
})

test('mall goods go through the cart to a paid order', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/third_goods/goods/goods', { id: 885001, type: 1 })
  await phone.tap('加入购物车')
  await phone.page.locator('.van-popup').getByText('加入购物车').last().tap()
  await phone.tap('去结算')
  await phone.isAt('pages/third_goods/cart/cart')
  await phone.tap('全选')
  await phone.tap('提交订单')
  await phone.isAt('pages/third_goods/confirm_order/confirm_order')
  await phone.settles()
  await phone.tap('立即下单')
  await payFromBalance(phone)
  await phone.isAt('pages/my/order/order')
  await phone.page.locator('.page:not(.away) .lm-card').first().getByText('待发货').waitFor()
})
