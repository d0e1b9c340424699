import { expect, test } from 'vitest'
import { decideRegistration, decideTalentApplication } from '../server/areas/jobs/talent.ts'
import { createPortalSession } from '../server/sessions.ts'
import { findLastSms } from '../server/sms.ts'
import { applications } from '../server/data/talents.ts'
import { choosePicture, openPhone, photoOfCode, scanPhoto, type Phone } from './browser.ts'

const application = 'pages/userModule/talent/index/application'

async function signIn(phone: Phone, account: string, password: string) {
  await phone.type('请输入账号', account)
  await phone.type('请输入密码', password)
  await phone.tap('登录')
}

test('a talent applies for a service, corrects what was refused, follows it to its end and rates it', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/userModule/talent/signIn/talentnav', { classify_id: 330 })
  // The portal's own pages know only those who are signed in to it.
  await phone.tap('政策和商家')
  await phone.tap('我的')
  await signIn(phone, 'xiaoman', 'wrong123')
  await phone.sees('账号或密码不对')
  await signIn(phone, 'xiaoman', 'rencai123')
  await phone.isAt('pages/userModule/talent/mine/myIndex')
  await phone.tap('服务')
  await phone.tap('健康体检')
  await phone.tap('申请')
  await phone.type('请输入姓名', '林小满')
  await phone.type('请输入手机号', '13800000001')
  await phone.type('请输入地址', '槐树街20号')
  await phone.tap('提交申请')
  await phone.sees('请选择申请的资质图片')
  await choosePicture(phone, '添加图片', 2)
  await phone.tap('提交申请')
  await phone.sees('申请成功')
  await phone.tap('立即关闭')
  await phone.sees('受理:审核中')
  await phone.misses('提交申请')

  const { id, all_img } = applications.at(-1)!
  expect(all_img?.split(',')).toHaveLength(2)
  const bureau = async (...answers: { status: number; text?: string }[]) => {
    for (const answer of answers) decideTalentApplication({ id, ...answer })
    await phone.relaunch(application, { classify_id: 22 })
  }
  await bureau({ status: 2 }, { status: 3, text: '地址写到门牌和楼层' })
  await phone.sees('复审:不通过')
  await phone.sees('地址写到门牌和楼层')
  await phone.type('请输入地址', '槐树街20号二楼')
  await phone.tap('提交申请')
  await phone.sees('受理:审核中')
  expect(applications.filter((one) => one.user_id === 101 && one.classify_id === 22)).toHaveLength(2)
  expect(applications.at(-1)).toMatchObject({ id, apply_address: '槐树街20号二楼', all_img })

  await bureau(...Array(4).fill({ status: 2 }))
  await phone.sees('申请业务')
  await phone.relaunch(application, { classify_id: 22, apply_id: id })
  await phone.sees('办结')
  await phone.tap('评价')
  await phone.tap('提交')
  await phone.sees('请输入评价内容')
  await phone.type('请输入评价内容', '很快')
  await phone.tap('提交')
  await phone.sees('评价成功')
  await phone.page.getByRole('button', { name: '评价' }).waitFor({ state: 'hidden' })
  expect(applications.at(-1)?.comment).toBe(3)
})

test('who has left before the login is answered stays who he is in the app', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/userModule/talent/signIn/talentnav', { classify_id: 330 })
  await phone.tap('人才办事')
  await phone.isAt('pages/userModule/talent/signIn/signIn')
  await phone.hold()
  await signIn(phone, 'xiaoman', 'rencai123')
  await phone.page.goBack()
  await phone.isAt('pages/userModule/talent/signIn/talentnav')
  await phone.release()
  expect(await phone.page.evaluate(() => localStorage.talent_token)).toBeUndefined()
})

test('who has no account asks for one, and gets in with it', async () => {
  const phone = await openPhone({ as: '许木匠' })
  await phone.open('pages/userModule/talent/signIn/signIn')
  await phone.tap('注册账号')
  await phone.type('姓名', '许木匠')
  await phone.tap('男')
  await phone.type('手机号', '13800000005')
  await phone.tap('确认提交')
  await phone.sees('审核中')
  decideRegistration({ id: 2, status: 2 })
  await phone.relaunch('pages/userModule/talent/signIn/register')
  await phone.sees('审核成功')
  await phone.relaunch('pages/userModule/talent/signIn/signIn')
  await signIn(phone, '13800000005', 'rencai123')
  await phone.isAt('pages/userModule/talent/index/allservice')

  // From now on the phone does it by itself, until he signs out.
  await phone.relaunch('pages/userModule/talent/signIn/signIn', { merchant_id: 11 })
  await phone.isAt('pages/publicPage/payamount/payamount')
  await phone.relaunch('pages/userModule/talent/mine/myIndex')
  await phone.tap('退出人才服务平台账号')
  await phone.isAt('pages/tabBar/index/index')
  await phone.relaunch('pages/userModule/talent/signIn/signIn')
  expect(await phone.page.getByPlaceholder('请输入账号').inputValue()).toBe('')
})

test('whose portal login has ended has applied and exchanged a code once she is back, and knows that she has not paid yet', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/userModule/talent/signIn/signIn')
  await signIn(phone, 'xiaoman', 'rencai123')
  await phone.isAt('pages/userModule/talent/index/allservice')
  const end = () => phone.page.evaluate(() => localStorage.setItem('talent_token', '"gone"'))

  await phone.open('pages/publicPage/payamount/payamount', { merchant_id: 11 })
  for (const key of '18') await phone.tap(key)
  await end()
  await phone.tap('确认')
  await phone.tap('支付')
  // The phone signs her in by itself.
  await phone.sees('已经登录，刚才那笔还没有付')
  await phone.isAt('pages/publicPage/payamount/payamount')
  await phone.misses('已经登录，刚才那笔还没有付')
  await phone.tap('确认')
  await phone.tap('支付')
  await phone.isAt('pages/publicPage/successpay')

  await phone.relaunch(application, { classify_id: 22 })
  await phone.type('请输入姓名', '林小满')
  await phone.type('请输入手机号', '13800000001')
  await phone.type('请输入地址', '槐树街20号')
  await choosePicture(phone, '添加图片', 1)
  await end()
  await phone.tap('提交申请')
  await phone.sees('受理:审核中')
  expect(applications.at(-1)).toMatchObject({ classify_id: 22, apply_address: '槐树街20号' })

  await end()
  await phone.open('pages/coupon', { code: 'QINGHE2026' })
  await phone.tap('去登录')
  await phone.sees('绑定成功')
})

test('a forgotten password is set anew by a code, and by nothing else', async () => {
  const phone = await openPhone()
  await phone.relaunch('pages/userModule/talent/signIn/password')
  await phone.isAt('pages/userModule/talent/signIn/V_phone')
  await phone.type('请输入账号', 'xiaoman')
  await phone.type('请输入手机号码', '13800000001')
  await phone.tap('获取')
  await phone.sees(/^5\d$/)
  await phone.type('请输入验证码', findLastSms('13800000001')!.code)
  await phone.tap('下一步')
  await phone.type('请输入新密码', 'xinmima1')
  await phone.type('请再次输入密码', 'xinmima1')
  await phone.tap('确认并登录')
  await phone.isAt('pages/userModule/talent/index/allservice')
  await phone.sees('xiaoman')
  await phone.relaunch('pages/userModule/talent/signIn/password')
  await phone.isAt('pages/userModule/talent/signIn/V_phone')
})

test('a talent pays by her code, by herself and for what the portal leads to, and her bill has it all', async () => {
  const talent = await openPhone({ as: '林小满' })
  await talent.start()
  await talent.keep({ talent_token: createPortalSession(101) })
  await talent.relaunch('pages/userModule/talent/mine/myIndex')
  await talent.tap('向商家付款')
  const code = await photoOfCode(talent)

  const shop = await openPhone({ as: '周德海' })
  await shop.open('pages/appmerchant/index/index2')
  await shop.tap('扫码核销')
  await shop.tap('人才服务收款')
  await scanPhoto(shop, code)
  await shop.isAt('pages/userModule/talent/mine/payamount')
  const collect = async (keys: string) => {
    for (const key of keys) await shop.tap(key)
    await shop.tap('确认')
    await shop.tap('收款')
  }
  await collect('826·8')
  await shop.sees('人才钱包余额不足')
  for (let figure = 0; figure < 5; figure++) await shop.tap('删除')
  await collect('26·8')
  await shop.sees('向林小满扣款26.8元成功')
  // It would stand there for eight seconds, as if nothing had been paid.
  await shop.misses('人才钱包余额不足')

  // A tap beside the code closes it.
  await talent.page.touchscreen.tap(9, 99)
  await talent.sees('余额：473.20元')

  await talent.relaunch('pages/userModule/talent/consume/shops')
  await talent.tap('万家大超市')
  await talent.tap('向他付款')
  for (const key of '30') await talent.tap(key)
  await talent.tap('确认')
  await talent.tap('支付')
  await talent.isAt('pages/publicPage/successpay')

  await talent.relaunch('pages/userModule/talent/index/allservice')
  await talent.tap('人才超值购')
  await talent.tap('米糕豆浆双人餐')
  await talent.tap('立即下单')
  await talent.isAt('pages/merchant/place_order/place_order')
  await talent.tap('立即下单')
  await talent.tap('人才钱包')
  await talent.sees('支付成功')

  await talent.relaunch('pages/userModule/talent/consume/mybill')
  for (const spent of ['26.80', '30.00', '12.50']) await talent.sees(`-¥${spent}`)
  await talent.relaunch('pages/userModule/talent/mine/myIndex')
  await talent.sees('余额：430.70元')
})
