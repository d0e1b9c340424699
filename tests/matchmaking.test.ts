/*
 * Plays through the dating pages, often with two people on separate phones: signing up, approval,
 * searching, following, chatting, blocking and editing photos. What one person does is checked on
 * the other's phone or in the server's member records, which the tests also change directly, for
 * example to approve somebody. Profiles in the lists are found by sex and age, so `age` works out
 * the label from the year of birth. Where a test changes the hash instead of opening a page, the
 * app keeps running with what it has in memory.
 */
import { expect, test } from 'vitest'
import { decideMember } from '../server/areas/dating/members.ts'
import { endSessions } from '../server/sessions.ts'
import { setFault } from '../server/faults.ts'
import { findDatingMember, members, tied } from '../server/data/loveMembers.ts'
import { choosePicture, openPhone } from './browser.ts'

/** Members are older every year. */
const age = (born: number) => new Date().getFullYear() - born

test('somebody completes her profile, is approved, finds a man and writes to him', async () => {
  const her = await openPhone({ as: '13800000006' })
  await her.open('pages/userModule/dating/index')
  await her.tap(`♂ ${age(1992)}`)
  await her.sees('你还没认证')
  await her.tap('去认证')

  await her.tap('女')
  await her.tap('下一步')
  await her.sees('请填写姓名')
  await her.type('姓名', '乔一')
  await her.tap('下一步')
  await her.tap('请选择')
  await her.tap('确认')
  await her.tap('下一步')
  await her.tap('1998')
  await her.tap('下一步')
  await her.type('身高', '166')
  await her.tap('下一步')
  await her.tap('本科')
  await her.tap('下一步')
  // Most are unmarried, and needn't say so.
  await her.tap('下一步')
  await her.tap('提交审核')
  await her.sees('请上传身份证人面照')
  for (const slot of ['添加上传身份证 人像面', '添加上传身份证 国徽面', '添加头像']) await choosePicture(her, slot)
  // One photo is too few and leads to the message about three. The two added below make 1 + 2 = 3,
  // which is just enough.
  await choosePicture(her, '添加图片')
  await her.tap('提交审核')
  await her.sees('最少上传3张生活照')
  await choosePicture(her, '添加图片')
  await choosePicture(her, '添加图片')
  await her.tap('提交审核')
  await her.isAt('pages/userModule/dating/my/index')
  await her.sees('审核中')

  // The new member is the last in the list. This is the server's own record, so the later check of
  // `me.status` sees any change to it.
  const me = members.at(-1)!
  expect(me).toMatchObject({ love_name: '乔一', love_sex: 1, love_age: 1998, love_height: '166', love_marry: '0' })
  decideMember({ id: me.id, status: 1 })

  // Sent again, it would shut her out until it is judged anew.
  await her.open('pages/userModule/dating/registered')
  await her.tap('女')
  // Steps 2 to 7 take six taps without any typing, because the form already contains her earlier
  // answers.
  for (let step = 2; step < 8; step++) await her.tap('下一步')
  await her.tap('提交审核')
  await her.sees('重新提交审核？')
  await her.tap('再想想')
  // Declining must leave the approval in place. Another submission would have changed the status.
  expect(me.status).toBe(1)
  await her.open('pages/userModule/dating/my/index')

  await her.tap('缘分')
  await her.tap('附近')
  await her.tap('筛选')
  await her.type('最高年龄', String(age(1994)))
  await her.tap('确认')
  await her.sees('请输入最低年龄')
  // With the same age at both ends, the range covers a single year: somebody born in 1994 matches,
  // and somebody born in 1995 is a year too young.
  await her.type('最低年龄', String(age(1994)))
  await her.tap('男')
  await her.tap('确认')
  await her.misses(`♂ ${age(1995)}`)
  await her.tap(`♂ ${age(1994)}`)
  await her.isAt('pages/userModule/dating/my/myInfo')
  await her.sees('赵大勇')
  await her.tap('关注')
  await her.sees('已关注')
  expect(tied(me.id, 502, 'follows')).toBeTruthy()

  await her.tap('和他聊聊')
  await her.tap('确定')
  await her.isAt('pages/infomation/HM-chat')
  await her.settles()
  await her.top.locator('textarea').fill('你好，我也喜欢看风景')
  await her.tap('发送')

  const him = await openPhone({ as: '赵大勇' })
  await him.open('pages/userModule/dating/index')
  await him.sees(`♀ ${age(1998)}`)
  await him.open('pages/userModule/dating/message/index')
  await him.sees('你好，我也喜欢看风景')
  await him.tap('我的')
  await him.tap('被关注')
  await him.sees('乔一')
  await him.tap('关注')
  await him.sees('关注成功')
})

test('the four views stand side by side in one page, and scrolling back to the top renews one', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/userModule/dating/index2')
  await phone.sees('相亲交友')
  const scroll = (top: number) => phone.top.locator('.scroller').evaluate((box, to) => box.scrollTo({ top: to }), top)
  await phone.sees(`♂ ${age(1992)}`)
  await phone.settles()
  // The list has to leave the top first. Otherwise, scrolling to 0 would move nothing and couldn't
  // renew the view.
  await scroll(600)
  await phone.settles()
  // Changes the record on the server only, so the new age can't appear unless the app requests the
  // list again.
  findDatingMember({ id: 138 })!.love_age = 1970
  await scroll(0)
  await phone.sees(`♂ ${age(1970)}`)

  await phone.tap('消息')
  await phone.sees('周德海')
  await phone.tap('我的')
  await phone.sees('黑名单')
  await phone.tap('缘分')
  await phone.sees('附近')
})

test('photos that come together are all kept, and what nobody has sent yet outlives a reload', async () => {
  const her = await openPhone({ as: '林小满' })
  // The photos are stored in one string, separated by `|`. If two uploads at once each saved the
  // old list plus their own photo, one would overwrite the other and the count would be one short.
  const photos = () => findDatingMember({ id: 101 })!.love_img!.split('|').length
  await her.open('pages/userModule/dating/my/myPhotoAlbum')
  await choosePicture(her, '添加图片', 2)
  await expect.poll(photos).toBe(6)
  await her.open('pages/userModule/dating/informationDetail', { flag: 21 })
  await choosePicture(her, '添加图片', 2)
  await her.tap('确认')
  await expect.poll(photos).toBe(8)

  const newcomer = await openPhone({ as: '13800000006' })
  await newcomer.open('pages/userModule/dating/certification')
  await newcomer.tap('职业')
  await newcomer.type('职业', '裁缝')
  await newcomer.tap('确认')
  await newcomer.isAt('pages/userModule/dating/certification')
  // The profile that comes from the server doesn't contain the occupation yet. Waiting for it
  // ensures that the unsent entry is checked after the reply could have overwritten it.
  const reload = newcomer.page.waitForResponse((response) => response.url().endsWith('getUserInfo'))
  await newcomer.page.evaluate(() => (location.hash = '#/pages/userModule/dating/my/index'))
  await reload
  await newcomer.page.evaluate(() => (location.hash = '#/pages/userModule/dating/my/myBasicInformation'))
  await newcomer.sees('裁缝')

  // Nor is it lost with a login that ends.
  endSessions(106)
  await newcomer.page.evaluate(() => (location.hash = '#/pages/userModule/dating/urgentIssue'))
  await newcomer.tap('去登录')
  await newcomer.signIn('13800000006')
  await newcomer.isAt('pages/userModule/dating/urgentIssue')
  await newcomer.page.evaluate(() => (location.hash = '#/pages/userModule/dating/myInfo'))
  await newcomer.sees('裁缝')
})

test('two quick taps lead one step on, and send nothing that nobody has read', async () => {
  const refused = await openPhone({ as: '石磊' })
  await refused.open('pages/userModule/dating/registered')
  await refused.tap('男')
  // Starting from step 2, each double tap may only go one step on. If both taps counted, the first
  // round would show step 4 instead of 3.
  for (const step of [3, 4, 5, 6, 7, 8]) {
    await refused.tapFast('下一步', { pause: 250 })
    await refused.sees(`完善资料(${step}/8)`)
  }
})

test('whom she shuts out on his page can neither write to her nor follow her, until she lets him in again', async () => {
  const her = await openPhone({ as: '林小满' })
  const him = await openPhone({ as: '赵大勇' })
  // The pages need the IDs of the member records, which are looked up here from 101 and 104.
  const ids = [101, 104].map((id) => findDatingMember({ id })!.id)
  // He opens her page before she blocks him, so it still offers to follow her and the refusal has
  // to come with the reply to his tap.
  await him.open('pages/userModule/dating/my/myInfo', { id: ids[0] })
  await him.sees('关注')
  await her.open('pages/userModule/dating/my/myInfo', { id: ids[1] })
  await her.tap('拉黑')
  await her.sees('已拉黑')
  await him.tap('关注')
  await him.sees('对方已拉黑')
  await him.tap('和她聊聊')
  await him.tap('确定')
  await him.isAt('pages/infomation/HM-chat')
  await him.settles()
  await him.top.locator('textarea').fill('在吗')
  await him.tap('发送')
  await him.sees('对方已拉黑，无法发送消息')
  await her.tap('已拉黑')
  await her.sees('取消拉黑')
  // He writes in the chat that is still open, so being let in again must work without reloading
  // it.
  await him.top.locator('textarea').fill('早上好')
  await him.tap('发送')
  await him.top.locator('.bubble', { hasText: '早上好' }).waitFor()
})

test('a photo that was taken out stays out of the profile that is sent, and the back key then leads out at once', async () => {
  const phone = await openPhone({ as: '石磊' })
  const me = findDatingMember({ id: 124 })!
  Object.assign(me, { love_phone: '13800000024', love_occupation: '修门' })
  const photos = me.love_img!.split('|')
  // Puts a page into the history before the form, so that there is somewhere to return to at the
  // end.
  await phone.open('pages/tabBar/my/my')
  await phone.page.evaluate(() => (location.hash = '#/pages/userModule/dating/certification'))
  for (const shown of ['最喜欢的书', '身份证号码', '上传照片']) {
    await phone.tap('下一步')
    await phone.sees(shown)
  }
  await phone.tap('上传照片')
  await phone.isAt('pages/userModule/dating/informationDetail')
  await phone.top.getByRole('button', { name: '删除' }).last().tap()
  await phone.page.goBack()
  await phone.isAt('pages/userModule/dating/certification')
  await phone.tap('下一步')
  // Only the first attempt is refused. The second one has to send the same profile, still without
  // the removed photo.
  setFault({ path: '/api/love/registerInfo', refuse: '系统繁忙', times: 1 })
  await phone.tap('完成')
  await phone.sees('系统繁忙')
  await phone.tap('完成')
  await phone.sees('上传成功')
  // From photos a, b and c, only a and b may remain, in the same order.
  expect(me.love_img).toBe(photos.slice(0, -1).join('|'))
  await phone.settles()
  // A single step back must leave the form, without passing through its earlier steps or the photo
  // page.
  await phone.page.goBack()
  await phone.isAt('pages/tabBar/my/my')
})
