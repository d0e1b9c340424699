import { submit } from '@/actions/submit'
import { api, withErrorToast } from '@/api'
import { homePage, isTab } from '@/runtime/window'
import { toast } from '@/common/feedback'
import { isSafePageLink } from '@/actions/isSafePageLink'
import { $navTo } from '@/actions/navigate'
import { parseUrl, pushUrl, replaceUrl } from '@/runtime'
import { ownHosts, pageIn, readCode, type CodeKind } from './codes'

interface Scanner {
  knows: readonly CodeKind[]
  /** The page to pay on takes the scanner's place. */
  replaced?: boolean
  /** What it doesn't know opens only for people who are signed in. */
  login?: boolean
}

/** Where one can scan, and what each place makes of a code. */
export const scanners = {
  home: { knows: ['pay', 'busTicket', 'page', 'exchange'] },
  scanPage: { knows: ['pay', 'busTicket'], replaced: true, login: true },
  mine: { knows: ['pay'] },
} satisfies Record<string, Scanner>

/**
 * Does what a scanned text asks for:
 *
 *     const text = await scanCode()
 *     if (text) await openScanned(text, scanners.mine)
 *
 * Gives back the worth in yuan of an exchange code that was redeemed.
 */
export async function openScanned(text: string, scanner: Scanner): Promise<string | number | undefined> {
  const { kind, target } = readCode(text, scanner.knows) ?? {}
  if (kind === 'exchange') {
    const reply = await submit({
      call: () => api.coupon.duihuancode({ use_code: target }),
      noResponseMessage: '可能已经兑换了，先看看提货券',
      statusPage: 'pages/my/discount_conpon/discount_conpon',
    })
    return reply && (reply.data?.coupon_money ?? 0)
  }
  if (kind === 'busTicket') {
    const refused = '你不是车站管理人员，不能核销!'
    if (!(await withErrorToast(() => api.yunba.is_admin({}), { loading: '身份验证中', errorMessage: refused })))
      return undefined
    if (target) $navTo(target)
    else toast(text)
  } else if (kind === 'pay' || kind === 'page') {
    if (!target || !isSafePageLink(target) || isTab(parseUrl(target).path)) toast(text)
    else await (kind === 'pay' && scanner.replaced ? replaceUrl(target) : pushUrl(target))
  } else if (ownHosts.some((host) => text === `${host}/index/school/index/`)) {
    // The web build, without a page: the app is here already.
    $navTo(`/${homePage}`)
  } else if (pageIn(text).startsWith('/')) {
    if (isSafePageLink(pageIn(text))) $navTo(pageIn(text), scanner.login)
    else toast(text)
  } else {
    $navTo(text, scanner.login)
  }
  return undefined
}
