import { inTown } from '@/common/settings'
import { parseUrl } from './address'

/**
 * These say that something was paid or granted, take money, set a password, or show whatever their address says as if
 * the app said it.
 */
const notByCode = new RegExp(
  `(${[
    'suc[^/]*',
    'ticketPay',
    'hxres',
    'transfer/complete',
    'talent/(mine/(payamount|deductMoney)|signIn/password)',
    'procurement/detail',
    'discountCoupon/nextActive',
    'community/urgentAnswer',
    'information-details',
    'cardshare',
    'cooperation/QrCode',
    'confirm_order',
    'Vantel/user/makeOrder',
  ].join('|')})$`,
  'i',
)

/** Whether a page may be opened for whoever made a code or a link, which anybody can. Nor must it sign the user out. */
export function mayOpen(target: string) {
  const { path } = parseUrl(target)
  return !notByCode.test(path) && !path.startsWith('pages/login/')
}

/**
 * Whether a browser may begin with a page. Those that say how something has ended may: who takes a payment leads back to
 * them. On the local server one types any address.
 */
export const mayBeginWith = (path: string) => inTown || /suc[^/]*$/i.test(path) || mayOpen(path)
