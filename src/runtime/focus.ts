import { nextTick, watch } from 'vue'
import { closeTopOverlay, activeOverlays } from '@/common/overlays'
import { stack, type Page } from './stack'

/*
 * Moves the focus to whatever has just opened, so that a screen reader announces it and keyboard users continue from
 * there. This file loads together with the list of all pages, after the home tab is visible.
 */

/**
 * The button that the user tapped last. iPhones don't focus a tapped button, so `document.activeElement` isn't enough.
 */
let lastTapped: HTMLElement | null = null

/**
 * Returns the button that a tap on an element triggers. A tap anywhere on a card triggers
 * the button in the card's title.
 */
function findTappedButton(element: Element) {
  const button = element.closest<HTMLElement>('a, button, [role=button]')
  if (button) return button
  const card = element.closest('[role=group], article')
  return card?.querySelector<HTMLElement>('[role=button]') ?? null
}
addEventListener('click', ({ target }) => (lastTapped = findTappedButton(target as Element)), true)

/** Focuses the first of these elements that is visible, without scrolling to it. */
function focusFirstVisible(...elements: (HTMLElement | null | undefined)[]) {
  for (const element of elements) {
    element?.focus({ preventScroll: true })
    // A hidden element doesn't accept the focus.
    if (element && element === document.activeElement) return
  }
}

// ---- pages ----

const getTopPageElement = () => document.querySelector<HTMLElement>('.page:not(.away)')

/** Returns the title in the top page's title bar. If there is none, adds a title that only screen readers announce. */
function getTitleElement({ title, settings }: Page) {
  const visibleTitle = getTopPageElement()?.querySelector<HTMLElement>('[aria-level="1"]')
  if (visibleTitle) return visibleTitle
  const hiddenTitle = document.createElement('b')
  hiddenTitle.className = 'heard'
  hiddenTitle.tabIndex = -1
  hiddenTitle.setAttribute('role', 'heading')
  hiddenTitle.setAttribute('aria-level', '1')
  hiddenTitle.textContent = title || settings.accessibleTitle || ''
  getTopPageElement()?.prepend(hiddenTitle)
  return hiddenTitle
}

/** For each page, the button that the user tapped before opening another page. */
const lastTappedByPage = new WeakMap<Page, HTMLElement | null>()

/** Focuses the title of a new page, or the last tapped button of a page that the user returns to. */
watch(
  () => stack.top,
  async (page, previousPage) => {
    if (previousPage) lastTappedByPage.set(previousPage, lastTapped)
    await nextTick()
    if (!page || stack.top !== page) return
    const title = getTitleElement(page)
    // If there is no previous page, this file has just loaded and the user is already using the first page.
    if (!previousPage) return
    const pageElement = getTopPageElement()
    // Some pages focus an input field themselves.
    if (pageElement?.contains(document.activeElement)) return
    const tappedButton = lastTappedByPage.get(page) ?? null
    focusFirstVisible(pageElement?.contains(tappedButton) ? tappedButton : null, title)
  },
  { immediate: true, flush: 'post' },
)

// ---- dialogs and bottom sheets ----

/**
 * Returns the topmost open dialog. Ignores dialogs without an overlay behind them, because the page stays usable then.
 */
function getTopDialog(): HTMLElement | undefined {
  const dialogs = [...document.querySelectorAll<HTMLElement>('.van-overlay + [role=dialog]')]
  const isOpen = (dialog: HTMLElement) =>
    dialog.getClientRects().length > 0 && !dialog.closest('.away, [class*=-leave-]')
  return dialogs.filter(isOpen).sort((a, b) => Number(b.style.zIndex) - Number(a.style.zIndex))[0]
}

const dialogTitleSelector =
  'h1, h2, h3, .lm-nav b:not(:empty), .lm-box > b, .van-picker__title, .van-calendar__header-title, .van-dialog__header, .van-dialog__message'

/**
 * Tells screen readers which item of a picker wheel is selected, because Vant shows that only by the
 * item's position. The Tab key reaches only the selected item, so that nobody has to tab through a hundred
 * years. The arrow keys turn the wheel.
 */
async function markChosenWheelItems() {
  await nextTick()
  for (const item of getTopDialog()?.querySelectorAll<HTMLElement>('.van-picker-column__item') ?? []) {
    const isSelected = item.matches('[class*=--selected]')
    item.setAttribute('aria-pressed', String(isSelected))
    // A picker for date and time has two tabs. The wheels of the hidden tab stay in the DOM.
    const isInHiddenTab = item.closest('[aria-hidden=true]') !== null
    item.tabIndex = isSelected && !isInHiddenTab ? 0 : -1
  }
}
function turnPickerWheel(event: KeyboardEvent) {
  const item = (event.target as Element).closest('.van-picker-column__item')
  const nextItem = { ArrowUp: item?.previousElementSibling, ArrowDown: item?.nextElementSibling }[event.key]
  if (!(nextItem instanceof HTMLElement)) return
  event.preventDefault()
  nextItem.click()
  nextItem.focus({ preventScroll: true })
}
addEventListener('keydown', turnPickerWheel)
addEventListener('click', () => void markChosenWheelItems())
addEventListener('focusin', () => void markChosenWheelItems())

/** Labels a dialog for screen readers, and focuses its title unless something in the dialog has the focus already. */
function focusDialog(dialog: HTMLElement) {
  const title = dialog.querySelector<HTMLElement>(dialogTitleSelector)
  if (title) {
    title.tabIndex = -1
    // Many dialogs only have the title "提示" (notice), so add their message to the label.
    const message = dialog.querySelector<HTMLElement>('.van-dialog__header ~ * .van-dialog__message')
    const label = `${title.innerText ?? ''} ${message?.innerText ?? ''}`
    dialog.setAttribute('aria-label', label.trim())
  }
  if (!dialog.contains(document.activeElement)) focusFirstVisible(title, dialog)
}

let hiddenElements: Element[] = []
/** Hides everything behind the topmost dialog from screen readers. Returns that dialog, if one is open. */
function hideBehindDialog() {
  hiddenElements.forEach((element) => element.removeAttribute('aria-hidden'))
  hiddenElements = []
  const dialog = getTopDialog()
  if (!dialog) return undefined
  // Hide the siblings of the dialog and of all elements around it, up to the app's frame.
  for (let ancestor: Element | null = dialog; ancestor && ancestor.id !== 'frame'; ancestor = ancestor.parentElement) {
    for (const sibling of ancestor.parentElement?.children ?? []) {
      // An element above the dialog belongs to the dialog, such as a cart's bottom bar or a toast.
      const isAbove = Number(getComputedStyle(sibling).zIndex) >= Number(dialog.style.zIndex)
      if (sibling !== ancestor && !isAbove && !sibling.hasAttribute('aria-hidden')) hiddenElements.push(sibling)
    }
  }
  hiddenElements.forEach((element) => element.setAttribute('aria-hidden', 'true'))
  // A tap on the overlay around the dialog closes the dialog.
  const overlay = dialog.previousElementSibling
  if (overlay?.hasAttribute('role')) overlay.setAttribute('aria-label', '关闭弹窗')
  return dialog
}

/** The button that has opened each overlay. The button gets the focus back when the overlay closes. */
const openers: (HTMLElement | null)[] = []

async function onOverlayCountChange(count: number, previousCount = 0) {
  const isOpening = count > previousCount
  if (isOpening) openers.push(lastTapped)
  // If an overlay has closed, its opener is the first one beyond the new count.
  const opener = openers[count]
  openers.length = count
  // Dialogs appear and disappear one tick later than other overlays.
  await nextTick()
  await nextTick()
  const dialog = hideBehindDialog()
  if (isOpening) {
    if (dialog) focusDialog(dialog)
    return
  }
  // Only move the focus if the closed dialog had it. After a tap beside a dialog, the overlay
  // around the dialog has the focus.
  const { activeElement, body } = document
  const focusedDialog = activeElement?.closest('[role=dialog], .van-overlay')
  const hasLostFocus = activeElement === body || (focusedDialog && focusedDialog !== dialog)
  if (!stack.top || !hasLostFocus) return
  // Another dialog may still be open, or may have just opened. Nothing outside it can be focused then.
  if (dialog && !dialog.contains(opener ?? null)) focusDialog(dialog)
  else focusFirstVisible(opener, getTitleElement(stack.top))
}
watch(() => activeOverlays.size, onOverlayCountChange, { immediate: true, flush: 'sync' })

/** Moves the focus back into the topmost dialog if the user tabs out of it. */
addEventListener('focusin', ({ target }) => {
  const isBehindDialog = (target as Element).closest('[aria-hidden=true]')
  // Focus the dialog itself instead of its title. The next Tab then also reaches a close button before the title.
  if (isBehindDialog) getTopDialog()?.focus({ preventScroll: true })
})

// ---- keyboard ----

// The class `keys` shows which element has the focus, as long as the user navigates with the Tab key.
const { classList } = document.documentElement
addEventListener('pointerdown', () => classList.remove('keys'))

/** Elements that only look like buttons. Text boxes are excluded, because Enter and Space type text there. */
const customButtonSelector = '[role][tabindex="0"]:not(button):not([role=dialog]):not([role=textbox])'

addEventListener('keydown', (event) => {
  const target = event.target as HTMLElement
  if (event.key === 'Tab') classList.add('keys')
  // While the user is composing a Chinese character, Escape belongs to the input method.
  if (event.key === 'Escape' && !event.isComposing) closeTopOverlay()
  // Enter and Space tap a real button by themselves. Do the same for elements that only look like one.
  const isTapKey = event.key === 'Enter' || event.key === ' '
  if (!isTapKey || !target.matches(customButtonSelector)) return
  event.preventDefault()
  if (!event.repeat) target.click()
})
