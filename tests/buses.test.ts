import { expect, test } from 'vitest'
import { setFault } from '../server/faults.ts'
import { createTokenForUser } from '../server/sessions.ts'
import { callApi } from '../server/testing.ts'
import { choosePicture, openPhone, photographQrCode, scanPhoto } from './browser.ts'
import { sampleQueries } from './samples.ts'

test('lets a passenger register for a bus trip and win a ticket, which the station accepts only once', async () => {
  const passenger = await openPhone({ as: '林小满' })
  await passenger.openPage('pages/cloud/cloud')
  // The name becomes part of the URL in the ticket's QR code, but must not change which ticket that URL opens.
  await passenger.fillIn('请输入您的姓名', '林小满&id=41')
  await passenger.fillIn('请填写你的电话/手机号', '13800000001')
  await passenger.tap('请选择你的学历')
  await passenger.tap('本科')
  await passenger.tap('确认')
  await passenger.fillIn('请填写你的工作地', '桑溪镇')
  await passenger.fillIn('请填写你的年龄', '29')
  await passenger.tap('立即报名')
  await passenger.expectText('请上传本人照片')
  await choosePicture(passenger, '请上传你的本人照片')
  await passenger.tap('立即报名')
  await passenger.expectText('您已报名，请留意抽奖情况')
  await passenger.expectNoText('立即报名')

  // The passenger already has one ticket. The server draws the winner of the second one after a few seconds.
  const token = createTokenForUser('林小满')
  const countTickets = async () => (await callApi('/api/yunba/MyYunBa', {}, token)).data.length
  await expect.poll(countTickets, { timeout: 10_000 }).toBe(2)
  await passenger.tap('我的报名>>')
  await passenger.tap('查看核销码')
  const ticketCode = await photographQrCode(passenger)

  // The station scans the ticket, and accepts it only once.
  const station = await openPhone({ as: '赵大勇' })
  await station.openPage('pages/tabBar/index/index')
  await station.tap('扫一扫')
  await scanPhoto(station, ticketCode)
  await station.expectText('乘车人姓名：林小满&id=41')
  await station.tap('确认核销')
  await station.expectText('成功核销')

  await station.tap('继续核销')
  await scanPhoto(station, ticketCode)
  await station.expectText('该车乘码已核销或已过期')
  await station.expectNoText('确认核销')

  // Anybody can guess a ticket's ID, so the station also checks the ticket's secret code (`yunba_code`).
  await station.tap('继续核销')
  await station.fillIn('二维码内容', '/pages/cloud/hx?id=43&yunba_code=YB1')
  await station.tap('打开')
  await station.tap('确认核销')
  await station.expectText('没有找到这张车票')

  // A forged code must not open the page that reports success.
  const enterForgedCode = async (code: string, message: string) => {
    await station.fillIn('二维码内容', code)
    await station.tap('打开')
    await station.expectText(message)
    await station.expectNoText('成功核销')
  }
  for (const code of ['/pages/cloud/hxres?type=suc', '成功核销']) {
    await station.tap('继续核销')
    await enterForgedCode(code, '这不是乘车码')
  }
  // Each scanned ticket replaces the previous one, so going back once leads to the page before the first scan.
  await station.tap('返回')
  await station.expectPage('pages/tabBar/index/index')
  await station.tap('扫一扫')
  await enterForgedCode('成功核销 /pages/cloud/hxres?type=suc', '这不是乘车码')

  // The passenger sees that the ticket has been used, and sends feedback.
  await passenger.page.locator('.van-popup__close-icon').tap()
  await passenger.expectText('剩余有效期:已核销')
  await passenger.fillIn(/^请留下你宝贵的意见/, '座位很软')
  await passenger.tap('提交')
  await passenger.expectNoText('意见反馈')
  expect(station.refusedRequests).toEqual(['/api/yunba/Write_off: 没有找到这张车票'])

  // If the response gets lost, the ticket's new status tells the station that the passenger may board.
  setFault({ path: '/api/yunba/Write_off', drop: true, times: 1 })
  await station.relaunch('pages/cloud/hx', sampleQueries['pages/cloud/hx'])
  // For a moment, the server still returns the unused ticket. A second tap must not try to redeem it again.
  const ticketPath = '/api/yunba/getDetail'
  setFault({ path: ticketPath, stale: true })
  setTimeout(() => setFault({ path: ticketPath }), 2000)
  await station.tapRepeatedly('确认核销', { pause: 1500 })
  await station.expectText('成功核销')
  await station.expectNoText('再次提交')
  station.errors.length = 0

  // After an error, the station doesn't know how many tickets it has accepted.
  setFault({ path: '/api/yunba/admin_yunba', refuse: '系统繁忙' })
  await station.relaunch('pages/cloud/admincloud')
  await station.expectText('系统繁忙')
  await station.expectText('–')
})
