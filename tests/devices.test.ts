/*
 * Checks how merchants manage printers and speakers and apply for a payment code. The tests work
 * through the forms and then compare the complete fields of the requests, so a missing, additional
 * or repeated submission is noticed. `getRequestFields` reads the log anew on each call and
 * returns the requests in the order received, so `at(-1)` is the latest.
 */
import { expect, test } from 'vitest'
import { devices } from '../server/areas/backOffice/devices.ts'
import { receivedRequests } from '../server/faults.ts'
import { openPhone } from './browser.ts'

/** Values of a device's `status`. */
const [switchedOn, switchedOff] = [1, 2]

/** Returns the fields of all requests to a device method, without the login token. */
const getRequestFields = (method: 'Add' | 'Editor') =>
  receivedRequests
    .filter(({ path }) => path === `/api/peripherals/Peripherals${method}`)
    .map(({ fields: { token, ...fields } }) => fields)

test('registers a merchant’s printer only once if the merchant taps twice, and lets the merchant turn the printer off and delete it', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/appmerchant/index/printer/index-printer')
  await phone.tap('添加打印机')
  await phone.page.getByLabel('打印机ID').fill('4004821799')
  await phone.tap('确认添加')
  await phone.expectText('请填写打印机秘钥')
  await phone.page.getByLabel('打印机秘钥').fill('abc')
  await phone.tap('确认添加')
  await phone.expectText('请选择打印机类型')
  // “商品” is tapped before “收单”, yet the request contains “收单/商品”: the order of the taps doesn't
  // decide the order in the value.
  await phone.tap('商品')
  await phone.tap('收单')
  // Holding the answer keeps the first request unfinished while the second tap is made, however
  // fast the machine is.
  await phone.holdResponses()
  await phone.tap('确认添加')
  // The second tap must not register the printer again.
  await phone.page.getByText('确认添加').last().tap({ force: true })
  await phone.deliverResponses()
  await phone.expectPage('pages/appmerchant/index/printer/index-printer')
  const printer = {
    peripherals_type: 1,
    peripherals_model: '易联云',
    peripherals_number: '4004821799',
    peripherals_key: 'abc',
    peripherals_notice: '收单/商品',
    merchant_message_id: 11,
  }
  // One entry also shows that the two attempts with missing details sent nothing.
  expect(getRequestFields('Add')).toEqual([{ ...printer, status: switchedOn }])

  const row = phone.page.locator('article', { hasText: '4004821799' })
  await row.getByRole('switch').tap()
  await expect.poll(() => row.getByRole('switch').getAttribute('aria-checked')).toBe('false')
  const { id } = devices.at(-1)!
  // The switch sends the whole printer, not just the new status, together with its numeric id.
  expect(getRequestFields('Editor')).toEqual([{ ...printer, id, status: switchedOff }])
  await phone.expectPage('pages/appmerchant/index/printer/index-printer')

  // Editing the printer doesn't turn it on again.
  await row.getByText('ID:').tap()
  await phone.fillIn('打印机秘钥', 'xyz')
  await phone.tap('修改')
  await phone.expectPage('pages/appmerchant/index/printer/index-printer')
  // The form sends the id as a string, whereas the switch in the list sent a number.
  expect(getRequestFields('Editor').at(-1)).toEqual({
    ...printer,
    id: String(id),
    peripherals_key: 'xyz',
    status: switchedOff,
  })

  await row.getByText('ID:').tap()
  await phone.tap('删除')
  // This other printer must remain. Waiting for it also ensures that the list has loaded before
  // the deleted one is looked for.
  await phone.expectText('4004821763')
  await phone.expectNoText('4004821799')
})

test('lets a merchant edit a speaker only if the speaker is on the list page that the URL names', async () => {
  const phone = await openPhone({ as: '周德海' })
  // Speaker 4 is on page 1, so looking for it on page 2 finds nothing and no edit button is
  // offered.
  await phone.openPage('pages/appmerchant/index/speaker/add-speaker', { id: 4, page: 2 })
  await phone.expectText('没有找到这个云喇叭')
  await phone.expectNoText('修改')

  await phone.openPage('pages/appmerchant/index/speaker/add-speaker', { id: 4, page: 1 })
  await phone.page.getByLabel('云喇叭ID').fill('')
  await phone.tap('修改')
  await phone.expectText('修改成功')
  // The cleared ID is sent as an empty string instead of being left out.
  expect(getRequestFields('Editor')).toEqual([
    {
      id: '4',
      peripherals_model: '010B',
      peripherals_number: '',
      peripherals_notice: '收单/商品',
      status: switchedOn,
      merchant_message_id: 11,
    },
  ])
})

test('submits a merchant’s application for a payment code only once, and shows the supermarket button only to supermarkets', async () => {
  const owner = await openPhone({ as: '罗四妹' })
  await owner.openPage('pages/appmerchant/index/index')
  await owner.expectText('骑手配送单')
  await owner.expectNoText('大商超核销')
  await owner.page.getByText('聚合收单').dblclick()
  await owner.tap('申请开启')
  await owner.expectText('开启成功等待审核')
  const merchantUpdates = receivedRequests.filter(({ path }) => path === '/api/merchant/MerchantEditor')
  // Merchant 14 applies once with status 1, despite the double click that opened the question.
  expect(merchantUpdates.map(({ fields }) => [fields.id, fields.collect_status])).toEqual([[14, 1]])
  await owner.expectNoText('是否申请开启')
  // After the application, the same button opens the payment page instead of asking again.
  await owner.tap('聚合收单')
  await owner.expectPage('pages/appmerchant/index/jhsd/index_jhsd')

  const supermarket = await openPhone({ as: '万国兴' })
  await supermarket.openPage('pages/appmerchant/index/index')
  await supermarket.tap('大商超核销')
  await supermarket.expectPage('pages/userModule/discountCoupon/verificationCode')
})
