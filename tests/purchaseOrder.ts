import type { Phone } from './browser.ts'

/** Fills in the required fields of a new purchase order. The supplier is 周德海's shop. */
export async function fillInPurchaseOrder(phone: Phone, orderNumber: string) {
  await phone.fillIn('请输入协议名称', '冬季饲料协议')
  await phone.fillIn('请输入本订单对应纸质版编号', orderNumber)
  await phone.fillIn('请输入乙方(供应方)', '老槐树粮油铺')
  await phone.fillIn('请输入乙方确认人', '周德海')
  await phone.fillIn('请输入乙方电话', '13800000002')
  await phone.fillIn('请输入品种', '青贮玉米')
}

/** Submits a new purchase order or delivery receipt, and confirms the dialog that appears first. */
export async function submitDocument(phone: Phone) {
  await phone.tap('创建')
  await phone.page.getByRole('dialog').getByText('创建', { exact: true }).tap()
}
