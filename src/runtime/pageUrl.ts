import type { PagePath } from './pages'

export type Query = Record<string, string>
export type QueryValues = Record<string, string | number | boolean | null | undefined>

const webPage = 'pages/publicPage/web'

/** A "%" that starts no escape stands for itself: many addresses are written by hand. */
function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text.replace(/(%[0-9a-f]{2})+/gi, (escapes) => {
      try {
        return decodeURIComponent(escapes)
      } catch {
        return escapes
      }
    })
  }
}

/** The address of a page, with its values encoded: `/pages/index/news?title=a%26b`. */
export function pageUrl(path: PagePath, query: QueryValues = {}): `/${string}` {
  const pairs = Object.entries(query)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${key}=${encodeURIComponent(String(value))}`)
  return pairs.length ? `/${path}?${pairs.join('&')}` : `/${path}`
}

/** Splits an address into path and query; the values are decoded once. */
export function parseUrl(url: string): { path: string; query: Query } {
  const [, path = '', search = ''] = /^[#/]*([^?]*)\??(.*)$/s.exec(url) ?? []
  // What the in-app web page opens often brings a query of its own, encoded or not.
  const outside = path === webPage && /(?:^|&)url=(.*)$/s.exec(search)
  if (outside) {
    // The escapes of an address that stands there as it is are its own.
    const plain = /^[a-z]+:\/\//i.test(outside[1]!)
    return { path, query: { url: plain ? outside[1]! : decode(outside[1]!) } }
  }
  const pairs = search.split('&').filter(Boolean)
  return {
    path,
    query: Object.fromEntries(
      pairs.map((pair) => {
        const [key = '', ...value] = pair.split('=')
        return [decode(key), decode(value.join('='))]
      }),
    ),
  }
}
