import { createRandomId } from '@/common/createRandomId'
import { isNative } from './native'
import type { PayResult } from './wechat'

/**
 * Whether the web build runs in WeChat's own browser. That browser can pay, but can't open
 * the phone app or mini programs.
 */
export const isWeChatBrowser = () => !isNative && /MicroMessenger/i.test(navigator.userAgent)

/** Payment data that the server has prepared for WeChat's browser. Some fields exist in two spellings. */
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

interface WeChatBridge {
  invoke(method: string, params: object, onResult: (result: { err_msg?: string }) => void): void
}
const getWeChatBridge = () => (window as { WeixinJSBridge?: WeChatBridge }).WeixinJSBridge

const bridgeTimeout = 3000

/** Returns the object with which a page can use WeChat. The browser adds it some time after the page has started. */
async function waitForWeChatBridge() {
  if (getWeChatBridge()) return getWeChatBridge()
  await new Promise((resolve) => {
    document.addEventListener('WeixinJSBridgeReady', resolve, { once: true })
    setTimeout(resolve, bridgeTimeout)
  })
  return getWeChatBridge()
}

export async function payInWeChatBrowser(order: WxJsPayParams): Promise<PayResult> {
  const bridge = await waitForWeChatBridge()
  if (!bridge) return { paid: false, reason: '微信支付打开失败，请重试' }
  const params = {
    appId: order.appId ?? order.appid,
    timeStamp: String(order.timeStamp ?? order.timestamp ?? ''),
    nonceStr: order.nonceStr ?? order.noncestr,
    package: order.package,
    signType: order.signType,
    paySign: order.paySign,
  }
  return new Promise((resolve) => {
    bridge.invoke('getBrandWCPayRequest', params, ({ err_msg = '' }) => {
      if (err_msg.endsWith(':ok')) return resolve({ paid: true })
      const isCancelled = err_msg.endsWith(':cancel')
      return resolve({ paid: false, reason: isCancelled ? undefined : '支付失败' })
    })
  })
}

/**
 * Key in `sessionStorage` for the random `state` of the current WeChat request. Once the payer is known, the value is
 * an empty string, because no forged link can match that.
 */
const authStateKey = 'askedWeChat'

/**
 * Opens WeChat's authorisation page to find out who is going to pay. WeChat then returns to the current URL with a
 * `code` for the payer. Does nothing if the browser can't store the request's `state`. The code couldn't be verified
 * then, and the app would open WeChat again and again.
 */
export function redirectToWeChatAuth(accountId: string) {
  const state = createRandomId()
  try {
    sessionStorage.setItem(authStateKey, state)
  } catch {
    return
  }
  const returnUrl = encodeURIComponent(location.href)
  // Replace the current page in the browser's history. Otherwise the back button would open
  // this page and then WeChat again.
  location.replace(
    `https://open.weixin.qq.com/connect/oauth2/authorize?appid=${accountId}&redirect_uri=${returnUrl}` +
      `&response_type=code&scope=snsapi_base&state=${state}#wechat_redirect`,
  )
}

function readWeChatAuthState() {
  try {
    return sessionStorage.getItem(authStateKey)
  } catch {
    return null
  }
}

/** Remembers that the payer is known, so that this window doesn't have to ask WeChat again. */
export const markWeChatAuthDone = () => sessionStorage.setItem(authStateKey, '')
export const isWeChatAuthDone = () => readWeChatAuthState() === ''

/**
 * Returns the payer's code from the current URL, and removes it there because it only works once. Returns
 * undefined if the code doesn't belong to this browser's own request. Somebody could otherwise send a link with
 * their own code, and get the money.
 */
export function takeWeChatAuthCode() {
  const url = new URL(location.href)
  const code = url.searchParams.get('code')
  // Also remove an empty code. WeChat would add its own code behind the empty one, and only the first one is read.
  if (code === null) return undefined
  const expectedState = readWeChatAuthState()
  const isOwnRequest = expectedState && expectedState === url.searchParams.get('state')
  // Each `state` is valid for one response only.
  if (expectedState) sessionStorage.removeItem(authStateKey)
  url.searchParams.delete('code')
  url.searchParams.delete('state')
  history.replaceState(history.state, '', url)
  return isOwnRequest ? code : undefined
}
