import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm, toast } from '@/common/feedback'
import type { MenuRow } from '@/components/show/MenuRows.vue'
import { createPageCheck } from '@/runtime'
import { store } from '@/store'

const closingWarning =
  '请您务必仔细阅读、充分理解协议中相关条款内容。我们善意地提醒您，注销账户会影响您的正常购物体验，也会给您的售后维权带来诸多不便，且注销账户后，您的个人信息我们将在前台系统中去除，并对其进行匿名化处理，使其在前台不被检索到，但应相关法律法规的相关规定，您账户注销前的交易记录需进行一定时间的保存，请您知晓并理解。'

/** Milliseconds to wait before opening the warning, so that several quick taps open it only once. */
const tapDebounce = 500
let debounceTimer: ReturnType<typeof setTimeout> | undefined
/** Warns the user of the consequences, then closes the account and logs the user out. */
function confirmAndCloseAccount() {
  clearTimeout(debounceTimer)
  const isStillHere = createPageCheck()
  debounceTimer = setTimeout(async () => {
    if (!isStillHere()) return
    if (!(await showConfirm({ title: '确认注销', content: closingWarning, confirmText: '确认注销' }))) return
    const reply = await submit({ call: () => api.user.cancelUser({}), loading: true })
    if (!reply) return
    void store.login_out()
    toast(reply.msg)
  }, tapDebounce)
}

const pageForChangingPhone = '/pages/my/set/setphone/setphone'
const pageForAddingPhone = '/pages/my/set/bdphone/phone'
/** Creates the menu row for adding or changing the phone number of the user's account. */
export function createPhoneMenuRow(): MenuRow {
  const { mobile } = store.userInfo
  return {
    title: '手机号码认证',
    icon: 'i-device-mobile',
    value: mobile || '立即设置',
    to: mobile ? pageForChangingPhone : pageForAddingPhone,
  }
}
/** Creates the menu row for setting or changing the payment password. */
export function createPaymentPasswordMenuRow(): MenuRow {
  // The server sends 1 instead of the actual password.
  const hasPaymentPassword = Number(store.userInfo.pay_password) === 1
  return {
    title: 'Lumaro支付密码',
    icon: 'i-wallet',
    value: hasPaymentPassword ? '去修改' : '去设置',
    to: '/pages/my/set/paypasd/paypasd',
  }
}
export const closeAccountRow: MenuRow = { title: '注销账户', icon: 'i-user-minus', onClick: confirmAndCloseAccount }
