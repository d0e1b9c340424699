/*
 * Offers linking or unlinking of WeChat, decided by `openid` at the moment of the tap, whereas the
 * row's text is read when the row is created. Both paths ask for confirmation first, and change
 * the account on the server only after that.
 */
import { saveAndReloadUser } from '@/actions/profile'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import type { MenuRow } from '@/components/show/MenuRows.vue'
import { requestWeChatAccount } from '@/platform/wechat'
import { store } from '@/store'

async function confirmAndUnlinkWeChat() {
  const question = { content: '是否解除关联微信', confirmText: '立即解除', cancelText: '不解除' }
  if (!(await showConfirm(question))) return
  const call = () => saveAndReloadUser(api.user.cancel_wx({}), { wx_name: '', openid: '' })
  await submit({ call, loading: true })
}

async function confirmAndLinkWeChat() {
  // WeChat is asked before the question appears, so declining it leaves the account on our server
  // unchanged.
  const account = await withLoading(requestWeChatAccount())
  if (!account) return
  if (!(await showConfirm({ content: '是否绑定该微信', confirmText: '绑定' }))) return
  // Our server expects WeChat's union ID in `uniacid`.
  const { nickName: wx_name, openid, unionId: uniacid } = account
  // `uniacid` goes only into the request. The second argument has just the two fields that the row
  // reads from the store.
  const call = () => saveAndReloadUser(api.user.editInfo({ wx_name, openid, uniacid }), { wx_name, openid })
  await submit({ call, loading: true })
}

/** Creates the menu row for linking or unlinking the user's WeChat account, which receives withdrawals. */
export const createWeChatRow = (): MenuRow => ({
  title: '微信关联一键认证',
  icon: 'i-wechat-logo',
  value: store.userInfo.wx_name || '立即关联',
  onClick: () => (store.userInfo.openid ? confirmAndUnlinkWeChat() : confirmAndLinkWeChat()),
})
