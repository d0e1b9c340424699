/*
 * Handles the appeals that whistle accounts submit, a directory of institutions, and daily
 * check-ins. Whistle accounts are separate from the app's users: appeal requests name an account
 * in appeal_manager_id, while check-ins use the normal login. No timer moves an appeal forward.
 * Its status is brought up to date by updateAppealProgress when the list or the details are read,
 * based on the time since it was created.
 */
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { communities } from '../../data/communities.ts'
import {
  appealTopics,
  appeals,
  departments,
  institutionCategories,
  institutions,
  whistleAccounts,
  type Appeal,
} from '../../data/whistle.ts'
import { redeemSmsCode } from '../../sms.ts'
import { nextId, nowInSeconds, table } from '../../tables.ts'

type WhistleAccount = (typeof whistleAccounts)[number]

/** Wraps a request handler that requires a whistle account. Party branches use these accounts to submit appeals. */
const requireWhistleAccount =
  <HandlerReply>(handler: (fields: Fields, account: WhistleAccount) => HandlerReply) =>
  (fields: Fields) => {
    const account = whistleAccounts.find(({ id }) => id === Number(fields.appeal_manager_id))
    return account ? handler(fields, account) : refuse('请先登录吹哨账号')
  }

/**
 * Returns undefined for another account's appeal, so callers treat it just like an ID that doesn't
 * exist.
 */
const findAppealOfAccount = (account: WhistleAccount, appealId: unknown) =>
  appeals.find((appeal) => appeal.account === account.id && appeal.id === Number(appealId))

/**
 * Clients send these numbers as `type` to myAppeal, so changing them changes what its filter
 * returns.
 */
const appealStatus = { waiting: 0, inProgress: 1, closed: 2 }
const secondsUntilAccepted = 8
const secondsUntilClosed = 30
/** Highest ID of the sample appeals. Appeals with higher IDs were submitted in the app. */
const lastSampleAppealId = 900

/** Simulates the departments: accepts new appeals after a few seconds, and later closes appeals sent from the app. */
function updateAppealProgress(appeal: Appeal) {
  // Both delays count from the creation time. The two steps below run in order, and the second
  // sees the status set by the first. An appeal first read after 40 seconds therefore passes
  // through both in one call and gets two entries, timed 8 and 30 seconds after its creation, not
  // at the time of reading. The status checks keep later calls from adding the entries again.
  const ageInSeconds = nowInSeconds() - appeal.create_time
  if (appeal.status === appealStatus.waiting && ageInSeconds >= secondsUntilAccepted) {
    appeal.status = appealStatus.inProgress
    appeal.detail.push({
      content: '联席办已受理',
      time: formatTime(appeal.create_time + secondsUntilAccepted),
      department_id: 0,
    })
  }

  // Sample appeals can be accepted but are not closed here, so those in progress stay that way.
  const isFromApp = appeal.id > lastSampleAppealId
  if (appeal.status === appealStatus.inProgress && isFromApp && ageInSeconds >= secondsUntilClosed) {
    const closingTime = appeal.create_time + secondsUntilClosed
    appeal.status = appealStatus.closed
    appeal.end_time = closingTime
    appeal.detail.push({
      content: '已到现场处理好。',
      time: formatTime(closingTime),
      department_id: 33,
      type: 3,
      department_name: '桑溪镇人民政府',
    })
  }
  // This is the same object, changed in place, which lets callers use the function directly in
  // map.
  return appeal
}

const communityPlaceType = 2
/** Returns the places of a type where users can check in: residential communities or departments. */
const getCheckInPlaces = (placeType: unknown): { id: number; name: string }[] =>
  Number(placeType) === communityPlaceType ? communities : departments
/** Check-ins in the form "user ID, place type, place ID, date". Users can check in at each place once a day. */
const checkIns = table('departmentVisits', (): string[] => [])

/** Residential communities' appeals to government departments, the party's public services, and check-ins. */
export const whistleArea: Area = {
  SmallAreaAppeal: {
    appealLogin({ user_name, password }) {
      const account = whistleAccounts.find((whistleAccount) => whistleAccount.user_name === String(user_name).trim())
      // An unknown user name leaves `account` undefined, which never equals a string. Both
      // mistakes thus get the same reply, and `account` is certain to exist below.
      if (account?.password !== String(password)) return refuse('账号或密码不对')
      return ok({ id: account.id, user_name: account.user_name, mobile: account.mobile })
    },
    changeMobile: requireWhistleAccount(({ mobile, code }, account) => {
      if (!redeemSmsCode(mobile, code)) return refuse('验证码不正确')
      account.mobile = String(mobile)
      return ok(null, '修改成功')
    }),
    changePassword: requireWhistleAccount(({ old_password, new_password, new_passwordb }, account) => {
      if (account.password !== String(old_password)) return refuse('原密码不对')
      // An empty new password is refused with the same message as two that differ.
      if (!new_password || new_password !== new_passwordb) return refuse('两次密码不一致')
      account.password = String(new_password)
      return ok(null, '修改成功')
    }),
    forgetPassword({ mobile, code, new_password }) {
      const account = whistleAccounts.find((whistleAccount) => whistleAccount.mobile === String(mobile))
      if (!account) return refuse('这个手机号没有绑定吹哨账号')
      if (!new_password) return refuse('请设置新密码')
      // The code is redeemed last, so a request with an unknown number or without a new password
      // is refused before redeemSmsCode is called.
      if (!redeemSmsCode(mobile, code)) return refuse('验证码不正确')
      account.password = String(new_password)
      return ok(null, '重置成功')
    },

    appealType: () => ok(appealTopics),
    addAppeal: requireWhistleAccount((fields, account) => {
      const { appeal_title, appeal_content, appeal_type } = fields
      // The topic is only validated here; the stored appeal does not include it.
      const hasTopic = appealTopics.some(({ id }) => id === Number(appeal_type))
      if (!appeal_title || !appeal_content || !hasTopic) return refuse('诉求内容不完整')
      appeals.push({
        id: nextId(),
        account: account.id,
        create_time: nowInSeconds(),
        status: appealStatus.waiting,
        evaluate: '',
        appeal_title: String(appeal_title),
        appeal_content: String(appeal_content),
        detail: [],
      })
      return ok(null, '提交成功')
    }),
    myAppeal: requireWhistleAccount(({ type, page }, account) => {
      // The progress has to be updated before filtering. Otherwise an appeal that is due to close
      // would still be listed under its old status.
      const accountAppeals = appeals.filter((appeal) => appeal.account === account.id).map(updateAppealProgress)
      // Type 0 means all appeals. Any other type is a status.
      const matchingAppeals = accountAppeals.filter(({ status }) => !Number(type) || status === Number(type))
      const newestFirst = matchingAppeals.toSorted((first, second) => second.create_time - first.create_time)
      // Rows leave out the progress entries, which appealDetail returns, and the account ID.
      return ok(paginate(newestFirst, page).map(({ detail: _detail, account: _account, ...row }) => row))
    }),
    appealDetail: requireWhistleAccount(({ appeal_id }, account) => {
      const appeal = findAppealOfAccount(account, appeal_id)
      return appeal ? ok(updateAppealProgress(appeal)) : refuse('没有找到这条诉求')
    }),
    evalue: requireWhistleAccount(({ appeal_id, evalue, evaluate_content }, account) => {
      const appeal = findAppealOfAccount(account, appeal_id)
      // An appeal that isn't found has no status, so it is refused here too. The stored status
      // decides, and it becomes closed when myAppeal or appealDetail reads the appeal.
      if (appeal?.status !== appealStatus.closed) return refuse('办结后才能评价')
      // New appeals start with a blank evaluation, so any text here means that one was already
      // given.
      if (appeal.evaluate) return refuse('已经评价过了')
      if (!evaluate_content) return refuse('请输入评价内容')
      appeal.evaluate = String(evalue)
      return ok(null, '评价成功')
    }),
  },
  owner: {
    getClassifyList: () => ok(institutionCategories),
    getPartyInfo({ page, keyword, id: categoryId }) {
      const matchingInstitutions = institutions.filter(
        (institution) =>
          institution.categoryId === Number(categoryId) && institution.title?.includes(String(keyword ?? '')),
      )
      // The count covers all matches, not just the page of 20 that is returned.
      return ok({ count: matchingInstitutions.length, partyInfo: paginate(matchingInstitutions, page, 20) })
    },
    getPartyInfoDetail({ id }) {
      const institution = institutions.find((row) => row.id === Number(id))
      return institution ? ok(institution) : refuse('没有找到这家机构')
    },
  },
  user: {
    departmentList: requireLogin(({ page, keywords, type }) => {
      const keyword = String(keywords ?? '').trim()
      const matchingPlaces = getCheckInPlaces(type).filter(({ name }) => name.includes(keyword))
      // `ye` is the number of pages at ten places each: 23 matches give 3.
      return ok({
        department: paginate(matchingPlaces, page).map(({ id, name }) => ({ id, name })),
        ye: Math.ceil(matchingPlaces.length / 10),
      })
    }),
    departmentSign: requireLogin(({ id, type }, { me }) => {
      if (!getCheckInPlaces(type).some((place) => place.id === Number(id))) return refuse('没有找到这个单位')
      // The date has no time of day, so a second check-in on the same day builds an identical
      // string and is refused. The place type belongs in it because a community and a department
      // can share an ID. User 101 at place 5 of type 2 gives "101 2 5" followed by the date.
      const checkIn = `${me.id} ${type} ${id} ${formatTime(nowInSeconds(), 'YYYY-MM-DD')}`
      if (checkIns.includes(checkIn)) return refuse('今天已经签到过了')
      checkIns.push(checkIn)
      return ok(null, '签到成功')
    }),
  },
}
