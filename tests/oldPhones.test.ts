/*
 * Takes newer built-in methods away from the browser, opens a news page and checks that the page
 * still renders and that the methods work again.
 */
import { expect, test } from 'vitest'
import { openPhone } from './browser.ts'

test('adds the JavaScript methods that an old web view lacks', async () => {
  const phone = await openPhone({ as: '林小满' })
  // The script runs before those of the page, so the app starts without these methods. It has to
  // be registered before the page is opened.
  await phone.page.addInitScript(() => {
    const missingMethods: [object, string[]][] = [
      [Array.prototype, ['at', 'findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'with']],
      [String.prototype, ['at', 'replaceAll']],
      [Element.prototype, ['replaceChildren']],
      [CanvasRenderingContext2D.prototype, ['roundRect']],
      [Object, ['hasOwn']],
      [Promise, ['allSettled']],
      [AbortSignal, ['timeout']],
      [URL, ['canParse']],
    ]
    for (const [owner, names] of missingMethods) {
      for (const name of names) Reflect.deleteProperty(owner, name)
    }
  })
  await phone.openPage('pages/index/newsDetail', { id: 301 })
  await phone.expectText('头一批新米')
  // The inputs include edge cases: `with(-1, 4)` replaces the last element, `findLastIndex`
  // returns -1 without a match, and a relative URL is valid only with a base.
  expect(
    await phone.page.evaluate(() => [
      [1, 2, 3].at(-1),
      [3, 1, 2].toSorted(),
      [1, 2, 3].toReversed(),
      [1, 2, 3].toSpliced(1, 1),
      [1, 2, 3].with(-1, 4),
      [1, 2, 3].findLast((number) => number < 3),
      [1, 2, 3].findLastIndex((number) => number > 3),
      'a.b.c'.replaceAll('.', '-'),
      [URL.canParse('a'), URL.canParse('a', 'https://b.c')],
    ]),
  ).toEqual([3, [1, 2, 3], [3, 2, 1], [1, 3], [1, 2, 4], 2, -1, 'a-b-c', [false, true]])
})
