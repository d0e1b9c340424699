import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { received, setSwitch, type Switch } from '../server/switches.ts'
import { openPhone, type Phone } from './browser.ts'
import { builtPages, samples } from './samples.ts'

/** Opens every page, on four phones at once; gives back what `look` finds wrong with them. */
async function tryAll(look: (phone: Phone) => Promise<string[]>) {
  const faults: string[] = []
  const queue = [...builtPages]
  const person = { as: '林小满' }
  const tryNext = async () => {
    let phone = await openPhone(person)
    for (let path = queue.shift(); path; path = queue.shift()) {
      await phone.relaunch(path, samples[path])
      faults.push(...[...phone.errors.splice(0), ...(await look(phone))].map((fault) => `${path}: ${fault}`))
      // Some pages sign out.
      if (!(await phone.page.evaluate(() => localStorage.token_mobile))) phone = await openPhone(person)
    }
  }
  await Promise.all([1, 2, 3, 4].map(tryNext))
  return faults
}

const isBlank = ({ page }: Phone) =>
  page.locator('.page:not(.away) .content').evaluate((content: HTMLElement) => {
    return !content.innerText.trim() && !content.querySelector('img, svg, canvas, video, iframe, input, .i')
  })

test('every page says its title', () => {
  const untitled = builtPages.filter((path) => !/window: \{[^}]*\btitle:/.test(readFileSync(`src/${path}.vue`, 'utf8')))
  expect(untitled).toEqual([])
})

test('every page shows something sensible', { timeout: 600_000 }, async () => {
  const faults = await tryAll(async (phone) => {
    const [words, tooWide] = await phone.page.evaluate(() => {
      const fields = [...document.querySelectorAll('input, textarea')] as HTMLInputElement[]
      const texts = [document.body.innerText, ...fields.flatMap(({ value, placeholder }) => [value, placeholder])]
      const parts = [...document.querySelectorAll('.page:not(.away), .page:not(.away) .scroller')]
      return [
        texts.flatMap((text) => text.match(/.*(\b(undefined|null|NaN)\b|\[object Object\]).*/g) ?? []),
        parts.some(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth),
      ] as const
    })
    const unanswered = received.filter(({ code }) => code === 404).map(({ path }) => path)
    return [
      ...words.map((line) => `says "${line}"`),
      ...(tooWide ? ['is wider than the screen'] : []),
      ...((await isBlank(phone)) ? ['is blank'] : []),
      ...phone.asked
        .splice(0)
        .filter((path) => unanswered.includes(path))
        .map((path) => `nobody answers ${path}`),
    ]
  })
  expect(faults).toEqual([])
})

test.each<Switch['damage']>(['missing', 'null', 'text', 'long'])(
  'no page breaks when fields of the replies are damaged: %s',
  { timeout: 600_000 },
  async (damage) => {
    setSwitch({ path: '/api/*', damage })
    const faults = await tryAll(async (phone) => ((await isBlank(phone)) ? ['is blank'] : []))
    // A damaged address leads to no picture.
    expect(faults.filter((fault) => !fault.includes('Failed to load resource'))).toEqual([])
  },
)
