import { randomUUID } from 'node:crypto'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import {
  people,
  findPersonById,
  findPersonByMobile,
  toPublicUserRecord,
  toUserRecord,
  type Person,
} from '../../data/people.ts'
import { shopMembers } from '../../data/shopMembers.ts'
import { storeFile, createUploadToken } from '../../files.ts'
import { endSessions, createSession } from '../../sessions.ts'
import { isSmsCodeCorrect, sendSmsCode } from '../../sms.ts'
import { nextId, table } from '../../tables.ts'

/** Verified phone numbers, each with its SMS code: "13800000001 1234". A code can only be used to set one password. */
const verifiedCodes = table('provedCodes', (): string[] => [])

/** A valid password consists of 6 to 18 letters and digits, with at least one of each. */
export const isValidPassword = (password: unknown) => /^(?=.*\d)(?=.*[A-Za-z])[A-Za-z\d]{6,18}$/.test(String(password))

/** Returns whether the user has verified the phone number with this SMS code. Each code is only accepted once. */
export function consumeVerifiedSmsCode(mobile: unknown, code: unknown) {
  if (!isSmsCodeCorrect(mobile, code)) return false
  const index = verifiedCodes.indexOf(`${mobile} ${code}`)
  if (index < 0) return false
  verifiedCodes.splice(index, 1)
  return true
}

/** Logs a person in. Returns a reply with the session token and the user record. */
const createSessionAndReply = (me: Person) =>
  ok(
    {
      token: createSession(me.id),
      user_info: toUserRecord(me),
      osToken: { accessToken: `os-${me.id}`, accountId: String(me.id) },
      isWholesale: me.record.isWholesale,
    },
    '登录成功',
  )

export const accountArea: Area = {
  byPath: {
    '/api/common/upload': requireLogin(async ({ file }) => {
      if (!(file instanceof File)) return refuse('没有文件')
      const key = `form/${randomUUID()}`
      return storeFile(key, file.type, await file.arrayBuffer()) ? ok({ url: `/${key}` }) : refuse('不能上传这种文件')
    }),
  },
  user: {
    login({ mobile, password }) {
      const me = findPersonByMobile(mobile)
      if (!me) return refuse('该手机号还没有注册')
      if (me.password !== String(password)) return refuse('手机号或密码不对')
      return createSessionAndReply(me)
    },
    register_test: ({ phone }) => (findPersonByMobile(phone) ? refuse('该手机号已注册，请直接登录') : ok()),
    sendSms: ({ mobile }) => sendSmsCode(mobile),
    code_test({ phone, code }) {
      if (!isSmsCodeCorrect(phone, code)) return refuse('验证码不对')
      verifiedCodes.push(`${phone} ${String(code).trim()}`)
      return ok()
    },
    register({ phone, password, code }) {
      if (findPersonByMobile(phone)) return refuse('该手机号已注册，请直接登录')
      if (!isValidPassword(password)) return refuse('密码6-18位必须包含字母+数字,不能符号')
      if (!consumeVerifiedSmsCode(phone, code)) return refuse('请先验证手机号')
      const mobile = String(phone)
      const record = { user_nickname: '', image: '', sex: 0, is_sj: 0, vip: 0, isWholesale: 0 }
      people.push({ id: nextId(), mobile, password: String(password), payPassword: '', cents: 0, record })
      return ok(null, '注册成功')
    },
    forget_password({ mobile, password, code }) {
      const me = findPersonByMobile(mobile)
      if (!me) return refuse('该手机号还没有注册')
      if (!isValidPassword(password)) return refuse('密码6-18位必须包含字母+数字,不能符号')
      if (!consumeVerifiedSmsCode(mobile, code)) return refuse('请先验证手机号')
      me.password = String(password)
      endSessions(me.id)
      return ok(null, '密码已重置')
    },
    checkUserPasswd: requireLogin((_fields, { me }) => ok({ isLow: isValidPassword(me.password) ? 0 : 1 })),
    // No login required: guests also upload files when they apply to become a merchant.
    QiniuGetToken: () => ok({ token: createUploadToken() }),
    userInfo: requireLogin((_fields, { me }) =>
      ok({ ...toUserRecord(me), cardNum: shopMembers.filter(({ user_id }) => user_id === me.id).length }),
    ),
    setCid: requireLogin(() => ok()),
    getUsers: requireLogin(({ id, mobile, phone }) => {
      const person = id ? findPersonById(id) : findPersonByMobile(mobile ?? phone)
      return person ? ok(toPublicUserRecord(person)) : refuse('没有找到这个人')
    }),
  },
}
