import { isLocalServer } from '@/common/settings'
import { parseUrl } from './pageUrl'

/**
 * These say that something was paid or granted, take money, set a password, a phone number or who runs a farm, or show
 * whatever their address says as if the app said it.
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
 * Whether a page may be opened by a notice, which says what it is about, or by the way back from a login, which the app
 * itself has written down. Nor must a notice sign the user out.
 */
export function isSafeRedirect(target: string) {
  const { path } = parseUrl(target)
  return !unsafePages.test(path) && !path.startsWith('pages/login/')
}

/** The name of a record, or a short title. To browsers ":" and "\" make an address, too. */
const recordNamePattern = /^([\w-]*|[^/\\:[{]{0,12})$/u
/** Phone numbers, sums, addresses and whom one chats with look like names. */
const sensitiveKeys = /^(phone|mobile|money|price|weight|danjia|url|toUid)$/i
/** Printed labels of beef. */
const beefLabelPages = /^pages\/buysellcattle\/info(yz|Deil)$/
/** WeChat leads back to it with the sum. In longer words a link could say whom to pay. */
const doorPaymentPage = 'pages/doorDupplyChain/kesto'

/**
 * Whether a page may be opened for whoever made a code or a link, which anybody can: it names a record, and the page asks the
 * server for the rest.
 */
export function isSafeLink(target: string) {
  const { path, query } = parseUrl(target)
  if (!isSafeRedirect(target)) return false
  if (path === doorPaymentPage) return Object.values(query).every((value) => /^[\w.-]*$/.test(value))
  return (
    beefLabelPages.test(path) ||
    Object.entries(query).every(([key, value]) => recordNamePattern.test(value) && !sensitiveKeys.test(key))
  )
}

/** These end something, too, and show what their address says of it. */
const customTextResultPages = /(registration\/|cash|pay)success$/

/**
 * Whether a browser may begin with a page. Those that say how something has ended may: who takes a payment leads back to
 * them. On the local server one types any address.
 */
export function isSafeStartPage(url: string) {
  const { path } = parseUrl(url)
  return isLocalServer || (/suc[^/]*$/i.test(path) && !customTextResultPages.test(path)) || isSafeLink(url)
}
