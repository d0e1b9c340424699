import { expect, test } from 'vitest'
import { articles } from '../server/data/news.ts'
import { openPhone } from './browser.ts'

const harms = [
  ['a script', '新米<script>window.harmed = true</script>', '新米'],
  [
    'a handler',
    '<b onclick="harmed = true">米</b><img src="data:," onerror="harmed = true">',
    '<b>米</b><img src="data:," hidden="">',
  ],
  ['a script as a link', '<a href=" javascript:harmed = true">看</a>', '<a>看</a>'],
  ['a frame', '新米<iframe src="/"></iframe>', '新米'],
  ['a form', '<form action="https://a.town">密码<input name="p"></form>', '密码'],
  ['a style', '<style>* { display: none }</style>新米', '新米'],
  [
    'a layer over the page',
    '<p class="van-overlay" style="position: fixed; color: red">看</p>',
    '<p style="color: red;">看</p>',
  ],
] as const

test('articles from outside do no harm, and their links open within the app', async () => {
  const article = articles[0]!
  const before = article.details
  article.details = `${harms.map(([, html]) => `<section>${html}</section>`).join('')}<a href="https://a.town/?a=1">网页</a>`
  try {
    const phone = await openPhone()
    await phone.open('pages/index/newsDetail', { id: article.id })
    await phone.sees('网页')
    const shown = await phone.page.locator('.rich section').evaluateAll((all) => all.map((one) => one.innerHTML))
    expect(shown).toEqual(harms.map(([, , rest]) => rest))
    await phone.page.locator('.rich section').nth(2).getByText('看').tap()
    expect(await phone.page.evaluate(() => 'harmed' in window)).toBe(false)
    await phone.tap('网页')
    await phone.isAt('pages/publicPage/web')
    // The browser names each handler that it finds while the article is still being cleaned, where none can run.
    phone.errors.length = 0
  } finally {
    article.details = before
  }
})

test('an article whose reader did not load can be opened again', async () => {
  const phone = await openPhone()
  await phone.page.route(/sanitizeHtml-.*\.js/, (route) => route.abort(), { times: 1 })
  await phone.open('pages/index/newsDetail', { id: 302 })
  await phone.tap('重试')
  await phone.page.locator('.rich p').first().waitFor()
  phone.errors.length = 0
})
