import { isSafePageLink } from '@/actions/isSafePageLink'
import { $navTo } from '@/actions/navigate'
import { submit } from '@/actions/submit'
import { api, withErrorToast } from '@/api'
import { toast } from '@/common/feedback'
import { parseUrl, pushUrl, replaceUrl } from '@/runtime'
import { homePage, isTab } from '@/runtime/window'
import { toAppPageUrl, webAppHosts, parseScannedCode, type CodeKind } from './parseScannedCode'

interface Scanner {
  /** Types of codes that this scanner recognizes. It treats any other code as a link or plain text. */
  knownKinds: readonly CodeKind[]
  /** When a code opens the payment page, replace the scan page instead of keeping it open below. */
  replacePage?: boolean
  /** Require a login for all codes that aren't in `knownKinds`. */
  requireLogin?: boolean
}

/** Scanner settings for each page where the user can scan codes. */
export const scanners = {
  home: { knownKinds: ['pay', 'busTicket', 'page', 'exchange'] },
  scanPage: { knownKinds: ['pay', 'busTicket'], replacePage: true, requireLogin: true },
  profile: { knownKinds: ['pay'] },
} satisfies Record<string, Scanner>

/** Redeems an exchange code and returns the amount that the user gets, in yuan. Returns undefined if this fails. */
async function redeemExchangeCode(code: string | undefined) {
  const reply = await submit({
    call: () => api.coupon.duihuancode({ use_code: code }),
    noResponseMessage: '网络不太好，可能已兑换，请先查看提货券',
    statusPage: 'pages/my/discount_conpon/discount_conpon',
  })
  if (!reply) return undefined
  return reply.data?.coupon_money ?? 0
}

/** Opens the page where station staff check a scanned bus ticket. Other users see an error message instead. */
async function openBusTicketForStaff(ticketPage: string | undefined) {
  const errorMessage = '你不是车站管理人员，不能核销!'
  const isStaff = await withErrorToast(() => api.yunba.is_admin({}), { loading: '身份验证中', errorMessage })
  if (!isStaff) return
  if (ticketPage) $navTo(ticketPage)
  // Don't show the scanned text, because a forged code could contain the app's own success message.
  else toast('这不是乘车码')
}

/** Opens the page from a scanned code. If the code contains no page or an unsafe one, shows the scanned text. */
async function openPageOrShowText(text: string, page: string | undefined, replacePage = false) {
  const canOpenPage = page && isSafePageLink(page) && !isTab(parseUrl(page).path)
  if (!canOpenPage) toast(text)
  else if (replacePage) await replaceUrl(page)
  else await pushUrl(page)
}

/** Opens a scanned link to an app page, mini program or website. Shows any other scanned text, such as a barcode. */
function openLinkOrShowText(text: string, requireLogin?: boolean) {
  const isWebAppWithoutPage = webAppHosts.some((host) => text === `${host}/index/school/index/`)
  if (isWebAppWithoutPage) return $navTo(`/${homePage}`)
  const url = toAppPageUrl(text)
  const isUnsafePage = url.startsWith('/') && !isSafePageLink(url)
  if (isUnsafePage) toast(text)
  // `$navTo` also opens mini programs and websites, and shows any other text on a page.
  else $navTo(url, requireLogin)
}

/**
 * Opens the page or link in a scanned code. If it's an exchange code, redeems it and returns the amount in yuan.
 *
 *     const text = await scanCode()
 *     if (text) await openOrRedeemScannedCode(text, scanners.profile)
 */
export async function openOrRedeemScannedCode(text: string, scanner: Scanner): Promise<string | number | undefined> {
  const { kind, target } = parseScannedCode(text, scanner.knownKinds) ?? {}
  if (kind === 'exchange') return redeemExchangeCode(target)
  if (kind === 'busTicket') await openBusTicketForStaff(target)
  else if (kind === 'pay') await openPageOrShowText(text, target, scanner.replacePage)
  else if (kind === 'page') await openPageOrShowText(text, target)
  else openLinkOrShowText(text, scanner.requireLogin)
  return undefined
}
