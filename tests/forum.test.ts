import { expect, test } from 'vitest'
import { setFault } from '../server/faults.ts'
import { cityPosts } from '../server/data/forums.ts'
import { specialties, villages } from '../server/data/villages.ts'
import { choosePicture, openPhone } from './browser.ts'

test('somebody writes a post with a picture, changes it and takes it back', async () => {
  const phone = await openPhone({ as: '林小满' })
  const mine = () => cityPosts.find(({ title }) => title.startsWith('捡到一只手套'))
  await phone.open('pages/userModule/samecity/samecity')
  await phone.tap('本地论坛')
  await phone.tap('发布')
  await phone.type('请填写', '捡到一只手套')
  await phone.type('输入内容', '<红色>的，左手。\n在桥头。')
  await choosePicture(phone, '添加图片')
  await phone.sees('更换')
  await phone.tap('发布')
  await phone.sees('请选择类型')
  await phone.tap('失物招领')
  await phone.tap('发布')
  await phone.sees('发布成功')
  expect(mine()).toMatchObject({
    kind: 1,
    class_id: 3,
    content: '<红色>的，左手。\n在桥头。',
    img: [expect.any(String)],
  })
  const { img } = mine()!
  // He finds it where he was, and as he has typed it.
  await phone.tap('捡到一只手套')
  await phone.sees('<红色>的，左手。')
  await phone.page.goBack()

  await phone.tap('个人中心')
  const card = phone.top.locator('article', { hasText: '捡到一只手套' })
  await card.getByText('修改').tap()
  await phone.type('请填写', '捡到一只手套，已还')
  await phone.tap('发布')
  await card.getByText('捡到一只手套，已还').waitFor()
  expect(mine()).toMatchObject({ class_id: 3, img })

  await card.getByText('删除').tap()
  await phone.page.getByRole('dialog').getByRole('button', { name: '删除' }).tap()
  await phone.sees('删除成功')
  await card.waitFor({ state: 'hidden' })
  expect(mine()).toBeUndefined()
})

test('a refused list of classes is told of once, however often one comes back', async () => {
  const index = '/api/information/index'
  const phone = await openPhone({ as: '林小满' })
  setFault({ path: index, refuse: '分类正在整理' })
  await phone.open('pages/userModule/samecity/samecity')
  await phone.sees('分类正在整理')
  await phone.misses('分类正在整理')
  await phone.tap('河边集市改到每月逢五')
  await phone.isAt('pages/userModule/samecity/samecitydetail')
  await phone.settles()
  const again = phone.page.waitForResponse(`**${index}`)
  await phone.page.goBack()
  await again
  await phone.settles()
  expect(await phone.the('分类正在整理').count()).toBe(0)
})

test('while a post is being deleted one sees so, and cannot ask for it again', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/userModule/samecity/myDynamic')
  const link = phone.page.getByRole('button', { name: '删除', exact: true }).first()
  await link.tap()
  await phone.sees('是否删除')
  await phone.hold()
  await phone.page.getByRole('dialog').getByRole('button', { name: '删除' }).tap()
  await phone.sees('加载中')
  await expect(link.tap({ timeout: 1000 })).rejects.toThrow('intercepts pointer events')
  await phone.release()
  await phone.sees('删除成功')
})

test('a picture that a finger is held on can be deleted, also on phones that tell nothing of that', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.devtools.send('Emulation.setUserAgentOverride', { userAgent: 'iPhone' })
  await phone.open('pages/userModule/samecity/release', { id: 6 })
  const pictures = phone.page.getByRole('button', { name: '更换' })
  await pictures.first().click({ trial: true })
  const { x, y } = (await pictures.first().boundingBox())!
  const touchPoints = [{ x: x + 20, y: y + 20 }]
  await phone.devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
  await phone.sees('是否删除')
  await phone.devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await phone.page.getByRole('dialog').getByRole('button', { name: '删除' }).tap()
  await expect.poll(() => pictures.count()).toBe(1)
})

test("the mark of a village's film is seen whatever shape its picture has", async () => {
  const village = villages.find(({ video }) => video)!
  village.cover_img = specialties[0]!.classify_img
  const phone = await openPhone()
  await phone.open('pages/userModule/country/countryDetail', { id: village.id })
  const cover = phone.page.getByRole('button', { name: '播放' })
  await phone.settles()
  const [frame, mark] = await Promise.all([cover.boundingBox(), cover.locator('i').boundingBox()])
  expect(mark!.y + mark!.height).toBeLessThan(frame!.y + frame!.height)
})

test("a village's film can be moved on by its bar, and makes room for the picture when it pauses", async () => {
  const phone = await openPhone()
  const { mouse } = phone.page
  await phone.open('pages/userModule/country/countryDetail', { id: villages.find(({ video }) => video)!.id })
  await phone.tap('播放')
  const film = phone.page.locator('video')
  const plays = () => film.evaluate(({ paused, currentTime }: HTMLVideoElement) => !paused && currentTime > 0)
  await expect.poll(plays).toBe(true)
  const { x, y, width, height } = (await film.boundingBox())!
  const bar = y + height - 22
  await mouse.move(x + width / 2, bar)
  await mouse.down()
  await mouse.move(x + width / 4, bar, { steps: 5 })
  await expect.poll(plays).toBe(false)
  await mouse.up()
  await expect.poll(plays).toBe(true)
  await film.evaluate((video: HTMLVideoElement) => video.pause())
  await phone.sees('播放')
})
