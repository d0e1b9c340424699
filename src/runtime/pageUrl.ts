import type { PagePath } from './pages'

export type Query = Record<string, string>
export type QueryValues = Record<string, string | number | boolean | null | undefined>

/** The page that shows websites within the app. */
const webPage = 'pages/publicPage/web'

/**
 * Decodes URL-encoded text. Many URLs are written by hand, so a "%" that doesn't start a valid escape sequence is kept.
 */
function decodeUrlText(text: string) {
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

/**
 * Returns the URL of a page with an encoded query: `/pages/index/news?title=a%26b`. Leaves
 * out null and undefined values.
 */
export function pageUrl(path: PagePath, query: QueryValues = {}): `/${string}` {
  const pairs = Object.entries(query)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${key}=${encodeURIComponent(String(value))}`)
  return pairs.length ? `/${path}?${pairs.join('&')}` : `/${path}`
}

/** Splits a page's URL into its path and its decoded query. */
export function parseUrl(url: string): { path: string; query: Query } {
  const [, path = '', search = ''] = /^[#/]*([^?]*)\??(.*)$/s.exec(url) ?? []
  const websiteMatch = path === webPage && /(?:^|&)url=(.*)$/s.exec(search)
  if (websiteMatch) return { path, query: { url: decodeWebsiteUrl(websiteMatch[1]!) } }
  const pairs = search.split('&').filter(Boolean)
  return { path, query: Object.fromEntries(pairs.map(parseQueryPair)) }
}

/**
 * Returns the website URL from the `url` parameter, which takes up the rest of the query. The website's URL often has a
 * query of its own, and it isn't always encoded.
 */
function decodeWebsiteUrl(url: string) {
  // A URL that starts with a plain "https://" wasn't encoded as a whole. Its escape sequences belong to the website.
  const isPlain = /^[a-z]+:\/\//i.test(url)
  return isPlain ? url : decodeUrlText(url)
}

function parseQueryPair(pair: string) {
  const [key = '', ...valueParts] = pair.split('=')
  return [decodeUrlText(key), decodeUrlText(valueParts.join('='))] as const
}
