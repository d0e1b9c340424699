import { expect, test } from 'vitest'
import { articles } from '../server/data/news.ts'
import { openPhone } from './browser.ts'

/** Examples of harmful HTML: what is harmful, the HTML in the article, and the HTML that the app shows instead. */
const harmfulExamples = [
  ['a script', '新米<script>window.harmed = true</script>', '新米'],
  [
    'an event handler',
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

test('removes harmful HTML from articles, and opens their links inside the app', async () => {
  const article = articles[0]!
  const originalDetails = article.details
  article.details = `${harmfulExamples.map(([, html]) => `<section>${html}</section>`).join('')}<a href="https://a.town/?a=1">网页</a>`
  try {
    const phone = await openPhone()
    await phone.openPage('pages/index/newsDetail', { id: article.id })
    await phone.expectText('网页')
    const shownHtml = await phone.page
      .locator('.rich section')
      .evaluateAll((sections) => sections.map((section) => section.innerHTML))
    expect(shownHtml).toEqual(harmfulExamples.map(([, , safeHtml]) => safeHtml))
    const scriptLinkIndex = harmfulExamples.findIndex(([name]) => name === 'a script as a link')
    await phone.page.locator('.rich section').nth(scriptLinkIndex).getByText('看').tap()
    expect(await phone.page.evaluate(() => 'harmed' in window)).toBe(false)
    await phone.tap('网页')
    await phone.expectPage('pages/publicPage/web')
    // The browser logs an error for each event handler in the article. The app removes them before they can run.
    phone.errors.length = 0
  } finally {
    article.details = originalDetails
  }
})

test('offers a retry if the code that displays articles doesn’t load', async () => {
  const phone = await openPhone()
  await phone.page.route(/sanitizeHtml-.*\.js/, (route) => route.abort(), { times: 1 })
  await phone.openPage('pages/index/newsDetail', { id: 302 })
  await phone.tap('重试')
  await phone.page.locator('.rich p').first().waitFor()
  // The browser has logged an error for the file that it couldn't load.
  phone.errors.length = 0
})
