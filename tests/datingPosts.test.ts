/*
 * Drives the dating pages through one or two signed-in phones and compares what they show with
 * what the server holds. The server's data and its request log are imported directly, so a test
 * can act in the browser and then inspect the same post or poll object that the server changes.
 * Faults set for a path let a test refuse or delay an answer until another call for that path
 * replaces them. Exact request counts hold only if the log contains no such calls from an earlier
 * test.
 */
import { expect, test } from 'vitest'
import { datingNews } from '../server/data/datingNews.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { choosePicture, openPhone } from './browser.ts'

test('lets a dating member publish a post, receive a like and a comment, reply, delete the reply, and comment on the post', async () => {
  const author = await openPhone({ as: '林小满' })
  await author.openPage('pages/userModule/dating/dynamic/dynamic')
  await author.tap('发布')
  await author.expectPage('pages/userModule/dating/dynamic/release')
  await author.tap('发布')
  await author.expectText('内容和图片至少一个不为空')
  await author.fillIn('分享当下', '雪落在老槐树上')
  // The refusal lasts until the call below that names only the path, so the first picture is
  // rejected and the second accepted. The later check for exactly one picture shows that the
  // rejected one wasn't kept.
  setFault({ path: '/api/love/checkImg', refuse: '图片看不清' })
  await choosePicture(author, '添加图片')
  await author.expectText('图片看不清')
  setFault({ path: '/api/love/checkImg' })
  await choosePicture(author, '添加图片')
  await author.expectText('查看')
  await author.tap('发布')
  await author.expectText('雪落在老槐树上')
  // New posts are appended, so the last entry is the one just published. The test keeps this
  // reference and reads likes and comments from it later, which works only while the server
  // changes the object in place.
  const post = datingNews.at(-1)!
  expect(post.pictures).toHaveLength(1)

  // Another member likes the post and comments on it.
  const reader = await openPhone({ as: '赵大勇' })
  await reader.openPage('pages/userModule/dating/dynamic/dynamic')
  const card = reader.page.locator('article', { hasText: '雪落在老槐树上' })
  // A double tap counts as one like.
  await card.getByRole('button', { name: '点赞' }).dblclick()
  await reader.expectText('点赞成功')
  expect(post.likers).toHaveLength(1)

  // A half-written comment stays with its post.
  const otherCard = reader.page.locator('article', { hasText: '何老师' }).first()
  const commentField = reader.page.getByPlaceholder('评论')
  // Waits until the field is hidden, because the next step taps a card that the closing overlay
  // could still cover. The filter skips overlays that exist in the page but aren't shown.
  const closeCommentField = async () => {
    await reader.page.locator('.van-overlay').filter({ visible: true }).tap()
    await commentField.waitFor({ state: 'hidden' })
  }
  await otherCard.getByText('评论').tap()
  await commentField.fill('明天再写')
  await closeCommentField()
  await otherCard.getByText('评论').tap()
  expect(await commentField.inputValue()).toBe('明天再写')
  await closeCommentField()
  await card.getByText('评论').tap()
  // The draft for the other post must not appear here, although both posts are commented on
  // through a field with the same placeholder.
  expect(await commentField.inputValue()).toBe('')
  await reader.fillIn('评论', '路上滑吗')
  await reader.tap('发送')
  await reader.expectText('路上滑吗')

  // The author replies to the comment, and deletes the reply.
  await author.openPage('pages/userModule/dating/dynamic/dynamic')
  await author.tap('路上滑吗')
  await author.fillIn('评论', '不滑')
  await author.tap('发送')
  await author.expectText('回复赵大勇：不滑')
  // A comment on the post has no `replyToId`, whereas a reply carries the id of the comment it
  // answers. The list therefore reads undefined for the reader's question and that question's id
  // for the author's answer.
  expect(post.comments.map(({ replyToId }) => replyToId)).toEqual([undefined, post.comments[0]!.id])
  await author.tap('回复赵大勇：不滑')
  await author.page.getByRole('dialog').getByText('删除').tap()
  await author.expectNoText('回复赵大勇：不滑')
  // Only the reply may go; the comment that it answered has to remain.
  expect(post.comments).toHaveLength(1)

  // After the reply, the author can still comment on the post itself.
  await author.topPage.locator('article', { hasText: '雪落在老槐树上' }).getByText('评论').tap()
  await author.fillIn('评论', '明天放晴')
  await author.tap('发送')
  await author.expectText('明天放晴')
  // Two undefined values show that the new comment belongs to the post. If the page still
  // remembered the comment tapped earlier, the second value would be that comment's id.
  expect(post.comments.map(({ replyToId }) => replyToId)).toEqual([undefined, undefined])
})

test('ignores the second of two quick taps on the like button and the follow button', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page } = phone
  await phone.openPage('pages/userModule/dating/dynamic/dynamic')
  const card = page.locator('article', { hasText: '何老师' }).first()
  // The answer takes 150 ms and the pause between taps is 250 ms, so the second tap comes after
  // the first answer. Blocking taps only while a request is pending would not be enough to pass.
  // The wildcard covers both methods in the loop.
  setFault({ path: '/api/love/*', delay: 150 })
  for (const [name, apiMethod] of [
    ['点赞', 'thumbsUp'],
    ['关注', 'loveUserrelation'],
  ] as const) {
    await phone.tapRepeatedly(card.getByRole('button', { name }).last(), { pause: 250 })
    // Leaves time for an unwanted second request to arrive; counting at once could find one
    // request merely because the other was still on its way.
    await page.waitForTimeout(500)
    expect(receivedRequests.filter(({ path }) => path === `/api/love/${apiMethod}`)).toHaveLength(1)
  }
  await phone.expectPage('pages/userModule/dating/dynamic/dynamic')
})

test('publishes a poll without the option that the user has deleted, and counts a vote', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page } = phone
  // The app returns to this page after publishing. Load the page in advance, because a busy machine could otherwise
  // render it so slowly that the success message disappears before the test sees it.
  await phone.openPage('pages/userModule/dating/dynamic/emotional')
  await phone.waitUntilLoaded()
  await phone.openPage('pages/userModule/dating/dynamic/emotionalRelease')
  await phone.fillIn('分享当下', '雪天见面去哪儿')
  await phone.tap('添加投票')
  const options = page.getByPlaceholder('请填写')
  await options.nth(0).fill('茶馆#')
  await phone.tap('发布')
  await phone.expectText('选项里不能有“#”')
  // The form starts with two option fields, so only indexes 2 and 3 need a new field first.
  // Filling index 0 also replaces the rejected “茶馆#”.
  for (const [index, text] of ['茶馆', '书店', '河堤', '面馆'].entries()) {
    if (index > 1) await phone.tap('添加选项')
    await options.nth(index).fill(text)
  }
  // The first delete button belongs to the third option, so this removes “河堤” and “面馆” moves up
  // from index 3 to index 2. That is why the vote below is counted at index 2.
  await page.getByRole('button', { name: '删除选项' }).first().tap()
  await phone.tap('发布')
  await phone.expectText('发布成功')
  const poll = datingNews.at(-1)!
  expect(poll.options.map((option) => option.question)).toEqual(['茶馆', '书店', '面馆'])

  await phone.openPage('pages/userModule/dating/dynamic/emotionalDetail', { id: poll.id })
  await phone.tap('面馆')
  await phone.tap('投票')
  await phone.expectText('你选择了面馆,确认投票？')
  // The search is limited to the dialog because the page behind it has a “投票” button too.
  await page.getByRole('dialog').getByRole('button', { name: '投票' }).tap()
  await phone.expectText('1票')
  expect(poll.options.map(({ votes }) => votes)).toEqual([0, 0, 1])
})

test('shows the first guests of the other tab, even if the user has scrolled down', async () => {
  const phone = await openPhone({ as: '林小满' })
  // The low screen makes the list taller than its container. Without room to scroll, the position
  // would be 0 in any case and the check would prove nothing.
  await phone.page.setViewportSize({ width: 375, height: 500 })
  await phone.openPage('pages/userModule/dating/honoredGuest', { articleId: 601 })
  await phone.expectText('没有更多了')
  const scroller = phone.topPage.locator('.scroller')
  for (const [tab, scrollTop] of [
    ['女嘉宾', 200],
    // The tabs only cover the start of the first guest.
    ['男嘉宾', 30],
  ] as const) {
    // An element can't scroll past its content, so the test waits for the end-of-list text before
    // each scroll.
    await scroller.evaluate((element, top) => element.scrollTo(0, top), scrollTop)
    await phone.tap(tab)
    await phone.expectText('没有更多了')
    expect(await scroller.evaluate((element) => element.scrollTop)).toBe(0)
  }
})

test('keeps updating an event’s guest list while the list is visible, but never sends two requests at once', async () => {
  const phone = await openPhone({ as: '林小满' })
  const countRequests = () => receivedRequests.filter(({ path }) => path === '/api/love/getEnrollList').length
  await phone.openPage('pages/userModule/dating/honoredGuest', { articleId: 601 })
  await phone.tap('女嘉宾')
  // Needs a longer timeout than the default of `expect.poll`, because the requests are spread over
  // several seconds.
  await expect.poll(countRequests, { timeout: 7000 }).toBeGreaterThan(3)
  // If the server is slow, the app waits for the reply before it sends the next request.
  let deliverReplies = () => {}
  // The promise runs its callback immediately, so `deliverReplies` already holds the real resolver
  // when the route below is installed.
  const replyDelivery = new Promise<void>((resolve) => (deliverReplies = resolve))
  let pendingRequests = 0
  await phone.page.route('**/api/love/getEnrollList', async (route) => {
    // The counter never goes down, so it counts all requests since the route was installed. Once
    // the promise is resolved, later requests pass without waiting and the count can grow beyond
    // 1.
    pendingRequests++
    await replyDelivery
    await route.continue()
  })
  await expect.poll(() => pendingRequests).toBe(1)
  await phone.page.waitForTimeout(4500)
  expect(pendingRequests).toBe(1)
  deliverReplies()
  await expect.poll(() => pendingRequests).toBeGreaterThan(1)
  await phone.page.getByText('票').first().tap()
  await phone.tap('点击投票')
  await phone.expectText('已投票')
  // The list isn't visible any more, so the updates stop.
  const initialRequestCount = countRequests()
  await phone.page.waitForTimeout(2500)
  expect(countRequests()).toBe(initialRequestCount)
})
