/*
 * Lets logged-in users change their own account: phone number, profile, passwords, bank card and
 * linked WeChat identity, or close it entirely. Handlers check the request first and then modify
 * `me` in place, with login data directly on `me` and profile and bank data in `me.record`. A
 * refused request therefore leaves both as they were.
 */
import { randomUUID } from 'node:crypto'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { findPersonByMobile, type Person } from '../../data/people.ts'
import { storePictureFromDataUrl } from '../../files.ts'
import { endSessions } from '../../sessions.ts'
import { findLastSms, isSmsCodeCorrect } from '../../sms.ts'
import { isValidPassword, consumeVerifiedSmsCode } from '../general/account.ts'

/** Changes the user's phone number if the user has verified the new number and no other account uses it. */
function changeMobileNumber(me: Person, mobile: string) {
  const currentOwner = findPersonByMobile(mobile)
  // Users may enter their own current number again.
  if (currentOwner && currentOwner !== me) return refuse('该手机号已被其他账号使用')
  // The app verifies the SMS code in an earlier request, so check that the latest code has been verified.
  const latestCode = findLastSms(mobile)?.code
  if (!consumeVerifiedSmsCode(mobile, latestCode)) return refuse('请先验证手机号')
  me.mobile = mobile
  return ok(null, '修改成功')
}

export const settingsArea: Area = {
  user: {
    editInfo: requireLogin(({ mobile, image, ...fields }, { me }) => {
      // A request with a phone number changes nothing else, and its other fields are ignored.
      if (mobile !== undefined) return changeMobileNumber(me, String(mobile))
      if (image !== undefined) {
        const path = storePictureFromDataUrl(image, 'face')
        if (!path) return refuse('不能上传这种文件')
        me.record.image = path
      }
      const { user_nickname, sex, wx_name, openid } = fields
      // Absent fields keep their stored values, whereas an empty string replaces the nickname.
      if (user_nickname !== undefined) me.record.user_nickname = String(user_nickname)
      if (sex !== undefined) me.record.sex = Number(sex)
      // `wx_name` is stored only together with `openid`, and becomes empty if the request lacks
      // it.
      if (openid !== undefined) Object.assign(me.record, { openid: String(openid), wx_name: String(wx_name ?? '') })
      return ok(null, '修改成功')
    }),
    cancel_wx: requireLogin((_fields, { me }) => {
      Object.assign(me.record, { openid: '', wx_name: '' })
      return ok(null, '已解除关联')
    }),
    // Keep the account's posts and orders, but remove everything that identifies the user.
    cancelUser: requireLogin((_fields, { me }) => {
      endSessions(me.id)
      // The random password replaces the one that the user knew.
      Object.assign(me, { mobile: '', password: randomUUID(), payPassword: '' })
      // Replacing the whole record also drops the bank card and the WeChat link.
      me.record = { user_nickname: '已注销用户', image: '', sex: 0 }
      return ok(null, '账户已注销')
    }),
    pay_password: requireLogin(({ mobile, code, pay_password }, { me }) => {
      // A code sent to a different phone can't be used to set this account's payment password.
      if (String(mobile) !== me.mobile) return refuse('手机号和账号不一致')
      if (!isSmsCodeCorrect(mobile, code)) return refuse('验证码不对')
      if (!/^\d{6}$/.test(String(pay_password))) return refuse('请设置6位数支付密码')
      // Stored as a string, so that "012345" keeps its leading zero.
      me.payPassword = String(pay_password)
      return ok(null, '修改成功')
    }),
    changUserPasswdFromUser: requireLogin(({ oldPasswd, newPasswd }, { me }) => {
      if (String(oldPasswd) !== me.password) return refuse('旧密码不对')
      if (!isValidPassword(newPasswd)) return refuse('密码6-18位必须包含字母+数字,不能符号')
      me.password = String(newPasswd)
      endSessions(me.id)
      return ok(null, '修改成功')
    }),
    bankCardEdit: requireLogin(({ cash_mobile, code, ...card }, { me }) => {
      const { cash_card_no, cash_bank_name, cash_holder_name, cash_card_type } = card
      if (!isSmsCodeCorrect(cash_mobile, code)) return refuse('验证码不对')
      // An empty card number skips this check. Otherwise, 12 to 19 digits are required, without
      // spaces.
      if (cash_card_no && !/^\d{12,19}$/.test(String(cash_card_no))) return refuse('银行卡号不对，请检查')
      // Copies just these four fields, so nothing else from the request reaches the record. A
      // missing field overwrites the old value with undefined.
      Object.assign(me.record, { cash_card_no, cash_bank_name, cash_holder_name, cash_card_type })
      return ok()
    }),
  },
}
