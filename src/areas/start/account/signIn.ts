import { api, ask } from '@/api'
import { toast } from '@/common/feedback'
import { mayOpen } from '@/actions/navigate'
import { $getMerchant } from '@/actions/user'
import { backTo, replaceUrl, stillHere, switchTab } from '@/runtime'
import { store } from '@/store'

interface Credentials {
  mobile: string
  password: string
  openid?: string
}

const readingTime = 1000

/** Signs in and leaves for `url`, or for the mine tab; a refusal is shown and the page stays. */
export async function signIn(credentials: Credentials, url = '') {
  const here = stillHere()
  const reply = await ask(api.user.login({ ...credentials }), { loading: true })
  if (!reply) return
  const { data, msg } = reply
  if (!data?.token) return toast('没有登录成功，请稍后再试')
  const isAnother = store.loginIn({ ...data, user_info: { ...data.user_info, isWholesale: data.isWholesale ? 1 : 0 } })
  void $getMerchant()
  toast(msg)
  await new Promise((resolve) => setTimeout(resolve, readingTime))
  // Addresses, too, may hold what the one before was about to do.
  if (isAnother) return void (await switchTab('pages/tabBar/my/my'))
  // Whoever has left the page in the meantime is not sent anywhere.
  if (!here()) return
  // A page that waits below was opened by the app, and has what he typed.
  const opened = (await backTo(url)) || (mayOpen(url) && (await replaceUrl(url)))
  if (!opened) await switchTab('pages/tabBar/my/my')
}
