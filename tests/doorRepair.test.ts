/*
 * Follows repairs and deliveries of doors from one person's phone to another's, and checks the
 * money, photos and requests that reach the server. In the first test, two phones stay open side
 * by side and take turns, so each step relies on what the other person has just done. Forms are
 * first submitted incomplete to see the message, and then filled in. The later tests look for
 * state that leaks from one step to the next, such as a photo of the previous delivery or a
 * forgotten search.
 */
import { expect, test } from 'vitest'
import { findRepairOrder } from '../server/areas/doors/repair.ts'
import { doorOrders } from '../server/data/doorOrders.ts'
import { freightOrders } from '../server/data/freight.ts'
import { findPersonByMobile } from '../server/data/people.ts'
import { receivedRequests } from '../server/faults.ts'
import { findLastSms } from '../server/sms.ts'
import { formatTime } from '../src/common/time.ts'
import { choosePicture, openPhone } from './browser.ts'
import { choosePickerValues } from './pickers.ts'

test('lets a buyer book a repair, a repair company accept and complete it, and the buyer pay for it', async () => {
  const buyer = await openPhone({ as: '许木匠' })
  await buyer.openPage('pages/doorDupplyChain/my/orderDetail', { id: 91005, type: 2, status: 99 })
  // The buyer describes the repair and chooses a repair company.
  await buyer.tap('维修服务')
  await buyer.expectText('静音门锁')
  await buyer.tap('下一步')
  await buyer.expectText('请填写维修事项')
  await buyer.fillIn('请填维修事项', '门锁装上后打不开')
  await buyer.tap('请选择日期')
  // Repairs can't be booked for the same day, so the form changes the date to tomorrow.
  await buyer.tap('今天')
  // The date depends on the day of the test run, so check only its form: a date followed by the
  // weekday in brackets.
  await buyer.expectText(/^\d{4}-\d\d-\d\d\(周.\)$/)
  await buyer.tap('请选择时间')
  await buyer.tap('确认')
  await buyer.fillIn('请填维修地址', '木器巷 3 号')
  await choosePicture(buyer, '上传照片，维修照片')
  // The delete button appears once the form has the photo. Going on earlier could submit the
  // repair without it.
  await buyer.page.getByRole('button', { name: '删除' }).waitFor()
  await buyer.tap('下一步')
  // A screen reader continues at the title of this step.
  await buyer.topPage.locator(':focus', { hasText: '选择维修公司' }).waitFor()
  await buyer.tap('确定')
  await buyer.expectText('多选或者未选择维修公司')
  await buyer.page.getByRole('checkbox', { name: '石磊门窗维修' }).tap()
  await buyer.tap('确定')
  await buyer.expectPage('pages/doorDupplyChain/require/userrequireview/userrequireview')
  await buyer.expectText('维修事项：门锁装上后打不开')
  await buyer.tap('返回')
  // The order shows the repair instead of the button that books one.
  await buyer.expectPage('pages/doorDupplyChain/my/orderDetail')
  await buyer.expectText('维修中')

  // The company accepts the repair, and later completes it with a photo and a price.
  const company = await openPhone({ as: '石磊' })
  await company.openPage('pages/doorDupplyChain/require/center')
  await company.page.locator('.lm-body').getByText('新订单').tap()
  // A locator searches anew whenever it is used, so this one finds the same repair in each list
  // that the company opens later.
  const repairCard = company.topPage.locator('.lm-card', { hasText: '门锁装上后打不开' })
  await repairCard.getByText('接单', { exact: true }).tap()
  await repairCard.getByText('已接单').waitFor()
  await company.tap('待维修')
  await repairCard.getByText('维修完成,去收款').tap()
  await company.tap('确定')
  await company.expectText('未上传图片')
  await choosePicture(company, '上传照片，已维修照片')
  await company.topPage.getByRole('button', { name: '删除' }).waitFor()
  // A price of 0 has to count as missing, just like an empty field.
  await company.fillIn('收款金额', '0')
  await company.tap('确定')
  await company.expectText('未填写价格')
  await company.fillIn('收款金额', '65.5')
  await company.tap('确定')
  await company.expectPage('pages/doorDupplyChain/require/recOrder')

  /** Returns the balances of the buyer and the repair company. */
  const getBalancesInCents = () => ['13800000005', '13800000024'].map((mobile) => findPersonByMobile(mobile)!.cents)
  // Remember both balances before the payment, so that the check doesn't depend on the amounts in
  // the sample data.
  const [buyerCents, companyCents] = getBalancesInCents()
  // The buyer pays the company.
  await buyer.tap('维修中')
  await buyer.tap('待付款')
  await buyer.topPage.locator('.lm-card', { hasText: '门锁装上后打不开' }).getByText('去支付').tap()
  await buyer.expectPage('pages/doorDupplyChain/require/orderdetail')
  await buyer.tap('去支付')
  await buyer.payWithBalance()
  await buyer.expectPage('pages/publicPage/successpay')
  // The price of 65.5 yuan is 6550 cents, which must leave one balance and arrive in full on the
  // other.
  expect(getBalancesInCents()).toEqual([buyerCents! - 6550, companyCents! + 6550])
  const repaired = 2
  expect(doorOrders.find(({ id }) => id === 91005)!.repair_status).toBe(repaired)

  await company.tap('待收款')
  await repairCard.waitFor({ state: 'hidden' })
  await company.page.getByRole('tab', { name: '已收款' }).tap()
  await repairCard.getByText('65').waitFor()
  // The company looks at the month in which it received the payment for an older repair.
  const { paidAt } = findRepairOrder(92001)!
  await company.tap('请选择')
  // The month comes from the record and is split for the two columns of the picker. For example,
  // 2031-04 becomes 2031 and 04.
  await choosePickerValues(company, ...formatTime(paidAt, 'YYYY-MM').split('-'))
  await company.tap('确认')
  await company.expectText('合计：¥80.00')
  await company.expectText('门锁打不开，钥匙插进去转不动')
  // The repair paid a moment ago belongs to the current month, so it must disappear when the older
  // month is chosen.
  await repairCard.waitFor({ state: 'hidden' })
})

test('lets the recipient of two deliveries sign for each one with an SMS code and its own photo', async () => {
  // Send the factory's second delivery to the same dealer as the first one.
  freightOrders.find(({ id }) => id === 7110)!.get_user_phone = '13800000023'
  const phone = await openPhone({ as: '梁永和' })
  await phone.openPage('pages/doorDupplyChain/buyWood/zhizu/zjorder')
  // The order of the products matters: the signatures below are expected for 7110 first and 7108
  // second.
  for (const product of ['牛栏门', '烤漆静音门']) {
    await phone.tap('已发货')
    await phone.topPage.locator('article', { hasText: product }).getByText('确认收货').tap()
    await phone.expectText('请输入138****0023收到的短信验证码')
    await choosePicture(phone, '添加图片')
    await phone.tap('获取验证码')
    await phone.expectText(/5\d秒后重新获取/)
    await phone.fillIn('请输入验证码', findLastSms('13800000023')!.code)
    await phone.tap('确定')
    await phone.expectText('收货成功')
    // Wait until the message is gone. Otherwise the next round could take it for its own success.
    await phone.expectNoText('收货成功')
  }
  await expect.poll(() => phone.topPage.locator('article').count()).toBe(3)
  const signatures = receivedRequests.filter(({ path }) => path === '/api/door/jiuOrderEnd').map(({ fields }) => fields)
  // Several photos would be joined with a vertical bar, so a photo left over from the first
  // delivery would make this pattern fail.
  const singlePhoto = expect.stringMatching(/^[^|]+$/)
  expect(signatures).toMatchObject([
    { id: 7110, get_img: singlePhoto },
    { id: 7108, get_img: singlePhoto },
  ])
  expect(signatures[1]!.get_img).not.toBe(signatures[0]!.get_img)
})

test('keeps showing only one customer’s repair orders after the company has looked at one of them', async () => {
  const company = await openPhone({ as: '石磊' })
  await company.openPage('pages/doorDupplyChain/require/recOrder')
  // Make sure that the other customer's repair is listed at first. Its absence after the search
  // would prove nothing otherwise.
  await company.expectText('库房两扇门的锁要换')
  await company.fillIn('请输入手机号', '13800000005')
  await company.tap('搜索')
  await company.expectNoText('库房两扇门的锁要换')
  await company.tap('合页响，有两副松了')
  await company.expectPage('pages/doorDupplyChain/require/detail')
  await company.tap('返回')
  await company.expectPage('pages/doorDupplyChain/require/recOrder')
  // Returning may load the list again. Checking before that has finished would miss a reload that
  // ignores the phone number.
  await company.waitUntilLoaded()
  await company.expectText('合页响，有两副松了')
  await company.expectNoText('库房两扇门的锁要换')
  // Emptying the field is enough to bring all repairs back, without another tap on 搜索.
  await company.fillIn('请输入手机号', '')
  await company.expectText('库房两扇门的锁要换')
})
