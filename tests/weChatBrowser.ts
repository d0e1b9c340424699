import type { Phone } from '../scripts/phone.ts'
import type { PagePath } from '../src/runtime/pages.ts'
import { pageUrl, type QueryValues } from '../src/runtime/pageUrl.ts'

/** Turns the current page into one that is open in WeChat's own browser. This function runs in the page. */
function simulateWeChat() {
  const userAgent = `${navigator.userAgent} MicroMessenger/8.0`
  Object.defineProperty(navigator, 'userAgent', { value: userAgent, configurable: true })
  const invoke = async (_method: string, order: { package: string }, onResult: (result: object) => void) => {
    const body = new URLSearchParams({ prepayid: order.package.replace('prepay_id=', '') })
    const { code } = await (await fetch('/standin/pay', { method: 'POST', body })).json()
    onResult({ err_msg: `get_brand_wcpay_request:${code === 1 ? 'ok' : 'fail'}` })
  }
  Object.assign(window, { WeixinJSBridge: { invoke } })
}

/** Continues in WeChat's own browser, without reloading the page. */
export const switchToWeChatBrowser = ({ page }: Phone) => page.evaluate(simulateWeChat)

/** Opens a link in WeChat's own browser. WeChat has already identified the user. */
export async function openInWeChatBrowser({ page, app }: Phone, path: PagePath, query: QueryValues) {
  await page.addInitScript(simulateWeChat)
  // The `state` that the app has sent with its request for the payer's identity.
  await page.addInitScript(() => sessionStorage.setItem('askedWeChat', 'q7'))
  // In reply, WeChat opens the app with a code that identifies the payer, and with the same `state`.
  await page.goto(`${app}?code=7&state=q7#${pageUrl(path, query)}`)
}
