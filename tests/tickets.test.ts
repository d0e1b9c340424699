import { expect, test } from 'vitest'
import { openPhone } from './browser.ts'

test('a combination is bought, one part of it is used at the gate, and both sides see it', async () => {
  const guest = await openPhone({ as: '林小满' })
  await guest.open('pages/ticket/ticket')
  await guest.type('请输入名称进行搜索', '亲子周末')
  await guest.misses('古城一日套票')
  await guest.tap('亲子周末套票')
  await guest.tap('立即下单')
  await guest.tap(/^余额/)
  for (const digit of '123456') await guest.tap(digit)
  await guest.sees('购买成功，可在我的订单查看')
  await guest.tap('返回')
  await guest.isAt('pages/ticket/ticketDetail')
  await guest.page.goBack()
  await guest.tap('我的订单')
  await guest.tap('查看详情')
  await guest.isAt('pages/ticket/comboDetail')
  await guest.tap('待使用')
  const code = { name: '1.png', mimeType: 'image/png', buffer: await guest.page.getByAltText('二维码').screenshot() }

  const gate = await openPhone({ as: '赵大勇' })
  await gate.open('pages/ticket/ticket')
  await gate.tap('核销记录')
  const scan = async () => {
    await gate.tap('扫码核销')
    await gate.page.locator('input[type=file]').setInputFiles(code)
    await gate.isAt('pages/ticket/tickethx')
  }
  await scan()
  await gate.tap('确认核销')
  await gate.sees('成功核销')
  await gate.tap('返回')
  await gate.isAt('pages/ticket/merchantRecord')
  await scan()
  await gate.sees('已核销')
  await gate.misses('确认核销')
  await gate.relaunch('pages/ticket/merchantRecord')
  const newest = gate.page.getByText(/^核销了/).first()
  expect(await newest.innerText()).toBe('核销了牛场亲子票')

  await guest.relaunch('pages/ticket/ticket', { type: 1 })
  await guest.tap('查看详情')
  await guest.sees('已使用')
  expect(guest.refused.filter((why) => !why.includes('is_admin'))).toEqual([])
})
