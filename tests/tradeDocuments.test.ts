/*
 * Follows two linked trade documents from the buyer to the supplier and back. The buyer creates
 * purchase order DJ-01 and then delivery receipt DJ-02, which takes its goods from that order. The
 * supplier confirms each with an SMS code, after which its text is checked. The steps build on
 * each other and can't be reordered.
 */
import { expect, test } from 'vitest'
import { setFault } from '../server/faults.ts'
import { findLastSms } from '../server/sms.ts'
import { openPhone, type Phone } from './browser.ts'
import { fillInPurchaseOrder, submitDocument } from './purchaseOrder.ts'

/**
 * Matches any card that contains the number as part of its text, so no number in a test may be the
 * beginning of another.
 */
const findDocumentCard = ({ topPage }: Phone, documentNumber: string) =>
  topPage.locator('.lm-card', { hasText: documentNumber })

async function createDocument(phone: Phone) {
  await submitDocument(phone)
  await phone.expectText('创建成功')
  await phone.tap('确定')
  await phone.expectPage('pages/buysellcattle/settlement/index')
}

/**
 * Works only for the supplier, because the code is looked up under a fixed phone number. The
 * countdown is awaited first, since it shows that the code was requested.
 */
async function confirmWithSmsCode(phone: Phone, documentNumber: string, button: string) {
  await findDocumentCard(phone, documentNumber).getByText(button).tap()
  await phone.tap('获取验证码')
  await phone.expectText(/5\d秒可获取/)
  await phone.fillIn('请输入验证码', findLastSms('13800000002')!.code)
  await phone.tap('确认')
  await phone.expectText('确认成功')
  await findDocumentCard(phone, documentNumber).getByText(button).waitFor({ state: 'hidden' })
}

/** Opens a document, and expects the introduction and this clause in its text. */
async function expectClause(phone: Phone, documentNumber: string, clause: string) {
  await findDocumentCard(phone, documentNumber).getByText('查看详情').tap()
  await phone.expectPage('pages/my/check/procurementdetail')
  await phone.expectText('1、甲方【桑溪吴家牛场】和乙方【老槐树粮油铺】一致同意')
  await phone.expectText(clause)
  await phone.expectText('乙方确认时间')
  await phone.tap('返回')
}

test('lets a supplier confirm a purchase order and a delivery receipt by SMS code, and shows both parties the clauses', async () => {
  const buyer = await openPhone({ as: '吴春生' })
  await buyer.openPage('pages/buysellcattle/settlement/index')
  // The document can't be submitted until the buyer's company has loaded.
  setFault({ path: '/api/niu/getmerboss', lose: true })
  await buyer.tap('创建采购单')
  await fillInPurchaseOrder(buyer, 'DJ-01')
  await submitDocument(buyer)
  await buyer.expectText('网络不太好，请稍后再试')
  setFault({ path: '/api/niu/getmerboss' })
  // The browser has logged an error for the failed request.
  buyer.errors.length = 0
  // Submits again without filling in the form, so the input must have survived the failed attempt.
  await createDocument(buyer)
  await findDocumentCard(buyer, 'DJ-01').waitFor()

  await buyer.tap('收货确认函')
  await buyer.tap('创建收货确认函')
  await buyer.tap('请选择采购单')
  await buyer.tap('DJ-01')
  await buyer.tap('确认')
  // The variety comes from the chosen purchase order. Waiting for it ensures that the order's data
  // has arrived before the remaining fields are filled in.
  await expect.poll(() => buyer.page.getByPlaceholder('请输入品种').inputValue()).toBe('青贮玉米')
  await buyer.fillIn('请输入本订单对应纸质版编号', 'DJ-02')
  await buyer.fillIn('请输入实际结算货款总金额(元)', '23,480.5')
  await createDocument(buyer)

  const supplier = await openPhone({ as: '周德海' })
  await supplier.openPage('pages/my/check/procurement')
  await confirmWithSmsCode(supplier, 'DJ-01', '货物采购单确认')
  await expectClause(supplier, 'DJ-01', '2、预估货物总金额(元)=')
  await supplier.tap('收货确认函')
  await confirmWithSmsCode(supplier, 'DJ-02', '收货确认函确认')
  await expectClause(supplier, 'DJ-02', '2、实际货款总金额(元)=')

  await buyer.tap('对方已确认')
  // The amount was typed as 23,480.5 with a thousands separator. In words it must read 2万 3仟 4佰
  // 8拾元 and 5角, so neither the comma nor the decimal may get lost.
  await expectClause(buyer, 'DJ-02', '贰万叁仟肆佰捌拾元伍角')
})
