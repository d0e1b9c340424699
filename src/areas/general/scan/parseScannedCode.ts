import { webBaseUrl } from '@/actions/getShareLink'
import { getApiBaseUrl } from '@/api/request'
import { findTicketPageUrl } from '@/areas/city/buses/tickets'

/** Types of codes that a scanner can recognize. Any other text opens like a link. */
export type CodeKind = 'pay' | 'busTicket' | 'page' | 'exchange'

interface CodeRule {
  kind: CodeKind
  /** The rule applies to a text that contains one of these strings. */
  markers: string[]
  /** Returns the page to open, or the exchange code. Returns undefined if the text contains neither. */
  getTarget: (text: string) => string | undefined
}

/** Printed codes start with the URL of the web app or of the API server. Both lead to the same pages. */
export const ownHosts = [webBaseUrl, getApiBaseUrl()]

/** Returns the part of a shared link that contains the page. */
const getUrlHash = (text: string) => text.split('#')[1]

/** Converts a link to the web app into the URL of the same page in this app. Returns any other text unchanged. */
export function toAppPageUrl(text: string) {
  const isWebAppLink = ownHosts.some((host) => text.startsWith(host))
  const page = isWebAppLink ? getUrlHash(text) : undefined
  return page?.startsWith('/') ? page : text
}

/** Creates a `getTarget` function that finds the value after `key`, and appends the value to `prefix`. */
const createValueFinder = (prefix: string, key: string) => (text: string) => {
  const value = text.split(key)[1]
  return value ? prefix + value : value
}

/** If several rules apply to a text, the first one counts. */
const codeRules: CodeRule[] = [
  { kind: 'pay', markers: ['/pages/publicPage/pay'], getTarget: getUrlHash },
  { kind: 'busTicket', markers: ['/pages/cloud/hx'], getTarget: findTicketPageUrl },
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
    markers: ownHosts.map((host) => `${host}/index/index/downloadc`),
    getTarget: createValueFinder('/pages/buysellcattle/info1?id=', 'id='),
  },
  {
    kind: 'page',
    markers: ownHosts.map((host) => `${host}/index/index/downloadb`),
    getTarget: createValueFinder('/pages/my/discount_conpon/discount_conpon?code=', 'code='),
  },
  { kind: 'exchange', markers: ['/pages/tabBar/index/index'], getTarget: createValueFinder('', 'code=') },
]

/** Returns the type and target of a scanned code, or undefined if the code has none of the given types. */
export function parseScannedCode(text: string, knownKinds: readonly CodeKind[]) {
  const rule = codeRules.find(
    ({ kind, markers }) => knownKinds.includes(kind) && markers.some((marker) => text.includes(marker)),
  )
  return rule && { kind: rule.kind, target: rule.getTarget(text) }
}
