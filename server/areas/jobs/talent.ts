import { randomUUID } from 'node:crypto'
import type { Registration, TalentApplication, TalentUser } from '../../../src/areas/jobs/talent/records.ts'
import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { PayType } from '../../../src/records/payType.ts'
import { ok, paginate, refuse, requireLogin, pickTexts, type Area, type Fields, type Reply } from '../../area.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { toPicturePath } from '../../files.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../../tables.ts'
import { logApprovalLinks } from '../../approvalLinks.ts'
import { payments, payShopFromWallet, talentWallets } from '../../pay.ts'
import { createPortalSession, isPortalToken } from '../../sessions.ts'
import { redeemSmsCode } from '../../sms.ts'
import { notifyAboutDecision } from '../../data/notices.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { findShopById, toShopRecord, shops, type Shop } from '../../data/shops.ts'
import {
  applications,
  categories,
  categoryById,
  formPath,
  policyCategory,
  stages,
  talentOf,
  talents,
  type Talent,
} from '../../data/talents.ts'

const [underReview, passed, refused] = [1, 2, 3]
const unrated = 4

/** For what only somebody signed in to the portal may ask. */
const byTalent = <Answer, Words = string, Asked = Fields>(
  handler: (fields: Asked, me: Person, talent: Talent, request: Request) => Reply<Answer, Words>,
) =>
  requireLogin((fields: Asked, { me, request }) => {
    const talent = isPortalToken((fields as Fields).token) && talentOf(me.id)
    return talent ? handler(fields, me, talent, request) : refuse('请先登录人才服务平台')
  })

const walletOf = (userId: number) => talentWallets.find(({ user_id }) => user_id === userId)

const userRecord = ({ user_id, password, ...talent }: Talent, { mobile, record }: Person): TalentUser => ({
  ...talent,
  id: user_id,
  user_name: record.user_nickname,
  user_mobile: mobile,
  user_img: record.image || null,
  user_balance: toYuan(walletOf(user_id)?.cents ?? 0),
})

/** Each code serves one payment, at the shop that has scanned it. */
const codes = table('talentCodes', (): { text: string; user_id: number; shop?: number }[] => [])

const takesTalents = (shop?: Shop) => Number(shop?.merchant_personnel) === 2

/** What 林小满 had spent before the server started: how long ago, where and how much. */
const spentBefore = [
  [5, 14, 9.5],
  [52, 11, 68],
  [130, 17, 35.8],
  [310, 18, 126.4],
  [640, 11, 142],
  [790, 25, 58],
  [1400, 21, 11],
] as const

const spentBy = (userId: number) =>
  [
    ...payments
      .filter(({ personId, fields }) => personId === userId && Number(fields.type) === PayType.talentWallet)
      .filter(({ paidAt, refundedAt }) => paidAt && !refundedAt)
      .map((one) => ({ time: one.paidAt, shop: one.shopId, cents: one.cents })),
    ...(userId === 101 ? spentBefore : []).map(([hours, shop, yuan]) => ({
      time: hoursAgo(hours),
      shop,
      cents: toCents(yuan),
    })),
  ].toSorted((one, other) => other.time - one.time)

const aDay = 24 * 3600

const recordOf = ({ user_id, classify_id, ...record }: (typeof applications)[number]): TalentApplication => ({
  ...record,
  classify: { id: classify_id, title: categoryById(classify_id)?.title },
})
const appliedBy = (userId: number) => applications.filter(({ user_id }) => user_id === userId)

/** The bureau's answer to the stage at which an application stands; the last two only go on. */
export function decideTalentApplication({ id, status, text }: Fields) {
  const found = applications.find((one) => one.id === Number(id))
  const at = stages.findIndex((stage) => found?.[stage] === underReview)
  if (!found || at < 0) return refuse('这份申请不在审核中')
  const yes = Number(status) === passed || at > 1
  found[stages[at]!] = yes ? passed : refused
  const next = stages[at + 1]
  if (yes && next) found[next] = underReview
  // The handling is looked over while it goes on.
  if (yes && next === 'handle_status') found.last_handle_status = underReview
  const words = String(text ?? '') || (yes ? '同意。' : '材料不清楚，请重新拍照。')
  found.log?.push({ type: at + 1, text: words, create_time: formatTime(nowInSeconds()) })
  notifyAboutDecision(found.user_id, '人才服务申请', yes, '/pages/userModule/talent/mine/apply')
  return ok(null, yes ? '已通过' : '已拒绝')
}

type Registered = Registration & { id: number; user_id: number; status: number }
const registrations = table('talentRegistrations', (): Registered[] => [
  {
    id: 1,
    user_id: 108,
    status: refused,
    name: '何静',
    job_type: '自主培养',
    now_job: '桑溪中心小学 语文老师',
    job_time: '六年',
    bithday: '1990-04-12',
    sex: '女',
    political_outlook: '群众',
    identity: '事业人员',
    join_year: '2018',
    join_time: '八年',
    education: '大学学士',
    graduation: '西南大学汉语言文学专业',
    idcard: '',
    mobile: '13800000008',
  },
])

const registrationFields = [
  'name',
  'job_type',
  'now_job',
  'job_time',
  'bithday',
  'sex',
  'political_outlook',
  'identity',
  'join_year',
  'join_time',
  'education',
  'graduation',
  'idcard',
  'mobile',
] as const satisfies (keyof Registration)[]

/** The bureau's answer to somebody who wants an account; who is approved has one from then on. */
export function decideRegistration({ id, status }: Fields) {
  const found = registrations.find((one) => one.id === Number(id))
  if (found?.status !== underReview) return refuse('这份申请不在审核中')
  found.status = Number(status) === passed ? passed : refused
  if (found.status === passed) {
    const { user_id, mobile, now_job } = found
    talents.push({
      user_id,
      user_account: mobile,
      password: 'rencai123',
      user_level: 'D类人才',
      now_job,
      user_address: '',
    })
    talentWallets.push({ user_id, cents: 20_000 })
    console.info(`${found.name} has an account at the talent portal: ${mobile}, rencai123`)
  }
  notifyAboutDecision(found.user_id, '人才账号申请', found.status === passed, '/pages/userModule/talent/signIn/signIn')
  return ok(null, found.status === passed ? '已通过' : '已拒绝')
}

/** Who has shown by a code that the account is his may set its password once. */
const proved = table('talentProofs', (): string[] => [])
const byAccount = (account: unknown) => talents.find(({ user_account }) => user_account === String(account).trim())

/** The portal of the town's talent bureau. */
export const talentArea: Area = {
  byPath: {
    [formPath]: () =>
      new Response('需求书\n\n姓名：\n电话：\n遇到的问题：\n试过的办法：\n', {
        headers: { 'content-type': 'text/plain; charset=utf-8' },
      }),
  },
  talent: {
    login({ user_account, password }) {
      const talent = byAccount(user_account)
      if (talent?.password !== String(password)) return refuse('账号或密码不对')
      return ok({ token: createPortalSession(talent.user_id) }, '登录成功')
    },
    verMobile({ mobile, code, account }) {
      const talent = byAccount(account)
      if (!talent || findPersonById(talent.user_id)?.mobile !== String(mobile)) return refuse('账号和手机号对不上')
      if (!redeemSmsCode(mobile, code)) return refuse('验证码不对')
      proved.push(talent.user_account)
      return ok()
    },
    editPass({ account, pass }) {
      const talent = byAccount(account)
      const at = proved.indexOf(talent?.user_account ?? '')
      if (!talent || at < 0) return refuse('请先验证手机号')
      if (String(pass).length < 6) return refuse('密码至少6位')
      proved.splice(at, 1)
      talent.password = String(pass)
      return ok(null, '修改成功')
    },
    getUser: byTalent((_fields, me, talent) =>
      ok({ user: userRecord(talent, me), apply: appliedBy(me.id).map(recordOf) }),
    ),
    user: byTalent((_fields, { id: user_id }) => {
      const text = `lumaro-talent:${randomUUID()}`
      codes.push({ text, user_id })
      return ok({ url: text })
    }),
    qr2user: requireMerchant(({ url }, shop) => {
      const code = codes.find(({ text }) => text === url)
      const person = code && findPersonById(code.user_id)
      if (!person) return refuse('付款码已失效，请对方刷新')
      code.shop = shop.id
      const { user_nickname: user_name = '', image: user_img = '' } = person.record
      return ok({ id: person.id, user_name, user_img })
    }),
    merchant_scan: requireMerchant(({ user_id, total_fee }, shop) => {
      const at = codes.findLastIndex((code) => code.user_id === Number(user_id) && code.shop === shop.id)
      const talent = at >= 0 && takesTalents(shop) && findPersonById(user_id)
      if (!talent) return refuse('付款码已失效，请重新扫码')
      const reply = payShopFromWallet(talent, shop.id, total_fee)
      if (reply.code === 1) codes.splice(at, 1)
      return { ...reply, msg: reply.code === 1 ? '收款成功' : reply.msg }
    }),
    PersonnelDoPay: byTalent(({ merchant_id, total_fee }, me) =>
      takesTalents(findShopById(merchant_id))
        ? payShopFromWallet(me, merchant_id, total_fee)
        : refuse('这家店没有开通人才消费'),
    ),
    getPersonnelOrder: byTalent(({ start_time, end_time, merchant_id }, me) =>
      ok(
        spentBy(me.id)
          // The month ends with the beginning of its last day, which counts, too.
          .filter(({ time }) => time >= Number(start_time) && time < Number(end_time) + aDay)
          .filter(({ shop }) => !merchant_id || shop === Number(merchant_id))
          .map(({ time, shop, cents }) => ({
            create_time: formatTime(time),
            merchant_name: findShopById(shop)?.merchant_name,
            total_fee: toYuan(cents),
          })),
      ),
    ),
    getMerchantList({ personnel_tag, keyword, page }) {
      const found = shops.filter(
        (shop) =>
          takesTalents(shop) &&
          (!personnel_tag || shop.personnel_tag === personnel_tag) &&
          String(shop.shop_name).includes(String(keyword ?? '').trim()),
      )
      return ok(paginate(found, page, 15).map(toShopRecord))
    },
    getClassifyList: () => ok({ classify: categories }),
    getClassifyDetail({ id, token }: Fields, { me }) {
      const classify = categoryById(id || policyCategory)
      if (!classify) return refuse('没有找到这项服务')
      const own = me && isPortalToken(token) ? appliedBy(me.id) : []
      const user = own.filter(({ classify_id }) => classify_id === classify.id).map(recordOf)
      return ok({ classify, upper: classify.upper, user })
    },
    Apply: byTalent((fields, me, _talent, request) => {
      const { id, apply_id, apply_name, apply_mobile, apply_address, all_img, remarks } = fields
      const old = appliedBy(me.id).find((one) => one.id === Number(apply_id))
      if (apply_id && (!old || ![old.status, old.last_status].includes(refused))) return refuse('这份申请不能修改')
      if (!categoryById(id)) return refuse('没有找到这项服务')
      const pictures = [all_img].flat().map((picture) => toPicturePath(picture, 'talent'))
      if (!pictures.every(Boolean)) return refuse('请选择申请的资质图片')
      const sent = {
        apply_name,
        apply_mobile,
        apply_address,
        remarks,
        update_time: formatTime(nowInSeconds()),
        all_img: pictures.join(','),
        status: underReview,
        last_status: 0,
        handle_status: 0,
        last_handle_status: 0,
      }
      const application = old ?? {
        id: nextId(applications),
        user_id: me.id,
        classify_id: Number(id),
        comment: unrated,
        log: [],
      }
      Object.assign(application, sent)
      if (!old) applications.push(application)
      logApprovalLinks(request, `${apply_name} applies`, `talentApplication?id=${application.id}`, passed, refused)
      return ok(null, '申请成功')
    }),
    ApplyComment: byTalent(({ id, comment }, me) => {
      const found = appliedBy(me.id).find((one) => one.id === Number(id))
      if (Number(found?.last_handle_status) !== passed) return refuse('办结以后才能评价')
      if (Number(found!.comment) !== unrated) return refuse('已经评价过了')
      found!.comment = Number(comment)
      return ok(null, '评价成功')
    }),
    Feedback: requireLogin(({ content }) => (String(content ?? '').trim() ? ok() : refuse('请先写下要反馈的内容'))),
    getUserApply: requireLogin((_fields, { me }) => ok(registrations.find(({ user_id }) => user_id === me.id) ?? null)),
    PersonnelUserApply: requireLogin((fields, { me, request }) => {
      const old = registrations.find(({ user_id }) => user_id === me.id)
      if (talentOf(me.id)) return refuse('您已经有人才账号了')
      if (old?.status === underReview) return refuse('申请正在审核中')
      if (!fields.name || !fields.mobile) return refuse('请填写姓名和手机号')
      const sent = { ...pickTexts(fields, registrationFields), user_id: me.id, status: underReview }
      const id = old?.id ?? nextId(registrations)
      if (old) Object.assign(old, sent)
      else registrations.push({ ...sent, id })
      logApprovalLinks(
        request,
        `${sent.name} wants an account as a talent`,
        `talentRegistration?id=${id}`,
        passed,
        refused,
      )
      return ok(null, '提交成功，请等待审核')
    }),
  },
}
