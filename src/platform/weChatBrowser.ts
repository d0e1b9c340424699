import { newId } from '@/common/newId'
import { isNative } from './native'
import type { PayResult } from './wechat'

/** The web build runs in WeChat's own browser, which can pay but opens neither the app nor mini programs. */
export const isWeChatBrowser = () => !isNative && /MicroMessenger/i.test(navigator.userAgent)

/** An order that the server has prepared for this browser. It writes some names in two ways. */
export interface WxJsPayParams {
  appId?: string
  appid?: string
  timeStamp?: string | number
  timestamp?: string | number
  nonceStr?: string
  noncestr?: string
  package?: string
  signType?: string
  paySign?: string
}

interface Bridge {
  invoke(name: string, order: object, done: (answer: { err_msg?: string }) => void): void
}
const bridge = () => (window as { WeixinJSBridge?: Bridge }).WeixinJSBridge

/** The browser adds its bridge some time after the page has started. */
const bridgeTime = 3000

async function openBridge() {
  if (bridge()) return bridge()
  await new Promise((resolve) => {
    document.addEventListener('WeixinJSBridgeReady', resolve, { once: true })
    setTimeout(resolve, bridgeTime)
  })
  return bridge()
}

export async function payInWeChatBrowser(order: WxJsPayParams): Promise<PayResult> {
  const weChat = await openBridge()
  if (!weChat) return { paid: false, reason: '微信支付没有打开，请再试一次' }
  const params = {
    appId: order.appId ?? order.appid,
    timeStamp: String(order.timeStamp ?? order.timestamp ?? ''),
    nonceStr: order.nonceStr ?? order.noncestr,
    package: order.package,
    signType: order.signType,
    paySign: order.paySign,
  }
  return new Promise((resolve) => {
    weChat.invoke('getBrandWCPayRequest', params, ({ err_msg = '' }) => {
      if (err_msg.endsWith(':ok')) resolve({ paid: true })
      else resolve({ paid: false, reason: err_msg.endsWith(':cancel') ? undefined : '支付失败' })
    })
  })
}

/**
 * Where the question to WeChat is kept until its answer comes. Once the payer is known an empty text stands there: any other
 * could be named by a link as its `state`.
 */
const asked = 'askedWeChat'

/**
 * Sends the browser to WeChat, which brings it back to this address with a `code` that names the payer. Where nothing can be
 * kept it stays: no answer would count, and it would go there for ever.
 */
export function redirectToWeChatAuth(account: string) {
  const state = newId()
  try {
    sessionStorage.setItem(asked, state)
  } catch {
    return
  }
  const back = encodeURIComponent(location.href)
  // In place of this page: the browser's back key would lead to it, and so to WeChat once more.
  location.replace(
    `https://open.weixin.qq.com/connect/oauth2/authorize?appid=${account}&redirect_uri=${back}` +
      `&response_type=code&scope=snsapi_base&state=${state}#wechat_redirect`,
  )
}

function question() {
  try {
    return sessionStorage.getItem(asked)
  } catch {
    return null
  }
}

/** From now on this window needn't ask. */
export const markWeChatAuthDone = () => sessionStorage.setItem(asked, '')
export const isWeChatAuthDone = () => question() === ''

/**
 * Takes WeChat's code out of the address, since it counts once. One that doesn't answer this browser's question names whoever
 * made the link, who would get the money.
 */
export function takeWeChatAuthCode() {
  const address = new URL(location.href)
  const code = address.searchParams.get('code')
  // An empty one goes as well, or WeChat's own would come behind it, unseen.
  if (code === null) return undefined
  const state = question()
  const isOurs = state && state === address.searchParams.get('state')
  // Each question has one answer.
  if (state) sessionStorage.removeItem(asked)
  for (const name of ['code', 'state']) address.searchParams.delete(name)
  history.replaceState(history.state, '', address)
  return isOurs ? code : undefined
}
