import { expect, test } from 'vitest'
import { findTokenOf } from '../server/sessions.ts'
import { callApi } from '../server/testing.ts'
import { choosePicture, openPhone, photoOfCode, scanPhoto } from './browser.ts'

test('whoever signs up for the bus gets a ticket, which the station writes off once', async () => {
  const rider = await openPhone({ as: '林小满' })
  await rider.open('pages/cloud/cloud')
  // What is drawn into the code must not change which ticket it opens.
  await rider.type('请输入您的姓名', '林小满&id=41')
  await rider.type('请填写你的电话/手机号', '13800000001')
  await rider.tap('请选择你的学历')
  await rider.tap('本科')
  await rider.tap('确认')
  await rider.type('请填写你的工作地', '桑溪镇')
  await rider.type('请填写你的年龄', '29')
  await rider.tap('立即报名')
  await rider.sees('请上传本人照片')
  await choosePicture(rider, '请上传你的本人照片')
  await rider.tap('立即报名')
  await rider.sees('您已报名，请留意抽奖情况')
  await rider.misses('立即报名')

  // He had one ticket before; the draw takes some seconds.
  const token = findTokenOf('林小满')
  const tickets = async () => (await callApi('/api/yunba/MyYunBa', {}, token)).data.length
  await expect.poll(tickets, { timeout: 10_000 }).toBe(2)
  await rider.tap('我的报名>>')
  await rider.tap('查看核销码')
  const code = await photoOfCode(rider)

  const station = await openPhone({ as: '赵大勇' })
  await station.open('pages/tabBar/index/index')
  await station.tap('扫一扫')
  await scanPhoto(station, code)
  await station.sees('乘车人姓名：林小满&id=41')
  await station.tap('确认核销')
  await station.sees('成功核销')

  await station.tap('继续核销')
  await scanPhoto(station, code)
  await station.sees('该车乘码已核销或已过期')
  await station.misses('确认核销')

  // A ticket counts by the code that it shows: an id alone could be anybody's.
  await station.tap('继续核销')
  await station.type('码的内容', '/pages/cloud/hx?id=43&yunba_code=YB1')
  await station.tap('打开')
  await station.tap('确认核销')
  await station.sees('没有找到这张车票')

  const forged = '/pages/cloud/hxres?type=suc'
  const typeForged = async () => {
    await station.type('码的内容', forged)
    await station.tap('打开')
    await station.sees(forged)
    await station.misses('成功核销')
  }
  await station.tap('继续核销')
  await typeForged()
  // However many were let in, one way back leads to where the first was scanned.
  await station.tap('返回')
  await station.isAt('pages/tabBar/index/index')
  await station.tap('扫一扫')
  await typeForged()

  await rider.page.locator('.van-popup__close-icon').tap()
  await rider.sees('剩余有效期:已核销')
  await rider.type(/^请留下你宝贵的意见/, '座位很软')
  await rider.tap('提交')
  await rider.misses('意见反馈')
  expect(station.refused).toEqual(['/api/yunba/Write_off: 没有找到这张车票'])
})
