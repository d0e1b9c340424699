/*
 * Plays dating members on one or two phones, from registration to following, chatting and
 * blocking. The tests act through the app's visible text, then check or change the server's
 * records directly, since both share the same data. Where a test needs an outdated or refused
 * reply, it calls setFault just before the step that triggers the request. Many steps wait for a
 * text or a page first, because the next tap would otherwise reach the previous view.
 */
import { expect, test } from 'vitest'
import { approveOrRejectDatingProfile } from '../server/areas/dating/members.ts'
import { messages } from '../server/data/chats.ts'
import { findDatingMember, datingMembers, findRelation, relations } from '../server/data/datingMembers.ts'
import { findPersonByMobile } from '../server/data/people.ts'
import { setFault } from '../server/faults.ts'
import { endSessions } from '../server/sessions.ts'
import { choosePicture, openPhone } from './browser.ts'

/** Review status of an approved dating profile. */
const approved = 1

/** Returns the age that the app shows for a member's year of birth. */
const getAge = (birthYear: number) => new Date().getFullYear() - birthYear

test('lets a new member complete a dating profile, follow another member and send him a message', async () => {
  const newMember = await openPhone({ as: '13800000006' })
  await newMember.openPage('pages/userModule/dating/index')
  // Members are found by the age on their card, which changes every year: someone born in 1992
  // shows as 38 in 2030.
  await newMember.tap(`♂ ${getAge(1992)}`)
  await newMember.expectText('你还没认证')
  await newMember.tap('去认证')

  // Complete the profile.
  await newMember.tap('女')
  await newMember.tap('下一步')
  await newMember.expectText('请填写姓名')
  await newMember.fillIn('姓名', '乔一')
  await newMember.tap('下一步')
  await newMember.tap('请选择')
  // Confirms the picker with the value that it offers, since this test doesn't depend on the
  // choice.
  await newMember.tap('确认')
  await newMember.tap('下一步')
  await newMember.tap('1998')
  await newMember.tap('下一步')
  await newMember.fillIn('身高', '166')
  await newMember.tap('下一步')
  await newMember.tap('本科')
  await newMember.tap('下一步')
  // Keep the default marital status, which is unmarried.
  await newMember.tap('下一步')
  await newMember.tap('提交审核')
  await newMember.expectText('请上传身份证人面照')
  for (const slot of ['添加上传身份证 人像面', '添加上传身份证 国徽面', '添加头像'])
    await choosePicture(newMember, slot)
  await choosePicture(newMember, '添加图片')
  await newMember.tap('提交审核')
  // One photo is not enough. The two added below bring the total to the required three.
  await newMember.expectText('最少上传3张生活照')
  await choosePicture(newMember, '添加图片')
  await choosePicture(newMember, '添加图片')
  // Right after the submission, the server still returns the old profile.
  setFault({ path: '/api/love/getUserInfo', stale: true, times: 2 })
  await newMember.tap('提交审核')
  await newMember.expectPage('pages/userModule/dating/my/index')
  await newMember.expectText('审核中')

  const newProfile = datingMembers.at(-1)!
  // The field love_age holds the year of birth, not an age, and love_sex is 1 for the woman chosen
  // above. The height stays text, as typed.
  expect(newProfile).toMatchObject({
    love_name: '乔一',
    love_sex: 1,
    love_age: 1998,
    love_height: '166',
    love_marry: '0',
  })
  // The operator approves the profile.
  approveOrRejectDatingProfile({ id: newProfile.id, status: approved })

  // A resubmitted profile locks the member out until it is reviewed again, so the app asks first.
  await newMember.openPage('pages/userModule/dating/registered')
  await newMember.tap('女')
  // Choosing the gender leads to step 2, so six taps reach step 8. The fields are already filled
  // in from the first registration.
  for (let step = 2; step < 8; step++) await newMember.tap('下一步')
  await newMember.tap('提交审核')
  await newMember.expectText('重新提交审核？')
  await newMember.tap('再想想')
  // Declining must not send anything, or the approved profile would go back to review and the
  // search below would fail.
  expect(newProfile.status).toBe(approved)
  await newMember.openPage('pages/userModule/dating/my/index')

  // Find a member by his age, and follow him.
  await newMember.tap('缘分')
  await newMember.tap('附近')
  await newMember.tap('筛选')
  // A maximum age alone is rejected, so the form must ask for the minimum before it filters.
  await newMember.fillIn('最高年龄', String(getAge(1994)))
  await newMember.tap('确认')
  await newMember.expectText('请输入最低年龄')
  // Equal limits leave a single year of birth: 1994 stays in the list, and 1995 drops out.
  await newMember.fillIn('最低年龄', String(getAge(1994)))
  await newMember.tap('男')
  await newMember.tap('确认')
  await newMember.expectNoText(`♂ ${getAge(1995)}`)
  await newMember.tap(`♂ ${getAge(1994)}`)
  await newMember.expectPage('pages/userModule/dating/my/myInfo')
  await newMember.expectText('赵大勇')
  await newMember.tap('关注')
  await newMember.expectText('已关注')
  // A relation has a direction: the new member comes first and the followed member second.
  expect(findRelation(newProfile.id, 502, 'follows')).toBeTruthy()

  // Send him a message.
  await newMember.tap('和他聊聊')
  await newMember.tap('确定')
  await newMember.expectPage('pages/infomation/HM-chat')
  await newMember.waitUntilLoaded()
  await newMember.topPage.locator('textarea').fill('你好，我也喜欢看风景')
  await newMember.tap('发送')

  // He receives the message and follows the new member.
  const otherMember = await openPhone({ as: '赵大勇' })
  await otherMember.openPage('pages/userModule/dating/index')
  // The new member is visible to others here because the profile was approved above.
  await otherMember.expectText(`♀ ${getAge(1998)}`)
  await otherMember.openPage('pages/userModule/dating/message/index')
  await otherMember.expectText('你好，我也喜欢看风景')
  await otherMember.tap('我的')
  await otherMember.tap('被关注')
  await otherMember.expectText('乔一')
  await otherMember.tap('关注')
  await otherMember.expectText('关注成功')
})

test('shows all dating tabs on one page, and reloads the members when the user scrolls back to the top', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/userModule/dating/index2')
  await phone.expectText('相亲交友')
  // The list scrolls inside its own element, not in the window. The position is passed as an
  // argument because the callback runs in the browser, where the test's variables don't exist.
  const scrollTo = (top: number) =>
    phone.topPage.locator('.scroller').evaluate((scroller, scrollTop) => scroller.scrollTo({ top: scrollTop }), top)
  await phone.expectText(`♂ ${getAge(1992)}`)
  await phone.waitUntilLoaded()
  // Scroll down first, because moving to the top from the top would cause no scroll event.
  await scrollTo(600)
  await phone.waitUntilLoaded()
  // Changes the record behind the app's back, so the new age can only appear if the members are
  // loaded again.
  findDatingMember({ id: 138 })!.love_age = 1970
  await scrollTo(0)
  await phone.expectText(`♂ ${getAge(1970)}`)

  await phone.tap('消息')
  await phone.expectText('周德海')
  await phone.tap('我的')
  await phone.expectText('黑名单')
  await phone.tap('缘分')
  await phone.expectText('附近')
})

test('saves several photos chosen at once, and keeps unsaved profile changes when the profile reloads or the login expires', async () => {
  const member = await openPhone({ as: '林小满' })
  // The photos are stored as one text, separated by "|", so "a|b|c" counts as 3. Reading the
  // record on each call lets the polls below see every save.
  const countPhotos = () => findDatingMember({ id: 101 })!.love_img!.split('|').length
  await member.openPage('pages/userModule/dating/my/myPhotoAlbum')
  await choosePicture(member, '添加图片', 2)
  // The album held four photos before these two. Polling is needed because the upload finishes
  // some time after the choice.
  await expect.poll(countPhotos).toBe(6)
  // The next page loads the profile again, but the server still returns the old one.
  setFault({ path: '/api/love/getUserInfo', stale: true, times: 1 })
  await member.openPage('pages/userModule/dating/my/index')
  await member.waitUntilLoaded()
  await member.openPage('pages/userModule/dating/informationDetail', { flag: 21 })
  await choosePicture(member, '添加图片', 2)
  await member.tap('确认')
  // The sum is 6 + 2. If the form had started from the outdated reply, the two photos saved in the
  // album would be lost and the count would be 6.
  await expect.poll(countPhotos).toBe(8)
  // A photo that the member has deleted there doesn't return to the album.
  await member.expectPage('pages/userModule/dating/my/index')
  await member.openPage('pages/userModule/dating/informationDetail', { flag: 21 })
  const deleteButtons = member.topPage.getByRole('button', { name: '删除' })
  for (const remainingCount of [7, 6, 5]) {
    await deleteButtons.last().tap()
    // Wait for each removal, so that the next tap hits the button of another photo and not the one
    // that is about to disappear.
    await expect.poll(() => deleteButtons.count()).toBe(remainingCount)
  }
  // The next reply still lists all eight photos, although the form submits only five.
  setFault({ path: '/api/love/getUserInfo', stale: true, times: 1 })
  await member.tap('确认')
  await member.expectPage('pages/userModule/dating/my/index')
  await member.waitUntilLoaded()
  await member.tap('我的相册')
  await choosePicture(member, '添加图片')
  // The sum is 5 + 1. An album built from the outdated reply would bring the deleted photos back
  // and give 9.
  await expect.poll(countPhotos).toBe(6)

  const newMember = await openPhone({ as: '13800000006' })
  await newMember.openPage('pages/userModule/dating/certification')
  await newMember.tap('职业')
  await newMember.fillIn('职业', '裁缝')
  await newMember.tap('确认')
  await newMember.expectPage('pages/userModule/dating/certification')
  // Start waiting before the navigation that triggers the request, since a quick response could
  // otherwise be missed.
  const profileResponse = newMember.page.waitForResponse((response) => response.url().endsWith('getUserInfo'))
  // Changing only the hash keeps the app running, and with it the occupation that hasn't been
  // submitted to the server yet.
  await newMember.page.evaluate(() => (location.hash = '#/pages/userModule/dating/my/index'))
  await profileResponse
  await newMember.page.evaluate(() => (location.hash = '#/pages/userModule/dating/my/myBasicInformation'))
  await newMember.expectText('裁缝')

  // The input also survives an expired login.
  endSessions(106)
  // This page needs a login, so the app notices here that the session has ended.
  await newMember.page.evaluate(() => (location.hash = '#/pages/userModule/dating/urgentIssue'))
  await newMember.tap('去登录')
  await newMember.signIn('13800000006')
  await newMember.expectPage('pages/userModule/dating/urgentIssue')
  await newMember.page.evaluate(() => (location.hash = '#/pages/userModule/dating/myInfo'))
  await newMember.expectText('裁缝')
})

test('moves forward by only one registration step when the user double-taps', async () => {
  const phone = await openPhone({ as: '石磊' })
  await phone.openPage('pages/userModule/dating/registered')
  await phone.tap('男')
  // Choosing the gender leads to step 2, so the first double tap must end at step 3. If both taps
  // counted, the title would show 4 instead.
  for (const step of [3, 4, 5, 6, 7, 8]) {
    await phone.tapRepeatedly('下一步', { pause: 250 })
    await phone.expectText(`完善资料(${step}/8)`)
  }
})

test('stops a blocked member from following, and from sending messages until the block is removed', async () => {
  const blockingMember = await openPhone({ as: '林小满' })
  const blockedMember = await openPhone({ as: '赵大勇' })
  // Page links and relations use the id of the member's own record, so look it up instead of
  // passing on the ids given here.
  const [blockingMemberId, blockedMemberId] = [101, 104].map((id) => findDatingMember({ id })!.id)
  // Open this page before the block, so that it still offers to follow and the refusal has to come
  // from the server.
  await blockedMember.openPage('pages/userModule/dating/my/myInfo', { id: blockingMemberId })
  await blockedMember.expectText('关注')
  await blockingMember.openPage('pages/userModule/dating/my/myInfo', { id: blockedMemberId })
  setFault({ path: '/api/love/loveUserrelation', refuse: '系统繁忙', times: 1 })
  await blockingMember.tap('拉黑')
  await blockingMember.expectText('系统繁忙')
  // Wait until the message is gone, so that it can't cover the result of the second attempt.
  await blockingMember.expectNoText('系统繁忙')
  await blockingMember.tap('拉黑')
  await blockingMember.expectText('已拉黑')
  await blockedMember.tap('关注')
  await blockedMember.expectText('对方已拉黑')
  await blockedMember.tap('和她聊聊')
  await blockedMember.tap('确定')
  await blockedMember.expectPage('pages/infomation/HM-chat')
  await blockedMember.waitUntilLoaded()
  await blockedMember.topPage.locator('textarea').fill('在吗')
  await blockedMember.tap('发送')
  await blockedMember.expectText('对方已拉黑，无法发送消息')

  // The list of blocked members starts with the latest block. Remove the second one.
  await blockingMember.openPage('pages/userModule/dating/my/blacklist')
  // The index starts at 0, so this is the second entry, an older block. Removing the wrong one
  // would free the member blocked above.
  await blockingMember.page.getByText('移出').nth(1).tap()
  await blockingMember.expectText('取消成功')
  const blocks = relations.filter(({ from, kind }) => from === blockingMemberId && kind === 'blocks')
  expect(blocks.map(({ to }) => to)).toEqual([blockedMemberId])

  await blockingMember.page.goBack()
  // The same button now lifts the block, which must work although the list was changed in between.
  await blockingMember.tap('已拉黑')
  await blockingMember.expectText('取消拉黑')
  // The chat has stayed open since the refusal, so sending must work again without reopening it.
  await blockedMember.topPage.locator('textarea').fill('早上好')
  await blockedMember.tap('发送')
  await blockedMember.topPage.locator('.bubble', { hasText: '早上好' }).waitFor()
  // The bubble only shows that the app displays the message. This checks that the server has
  // stored it too.
  await expect.poll(() => messages.at(-1)?.content).toBe('早上好')
})

test('submits a dating profile without the photo that the user has deleted, and then leaves the form', async () => {
  const phone = await openPhone({ as: '石磊' })
  const profile = findDatingMember({ id: 124 })!
  // Fill in the fields that the form requires.
  Object.assign(profile, { love_phone: '13800000024', love_occupation: '修门' })
  // Remember the photos before the form changes them, for the comparison at the end.
  const initialPhotos = profile.love_img!.split('|')
  await phone.openPage('pages/tabBar/my/my')
  await phone.page.evaluate(() => (location.hash = '#/pages/userModule/dating/certification'))
  // Each step has its own text to wait for, so that a tap can't land on the step before.
  for (const nextStepText of ['最喜欢的书', '身份证号码', '上传照片']) {
    await phone.tap('下一步')
    await phone.expectText(nextStepText)
  }
  await phone.tap('上传照片')
  await phone.expectPage('pages/userModule/dating/informationDetail')
  await phone.topPage.getByRole('button', { name: '删除' }).last().tap()
  await phone.page.goBack()
  await phone.expectPage('pages/userModule/dating/certification')
  await phone.tap('下一步')
  // Only the first submission is refused. The second tap must send the same input again, still
  // without the deleted photo.
  setFault({ path: '/api/love/registerInfo', refuse: '系统繁忙', times: 1 })
  await phone.tap('完成')
  await phone.expectText('系统繁忙')
  await phone.tap('完成')
  await phone.expectText('上传成功')
  // The last photo was deleted, so "a|b|c" must have become "a|b", with the order unchanged.
  expect(profile.love_img).toBe(initialPhotos.slice(0, -1).join('|'))
  await phone.waitUntilLoaded()
  await phone.page.goBack()
  // A single step back must reach the tab that the form was opened from, not an earlier view of
  // the form.
  await phone.expectPage('pages/tabBar/my/my')
})

test('shows the reviews of past events without registering the reader as a member', async () => {
  const reader = await openPhone({ as: '13800000006' })
  await reader.openPage('pages/userModule/dating/dynamic/strategy')
  await reader.topPage.locator('.lm-card').first().tap()
  await reader.expectPage('pages/userModule/dating/dynamic/strategyDetail')
  await reader.topPage.locator('article').waitFor()
  // Looks the reader up on the server, because a profile created by merely opening these pages
  // wouldn't be visible here.
  expect(findDatingMember(findPersonByMobile('13800000006')!)).toBeUndefined()
})
