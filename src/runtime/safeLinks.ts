import { isLocalServer } from '@/common/settings'
import { parseUrl } from './pageUrl'

/**
 * Pages that a stranger could abuse by sending the user a link. They confirm a payment or a permission, take money,
 * change a password, a phone number or the owner of a farm, or show text from their URL as if it came from the app.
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
 * Whether a notification may open this URL, or the app may return to it after a login. Excludes login pages, so that a
 * notification can't log the user out.
 */
export function isSafeRedirect(target: string) {
  const { path } = parseUrl(target)
  return !unsafePages.test(path) && !path.startsWith('pages/login/')
}

/**
 * Matches a record's id, or a title of up to 12 characters. Excludes characters such as "/", ":" and "\", which could
 * form a URL.
 */
const recordNamePattern = /^([\w-]*|[^/\\:[{]{0,12})$/u
/**
 * Query parameters that a link must not set. Their values, such as phone numbers, amounts and the names of services,
 * look like record ids or titles, so `recordNamePattern` would allow them.
 */
const sensitiveKeys = /^(phone|mobile|money|price|weight|danjia|url|toUid|good_name)$/i
/** The pages that the QR codes on printed beef labels open. Their URL contains all data of the label. */
const beefLabelPages = /^pages\/buysellcattle\/info(yz|Deil)$/
/** Payment page for door orders. Its URL contains the amount to pay. */
const doorPaymentPage = 'pages/doorDupplyChain/kesto'

/**
 * Whether a scanned code or a link may open this URL. Anybody can create codes and links, so the URL may only contain
 * record ids and short titles. The page loads everything else from the server.
 */
export function isSafeLink(target: string) {
  const { path, query } = parseUrl(target)
  if (!isSafeRedirect(target)) return false
  if (path === doorPaymentPage) {
    // Only allow an amount and an order number. A stranger could use any other text to ask the user for money.
    return Object.values(query).every((value) => /^[\w.-]*$/.test(value))
  }
  if (beefLabelPages.test(path)) return true
  return Object.entries(query).every(([key, value]) => recordNamePattern.test(value) && !sensitiveKeys.test(key))
}

/** Success pages that a stranger could abuse, because they show text from their URL. */
const customTextResultPages = /(registration\/|cash|pay)success$/

/**
 * Whether the browser may start the app with this URL, from a link or the address bar. Allows most success pages,
 * because payment services return to them. The local server allows all pages for development.
 */
export function isSafeStartPage(url: string) {
  const { path } = parseUrl(url)
  const isSuccessPage = /suc[^/]*$/i.test(path) && !customTextResultPages.test(path)
  return isLocalServer || isSuccessPage || isSafeLink(url)
}
