import type { PagePath } from '../src/runtime/pages.ts'
import type { QueryValues } from '../src/runtime/pageUrl.ts'
import { setFault, type Corruption } from '../server/faults.ts'
import { edges, type Phone } from './phone.ts'

/** How the runs over all pages and `npm run look` try a page: what is wrong with the answers it gets. */
export const runs = {
  good: [],
  missing: ['missing'],
  kinds: ['text', 'kind'],
  long: ['long', 'ids', 'gaps'],
  parts: ['parts'],
  payload: ['payload'],
  refused: [],
} satisfies Record<string, Corruption[]>
export type Run = keyof typeof runs

/** Without these the user isn't recognised, and is sent away from the page that is tried. */
const identity = {
  '/api/user/userInfo': ['id'],
  '/api/merchant/getMerchant': ['id'],
  '/api/merchant/Merchant_status': ['status', 'jiankong_status'],
  '/api/merchant/merTzStatus': ['new_type'],
  '/api/niu/checkAuth': ['auth'],
  '/api/run_order/staffLogin': ['merchant_message_id'],
}

/** Damages all answers from now on, as the run says, or refuses them. */
export function begin(run: Run) {
  const damage = runs[run]
  const refuses = run === 'refused'
  setFault({ path: '/api/*', ...(damage.length && { damage }), ...(refuses && { refuse: '系统繁忙' }) })
  for (const [path, keeps] of Object.entries(identity)) {
    setFault({ path, ...(damage.length && { keeps }), ...(refuses && { refuse: undefined }) })
  }
}

/** What is wrong with a page, once its run has begun. */
export const faultsOf = (run: Run, phone: Phone, path: PagePath, query?: QueryValues) =>
  run === 'good' ? withGoodAnswers(phone, path, query) : withDamagedAnswers(run, phone, path, query)

const words = { ...edges, wordsOnly: true } as const
/** What has no name in its record can't say it. */
const all = { ...edges, named: true } as const

/** Runs in the browser: what the page on top says, and what anybody could see that is wrong with it, or with its words. */
async function look({
  top: clock,
  bottom: homeBar,
  wordsOnly,
  named,
}: typeof edges & { wordsOnly?: true; named?: true }) {
  const page = document.querySelector<HTMLElement>('[data-page]:not(.away)')!
  const scroller = page.querySelector<HTMLElement>('.scroller') ?? page
  const content = page.querySelector<HTMLElement>('.scroller > .content') ?? page
  const faults = new Set<string>()
  // What is still moving has another size; what turns for ever has no end.
  const moving = document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
  for (const one of moving) one.finish()
  // What was fading away is gone then: the question of the page before, for one.
  if (moving.length) await new Promise(requestAnimationFrame)
  // Nor does the frame wait for what has just opened.
  document.querySelector<HTMLElement>('#frame')!.style.pointerEvents = ''
  const short = (text: string) => text.trim().replace(/\s+/g, ' ').slice(0, 24)

  if (page.querySelector('.lm-bone, [aria-label=加载中]')?.checkVisibility()) faults.add('still waits')

  const fields = [...document.querySelectorAll<HTMLInputElement>('input, textarea')]
  const lines = [
    document.body.innerText,
    ...fields.filter((field) => field.checkVisibility()).flatMap(({ value, placeholder }) => [value, placeholder]),
  ]
    .flatMap((text) => text.split('\n'))
    .map((line) => line.trim())
    .filter(Boolean)
  for (const line of lines) {
    if (/\b(undefined|null|NaN)\b|\[object Object\]/.test(line)) faults.add(`says "${short(line)}"`)
  }
  if (!content.innerText.trim() && !content.querySelector('img, svg, canvas, video, iframe, input, .i')) {
    faults.add('is blank')
  }
  const chosen = [...document.querySelectorAll<HTMLElement>('[aria-selected=true]')]
    .filter((one) => one.checkVisibility())
    // How many wait there is told later.
    .map((one) => short(one.innerText.replace(/\s*\d+$/, '')))
  if (wordsOnly) return { lines, chosen, faults: [...faults] }

  const own = ['tabBar/', 'third_goods/cart/cart', '/guide1', '/guide2', '/downloadApp']
  if (!own.some((name) => page.dataset.page!.includes(name)) && !page.querySelector('[aria-label=返回]')) {
    faults.add('has no way back')
  }
  if ([page, scroller].some(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth)) {
    faults.add('is wider than the screen')
  }

  const visible = [...document.querySelectorAll<HTMLElement>('#frame *')].filter(
    (one) => one.checkVisibility({ visibilityProperty: true, opacityProperty: true }) && !one.closest('.van-toast'),
  )
  // Vue keeps what listens to taps in a property of the element.
  const listens = (one: HTMLElement) =>
    Object.getOwnPropertySymbols(one).some(
      (key) => key.description === '_vei' && 'onClick' in (one as unknown as Record<symbol, object>)[key]!,
    )
  const isNamed = (one: HTMLElement) => one.matches('button, a[href], [role=button]')
  // The whole row of a field takes taps; an article listens for its links; a tap on the title of a card is the card's.
  const isButton = (one: HTMLElement) =>
    one.matches('button, a[href]') || (listens(one) && (isNamed(one) || !one.closest('.van-field, .rich')))
  const tappable = new Set(visible.filter(isButton))
  const opens = (one: HTMLElement | null): boolean => Boolean(one && (tappable.has(one) || opens(one.parentElement)))

  // What those hear who can't see the screen.
  const says = (one: HTMLElement) =>
    [one, ...one.querySelectorAll<HTMLElement>('[aria-label], [alt]')].some(
      (part) => part.innerText?.trim() || part.ariaLabel || part.getAttribute('alt'),
    )
  if (![...page.querySelectorAll<HTMLElement>('[aria-level="1"]')].some(says)) faults.add('has no title')
  for (const one of named ? visible : []) {
    if (isNamed(one) && !says(one)) faults.add(`has a button without a name: ${one.className || one.innerHTML}`)
    if (!(one instanceof HTMLInputElement || one instanceof HTMLTextAreaElement) || one.type === 'file') continue
    if (!one.placeholder && !one.ariaLabel && ![...(one.labels ?? [])].some(says)) {
      faults.add(`has a field without a label: ${one.className || one.type}`)
    }
  }

  // A text that is cut can be read where its row leads, or elsewhere on the page.
  const text = lines.join('\n')
  for (const one of visible) {
    const [tooWide, tooHigh] = [one.scrollWidth > one.clientWidth + 1, one.scrollHeight > one.clientHeight + 1]
    if (!tooWide && !tooHigh) continue
    const { textOverflow, webkitLineClamp, overflowX } = getComputedStyle(one)
    const cut = (tooWide && textOverflow === 'ellipsis') || (tooHigh && webkitLineClamp !== 'none')
    const whole = one.innerText.trim()
    if (cut && overflowX !== 'visible' && whole && !opens(one) && text.split(whole).length <= 2) {
      faults.add(`cuts "${short(whole)}"`)
    }
  }

  const at = scroller.scrollTop
  const hits = (one: HTMLElement, x: number, y: number) => one.contains(document.elementFromPoint(x, y))
  const kinds = new Set<string>()
  for (const one of tappable) {
    const { height, width } = one.getBoundingClientRect()
    // Of things that look the same, one is enough.
    const kind = `${one.tagName} ${one.className} ${one.parentElement?.className}`
    if (!height || !width || height > 43 || kinds.has(kind)) continue
    kinds.add(kind)
    one.scrollIntoView({ block: 'center', inline: 'nearest', behavior: 'instant' })
    const box = one.getBoundingClientRect()
    const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
    // Something else lies over it, or it stands outside what can be scrolled to.
    if (!hits(one, x, y) || y < 21 || y > innerHeight - 21) continue
    if (hits(one, x, y - 21) && hits(one, x, y + 21)) continue
    const name = /\D/.test(one.innerText.trim()) ? one.innerText : one.ariaLabel || one.className || one.tagName
    faults.add(`has a button of ${Math.round(height)} px: ${short(name)}`)
  }

  /** Words that stand at this height, with nothing before them. */
  const wordsAt = (y: number) => {
    const found = new Set<string>()
    for (let x = 8; x < innerWidth; x += 12) {
      const one = document.elementFromPoint(x, y)
      for (const node of one?.childNodes ?? []) {
        if (node.nodeType !== Node.TEXT_NODE || !node.textContent?.trim()) continue
        const range = document.createRange()
        range.selectNodeContents(node)
        const boxes = [...range.getClientRects()]
        if (boxes.some((box) => box.left <= x && box.right >= x && box.top <= y && box.bottom >= y)) {
          found.add(short(node.textContent))
        }
      }
    }
    return found
  }
  const lies = (words: Set<string>, where: string) =>
    words.size && faults.add(`"${[...words][0]}" lies under the ${where}`)
  /** The clock gets a ground of its own once the page has been told that it is scrolled. */
  const scrollTo = async (top: number) => {
    scroller.scrollTo({ top, behavior: 'instant' })
    await new Promise(requestAnimationFrame)
    await new Promise(requestAnimationFrame)
  }
  await scrollTo(0)
  for (const y of [clock / 4, clock / 2, clock - 8]) lies(wordsAt(y), 'clock')
  await scrollTo(150)
  if (scroller.scrollTop > 20)
    for (const y of [clock / 4, clock / 2, clock - 8]) lies(wordsAt(y), 'clock when scrolled')
  // Measured at once, before the end asks for more rows.
  scroller.scrollTo({ top: scroller.scrollHeight, behavior: 'instant' })
  for (const y of [homeBar - 6, homeBar / 2, 4]) lies(wordsAt(innerHeight - y), 'home bar')
  scroller.scrollTo({ top: at, behavior: 'instant' })

  return { lines, chosen, faults: [...faults] }
}

/** Figures, and words that something isn't there: nobody may say so before he knows. */
const isFact = (line: string) => /\d|没有|暂无|还没|未|无$|为空|不是/.test(line) && !/加载|没有查到|重试/.test(line)

/** Who can't be recognised is turned away, and what he then reads is another page's. */
const stands = async (phone: Phone, path: PagePath) =>
  (await phone.page.locator(`[data-page="${path}"]:not(.away)`).count()) > 0

/** Looks once all is there. Some pages lead on by themselves: that the next one is just loading is no fault of theirs. */
async function lookAtAll(phone: Phone, path: PagePath, how: Parameters<typeof look>[0]) {
  await phone.isDrawn()
  const seen = await phone.page.evaluate(look, how)
  const faults = (await stands(phone, path)) ? seen.faults : seen.faults.filter((fault) => fault !== 'still waits')
  return { ...seen, faults }
}

/** Opens a page while the answers are under way, then with all of them, then when they get lost. */
async function withGoodAnswers(phone: Phone, path: PagePath, query?: QueryValues) {
  await phone.hold()
  await phone.relaunch(path, query)
  const early = await phone.page.evaluate(look, words)
  await phone.release()
  const { lines, chosen, faults } = await lookAtAll(phone, path, all)
  // Seconds that are counted down go on meanwhile, and so does the phone's clock.
  const isNow = (line: string) => Math.abs(Date.parse(line) - Date.now()) < 60_000
  const ticks = (line: string) =>
    isNow(line) || (/^\d+$/.test(line) && [1, 2, 3, 4, 5].some((s) => lines.includes(`${+line - s}`)))
  const wrong = (before: string[]) => before.filter((line) => isFact(line) && !lines.includes(line) && !ticks(line))
  faults.push(...wrong(early.lines).map((line) => `says too early "${line.slice(0, 24)}"`))
  // How many wait there may follow its name later.
  const moved = early.chosen.filter((tab) => !chosen.some((one) => one.startsWith(tab)))
  if (chosen.length) faults.push(...moved.map((tab) => `opens at "${tab}", then moves to another tab`))
  faults.push(...phone.refused.splice(0).map((why) => `is refused ${why}`))

  await phone.lose()
  await phone.relaunch(path, query)
  const lost = await phone.page.evaluate(look, words)
  const stays = await stands(phone, path)
  await phone.release()
  phone.refused.length = 0
  if (stays) faults.push(...wrong(lost.lines).map((line) => `says without an answer "${line.slice(0, 24)}"`))
  return [...new Set([...phone.errors.splice(0), ...faults])]
}

/** What only an answer can say: a server that refuses hasn't said that there is none. */
const isNone = (line: string) => /暂无|还没有|您还不是|(^|\D)0张/.test(line)

async function withDamagedAnswers(run: Run, phone: Phone, path: PagePath, query?: QueryValues) {
  await phone.relaunch(path, query)
  // How a page is set shows with good answers, and with long ones.
  const { lines, faults } = await lookAtAll(phone, path, run === 'long' ? edges : words)
  const none = run === 'refused' && (await stands(phone, path)) ? lines.filter(isNone) : []
  if (none.length) {
    // What stands before any answer tells of the phone itself: what is chosen there, or kept.
    await phone.hold()
    await phone.relaunch(path, query)
    const early = await phone.page.evaluate(look, words)
    await phone.release()
    // What the page before has said in passing may still have been there, and doesn't come again.
    await phone.relaunch(path, query)
    await phone.isDrawn()
    const again = await phone.page.evaluate(look, words)
    const said = none.filter((line) => !early.lines.includes(line) && again.lines.includes(line))
    faults.push(...said.map((line) => `says though it was refused "${line.slice(0, 24)}"`))
  }
  phone.refused.length = 0
  // A damaged address leads to no picture.
  const errors = phone.errors.splice(0).filter((error) => !error.includes('Failed to load resource'))
  return [...new Set([...errors, ...faults])]
}
