/*
 * Checks that `parseUrl` reads back what `pageUrl` has written, and that it also copes with URLs
 * from elsewhere. The first test sends one query through both functions; the table pairs a URL
 * with the path and query expected from it.
 */
import { expect, test } from 'vitest'
import { pageUrl, parseUrl } from './pageUrl'

test('reads the same query values from a URL that were written into it', () => {
  const query = { title: 'a&b=c', text: '100% 牛肉?#/+ "好"', empty: '', id: 7, none: undefined, nothing: null }
  const url = pageUrl('pages/index/news', query)
  expect(url).toMatch(/^\/pages\/index\/news\?title=a%26b%3Dc&/)
  // Values come back as text, so the number 7 returns as '7'. The undefined and null entries never
  // reach the URL.
  expect(parseUrl(url)).toEqual({
    path: 'pages/index/news',
    query: { title: 'a&b=c', text: '100% 牛肉?#/+ "好"', empty: '', id: '7' },
  })
  expect(pageUrl('pages/index/news', { id: undefined })).toBe('/pages/index/news')
})

// The `__proto__` row needs `JSON.parse`, because that key in an object literal wouldn't create a
// property.
test.each([
  ['#/pages/a/b?id=1', 'pages/a/b', { id: '1' }],
  ['pages/a/b', 'pages/a/b', {}],
  ['', '', {}],
  ['/pages/a/b?', 'pages/a/b', {}],
  ['/pages/a/b?x&y=&=z&&q=1=2', 'pages/a/b', { x: '', y: '', '': 'z', q: '1=2' }],
  // URLs written by hand, with a "%" that starts no escape sequence.
  ['/pages/a/b?off=20%&name=%E7%89%9B%', 'pages/a/b', { off: '20%', name: '牛%' }],
  ['/pages/a/b?bad=%E7%89', 'pages/a/b', { bad: '%E7%89' }],
  ['/pages/a/b?__proto__=1', 'pages/a/b', JSON.parse('{"__proto__":"1"}')],
  // Everything after "url=" belongs to the website's URL, whether it is encoded or not.
  [
    '/pages/publicPage/web?url=https://a.cn/b?c=1&next=%26d#e',
    'pages/publicPage/web',
    { url: 'https://a.cn/b?c=1&next=%26d#e' },
  ],
  [
    '/pages/publicPage/web?title=x&url=https%3A%2F%2Fa.cn%3Fc%3D1%26d',
    'pages/publicPage/web',
    { url: 'https://a.cn?c=1&d' },
  ],
])('parses %s', (url, path, query) => {
  expect(parseUrl(url)).toEqual({ path, query })
})
