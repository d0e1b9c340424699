import { webBaseUrl } from '@/actions/getShareLink'
import { getApiBaseUrl } from '@/api/request'
import { stationPage } from '@/areas/city/buses/tickets'

/** Codes that the app understands by itself; any other text is opened like a menu's target. */
export type CodeKind = 'pay' | 'busTicket' | 'page' | 'exchange'

interface Rule {
  kind: CodeKind
  marks: string[]
  /** The page to open, or the exchange code. */
  read: (text: string) => string | undefined
}

/** Printed codes name the web build's host or the API server's: both lead to the same pages. */
export const ownHosts = [webBaseUrl, getApiBaseUrl()]

/** Shared links name their page behind the "#". */
const afterHash = (text: string) => text.split('#')[1]
/** Pages of the web build look like the app's own. Any other text stays as it is. */
export function pageIn(text: string) {
  const page = ownHosts.some((host) => text.startsWith(host)) && afterHash(text)
  return page && page.startsWith('/') ? page : text
}

const withValue = (page: string, key: string) => (text: string) => {
  const value = text.split(key)[1]
  return value && page + value
}

/** In this order: a code is what the first rule says whose mark it holds. */
const rules: Rule[] = [
  { kind: 'pay', marks: ['/pages/publicPage/pay'], read: afterHash },
  { kind: 'busTicket', marks: ['/pages/cloud/hx'], read: stationPage },
  {
    kind: 'page',
    marks: [
      '/pages/doorDupplyChain/index/indexcopy',
      '/pages/buysellcattle/cattleorderpay',
      '/pages/buysellcattle/info',
      '/pages/cardJc/cardJc',
    ],
    read: afterHash,
  },
  {
    kind: 'page',
    marks: ownHosts.map((host) => `${host}/index/index/downloadc`),
    read: withValue('/pages/buysellcattle/info1?id=', 'id='),
  },
  {
    kind: 'page',
    marks: ownHosts.map((host) => `${host}/index/index/downloadb`),
    read: withValue('/pages/my/discount_conpon/discount_conpon?code=', 'code='),
  },
  { kind: 'exchange', marks: ['/pages/tabBar/index/index'], read: withValue('', 'code=') },
]

/** What a scanned text is, to a scanner that knows these kinds. */
export function readCode(text: string, known: readonly CodeKind[]) {
  const rule = rules.find(({ kind, marks }) => known.includes(kind) && marks.some((mark) => text.includes(mark)))
  return rule && { kind: rule.kind, target: rule.read(text) }
}
