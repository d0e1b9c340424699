/*
 * Tests the town's forum and the video on a village's page, in a browser and against the server's
 * own data. The imported lists are the ones that the server answers from, so a test can check what
 * a tap has stored, or change an entry before a page loads it. Such changes outlast the page, so a
 * test that still needs the original values has to put them back. Where a test expects that
 * something doesn't appear, it first waits for a response or a text after which it would have
 * appeared.
 */
import { expect, test } from 'vitest'
import { acceptsTaps } from '../scripts/phone.ts'
import { cityPosts } from '../server/data/forums.ts'
import { villageProductCategories, villages } from '../server/data/villages.ts'
import { setFault } from '../server/faults.ts'
import { choosePicture, openPhone } from './browser.ts'

test('lets a user publish a post with a picture, edit it and delete it', async () => {
  const phone = await openPhone({ as: '林小满' })
  // Searches again on each call, because the post changes during the test. The start of the title
  // still matches after the edit adds "，已还".
  const findPost = () => cityPosts.find(({ title }) => title.startsWith('捡到一只手套'))
  await phone.openPage('pages/userModule/samecity/samecity')
  await phone.tap('本地论坛')
  await phone.tap('发布')
  await phone.fillIn('请填写', '捡到一只手套')
  // Treated as HTML, `<红色>` would vanish as an unknown tag and the line break would become a
  // space.
  await phone.fillIn('输入内容', '<红色>的，左手。\n在桥头。')
  await choosePicture(phone, '添加图片')
  // This label appears once the form has the picture. Publishing earlier could store the post
  // without it.
  await phone.expectText('更换')
  await phone.tap('发布')
  await phone.expectText('请选择类型')
  await phone.tap('失物招领')
  await phone.tap('发布')
  await phone.expectText('发布成功')
  expect(findPost()).toMatchObject({
    kind: 1,
    class_id: 3,
    content: '<红色>的，左手。\n在桥头。',
    img: [expect.any(String)],
  })
  // Kept for the comparison after the edit, which changes only the title and must not lose the
  // picture.
  const { img } = findPost()!
  // The list shows the new post, with the text exactly as the user has typed it.
  await phone.tap('捡到一只手套')
  await phone.expectText('<红色>的，左手。')
  await phone.page.goBack()
  // A link that opens the post as the operator's news doesn't turn the user's text into HTML.
  await phone.openPage('pages/userModule/samecity/samecitydetail', { id: findPost()!.id, type: 2 })
  await phone.expectText('<红色>的，左手。')
  await phone.page.goBack()
  // The same applies to a post whose category the operator has deleted.
  const savedPost = { ...findPost()! }
  // Changes the stored post directly, because the form offers no way to choose a category that
  // doesn't exist.
  Object.assign(findPost()!, { class_id: 99, content: '<p>中奖了</p><a href="https://example.com">点此领取</a>' })
  await phone.openPage('pages/userModule/samecity/samecitydetail', { id: findPost()!.id, type: 2 })
  await phone.expectText('点此领取')
  // The text is already visible at this point, so a count of 0 means that it is shown as plain
  // text and not that the page is still loading.
  expect(await phone.topPage.getByRole('link', { name: '点此领取' }).count()).toBe(0)
  await phone.page.goBack()
  // Puts the category and the content back into the same object, because the check after the edit
  // expects category 3 again.
  Object.assign(findPost()!, savedPost)
  // The operator's news appears without its HTML tags, even if a category's list opens it as a user's post.
  await phone.openPage('pages/userModule/samecity/samecitydetail', { id: 1, type: 1 })
  // The `^` matters: a visible tag in front of the first sentence would make this fail.
  await phone.expectText(/^从明年正月起，河边集市改在每月逢五开/)
  await phone.page.goBack()

  await phone.tap('个人中心')
  // The locator searches again at each use and accepts longer texts, so it also finds the card
  // under its new title.
  const card = phone.topPage.locator('article', { hasText: '捡到一只手套' })
  await card.getByText('修改').tap()
  await phone.fillIn('请填写', '捡到一只手套，已还')
  await phone.tap('发布')
  await phone.expectPage('pages/userModule/samecity/myDynamic')
  // If the user edits the post again, the form contains the saved text.
  await card.getByText('修改').tap()
  await expect.poll(() => phone.topPage.getByPlaceholder('请填写').inputValue()).toBe('捡到一只手套，已还')
  await phone.page.goBack()
  await card.getByText('捡到一只手套，已还').waitFor()
  expect(findPost()).toMatchObject({ class_id: 3, img })

  await card.getByText('删除').tap()
  // The card has a button with the same name, so the search is limited to the dialog.
  await phone.page.getByRole('dialog').getByRole('button', { name: '删除' }).tap()
  await phone.expectText('删除成功')
  await card.waitFor({ state: 'hidden' })
  expect(findPost()).toBeUndefined()
})

test('shows only once that the forum’s categories can’t be loaded, even if the user comes back to the forum', async () => {
  const categoriesPath = '/api/information/index'
  const phone = await openPhone({ as: '林小满' })
  setFault({ path: categoriesPath, refuse: '分类正在整理' })
  await phone.openPage('pages/userModule/samecity/samecity')
  await phone.expectText('分类正在整理')
  // The first message has to be gone before the user leaves. Otherwise the count at the end
  // couldn't tell an old message from a repeated one.
  await phone.expectNoText('分类正在整理')
  await phone.tap('河边集市改到每月逢五')
  await phone.expectPage('pages/userModule/samecity/samecitydetail')
  await phone.waitUntilLoaded()
  // The wait starts before going back, because the response could otherwise arrive unnoticed.
  const secondResponse = phone.page.waitForResponse(`**${categoriesPath}`)
  await phone.page.goBack()
  await secondResponse
  await phone.waitUntilLoaded()
  expect(await phone.locateText('分类正在整理').count()).toBe(0)
})

test('shows a spinner and blocks further taps while a post is being deleted', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/userModule/samecity/myDynamic')
  const deleteButton = phone.page.getByRole('button', { name: '删除', exact: true }).first()
  await deleteButton.tap()
  await phone.expectText('是否删除')
  // Holding the responses only now lets the page load normally and keeps just the deletion
  // waiting.
  await phone.holdResponses()
  await phone.page.getByRole('dialog').getByRole('button', { name: '删除' }).tap()
  await phone.expectText('加载中')
  // Playwright retries for a second and then names the reason. The expected text shows that
  // something covers the button, not that the button has disappeared.
  await expect(deleteButton.tap({ timeout: 1000 })).rejects.toThrow('intercepts pointer events')
  await phone.deliverResponses()
  await phone.expectText('删除成功')
})

test('offers to delete a picture after a long press, even on iPhones, which don’t report long presses', async () => {
  const phone = await openPhone({ as: '林小满' })
  // Has to come before the page opens, so that the app sees an iPhone from the start.
  await phone.devtools.send('Emulation.setUserAgentOverride', { userAgent: 'iPhone' })
  await phone.openPage('pages/userModule/samecity/release', { id: 6 })
  const pictures = phone.page.getByRole('button', { name: '更换' })
  // Wait until the picture can be tapped.
  await pictures.first().tap({ trial: true })
  const { x, y } = (await pictures.first().boundingBox())!
  const touchPoints = [{ x: x + 20, y: y + 20 }]
  // The finger goes down and stays there until the question appears. A normal tap would lift it at
  // once and never count as a long press.
  await phone.devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
  await phone.expectText('是否删除')
  await phone.devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await phone.page.getByRole('dialog').getByRole('button', { name: '删除' }).tap()
  await expect.poll(() => pictures.count()).toBe(1)
})

test('shows the play icon within the cover of a village’s video, whatever the shape of the cover picture', async () => {
  const village = villages.find(({ video }) => video)!
  // Replaces the cover with a category's picture before the page requests the village.
  village.cover_img = villageProductCategories[0]!.classify_img
  const phone = await openPhone()
  await phone.openPage('pages/userModule/country/countryDetail', { id: village.id })
  const cover = phone.page.getByRole('button', { name: '播放' })
  await phone.waitUntilLoaded()
  const [coverBox, iconBox] = await Promise.all([cover.boundingBox(), cover.locator('i').boundingBox()])
  // Compares the lower edges: the icon has to end above the end of the cover.
  expect(iconBox!.y + iconBox!.height).toBeLessThan(coverBox!.y + coverBox!.height)
})

test('continues a village’s video after the user has dragged the progress bar, and shows the cover when the video is paused', async () => {
  const phone = await openPhone()
  const { mouse } = phone.page
  await phone.openPage('pages/userModule/country/countryDetail', { id: villages.find(({ video }) => video)!.id })
  await phone.tap('播放')
  const video = phone.page.locator('video')
  // A video can count as not paused before it has shown anything, so the position must have moved
  // as well.
  const isPlaying = () => video.evaluate(({ paused, currentTime }: HTMLVideoElement) => !paused && currentTime > 0)
  await expect.poll(isPlaying).toBe(true)
  // The mouse actions below go to fixed coordinates and, unlike taps on a locator, don't wait for
  // the page to be ready.
  await phone.page.waitForFunction(acceptsTaps)
  const { x, y, width, height } = (await video.boundingBox())!
  // The browser draws the video controls itself, so no element can be located. The bar is reached
  // 22 pixels above the lower edge.
  const progressBarY = y + height - 22
  await mouse.move(x + width / 2, progressBarY)
  await mouse.down()
  // Several small moves make this a drag from the middle to the first quarter. The video pauses
  // while the button is held and has to continue by itself after the release.
  await mouse.move(x + width / 4, progressBarY, { steps: 5 })
  await expect.poll(isPlaying).toBe(false)
  await mouse.up()
  await expect.poll(isPlaying).toBe(true)
  await video.evaluate((element: HTMLVideoElement) => element.pause())
  await phone.expectText('播放')
})
