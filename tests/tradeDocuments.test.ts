import { expect, test } from 'vitest'
import { findLastSms } from '../server/sms.ts'
import { setFault } from '../server/faults.ts'
import { openPhone, type Phone } from './browser.ts'
import { fillOrder, sendDocument } from './purchaseOrder.ts'

const card = ({ top }: Phone, number: string) => top.locator('.lm-card', { hasText: number })

async function create(phone: Phone) {
  await sendDocument(phone)
  await phone.sees('创建成功')
  await phone.tap('确定')
  await phone.isAt('pages/buysellcattle/settlement/index')
}

async function confirmByCode(phone: Phone, number: string, button: string) {
  await card(phone, number).getByText(button).tap()
  await phone.tap('获取验证码')
  await phone.sees(/5\d秒可获取/)
  await phone.type('请输入验证码', findLastSms('13800000002')!.code)
  await phone.tap('确认')
  await phone.sees('确认成功')
  await card(phone, number).getByText(button).waitFor({ state: 'hidden' })
}

async function reads(phone: Phone, number: string, clause: string) {
  await card(phone, number).getByText('查看详情').tap()
  await phone.isAt('pages/my/check/procurementdetail')
  await phone.sees('1、甲方【桑溪吴家牛场】和乙方【老槐树粮油铺】一致同意')
  await phone.sees(clause)
  await phone.sees('乙方确认时间')
  await phone.tap('返回')
}

test('a buyer orders, then tells what has arrived; the supplier confirms both by SMS, and both read the clauses', async () => {
  const buyer = await openPhone({ as: '吴春生' })
  await buyer.open('pages/buysellcattle/settlement/index')
  // Nothing goes out as long as party A isn't known.
  setFault({ path: '/api/niu/getmerboss', lose: true })
  await buyer.tap('创建采购单')
  await fillOrder(buyer, 'DJ-01')
  await sendDocument(buyer)
  await buyer.sees('网络不太好，请稍后再试')
  setFault({ path: '/api/niu/getmerboss' })
  buyer.errors.length = 0
  await create(buyer)
  await card(buyer, 'DJ-01').waitFor()

  await buyer.tap('收货确认函')
  await buyer.tap('创建收货确认函')
  await buyer.tap('请选择采购单')
  await buyer.tap('DJ-01')
  await buyer.tap('确认')
  await expect.poll(() => buyer.page.getByPlaceholder('请输入品种').inputValue()).toBe('青贮玉米')
  await buyer.type('请输入本订单对应纸质版编号', 'DJ-02')
  await buyer.type('请输入实际结算货款总金额(元)', '23,480.5')
  await create(buyer)

  const supplier = await openPhone({ as: '周德海' })
  await supplier.open('pages/my/check/procurement')
  await confirmByCode(supplier, 'DJ-01', '货物采购单确认')
  await reads(supplier, 'DJ-01', '2、预估货物总金额(元)=')
  await supplier.tap('收货确认函')
  await confirmByCode(supplier, 'DJ-02', '收货确认函确认')
  await reads(supplier, 'DJ-02', '2、实际货款总金额(元)=')

  await buyer.tap('对方已确认')
  await reads(buyer, 'DJ-02', '贰万叁仟肆佰捌拾元伍角')
})
