/*
 * Provides a menu row whose tap links WeChat, or unlinks it if the stored user has an `openid`.
 * One function handles both directions: it asks for confirmation, then submits a request wrapped
 * in `reloadUserAfter`.
 */
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import type { MenuRow } from '@/components/show/MenuRows.vue'
import { loginWithWeChat } from '@/platform/wechat'
import { store } from '@/store'
import { reloadUserAfter } from '@/actions/profile'

async function linkWeChat() {
  if (store.userInfo.openid) {
    const question = { content: '是否解除关联微信', confirmText: '立即解除', cancelText: '不解除' }
    // Declining short-circuits the `&&`, so nothing is submitted.
    return (
      (await showConfirm(question)) && submit({ call: () => reloadUserAfter(api.user.cancel_wx({})), loading: true })
    )
  }
  const account = await withLoading(loginWithWeChat())
  // Without an account the question is skipped, and either way out returns before `submit` is
  // reached.
  if (!account || !(await showConfirm({ content: '是否绑定该微信', confirmText: '绑定' }))) return undefined
  const { nickName: wx_name, openid, unionId: uniacid } = account
  return submit({ call: () => reloadUserAfter(api.user.editInfo({ wx_name, openid, uniacid })), loading: true })
}

/** Links and unlinks the WeChat that money goes to, wherever one's details are listed. */
export const weChatRow = (): MenuRow => ({
  title: '微信关联一键认证',
  icon: 'i-wechat-logo',
  value: store.userInfo.wx_name || '立即关联',
  onClick: linkWeChat,
})
