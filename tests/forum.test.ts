import { expect, test } from 'vitest'
import { cityPosts } from '../server/town/forums.ts'
import { choosePicture, openPhone } from './browser.ts'

test('somebody writes a post with a picture, changes it and takes it back', async () => {
  const phone = await openPhone({ as: '林小满' })
  const mine = () => cityPosts.find(({ title }) => title.startsWith('捡到一只手套'))
  await phone.open('pages/userModule/samecity/samecity')
  await phone.tap('本地论坛')
  await phone.tap('发布')
  await phone.type('请填写', '捡到一只手套')
  await phone.type('输入内容', '红色的，左手。\n在桥头。')
  await choosePicture(phone, '添加图片')
  await phone.sees('更换')
  await phone.tap('发布')
  await phone.sees('请选择类型')
  await phone.tap('失物招领')
  await phone.tap('发布')
  await phone.sees('发布成功')
  expect(mine()).toMatchObject({ kind: 1, class_id: 3, content: '红色的，左手。\n在桥头。', img: [expect.any(String)] })
  const { img } = mine()!

  await phone.tap('个人中心')
  const card = phone.page.locator('.page:not(.away) article', { hasText: '捡到一只手套' })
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
