import type { PagePath } from './pages'

export type Query = Record<string, string>
export type QueryValues = Record<string, string | number | boolean | null | undefined>

/** The page that shows websites within the app. */
const webPage = 'pages/publicPage/web'

/**
 * Decodes URL-encoded text. Many URLs are written by hand, so keep any "%" that doesn't start a valid escape sequence.
 */
function decodeUrlText(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    // Decode the valid escape sequences one by one.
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
 * Returns the URL of a page with an encoded query, such as `/pages/index/news?title=a%26b`. Leaves out null and
 * undefined values.
 */
export function pageUrl(path: PagePath, query: QueryValues = {}): `/${string}` {
  const pairs = Object.entries(query)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${key}=${encodeURIComponent(String(value))}`)
  // Build the query separately, so that `path` appears in only one template literal. With two, the type checker would
  // compare all page paths with each other, which is slow.
  const queryText = pairs.length ? `?${pairs.join('&')}` : ''
  return `/${path}${queryText}`
}

/** Splits a page's URL into its path and its decoded query. */
export function parseUrl(url: string): { path: string; query: Query } {
  // The path starts after any "#" and "/", and ends at the first "?".
  const [, path = '', search = ''] = /^[#/]*([^?]*)\??(.*)$/s.exec(url) ?? []
  if (path === webPage) {
    // The website's URL takes up the rest of the query, because it often has a query of its own.
    const [, websiteUrl] = /(?:^|&)url=(.*)$/s.exec(search) ?? []
    if (websiteUrl !== undefined) return { path, query: { url: decodeWebsiteUrl(websiteUrl) } }
  }
  const pairs = search.split('&').filter(Boolean)
  return { path, query: Object.fromEntries(pairs.map(parseQueryPair)) }
}

/** Decodes a website's URL, unless the URL wasn't encoded. */
function decodeWebsiteUrl(url: string) {
  // An encoded URL starts with "https%3A". In a URL that starts with "https://", keep the escape sequences, because
  // they are part of the website's own URL.
  const isPlain = /^[a-z]+:\/\//i.test(url)
  return isPlain ? url : decodeUrlText(url)
}

function parseQueryPair(pair: string) {
  // The value may contain "=" itself.
  const [key = '', ...valueParts] = pair.split('=')
  return [decodeUrlText(key), decodeUrlText(valueParts.join('='))] as const
}
