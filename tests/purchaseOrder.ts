import type { Phone } from './browser.ts'

/** On the page for a new one: fills in what the server wants of a purchase order from 周德海's shop. */
export async function fillOrder(phone: Phone, number: string) {
  await phone.type('请输入协议名称', '冬季饲料协议')
  await phone.type('请输入本订单对应纸质版编号', number)
  await phone.type('请输入乙方(供应方)', '老槐树粮油铺')
  await phone.type('请输入乙方确认人', '周德海')
  await phone.type('请输入乙方电话', '13800000002')
  await phone.type('请输入品种', '青贮玉米')
}

/** Draws up the document that is filled in, and says yes to the question before. */
export async function sendDocument(phone: Phone) {
  await phone.tap('创建')
  await phone.page.getByRole('dialog').getByText('创建', { exact: true }).tap()
}
