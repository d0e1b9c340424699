import { expect, test } from 'vitest'
import { wonPrizes } from '../server/data/communities.ts'
import { findLastSms } from '../server/sms.ts'
import { choosePicture, openPhone, type Phone } from './browser.ts'

const committeeFolder = 'pages/userModule/community/businessCommittee'

/** Returns the text of each selected option on the open page. */
const getSelectedOptions = ({ topPage }: Phone) => topPage.locator('[aria-checked=true]').allInnerTexts()

test('lets a resident get verified as a homeowner during a vote, then vote, ask a question, write a comment and like an article', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/userModule/community/communityList')
  await phone.fillIn('按名称搜索', '南坡')
  await phone.expectNoText('书院里')
  await phone.tap('南坡新村')
  // The resident selects some options, but can't vote without a verification.
  await phone.tap('小区投票')
  await phone.tap('电瓶车棚建在哪里')
  await phone.tap('同意')
  await phone.tap('大门右手边')
  await phone.tap('不用建')
  await phone.tap('地下车库B区')
  await phone.expectText('已经达到最大了')
  await phone.tap('确认投票')
  await phone.expectText('您还不是本小区的认证业主')
  await phone.tap('去认证')
  await phone.expectText('认证状态: 未认证')

  // A notification opens another community's board. Back on the first board, the resident switches between the tabs.
  await phone.openPage('pages/userModule/community/communityFun', { shop_id: 2 })
  await phone.expectText('书院里')
  await phone.page.goBack()
  await phone.tap('小区投票')
  await phone.tap('业主认证')

  // Get verified as a homeowner.
  await phone.tap('去认证')
  await phone.fillIn('请输入姓名', '　林小满')
  await phone.tap('查询')
  await phone.expectText('1栋2单元301')
  await phone.tap('确认')
  await phone.expectPage('pages/userModule/community/ownerCertification')
  await choosePicture(phone, '添加头像照片')
  await phone.tap('获取')
  await phone.expectText('发送成功')
  await phone.fillIn('验证码', findLastSms('13800000001')!.code)
  await phone.tap('认证')
  await phone.expectPage('pages/userModule/community/communityFun')
  await phone.expectText('已认证')

  // The options that the resident selected before the verification are still selected.
  await phone.page.goBack()
  await phone.expectPage('pages/userModule/community/vote')
  // The first line of an option is its name, followed by the result so far.
  const selectedNames = (await getSelectedOptions(phone)).map((text) => text.split('\n')[0])
  expect(selectedNames).toEqual(['大门右手边', '不用建'])
  await phone.expectText('户数:47')
  await phone.tap('确认投票')
  await phone.expectText('投票成功')
  await phone.expectText('已投票')
  await phone.expectText('户数:48')
  await phone.tap('已投票')
  await phone.expectText('你已经投过票了')
  await phone.page.goBack()
  await phone.expectText('78人已投票')

  // Ask a question.
  await phone.openPage('pages/userModule/community/urgentIssue')
  await phone.tap('确认发布')
  await phone.expectText('请输入你的问题')
  await phone.fillIn('请输入你咨询', '路灯几点关？')
  await phone.tap('确认发布')
  await phone.expectText('问：路灯几点关？')

  // Comment on an article.
  await phone.openPage('pages/userModule/community/article', { id: 14 })
  await phone.expectNoText('西门好')
  await phone.tap('查看更多')
  await phone.expectText('西门好')
  await phone.tap('写评论')
  await phone.fillIn('评论', '西门加一排灯就好')
  await phone.tap('发布')
  await phone.expectPage('pages/userModule/community/article')
  // Wait for this message, which appears a little later. It would replace the next message otherwise.
  await phone.expectText('评论成功')
  await phone.expectText('西门加一排灯就好')

  // Like an article.
  await phone.openPage(`${committeeFolder}/article`, { id: 24 })
  await phone.expectText('小区点赞(6)')
  await phone.tap(/^点赞/)
  await phone.expectText('小区点赞(7)')
  // Wait until the message has disappeared, because the button ignores a second tap shortly after the first one.
  await phone.expectNoText('点赞成功')
  await phone.tap(/^取消点赞/)
  await phone.expectText('你已经点过赞了')
})

test('remembers the selected community when a guest has to log in to get verified as a homeowner', async () => {
  const phone = await openPhone()
  await phone.openPage('pages/userModule/community/communityList')
  await phone.tap('南坡新村')
  await phone.tap('业主认证')
  await phone.tap('去认证')
  await phone.fillIn('请输入姓名', '林小满')
  await phone.tap('查询')
  await phone.signIn('13800000001')
  await phone.expectText('1栋2单元301')
})

test('returns to the previous page after the user has selected a community, and admits only verified homeowners to a prize draw', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/userModule/community/communityFun', { flag: 4 })
  await phone.expectText('未选择小区')
  await phone.openPage(`${committeeFolder}/interestGroup`, { id: 4 })
  await phone.expectNoText('发布兴趣团体')
  await phone.tap('选择小区')
  await phone.tap('南坡新村')
  await phone.expectPage(`${committeeFolder}/interestGroup`)
  await phone.expectText('发布兴趣团体')

  await phone.openPage('pages/userModule/community/draw/index')
  await phone.tap('开始刮奖')
  await phone.tap('去认证')
  await phone.expectText('认证状态: 未认证')
  await phone.page.goBack()
  await phone.expectText('开始刮奖')
})

test('lets a resident publish an interest group with a picture and a video, edit it and delete it', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage(`${committeeFolder}/interestGroup`, { id: 4, shop_id: 1 })
  await phone.tap('发布兴趣团体')
  await phone.fillIn('活动标题', '一起包饺子')
  await phone.fillIn('活动内容', '面和馅都有，人来就行。')
  await choosePicture(phone, '添加相关图片')
  const chooser = phone.page.waitForEvent('filechooser')
  await phone.tap('添加相关视频')
  await (await chooser).setFiles('server/pictures/noodles.mp4')
  await phone.fillIn('联系人', '林小满')
  await phone.fillIn('联系电话', '1380000000')
  await phone.tap('提交')
  await phone.expectText('手机号格式错误')
  await phone.fillIn('联系电话', '13800000001')
  await phone.tap('提交')
  await phone.expectPage(`${committeeFolder}/interestGroupMy`)
  await phone.expectText('审核中')
  await expect.poll(() => phone.topPage.locator('article video').count()).toBe(1)

  await phone.page.locator('article', { hasText: '一起包饺子' }).getByText('修改').tap()
  await phone.fillIn('活动标题', '周日包饺子')
  await phone.tap('提交')
  await phone.expectPage(`${committeeFolder}/interestGroupMy`)
  // If the resident edits the group again, the form contains the saved title.
  await phone.page.locator('article', { hasText: '包饺子' }).getByText('修改').tap()
  await expect.poll(() => phone.topPage.getByLabel('活动标题').inputValue()).toBe('周日包饺子')
  await phone.page.goBack()
  await phone.expectText('周日包饺子')
  // A double tap deletes only this group.
  await phone.tapRepeatedly(phone.page.locator('article', { hasText: '周日包饺子' }).getByText('删除'))
  await phone.expectNoText('周日包饺子')
  await phone.expectText('拼车去县城')
  // Both submitted forms have led to this list, but it is open only once.
  await phone.page.goBack()
  await phone.expectPage(`${committeeFolder}/interestGroup`)
})

test('shows the submitted answers when a resident opens a questionnaire again', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage(`${committeeFolder}/evaluationList`, { shop_id: 1 })
  await phone.tap('第四季度物业测评')
  await phone.tap('同意')
  await phone.tap('满意')
  await phone.tap('要')
  await phone.tap('提交')
  await phone.expectText('哪些做得好不能为空')
  await phone.tap('维修')
  await phone.tap('保洁')
  await phone.tap('提交')
  await phone.expectPage(`${committeeFolder}/evaluationList`)
  await phone.tap('第四季度物业测评')
  await phone.expectText('已提交')
  expect(await getSelectedOptions(phone)).toEqual(['满意', '保洁', '维修', '要'])
})

test('lets a homeowner win a prize with a scratch card, and only the sponsor mark the prize as handed over', async () => {
  const owner = await openPhone({ as: '林小满' })
  await owner.openPage('pages/userModule/community/draw/index', { id: 1 })
  await owner.tap('开始刮奖')
  const scratchLayer = owner.page.locator('canvas')
  // A trial tap doesn't tap the layer, but waits until it has stopped moving.
  await scratchLayer.tap({ trial: true })
  const { x, y, width, height } = (await scratchLayer.boundingBox())!
  // Scratch in horizontal lines until the app removes the layer.
  for (let row = 8; row < height; row += 14) {
    await owner.page.mouse.move(x + 4, y + row)
    await owner.page.mouse.down()
    await owner.page.mouse.move(x + width - 4, y + row, { steps: 20 })
    await owner.page.mouse.up()
    if (!(await scratchLayer.isVisible())) break
  }
  await owner.tap('去领奖')
  await owner.expectText('奖品：【5公斤新米】')

  const stranger = await openPhone({ as: '何老师' })
  const sponsor = await openPhone({ as: '周德海' })
  for (const phone of [stranger, sponsor]) {
    await phone.openPage('pages/userModule/community/draw/merchantsValidation', {
      prize_id: wonPrizes.at(-1)!.id,
      small_area_id: 1,
    })
    await phone.expectText('3栋1单元502')
    await phone.tap('登记领取')
    await phone.expectText(phone === sponsor ? '登记成功' : '只有赞助商家能登记')
  }
  await sponsor.expectText('已领取')
  await owner.page.goBack()
  await owner.expectText('已领奖')
})

test('returns to the home tab when the user goes back while a vote shows its rules', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/tabBar/index/index')
  await phone.openPage('pages/userModule/community/vote', { id: 31 })
  await phone.expectText('业主表决须知')
  await phone.page.goBack()
  await phone.expectPage('pages/tabBar/index/index')
})
