import { createRandomId } from '@/common/createRandomId'
import { isPhoneMocked, withMock, type MockResults } from './mockPhone'
import { isNative } from './native'
import type { PayResult } from './wechat'

/**
 * Whether the app runs as a website in WeChat's built-in browser. Users can pay there, but can't open the phone app or
 * mini programs.
 */
export const isWeChatBrowser = () => !isNative && /MicroMessenger/i.test(navigator.userAgent)

/** Whether the user can pay with WeChat. On the website, this only works in WeChat's own browser. */
export const canPayWithWeChat = () => isNative || isPhoneMocked || isWeChatBrowser()

/** The server's payment data for WeChat's browser. The spelling of some fields varies. */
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

/**
 * Returns the object that lets a website use WeChat's functions. WeChat's browser adds the object some time after the
 * website has loaded. Returns undefined if the browser doesn't add it within three seconds.
 */
async function waitForWeChatBridge() {
  if (getWeChatBridge()) return getWeChatBridge()
  await new Promise((resolve) => {
    document.addEventListener('WeixinJSBridgeReady', resolve, { once: true })
    setTimeout(resolve, bridgeTimeout)
  })
  return getWeChatBridge()
}

export function payInWeChatBrowser(order: WxJsPayParams): Promise<PayResult> {
  const params = {
    appId: order.appId ?? order.appid,
    timeStamp: String(order.timeStamp ?? order.timestamp ?? ''),
    nonceStr: order.nonceStr ?? order.noncestr,
    package: order.package,
    signType: order.signType,
    paySign: order.paySign,
  }
  return withMock('weChatPay', params, () => payThroughWeChatBridge(params))
}

async function payThroughWeChatBridge(params: object): Promise<MockResults['weChatPay']> {
  const bridge = await waitForWeChatBridge()
  if (!bridge) return { paid: false, reason: '微信支付打开失败，请重试' }
  return new Promise((resolve) => {
    bridge.invoke('getBrandWCPayRequest', params, ({ err_msg = '' }) => {
      if (err_msg.endsWith(':ok')) return resolve({ paid: true })
      const isCancelled = err_msg.endsWith(':cancel')
      return resolve({ paid: false, reason: isCancelled ? undefined : '支付失败' })
    })
  })
}

/**
 * Key in `sessionStorage` for the random `state` that the app has sent to WeChat. WeChat returns the same `state`,
 * which proves that its response belongs to this browser's request.
 */
const authStateKey = 'askedWeChat'
/**
 * Stored instead of a random `state` once WeChat has identified the payer. `consumeWeChatAuthCode` then rejects any
 * further code.
 */
const payerIdentifiedState = ''

/**
 * Opens WeChat's authorisation page to find out who is going to pay. WeChat then returns to the current URL and adds a
 * `code` for the payer. Does nothing if the browser can't store the request's `state`, because the app couldn't verify
 * the code then and would open WeChat again and again.
 */
export function redirectToWeChatAuth(accountId: string) {
  const state = createRandomId()
  try {
    sessionStorage.setItem(authStateKey, state)
  } catch {
    return
  }
  const returnUrl = encodeURIComponent(location.href)
  // Replace the current page in the browser's history. Otherwise the back button would open this page again, which
  // would redirect the user to WeChat once more.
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

/**
 * Remembers that WeChat has identified the payer, so that this window doesn't have to send the user to WeChat's
 * authorisation page again.
 */
export const markWeChatAuthDone = () => sessionStorage.setItem(authStateKey, payerIdentifiedState)
export const isWeChatAuthDone = () => readWeChatAuthState() === payerIdentifiedState

/**
 * Returns the payer's code from the current URL. Removes the code from the URL, because it only works once.
 *
 * Returns undefined if this browser hasn't requested the code. A stranger could otherwise send the user a link with the
 * stranger's own code, and receive the money that the user withdraws to WeChat.
 */
export function consumeWeChatAuthCode() {
  const url = new URL(location.href)
  const code = url.searchParams.get('code')
  // Only return early if there is no code at all. An empty code must be removed below, because WeChat would add the
  // next code after it, and `get` only returns the first one.
  if (code === null) return undefined
  const expectedState = readWeChatAuthState()
  const isOwnRequest = expectedState && expectedState === url.searchParams.get('state')
  // Each `state` is only valid for one response.
  if (expectedState) sessionStorage.removeItem(authStateKey)
  url.searchParams.delete('code')
  url.searchParams.delete('state')
  history.replaceState(history.state, '', url)
  return isOwnRequest ? code : undefined
}
