import { webBaseUrl } from '@/actions/getShareLink'
import { getApiBaseUrl } from '@/api/request'
import { findBusTicketPageUrl } from '@/areas/city/buses/tickets'

/** Types of codes that a scanner can recognize. Scanners treat any other text as a link. */
export type CodeKind = 'pay' | 'busTicket' | 'page' | 'exchange'

interface CodeRule {
  kind: CodeKind
  /** The rule applies if the scanned text contains one of these strings. */
  markers: string[]
  /** Returns the URL of the page to open, or the exchange code. Undefined if the scanned text contains neither. */
  getTarget: (text: string) => string | undefined
}

/** Base URLs of links to the web app. The API server is one of them, because its links open the same pages. */
export const webAppHosts = [webBaseUrl, getApiBaseUrl()]

/** Returns the part of a link after "#". In links to the web app, this is the URL of the page. */
const getUrlHash = (text: string) => text.split('#')[1]

/** Converts a web app link to the URL of the same page in this app. Returns any other text unchanged. */
export function toAppPageUrl(text: string) {
  const isWebAppLink = webAppHosts.some((host) => text.startsWith(host))
  const page = isWebAppLink ? getUrlHash(text) : undefined
  return page?.startsWith('/') ? page : text
}

/** Creates a `getTarget` function. It finds the value after `key` in the scanned text and puts `prefix` before it. */
const createTargetGetter = (prefix: string, key: string) => (text: string) => {
  const value = text.split(key)[1]
  return value && `${prefix}${value}`
}

/** Rules for recognizing scanned codes. If several rules apply to a code, the first one counts. */
const codeRules: CodeRule[] = [
  { kind: 'pay', markers: ['/pages/publicPage/pay'], getTarget: getUrlHash },
  { kind: 'busTicket', markers: ['/pages/cloud/hx'], getTarget: findBusTicketPageUrl },
  {
    kind: 'page',
    markers: [
      '/pages/doorDupplyChain/index/indexcopy',
      '/pages/buysellcattle/cattleorderpay',
      '/pages/buysellcattle/info',
      '/pages/cardJc/cardJc',
    ],
    getTarget: getUrlHash,
  },
  {
    kind: 'page',
    markers: webAppHosts.map((host) => `${host}/index/index/downloadc`),
    getTarget: createTargetGetter('/pages/buysellcattle/info1?id=', 'id='),
  },
  {
    kind: 'page',
    markers: webAppHosts.map((host) => `${host}/index/index/downloadb`),
    getTarget: createTargetGetter('/pages/my/discount_conpon/discount_conpon?code=', 'code='),
  },
  { kind: 'exchange', markers: ['/pages/tabBar/index/index'], getTarget: createTargetGetter('', 'code=') },
]

/** Returns a scanned code's type, and its page URL or exchange code. Undefined if the type isn't in `knownKinds`. */
export function parseScannedCode(text: string, knownKinds: readonly CodeKind[]) {
  const knownRules = codeRules.filter(({ kind }) => knownKinds.includes(kind))
  const rule = knownRules.find(({ markers }) => markers.some((marker) => text.includes(marker)))
  if (!rule) return undefined
  return { kind: rule.kind, target: rule.getTarget(text) }
}
