import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nextId, nowInSeconds, table } from '../../tables.ts'
import { redeemSmsCode } from '../../sms.ts'
import { communities } from '../../data/communities.ts'
import {
  appealKinds,
  appeals,
  departments,
  institutionClasses,
  institutions,
  whistleAccounts,
} from '../../data/whistle.ts'

type Account = (typeof whistleAccounts)[number]
type Appeal = (typeof appeals)[number]

const forAccount =
  <Answer>(handler: (fields: Fields, account: Account) => Answer) =>
  (fields: Fields) => {
    const account = whistleAccounts.find(({ id }) => id === Number(fields.appeal_manager_id))
    return account ? handler(fields, account) : refuse('请先登录吹哨账号')
  }
const appealOf = ({ id }: Account, wanted: unknown) =>
  appeals.find((one) => one.account === id && one.id === Number(wanted))

/** What is filed is taken up and settled while one looks on, in seconds. */
const takenUp = 8
const settled = 30
function follow(appeal: Appeal) {
  const age = nowInSeconds() - appeal.create_time
  const step = (content: string, after: number, more: object) =>
    appeal.detail.push({ content, time: formatTime(appeal.create_time + after), ...more })
  if (appeal.status === 0 && age >= takenUp) {
    appeal.status = 1
    step('联席办已受理', takenUp, { department_id: 0 })
  }
  if (appeal.status === 1 && appeal.id > firstFiled && age >= settled) {
    Object.assign(appeal, { status: 2, end_time: appeal.create_time + settled })
    step('已到现场处理好。', settled, { department_id: 33, type: 3, department_name: '桑溪镇人民政府' })
  }
  return appeal
}
const firstFiled = 900

/** Where people report in: communities, or departments. */
const placesOf = (type: unknown): { id: number; name: string }[] => (Number(type) === 2 ? communities : departments)
const visits = table('departmentVisits', (): string[] => [])

/** Communities call on the departments; the party's institutions; reporting in at a department. */
export const whistleArea: Area = {
  SmallAreaAppeal: {
    appealLogin({ user_name, password }) {
      const found = whistleAccounts.find((one) => one.user_name === String(user_name).trim())
      if (found?.password !== String(password)) return refuse('账号或密码不对')
      return ok({ id: found.id, user_name: found.user_name, mobile: found.mobile })
    },
    changeMobile: forAccount(({ mobile, code }, account) => {
      if (!redeemSmsCode(mobile, code)) return refuse('验证码不正确')
      account.mobile = String(mobile)
      return ok(null, '修改成功')
    }),
    changePassword: forAccount(({ old_password, new_password, new_passwordb }, account) => {
      if (account.password !== String(old_password)) return refuse('原密码不对')
      if (!new_password || new_password !== new_passwordb) return refuse('两次密码不一致')
      account.password = String(new_password)
      return ok(null, '修改成功')
    }),
    forgetPassword({ mobile, code, new_password }) {
      const account = whistleAccounts.find((one) => one.mobile === String(mobile))
      if (!account) return refuse('这个手机号没有绑定吹哨账号')
      if (!new_password) return refuse('请设置新密码')
      if (!redeemSmsCode(mobile, code)) return refuse('验证码不正确')
      account.password = String(new_password)
      return ok(null, '重置成功')
    },

    appealType: () => ok(appealKinds),
    addAppeal: forAccount((fields, { id: account }) => {
      const { appeal_title, appeal_content, appeal_type } = fields
      if (!appeal_title || !appeal_content || !appealKinds.some(({ id }) => id === Number(appeal_type))) {
        return refuse('诉求内容不完整')
      }
      appeals.push({
        id: Math.max(firstFiled + 1, nextId(appeals)),
        account,
        create_time: nowInSeconds(),
        status: 0,
        evaluate: '',
        appeal_title: String(appeal_title),
        appeal_content: String(appeal_content),
        detail: [],
      })
      return ok(null, '提交成功')
    }),
    myAppeal: forAccount(({ type, page }, { id }) => {
      const own = appeals.filter(({ account }) => account === id).map(follow)
      const shown = own.filter(({ status }) => !Number(type) || status === Number(type))
      return ok(
        paginate(
          shown.toSorted((one, other) => other.create_time - one.create_time),
          page,
        ).map(({ detail: _detail, account: _account, ...row }) => row),
      )
    }),
    appealDetail: forAccount(({ appeal_id }, account) => {
      const found = appealOf(account, appeal_id)
      return found ? ok(follow(found)) : refuse('没有找到这条诉求')
    }),
    evalue: forAccount(({ appeal_id, evalue, evaluate_content }, account) => {
      const found = appealOf(account, appeal_id)
      if (found?.status !== 2) return refuse('办结后才能评价')
      if (found.evaluate) return refuse('已经评价过了')
      if (!evaluate_content) return refuse('请输入评价内容')
      found.evaluate = String(evalue)
      return ok(null, '评价成功')
    }),
  },
  owner: {
    getClassifyList: () => ok(institutionClasses),
    getPartyInfo({ page, keyword, id }) {
      const word = String(keyword ?? '')
      const found = institutions.filter((one) => one.kind === Number(id) && one.title?.includes(word))
      return ok({ count: found.length, partyInfo: paginate(found, page, 20) })
    },
    getPartyInfoDetail({ id }) {
      const found = institutions.find((one) => one.id === Number(id))
      return found ? ok(found) : refuse('没有找到这家机构')
    },
  },
  user: {
    departmentList: requireLogin(({ page, keywords, type }) => {
      const found = placesOf(type).filter(({ name }) => name.includes(String(keywords ?? '').trim()))
      return ok({
        department: paginate(found, page).map(({ id, name }) => ({ id, name })),
        ye: Math.ceil(found.length / 10),
      })
    }),
    departmentSign: requireLogin(({ id, type }, { me }) => {
      if (!placesOf(type).some((one) => one.id === Number(id))) return refuse('没有找到这个单位')
      const visit = `${me.id} ${type} ${id} ${formatTime(nowInSeconds(), 'YYYY-MM-DD')}`
      if (visits.includes(visit)) return refuse('今天已经签到过了')
      visits.push(visit)
      return ok(null, '签到成功')
    }),
  },
}
