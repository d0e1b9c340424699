/*
 * Serves the talent portal: sign-in, staged service applications, wallet payments, and
 * registrations that lead to an account. Portal pages go through `requireTalentPortalLogin`, which
 * passes on the user's account, while the shop's side of a payment goes through `requireMerchant`.
 * Handlers and the two exported decision functions change the same stored records in place, so a
 * decision only works once a submission has put its record under review. Paying by code takes
 * `user`, `qr2user` and `merchant_scan` in that order, and changing a password takes `verMobile`
 * before `editPass`.
 */
import { randomUUID } from 'node:crypto'
import { unrated } from '../../../src/areas/jobs/talent/applicationStages.ts'
import type { Registration, TalentApplication, TalentUser } from '../../../src/areas/jobs/talent/records.ts'
import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { PayType } from '../../../src/records/payType.ts'
import { logApprovalLinks } from '../../approvalLinks.ts'
import {
  ok,
  paginate,
  refuse,
  requireLogin,
  pickTrimmedStrings,
  type Area,
  type Fields,
  type Reply,
} from '../../area.ts'
import { notifyApplicantOfDecision } from '../../data/notices.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { findShopById, toPublicShopRecord, shops, type Shop } from '../../data/shops.ts'
import {
  talentApplications,
  downloadableFormPath,
  findTalentServiceById,
  findTalentAccountByUserId,
  policyGroupId,
  stageFields,
  talentAccounts,
  talentServices,
  type TalentAccount,
} from '../../data/talents.ts'
import { storePictureIfNew } from '../../files.ts'
import { payments, payShopFromTalentWallet, talentWallets } from '../../pay.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { createTalentPortalSession, isTalentPortalToken } from '../../sessions.ts'
import { redeemSmsCode } from '../../sms.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../../tables.ts'

/** Status codes of account registrations, and of each stage of a service application. */
const underReview = 1
const passed = 2
const rejected = 3

/** Wraps an API handler that users may only call after logging in to the talent portal. */
const requireTalentPortalLogin = <Data, Msg = string, Params = Fields>(
  handler: (params: Params, me: Person, account: TalentAccount, request: Request) => Reply<Data, Msg>,
) =>
  requireLogin((params: Params, { me, request }) => {
    // An ordinary login isn't enough: the token must be a portal token and the person must have an
    // account. If either is missing, `account` is falsy and the handler never runs.
    const account = isTalentPortalToken((params as Fields).token) && findTalentAccountByUserId(me.id)
    return account ? handler(params, me, account, request) : refuse('请先登录人才服务平台')
  })

/** Converts a stored portal account to the record that the API returns, with the user's name, picture and balance. */
function toTalentUser({ user_id, password, ...account }: TalentAccount, { mobile, record }: Person): TalentUser {
  const wallet = talentWallets.find((other) => other.user_id === user_id)
  // The destructuring in the parameters has taken `password` out of `account`, so this spread
  // can't send it to the app. Keep it that way when fields are added.
  return {
    ...account,
    id: user_id,
    user_name: record.user_nickname,
    user_mobile: mobile,
    user_img: record.image || null,
    user_balance: toYuan(wallet?.cents ?? 0),
  }
}

/** A code that a user shows in a shop to pay from the talent wallet. */
interface PaymentCode {
  text: string
  user_id: number
  /** ID of the shop that has scanned the code. Only this shop can use the code, and only for one payment. */
  shopId?: number
}
/**
 * `user` adds an entry, `qr2user` sets its `shopId`, and `merchant_scan` removes it after a
 * successful payment.
 */
const paymentCodes = table('talentCodes', (): PaymentCode[] => [])

/** Whether a shop accepts payments from the talent wallet. These shops have `merchant_personnel` 2. */
const acceptsTalentWallet = (shop?: Shop) => Number(shop?.merchant_personnel) === 2

const sampleUserId = 101
/** Payments that the sample user has already made from the talent wallet. */
const samplePayments: [ageInHours: number, shopId: number, yuan: number][] = [
  [5, 14, 9.5],
  [52, 11, 68],
  [130, 17, 35.8],
  [310, 18, 126.4],
  [640, 11, 142],
  [790, 25, 58],
  [1400, 21, 11],
]

/** Returns all payments that a user has made from the talent wallet, newest first. */
function getTalentWalletPayments(userId: number) {
  const completedPayments = payments.filter(({ personId, fields, paidAt, refundedAt }) => {
    const isFromTalentWallet = Number(fields.type) === PayType.talentWallet
    return personId === userId && isFromTalentWallet && paidAt && !refundedAt
  })
  // Copies the three needed fields into a new array. The sample payments pushed below therefore
  // never end up in the shared `payments` table.
  const walletPayments = completedPayments.map(({ paidAt, shopId, cents }) => ({ paidAt, shopId, cents }))
  if (userId === sampleUserId) {
    for (const [ageInHours, shopId, yuan] of samplePayments) {
      // The age counts back from the current time, so the sample payments keep the same distance
      // from today. Amounts are converted because real payments are stored in cents.
      walletPayments.push({ paidAt: hoursAgo(ageInHours), shopId, cents: toCents(yuan) })
    }
  }
  // Sorting has to come last, since the sample payments were appended without regard to their
  // time.
  return walletPayments.toSorted((a, b) => b.paidAt - a.paidAt)
}

const secondsPerDay = 24 * 3600

type StoredApplication = (typeof talentApplications)[number]

/** Converts a stored service application to the record that the API returns, which contains the service's name. */
const toTalentApplication = ({ user_id, classify_id, ...application }: StoredApplication): TalentApplication => ({
  ...application,
  classify: { id: classify_id, title: findTalentServiceById(classify_id)?.title },
})
const getServiceApplicationsOfUser = (userId: number) => talentApplications.filter(({ user_id }) => user_id === userId)

/**
 * Simulates the talent bureau's decision about the current stage of a service application. Only the first two stages
 * can be rejected.
 */
export function decideTalentApplication({ id, status, text }: Fields) {
  const application = talentApplications.find((other) => other.id === Number(id))
  // The current stage is the first one under review, so the order of `stageFields` matters. When
  // the last two stages are both under review, the earlier one is decided first. An unknown ID
  // gives -1 here and is refused below.
  const stageIndex = stageFields.findIndex((field) => application?.[field] === underReview)
  if (!application || stageIndex < 0) return refuse('这份申请不在审核中')

  const canBeRejected = stageIndex < 2
  // In the first two stages any status other than 2 counts as a rejection. From the third stage
  // on, the given status is ignored and the stage passes.
  const hasPassed = canBeRejected ? Number(status) === passed : true
  application[stageFields[stageIndex]!] = hasPassed ? passed : rejected

  const nextField = stageFields[stageIndex + 1]
  // Approving the first stage sets it to 2 and the second to 1. After a rejection nothing is under
  // review, so further decisions are refused until the user submits again through `Apply`. After
  // the last stage there is no next field.
  if (hasPassed && nextField) application[nextField] = underReview
  // The last two stages, processing and completion, begin at the same time.
  if (hasPassed && nextField === 'handle_status') application.last_handle_status = underReview

  const defaultComment = hasPassed ? '同意。' : '材料不清楚，请重新拍照。'
  // `type` counts stages from 1, so a decision about the stage at index 0 is logged as type 1.
  application.log?.push({
    type: stageIndex + 1,
    text: String(text ?? '') || defaultComment,
    create_time: formatTime(nowInSeconds()),
  })
  notifyApplicantOfDecision(application.user_id, '人才服务申请', hasPassed, '/pages/userModule/talent/mine/apply')
  return ok(null, hasPassed ? '已通过' : '已拒绝')
}

interface StoredRegistration extends Registration {
  id: number
  user_id: number
  status: number
}
/**
 * Holds at most one entry per user, because `PersonnelUserApply` overwrites an existing
 * registration. The sample entry is already rejected, so it can't be decided until it is submitted
 * again.
 */
export const registrations = table('talentRegistrations', (): StoredRegistration[] => [
  {
    id: 1,
    user_id: 108,
    status: rejected,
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

/**
 * The fields taken from a registration request. `satisfies` turns a name that `Registration` lacks
 * into a compile error, while `as const` keeps the literal names for the type checker.
 */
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

/** Creates a talent portal account with 200 yuan in its wallet, and logs the account's name and password. */
function createTalentAccount({ user_id, name, mobile, now_job }: StoredRegistration) {
  const password = 'rencai123'
  talentAccounts.push({
    user_id,
    user_account: mobile,
    password,
    user_level: 'D类人才',
    now_job,
    user_address: '',
  })
  // The wallet and the account are linked only by `user_id`, which `toTalentUser` uses to look up
  // the balance.
  talentWallets.push({ user_id, cents: 20_000 })
  console.info(`Created a talent portal account for ${name}. Account: ${mobile}, password: ${password}`)
}

/** Simulates the talent bureau's decision about a registration. If the bureau approves it, creates the account. */
export function decideTalentRegistration({ id, status }: Fields) {
  const registration = registrations.find((other) => other.id === Number(id))
  // Also refuses an unknown ID, whose status is undefined. Because a decided registration is
  // refused, opening an approval link twice can't create a second account and wallet.
  if (registration?.status !== underReview) return refuse('这份申请不在审核中')
  const isApproved = Number(status) === passed
  registration.status = isApproved ? passed : rejected
  if (isApproved) createTalentAccount(registration)
  notifyApplicantOfDecision(registration.user_id, '人才账号申请', isApproved, '/pages/userModule/talent/signIn/signIn')
  return ok(null, isApproved ? '已通过' : '已拒绝')
}

/** Names of accounts whose owner has verified the phone number. Each entry allows one password change. */
const verifiedAccounts = table('talentProofs', (): string[] => [])
const findTalentAccountByName = (accountName: unknown) =>
  talentAccounts.find(({ user_account }) => user_account === String(accountName).trim())

/** API methods of the talent portal, which the city's talent bureau runs. */
export const talentArea: Area = {
  byPath: {
    [downloadableFormPath]: () =>
      new Response('需求书\n\n姓名：\n电话：\n遇到的问题：\n试过的办法：\n', {
        headers: { 'content-type': 'text/plain; charset=utf-8' },
      }),
  },
  talent: {
    login({ user_account, password }) {
      const talentAccount = findTalentAccountByName(user_account)
      // An unknown account name gives undefined, which never equals a string, so it gets the same
      // message as a wrong password.
      if (talentAccount?.password !== String(password)) return refuse('账号或密码不对')
      return ok({ token: createTalentPortalSession(talentAccount.user_id) }, '登录成功')
    },
    verMobile({ mobile, code, account }) {
      const talentAccount = findTalentAccountByName(account)
      const owner = talentAccount && findPersonById(talentAccount.user_id)
      // This check comes before the SMS code is redeemed, so a mismatched number doesn't use up
      // the code.
      if (!talentAccount || owner?.mobile !== String(mobile)) return refuse('账号和手机号对不上')
      if (!redeemSmsCode(mobile, code)) return refuse('验证码不对')
      // Stores the name as the account has it, not as the user typed it, because `editPass`
      // searches for the stored name.
      verifiedAccounts.push(talentAccount.user_account)
      return ok()
    },
    editPass({ account, pass }) {
      const talentAccount = findTalentAccountByName(account)
      const verificationIndex = verifiedAccounts.indexOf(talentAccount?.user_account ?? '')
      if (!talentAccount || verificationIndex < 0) return refuse('请先验证手机号')
      // Checked before the verification is removed, so a user whose new password is too short can
      // try again without another SMS code.
      if (String(pass).length < 6) return refuse('密码至少6位')
      verifiedAccounts.splice(verificationIndex, 1)
      talentAccount.password = String(pass)
      return ok(null, '修改成功')
    },
    getUser: requireTalentPortalLogin((_fields, me, account) =>
      ok({ user: toTalentUser(account, me), apply: getServiceApplicationsOfUser(me.id).map(toTalentApplication) }),
    ),
    user: requireTalentPortalLogin((_fields, { id: user_id }) => {
      const text = `lumaro-talent:${randomUUID()}`
      paymentCodes.push({ text, user_id })
      return ok({ url: text })
    }),
    qr2user: requireMerchant(({ url }, shop) => {
      const paymentCode = paymentCodes.find(({ text }) => text === url)
      const person = paymentCode && findPersonById(paymentCode.user_id)
      if (!person) return refuse('付款码已失效，请对方刷新')
      // Binds the code to the shop that scanned it last. If a second shop scans the same code, the
      // first one can no longer collect with it.
      paymentCode.shopId = shop.id
      const { user_nickname: user_name = '', image: user_img = '' } = person.record
      return ok({ id: person.id, user_name, user_img })
    }),
    merchant_scan: requireMerchant(({ user_id, total_fee }, shop) => {
      // A user can have several codes, since each call of `user` adds one. Searching from the end
      // picks the newest one that this shop has scanned.
      const codeIndex = paymentCodes.findLastIndex(
        (paymentCode) => paymentCode.user_id === Number(user_id) && paymentCode.shopId === shop.id,
      )
      const canCollect = codeIndex >= 0 && acceptsTalentWallet(shop)
      const buyer = canCollect && findPersonById(user_id)
      if (!buyer) return refuse('付款码已失效，请重新扫码')
      const reply = payShopFromTalentWallet(buyer, shop.id, total_fee)
      // A failed payment returns here with the code still in the table, so the shop can try again
      // without a new scan.
      if (reply.code !== 1) return reply
      paymentCodes.splice(codeIndex, 1)
      return { ...reply, msg: '收款成功' }
    }),
    PersonnelDoPay: requireTalentPortalLogin(({ merchant_id, total_fee }, me) =>
      acceptsTalentWallet(findShopById(merchant_id))
        ? payShopFromTalentWallet(me, merchant_id, total_fee)
        : refuse('这家店没有开通人才消费'),
    ),
    getPersonnelOrder: requireTalentPortalLogin(({ start_time, end_time, merchant_id }, me) => {
      // `end_time` is the start of the month's last day. Add a day to include the payments of that day.
      const endOfMonth = Number(end_time) + secondsPerDay
      const matchingPayments = getTalentWalletPayments(me.id).filter(
        ({ paidAt, shopId }) =>
          paidAt >= Number(start_time) && paidAt < endOfMonth && (!merchant_id || shopId === Number(merchant_id)),
      )
      const bills = matchingPayments.map(({ paidAt, shopId, cents }) => ({
        create_time: formatTime(paidAt),
        merchant_name: findShopById(shopId)?.merchant_name,
        total_fee: toYuan(cents),
      }))
      return ok(bills)
    }),
    getMerchantList({ personnel_tag, keyword, page }) {
      const matchingShops = shops.filter(
        (shop) =>
          acceptsTalentWallet(shop) &&
          (!personnel_tag || shop.personnel_tag === personnel_tag) &&
          String(shop.shop_name).includes(String(keyword ?? '').trim()),
      )
      // Paginates before converting, so only the shops of the requested page, at most 15, are
      // turned into public records.
      return ok(paginate(matchingShops, page, 15).map(toPublicShopRecord))
    },
    getClassifyList: () => ok({ classify: talentServices }),
    getClassifyDetail({ id, token }: Fields, { me }) {
      const service = findTalentServiceById(id || policyGroupId)
      if (!service) return refuse('没有找到这项服务')
      // The page also works without a login. Visitors without a portal session see the service
      // with an empty list of applications.
      const ownApplications = me && isTalentPortalToken(token) ? getServiceApplicationsOfUser(me.id) : []
      const serviceApplications = ownApplications.filter(({ classify_id }) => classify_id === service.id)
      return ok({ classify: service, upper: service.upper, user: serviceApplications.map(toTalentApplication) })
    },
    Apply: requireTalentPortalLogin((fields, me, _account, request) => {
      const { id, apply_id, apply_name, apply_mobile, apply_address, all_img, remarks } = fields
      // Searches only the user's own applications, so the ID of someone else's application finds
      // nothing and is refused below.
      const existingApplication = getServiceApplicationsOfUser(me.id).find((other) => other.id === Number(apply_id))
      const isRejected = existingApplication?.status === rejected || existingApplication?.last_status === rejected
      if (apply_id && !isRejected) return refuse('这份申请不能修改')
      if (!findTalentServiceById(id)) return refuse('没有找到这项服务')
      // Accepts one picture or a list: 'a' becomes ['a'], and ['a', 'b'] stays as it is.
      const pictures = [all_img].flat().map((picture) => storePictureIfNew(picture, 'talent'))
      if (!pictures.every(Boolean)) return refuse('请选择申请的资质图片')
      // A new submission starts again from the first stage. An application with the statuses 2, 3,
      // 0, 0 goes back to 1, 0, 0, 0.
      const submittedFields = {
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
      // A resubmitted application keeps its ID, service, rating and log, so earlier decisions stay
      // in its history.
      const application = existingApplication ?? {
        id: nextId(),
        user_id: me.id,
        classify_id: Number(id),
        comment: unrated,
        log: [],
      }
      Object.assign(application, submittedFields)
      if (!existingApplication) talentApplications.push(application)
      logApprovalLinks(
        request,
        `${apply_name} applies for a service`,
        `talentApplication?id=${application.id}`,
        passed,
        rejected,
      )
      return ok(null, '申请成功')
    }),
    ApplyComment: requireTalentPortalLogin(({ id, comment: rating }, me) => {
      const application = getServiceApplicationsOfUser(me.id).find((other) => other.id === Number(id))
      if (!application || Number(application.last_handle_status) !== passed) return refuse('办结以后才能评价')
      // `Apply` creates applications with `unrated`, so any other value means that a rating
      // exists. Each application can be rated once.
      if (Number(application.comment) !== unrated) return refuse('已经评价过了')
      application.comment = Number(rating)
      return ok(null, '评价成功')
    }),
    Feedback: requireLogin(({ content }) => (String(content ?? '').trim() ? ok() : refuse('请先写下要反馈的内容'))),
    getUserApply: requireLogin((_fields, { me }) => ok(registrations.find(({ user_id }) => user_id === me.id) ?? null)),
    PersonnelUserApply: requireLogin((fields, { me, request }) => {
      const existingRegistration = registrations.find(({ user_id }) => user_id === me.id)
      if (findTalentAccountByUserId(me.id)) return refuse('您已经有人才账号了')
      if (existingRegistration?.status === underReview) return refuse('申请正在审核中')
      if (!fields.name || !fields.mobile) return refuse('请填写姓名和手机号')
      // `user_id` and `status` come after the spread, so they take precedence over anything picked
      // from the request.
      const registration = { ...pickTrimmedStrings(fields, registrationFields), user_id: me.id, status: underReview }
      const id = existingRegistration?.id ?? nextId()
      // Overwrites a rejected registration under its old ID instead of adding another, because
      // `getUserApply` returns the first entry it finds for the user.
      if (existingRegistration) Object.assign(existingRegistration, registration)
      else registrations.push({ ...registration, id })
      logApprovalLinks(
        request,
        `${registration.name} wants an account for the talent portal`,
        `talentRegistration?id=${id}`,
        passed,
        rejected,
      )
      return ok(null, '提交成功，请等待审核')
    }),
  },
}
