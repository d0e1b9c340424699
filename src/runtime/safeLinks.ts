import { isLocalServer } from '@/common/settings'
import { parseUrl } from './pageUrl'

/**
 * Pages that a stranger could abuse with a link. They confirm a payment or a permission, take money, change a password,
 * a phone number or the owner of a farm, or show text from their URL as if it came from the app.
 */
const unsafePages = new RegExp(
  `(${[
    'suc[^/]*',
    'ticketPay',
    'hxres',
    'transfer/complete',
    'talent/(mine/(payamount|deductMoney)|signIn/password)',
    'procurement/detail',
    'community/(urgentAnswer|ownerCertification)',
    'servercode/servercode',
    'information-details',
    'cardshare',
    'cooperation/QrCode',
    'confirm_order',
    'Vantel/user/makeOrder',
    'bdphone/bdphone',
    'guanliyuan/edit[^/]*',
  ].join('|')})$`,
  'i',
)

/**
 * Whether a notification may open a page, or the app may return to the page after a login. Login pages aren't allowed,
 * so that a notification can't log the user out.
 */
export function isSafeRedirect(target: string) {
  const { path } = parseUrl(target)
  return !unsafePages.test(path) && !path.startsWith('pages/login/')
}

/**
 * A record's id, or a title of up to 12 characters. Browsers accept ":" and "\" in URLs, so
 * these characters are excluded.
 */
const recordNamePattern = /^([\w-]*|[^/\\:[{]{0,12})$/u
/** Phone numbers, amounts and user ids look like a record's id, but a link must not set them. */
const sensitiveKeys = /^(phone|mobile|money|price|weight|danjia|url|toUid)$/i
/** Pages that open from the codes on printed beef labels. Their URL contains all data. */
const beefLabelPages = /^pages\/buysellcattle\/info(yz|Deil)$/
/** WeChat returns to this page after a payment, with the amount in the URL. */
const doorPaymentPage = 'pages/doorDupplyChain/kesto'

/**
 * Whether a scanned code or a link may open a page. Anybody can create codes and links, so the URL may only name a
 * record. The page then loads everything else from the server.
 */
export function isSafeLink(target: string) {
  const { path, query } = parseUrl(target)
  if (!isSafeRedirect(target)) return false
  if (path === doorPaymentPage) {
    // Allow the amount and the order number, but no text that could ask the user to pay somebody else.
    return Object.values(query).every((value) => /^[\w.-]*$/.test(value))
  }
  if (beefLabelPages.test(path)) return true
  return Object.entries(query).every(([key, value]) => recordNamePattern.test(value) && !sensitiveKeys.test(key))
}

/** Success pages that show text from their URL. */
const customTextResultPages = /(registration\/|cash|pay)success$/

/**
 * Whether the browser may open a page from a link or a typed URL. Most success pages are allowed, because payment
 * services return to them. The local server allows all pages for development.
 */
export function isSafeStartPage(url: string) {
  const { path } = parseUrl(url)
  const isSuccessPage = /suc[^/]*$/i.test(path) && !customTextResultPages.test(path)
  return isLocalServer || isSuccessPage || isSafeLink(url)
}
