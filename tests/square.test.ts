/*
 * Plays the members' square through the app's pages: posts with pictures, likes, comments,
 * follows, polls and the guest list of an event. What a tap has caused is read from the mock
 * server, either from the stored posts in `loveNews` or from the log of requests. A new post is
 * the last entry of `loveNews`, so a test reads it only after the page has confirmed the posting.
 * The entry stays the server's own object, and later checks on it see later changes.
 */
import { expect, test } from 'vitest'
import { receivedRequests, setFault } from '../server/faults.ts'
import { loveNews } from '../server/data/loveNews.ts'
import { choosePicture, openPhone } from './browser.ts'

test('a member posts a picture, is answered and liked, and takes all of it back', async () => {
  const xiaoman = await openPhone({ as: '林小满' })
  await xiaoman.open('pages/userModule/dating/dynamic/dynamic')
  await xiaoman.tap('发布')
  await xiaoman.isAt('pages/userModule/dating/dynamic/release')
  await xiaoman.tap('发布')
  await xiaoman.sees('内容和图片至少一个不为空')
  await xiaoman.type('分享当下', '雪落在老槐树上')
  setFault({ path: '/api/love/checkImg', refuse: '图片看不清' })
  await choosePicture(xiaoman, '添加图片')
  await xiaoman.sees('图片看不清')
  // Setting the fault again without a refusal lifts it, so the same picture can now be added.
  setFault({ path: '/api/love/checkImg' })
  await choosePicture(xiaoman, '添加图片')
  await xiaoman.sees('查看')
  await xiaoman.tap('发布')
  await xiaoman.sees('雪落在老槐树上')
  const post = loveNews.at(-1)!
  // The refused picture must not have stayed in the form, or there would be two.
  expect(post.pictures).toHaveLength(1)

  const dayong = await openPhone({ as: '赵大勇' })
  await dayong.open('pages/userModule/dating/dynamic/dynamic')
  const card = dayong.page.locator('article', { hasText: '雪落在老槐树上' })
  // Two quick taps are one like.
  await card.getByRole('button', { name: '点赞' }).dblclick()
  await dayong.sees('点赞成功')
  expect(post.likers).toHaveLength(1)
  await card.getByText('评论').tap()
  await dayong.type('评论', '路上滑吗')
  await dayong.tap('发送')
  await dayong.sees('路上滑吗')

  await xiaoman.open('pages/userModule/dating/dynamic/dynamic')
  await xiaoman.tap('路上滑吗')
  await xiaoman.type('评论', '不滑')
  await xiaoman.tap('发送')
  await xiaoman.sees('回复赵大勇：不滑')
  // A direct comment has no `of`, while a reply carries the ID of the comment that it answers.
  expect(post.comments.map(({ of }) => of)).toEqual([undefined, post.comments[0]!.id])
  await xiaoman.tap('回复赵大勇：不滑')
  await xiaoman.page.getByRole('dialog').getByText('删除').tap()
  await xiaoman.misses('回复赵大勇：不滑')
  expect(post.comments).toHaveLength(1)
})

test('the second of two quick taps neither takes a like back nor opens whom one has just followed', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page } = phone
  await phone.open('pages/userModule/dating/dynamic/dynamic')
  const card = page.locator('article', { hasText: '何老师' }).first()
  // The reply takes 150 ms and the second tap follows after 250 ms, so the first request has
  // probably been answered by then. Ignoring taps only while a request is running wouldn't pass
  // this test.
  setFault({ path: '/api/love/*', delay: 150 })
  for (const [name, call] of [
    ['点赞', 'thumbsUp'],
    ['关注', 'loveUserrelation'],
  ] as const) {
    await phone.tapFast(card.getByRole('button', { name }).last(), { pause: 250 })
    // Give a wrong second request time to arrive before the requests are counted.
    await page.waitForTimeout(500)
    expect(receivedRequests.filter(({ path }) => path === `/api/love/${call}`)).toHaveLength(1)
  }
  await phone.isAt('pages/userModule/dating/dynamic/dynamic')
})

test('a question goes out with the options that are left, and takes a vote', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page } = phone
  // A page that is still being made would take a busy phone's time, and nobody could read that it has worked.
  await phone.open('pages/userModule/dating/dynamic/emotional')
  await phone.settles()
  await phone.open('pages/userModule/dating/dynamic/emotionalRelease')
  await phone.type('分享当下', '雪天见面去哪儿')
  await phone.tap('添加投票')
  // This locator searches again at each use, so it also finds the fields that are added later.
  const options = page.getByPlaceholder('请填写')
  await options.nth(0).fill('茶馆#')
  await phone.tap('发布')
  await phone.sees('选项里不能有“#”')
  for (const [at, text] of ['茶馆', '书店', '河堤', '面馆'].entries()) {
    // The form starts with two fields. Only the third and fourth text need a new one, and the
    // first text replaces the refused '茶馆#'.
    if (at > 1) await phone.tap('添加选项')
    await options.nth(at).fill(text)
  }
  // The first delete button belongs to the third option, 河堤, as the expected list below shows.
  await page.getByRole('button', { name: '删除选项' }).first().tap()
  await phone.tap('发布')
  await phone.sees('发布成功')
  const question = loveNews.at(-1)!
  expect(question.options.map((option) => option.question)).toEqual(['茶馆', '书店', '面馆'])

  await phone.open('pages/userModule/dating/dynamic/emotionalDetail', { id: question.id })
  await phone.tap('面馆')
  await phone.tap('投票')
  await phone.sees('你选择了面馆,确认投票？')
  await page.getByRole('dialog').getByRole('button', { name: '投票' }).tap()
  await phone.sees('1票')
  expect(question.options.map(({ votes }) => votes)).toEqual([0, 0, 1])
})

test('the guests of an event are asked for as long as one looks at them', async () => {
  const phone = await openPhone({ as: '林小满' })
  const asked = () => receivedRequests.filter(({ path }) => path === '/api/love/getEnrollList').length
  await phone.open('pages/userModule/dating/honoredGuest', { articleId: 601 })
  await phone.tap('女嘉宾')
  // More than three requests without another tap show that the page keeps asking by itself.
  await expect.poll(asked, { timeout: 7000 }).toBeGreaterThan(3)
  // A slow server gets no second question before it has answered the first.
  let answer = () => {}
  // All held requests wait for this one promise. Once it is resolved, later requests pass through
  // without delay.
  const answered = new Promise<void>((resolve) => (answer = resolve))
  let waiting = 0
  await phone.page.route('**/api/love/getEnrollList', async (route) => {
    // The number never goes down: it counts every request that has reached this handler, including
    // those already let through.
    waiting++
    await answered
    await route.continue()
  })
  await expect.poll(() => waiting).toBe(1)
  await phone.page.waitForTimeout(4500)
  expect(waiting).toBe(1)
  answer()
  await expect.poll(() => waiting).toBeGreaterThan(1)
  await phone.page.getByText('票').first().tap()
  await phone.tap('点击投票')
  await phone.sees('已投票')
  const before = asked()
  // The pause is long enough for the page to ask again if it were still doing so after the vote.
  await phone.page.waitForTimeout(2500)
  expect(asked()).toBe(before)
})
