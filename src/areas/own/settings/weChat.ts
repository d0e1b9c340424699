/*
 * Builds the menu row that shows the linked WeChat name and whose action links or unlinks the
 * account. A stored `openid` decides which: with one the action offers to unlink, without one it
 * logs in to WeChat first. Both ways ask before they send the change through `changeUser`.
 */
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { confirm } from '@/common/feedback'
import { whileLoading } from '@/common/whileLoading'
import type { MenuRow } from '@/components/show/MenuRows.vue'
import { weChatLogin } from '@/platform/wechat'
import { store } from '@/store'
import { changeUser } from '@/actions/ownRecord'

async function linkWeChat() {
  if (store.userInfo.openid) {
    const question = { content: '是否解除关联微信', confirm: '立即解除', cancel: '不解除' }
    return (await confirm(question)) && submit({ call: () => changeUser(api.user.cancel_wx({})), loading: true })
  }
  const account = await whileLoading(weChatLogin())
  // A login without an account or a refusal ends here, before anything is sent to the server.
  if (!account || !(await confirm({ content: '是否绑定该微信', confirm: '绑定' }))) return undefined
  const { nickName: wx_name, openid, unionId: uniacid } = account
  return submit({ call: () => changeUser(api.user.editInfo({ wx_name, openid, uniacid })), loading: true })
}

/** Links and unlinks the WeChat that money goes to, wherever one's details are listed. */
export const weChatRow = (): MenuRow => ({
  title: '微信关联一键认证',
  icon: 'i-wechat-logo',
  value: store.userInfo.wx_name || '立即关联',
  act: linkWeChat,
})
