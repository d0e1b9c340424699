/*
 * Follows a research request through the app with two users: a company publishes it, and an expert
 * registers, is approved and accepts it. The steps build on each other, since the request must be
 * in the list before the expert opens it, and the registration must exist in the server's experts
 * array before the test can change its time. The test edits that entry directly, so it doesn't
 * have to wait for the approval.
 */
import { test } from 'vitest'
import { experts } from '../server/areas/farm/research.ts'
import { setFault } from '../server/faults.ts'
import { choosePicture, openPhone } from './browser.ts'

test('lets a company publish a research request, and an expert accept the request after registering', async () => {
  const company = await openPhone({ as: '吴春生' })
  await company.openPage('pages/ranking/demandlist')
  await company.tap('发布需求')
  await company.fillIn('请输入申请主体名称', '桑溪吴家牛场')
  await company.tap('立即发布')
  // The first attempt has only a name, so the form asks for the missing type and publishes nothing
  // yet.
  await company.expectText('请输入主体类型')
  await company.tap('请选择主体类型')
  await company.expectText('肉牛育种')
  await company.tap('确认')
  await company.fillIn('请输入科研课题名称', '冬天的草料')
  await company.fillIn('你认为科研课题应该如何解决？', '先试一批')
  await company.tap('请选择解决科研课题需要支持的顺序排列')
  await company.tap('确认')
  await company.tap('请选择解决科研课题需要支付多少成本')
  await company.tap('确认')
  await company.fillIn('请输入你推荐参与课题的科研人员？', '黎致远')
  await company.fillIn('填表人姓名', '吴春生')
  await company.fillIn('联系人手机号码', '13800000003')
  await company.tap('立即发布')
  await company.tap('发布')
  await company.expectText('发布成功')
  await company.tap('确定')
  await company.expectText('冬天的草料')

  // The expert has to register before accepting the request.
  const expert = await openPhone({ as: '林小满' })
  const { page } = expert
  await expert.openPage('pages/ranking/demandlist')
  await expert.expectText('冬天的草料')
  await page.getByRole('button', { name: '揭榜' }).first().tap()
  await expert.tap('去注册')
  for (const label of ['姓名', '就职单位名称', '职称', '擅长专业', '个人介绍', '邮件快递地址', '联系方式']) {
    await expert.fillIn(label, `${label}一`)
  }
  await expert.tap('确定提交')
  await expert.expectText('请上传工作照片')
  await choosePicture(expert, '添加工作照片')
  await expert.expectNoText('添加工作照片')
  await expert.tap('确定提交')
  await expert.tap('提交')
  await expert.expectText('提交成功，请等待审核')
  await expert.tap('确定')
  await expert.expectText('冬天的草料')

  // The expert can't accept the request until the operator has approved the registration.
  const registration = experts.at(-1)!
  // A later registration time keeps the approval from falling due while the next steps run.
  registration.registeredAt += 600
  await page.getByRole('button', { name: '揭榜' }).first().tap()
  await expert.expectText('请先去专家注册')
  await expert.tap('再想想')
  // The server approves each registration after a while. Pretend that this one is old, so that it is approved now.
  registration.registeredAt = 0
  // Until the status has loaded, the page offers the registration.
  let sendStatus = () => {}
  setFault({ path: '/api/niu/teamStatus', delay: new Promise<void>((resolve) => (sendStatus = resolve)) })
  await expert.openPage('pages/ranking/kylist')
  await expert.tap('专家注册')
  // The tap came while the answer was still held back, so the page has to wait for the status and
  // then open the expert's details instead of the registration form.
  sendStatus()
  await expert.expectPage('pages/ranking/expertDetail')
  await expert.openPage('pages/ranking/demandlist')
  await expert.tap('冬天的草料')
  await expert.tap('立即揭榜')
  await expert.tap('揭榜')
  await expert.expectText('揭榜成功，我们会联系双方')
  await expert.tap('确定')
  // An accepted request leaves this list and appears in demandlistjie.
  await expert.expectNoText('冬天的草料')
  await expert.openPage('pages/ranking/demandlistjie')
  await expert.expectText('冬天的草料')
})
