import { nextTick, watch } from 'vue'
import { closeTopOverlay, activeOverlays } from '@/common/overlays'
import { stack, type Page } from './stack'

/**
 * The focus tells whoever can't see the screen what has come and where he is, and whoever uses keys goes on from there.
 * It comes with the list of all pages, since the home tab stands sooner without it.
 */

/** What was tapped last: iPhones give a button no focus for that. */
let lastTapped: HTMLElement | null = null
/** A tap anywhere on a card is its title's. */
const findButton = (place: Element) =>
  place.closest<HTMLElement>('a, button, [role=button]') ??
  place.closest('[role=group], article')?.querySelector<HTMLElement>('[role=button]') ??
  null
addEventListener('click', ({ target }) => (lastTapped = findButton(target as Element)), true)

/** The first of these that shows gets the focus. What is scrolled stays where it is. */
function focusFirstVisible(...places: (HTMLElement | null | undefined)[]) {
  places.some((place) => {
    place?.focus({ preventScroll: true })
    return place && place === document.activeElement
  })
}

// ---- pages ----

const getTopPageElement = () => document.querySelector<HTMLElement>('.page:not(.away)')

/** The title on the bar. Where none stands there, one is heard. */
function getTitleElement({ title, settings }: Page) {
  const shown = getTopPageElement()?.querySelector<HTMLElement>('[aria-level="1"]')
  if (shown) return shown
  const heard = document.createElement('b')
  heard.className = 'heard'
  heard.tabIndex = -1
  heard.setAttribute('role', 'heading')
  heard.setAttribute('aria-level', '1')
  heard.textContent = title || settings.accessibleTitle || ''
  getTopPageElement()?.prepend(heard)
  return heard
}

/** What was tapped on each page when another one came. */
const lastTappedByPage = new WeakMap<Page, HTMLElement | null>()

/** A new page says its title; who comes back is where he was. A field that the page itself has chosen stays so. */
watch(
  () => stack.top,
  async (page, before) => {
    if (before) lastTappedByPage.set(before, lastTapped)
    await nextTick()
    if (!page || stack.top !== page) return
    const title = getTitleElement(page)
    const place = lastTappedByPage.get(page)
    // The first page has been there for a while.
    if (before && !getTopPageElement()?.contains(document.activeElement))
      focusFirstVisible(getTopPageElement()?.contains(place ?? null) ? place : null, title)
  },
  { immediate: true, flush: 'post' },
)

// ---- sheets and questions ----

/** The one on top. What leaves the page in reach has no shade behind it. */
const getTopDialog = () =>
  [...document.querySelectorAll<HTMLElement>('.van-overlay + [role=dialog]')]
    .filter((box) => box.getClientRects().length && !box.closest('.away, [class*=-leave-]'))
    .sort((a, b) => Number(b.style.zIndex) - Number(a.style.zIndex))[0]

const dialogTitleSelector =
  'h1, h2, h3, .lm-nav b:not(:empty), .lm-box > b, .van-picker__title, .van-calendar__header-title, .van-dialog__header, .van-dialog__message'

/** The kit shows what is chosen on a wheel by its place alone. Nobody tabs through a hundred years: arrows turn it. */
async function markChosenWheelItems() {
  await nextTick()
  for (const one of getTopDialog()?.querySelectorAll<HTMLElement>('.van-picker-column__item') ?? []) {
    const chosen = one.matches('[class*=--selected]')
    one.setAttribute('aria-pressed', String(chosen))
    // The wheels of the day stay beside those of the time.
    one.tabIndex = chosen && !one.closest('[aria-hidden=true]') ? 0 : -1
  }
}
function turnWheel(event: KeyboardEvent) {
  const from = (event.target as Element).closest('.van-picker-column__item')
  const way = { ArrowUp: from?.previousElementSibling, ArrowDown: from?.nextElementSibling }[event.key]
  if (!(way instanceof HTMLElement)) return
  event.preventDefault()
  way.click()
  way.focus({ preventScroll: true })
}
addEventListener('keydown', turnWheel)
for (const moment of ['click', 'focusin']) addEventListener(moment, () => void markChosenWheelItems())

function focusDialog(box: HTMLElement) {
  const title = box.querySelector<HTMLElement>(dialogTitleSelector)
  if (title) {
    title.tabIndex = -1
    // "提示" alone says nothing.
    const message = box.querySelector<HTMLElement>('.van-dialog__header ~ * .van-dialog__message')
    box.setAttribute(
      'aria-label',
      [title, message]
        .map((one) => one?.innerText ?? '')
        .join(' ')
        .trim(),
    )
  }
  if (!box.contains(document.activeElement)) focusFirstVisible(title, box)
}

/** What the one on top covers is out of reach. */
let hiddenElements: Element[] = []
function hideBehindDialog() {
  hiddenElements.forEach((one) => one.removeAttribute('aria-hidden'))
  hiddenElements = []
  const box = getTopDialog()
  for (let at: Element | null | undefined = box; box && at && at.id !== 'frame'; at = at.parentElement) {
    for (const one of at.parentElement?.children ?? []) {
      // What stands above it is there for it: the bar of a cart, a message.
      const isAbove = Number(getComputedStyle(one).zIndex) >= Number(box.style.zIndex)
      if (one !== at && !isAbove && !one.hasAttribute('aria-hidden')) hiddenElements.push(one)
    }
  }
  hiddenElements.forEach((one) => one.setAttribute('aria-hidden', 'true'))
  // A tap beside it closes it.
  const shade = box?.previousElementSibling
  if (shade?.hasAttribute('role')) shade.setAttribute('aria-label', '关闭弹窗')
  return box
}

/** What was tapped before each thing that lies open: there the focus goes back. */
const openers: (HTMLElement | null)[] = []
watch(
  () => activeOverlays.size,
  async (now, before = 0) => {
    if (now > before) openers.push(lastTapped)
    const [opener] = openers.slice(now)
    openers.length = now
    // Questions are drawn a moment after they were asked, and go as slowly.
    await nextTick()
    await nextTick()
    const box = hideBehindDialog()
    if (now > before) return box && focusDialog(box)
    const { activeElement, body } = document
    // A tap beside it gives its shade the focus.
    const inside = activeElement?.closest('[role=dialog], .van-overlay')
    if (!stack.top || (activeElement !== body && (!inside || inside === box))) return
    // What still lies open, or has just followed, keeps all else out of reach.
    if (box && !box.contains(opener ?? null)) focusDialog(box)
    else focusFirstVisible(opener, getTitleElement(stack.top))
  },
  { immediate: true, flush: 'sync' },
)

addEventListener('focusin', ({ target }) => {
  const box = (target as Element).closest('[aria-hidden=true]') && getTopDialog()
  // What closes it may stand before its title: the next key leads there.
  box?.focus({ preventScroll: true })
})

// ---- keys ----

const { classList } = document.documentElement
addEventListener('pointerdown', () => classList.remove('keys'))

/** What only looks like a button is tapped by the same keys as one, and Escape closes what the back key would. */
addEventListener('keydown', (event) => {
  const target = event.target as HTMLElement
  if (event.key === 'Tab') classList.add('keys')
  // A field may take it for itself, while one chooses a character.
  if (event.key === 'Escape' && !event.isComposing) closeTopOverlay()
  // In an article they are typed.
  const taps = '[role][tabindex="0"]:not(button):not([role=dialog]):not([role=textbox])'
  if (!/^(Enter| )$/.test(event.key) || !target.matches(taps)) return
  event.preventDefault()
  if (!event.repeat) target.click()
})
