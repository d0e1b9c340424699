import { submit } from '@/actions/submit'
import { api, withErrorToast } from '@/api'
import { homePage, isTab } from '@/runtime/window'
import { toast } from '@/common/feedback'
import { isSafePageLink } from '@/actions/isSafePageLink'
import { $navTo } from '@/actions/navigate'
import { parseUrl, pushUrl, replaceUrl } from '@/runtime'
import { ownHosts, toAppPageUrl, parseScannedCode, type CodeKind } from './parseScannedCode'

interface Scanner {
  /** The types of codes that this scanner recognizes. */
  knownKinds: readonly CodeKind[]
  /** Replace the scan page with the payment page. */
  replacePage?: boolean
  /** Require a login before opening any other code. */
  requireLogin?: boolean
}

/** Settings for each page where the user can scan codes. */
export const scanners = {
  home: { knownKinds: ['pay', 'busTicket', 'page', 'exchange'] },
  scanPage: { knownKinds: ['pay', 'busTicket'], replacePage: true, requireLogin: true },
  profile: { knownKinds: ['pay'] },
} satisfies Record<string, Scanner>

/** Redeems an exchange code. Returns the amount in yuan, or undefined if the code wasn't redeemed. */
async function redeemExchangeCode(code: string | undefined) {
  const reply = await submit({
    call: () => api.coupon.duihuancode({ use_code: code }),
    noResponseMessage: '网络不太好，可能已兑换，请先查看提货券',
    statusPage: 'pages/my/discount_conpon/discount_conpon',
  })
  return reply && (reply.data?.coupon_money ?? 0)
}

/** Opens the page that checks a bus ticket. Only station staff may open it. */
async function openBusTicketCheck(text: string, ticketPage: string | undefined) {
  const errorMessage = '你不是车站管理人员，不能核销!'
  const reply = await withErrorToast(() => api.yunba.is_admin({}), { loading: '身份验证中', errorMessage })
  if (!reply) return
  if (ticketPage) $navTo(ticketPage)
  else toast(text)
}

/** Opens a page from a scanned code. If the code contains no page, or an unsafe one, shows the scanned text instead. */
async function openPageFromCode(text: string, page: string | undefined, replacePage = false) {
  if (!page || !isSafePageLink(page) || isTab(parseUrl(page).path)) {
    toast(text)
    return
  }
  await (replacePage ? replaceUrl(page) : pushUrl(page))
}

/** Opens a scanned link to a page of the app, a mini program or a website. Shows any other text, such as a barcode. */
function openLinkOrShowText(text: string, requireLogin?: boolean) {
  // A link to the web app without a page opens the home tab.
  if (ownHosts.some((host) => text === `${host}/index/school/index/`)) return $navTo(`/${homePage}`)
  const target = toAppPageUrl(text)
  const isUnsafePage = target.startsWith('/') && !isSafePageLink(target)
  if (isUnsafePage) toast(text)
  else $navTo(target, requireLogin)
}

/**
 * Opens the page or link in a scanned text. If the text is an exchange code, redeems the code and returns the amount in
 * yuan:
 *
 *     const text = await scanCode()
 *     if (text) await openScannedCode(text, scanners.profile)
 */
export async function openScannedCode(text: string, scanner: Scanner): Promise<string | number | undefined> {
  const { kind, target } = parseScannedCode(text, scanner.knownKinds) ?? {}
  if (kind === 'exchange') return redeemExchangeCode(target)
  if (kind === 'busTicket') await openBusTicketCheck(text, target)
  else if (kind === 'pay') await openPageFromCode(text, target, scanner.replacePage)
  else if (kind === 'page') await openPageFromCode(text, target)
  else openLinkOrShowText(text, scanner.requireLogin)
  return undefined
}
