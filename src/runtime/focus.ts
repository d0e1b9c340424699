import { nextTick, watch } from 'vue'
import { isTextField } from '@/common/isTextField'
import { closeTopOverlay, activeOverlays } from '@/common/overlays'
import { stack, type Page } from './stack'

/*
 * Makes the app usable with a screen reader or a keyboard. When a page or a dialog opens, the focus moves there, so
 * that a screen reader announces it. This file loads after the home tab is visible, together with the list of all
 * pages.
 */

// ---- tapped buttons ----

interface TappedButton {
  element: HTMLElement
  /**
   * An empty range in the button. If the page removes the button, the browser moves the range to the place where the
   * button was.
   */
  place: Range
}

/**
 * The button that the user tapped last. iPhones don't focus a tapped button, so `document.activeElement` isn't enough.
 */
let lastTapped: TappedButton | null = null

/** Sets `lastTapped`. If the button then disappears, `restoreLostFocus` focuses the next one. */
function trackTappedButton(element: HTMLElement | null) {
  lastTapped = null
  if (!element) return
  const place = new Range()
  place.setStart(element, 0)
  lastTapped = { element, place }
  watchForRemovedButton()
}

const buttonSelector = 'a, button, [role=button]'

/**
 * Returns the button that a tap on an element triggers, or null if there is none. A tap anywhere on a card triggers the
 * button in the card's title.
 */
function findTappedButton(element: Element) {
  const button = element.closest<HTMLElement>(buttonSelector)
  if (button) return button
  const card = element.closest('[role=group], article')
  return card?.querySelector<HTMLElement>('[role=button]') ?? null
}
addEventListener('click', ({ target }) => trackTappedButton(findTappedButton(target as Element)), true)

/** Focuses the first of these elements that is visible, without scrolling to it. */
function focusFirstVisible(...elements: (HTMLElement | null | undefined)[]) {
  for (const element of elements) {
    element?.focus({ preventScroll: true })
    // Hidden elements don't accept the focus, so try the next one.
    if (element && element === document.activeElement) return
  }
}

/** Returns the buttons that come after `place` in `container`, which is a page or a dialog. */
function findButtonsAfter(place: Range, container: Element) {
  const overlay = container.closest(overlaySelector)
  const buttons = [...container.querySelectorAll<HTMLElement>(buttonSelector)]
  return buttons.filter((button) => {
    const isInOtherOverlay = button.closest(overlaySelector) !== overlay
    // If one of the buttons behind a row got the focus, the row would open as if the user had swiped it.
    const isBehindRow = button.closest('.van-swipe-cell__right') !== null
    const isAfterPlace = place.comparePoint(button, 0) > 0
    return !isInOtherOverlay && !isBehindRow && isAfterPlace
  })
}

/**
 * Returns the footer of the list that contains `place`, and makes the footer focusable. The footer shows text such as
 * "没有更多了" (no more rows).
 */
function getFocusableListFooter(place: Range) {
  const list = (place.startContainer as Element).closest('.list')
  const footer = list?.querySelector<HTMLElement>('.columns ~ footer')
  if (footer) footer.tabIndex = -1
  return footer
}

/**
 * Focuses a tapped button. If it has disappeared, focuses what comes next: another button, the end of the list, or else
 * the title of the page. If a dialog is open, the focus stays in the dialog.
 */
function focusButtonOrNextElement(button: TappedButton | null | undefined, dialog?: HTMLElement) {
  const container = dialog ?? getTopPageElement()
  if (!container || !stack.top) return
  const isInContainer = button && container.contains(button.place.startContainer)
  const elements = isInContainer
    ? [button.element, ...findButtonsAfter(button.place, container), getFocusableListFooter(button.place)]
    : []
  focusFirstVisible(...elements, dialog ? null : getOrCreatePageTitleElement(stack.top))
  if (dialog) labelAndFocusDialog(dialog)
  // Track the focused button as well, because it may also disappear, for example when the list reloads.
  trackTappedButton(findTappedButton(document.activeElement!))
}

// ---- pages ----

/** Returns the element of the visible page. Covered pages have the class `away`. */
const getTopPageElement = () => document.querySelector<HTMLElement>('.page:not(.away)')

/** Returns the title in the top page's title bar. If there is none, adds a title that only screen readers announce. */
function getOrCreatePageTitleElement({ title, settings }: Page) {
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
const lastTappedByPage = new WeakMap<Page, TappedButton | null>()

/** Focuses the title of a new page, or the last tapped button of a page that the user returns to. */
watch(
  () => stack.top,
  async (page, previousPage) => {
    if (previousPage) lastTappedByPage.set(previousPage, lastTapped)
    lastTapped = null
    await nextTick()
    if (!page || stack.top !== page) return
    getOrCreatePageTitleElement(page)
    // If there is no previous page, this file has only just loaded and the user is already using the page. So don't
    // move the focus.
    if (!previousPage) return
    // Some pages focus an input field themselves.
    if (getTopPageElement()?.contains(document.activeElement)) return
    focusButtonOrNextElement(lastTappedByPage.get(page))
  },
  { immediate: true, flush: 'post' },
)

// ---- dialogs and bottom sheets ----

/**
 * Returns the topmost open dialog, if there is one. Ignores dialogs without an overlay behind them, because the page
 * stays usable while they are open.
 */
function findTopDialog(): HTMLElement | undefined {
  const dialogs = [...document.querySelectorAll<HTMLElement>('.van-overlay + [role=dialog]')]
  function isOpen(dialog: HTMLElement) {
    const isVisible = dialog.getClientRects().length > 0
    const isClosingOrCovered = dialog.closest('[class*=-leave-], .away') !== null
    return isVisible && !isClosingOrCovered
  }
  const [topDialog] = dialogs.filter(isOpen).sort((a, b) => Number(b.style.zIndex) - Number(a.style.zIndex))
  return topDialog
}

const dialogTitleSelector =
  'h1, h2, h3, .lm-nav b:not(:empty), .lm-box > b, .van-picker__title, .van-calendar__header-title, .van-dialog__header, .van-dialog__message'

/**
 * Labels a dialog for screen readers. Also focuses its title, unless an element in the dialog already has the focus.
 */
function labelAndFocusDialog(dialog: HTMLElement) {
  const title = dialog.querySelector<HTMLElement>(dialogTitleSelector)
  if (title) {
    title.tabIndex = -1
    // The title of many dialogs is just "提示" (notice), so add the message to the label.
    const message = dialog.querySelector<HTMLElement>('.van-dialog__header ~ * .van-dialog__message')
    const label = `${title.innerText ?? ''} ${message?.innerText ?? ''}`
    dialog.setAttribute('aria-label', label.trim())
  }
  if (!dialog.contains(document.activeElement)) focusFirstVisible(title, dialog)
}

let hiddenElements: Element[] = []
/** Hides everything behind the topmost dialog from screen readers. Returns the dialog, or undefined if none is open. */
function hideContentBehindDialog() {
  hiddenElements.forEach((element) => element.removeAttribute('aria-hidden'))
  hiddenElements = []
  const dialog = findTopDialog()
  if (!dialog) return undefined
  // Hide the siblings of the dialog and of all elements around it, up to the app's frame.
  for (let ancestor: Element | null = dialog; ancestor && ancestor.id !== 'frame'; ancestor = ancestor.parentElement) {
    for (const sibling of ancestor.parentElement?.children ?? []) {
      // Don't hide elements that are shown above the dialog, such as a cart's bottom bar or a toast.
      const isAbove = Number(getComputedStyle(sibling).zIndex) >= Number(dialog.style.zIndex)
      if (sibling !== ancestor && !isAbove && !sibling.hasAttribute('aria-hidden')) hiddenElements.push(sibling)
    }
  }
  hiddenElements.forEach((element) => element.setAttribute('aria-hidden', 'true'))
  // The overlay around the dialog works as a close button, so it needs a label.
  const overlay = dialog.previousElementSibling
  if (overlay?.hasAttribute('role')) overlay.setAttribute('aria-label', '关闭弹窗')
  // Vant's close button for full-screen pictures has no label, either.
  dialog.querySelector('.van-image-preview__close-icon')?.setAttribute('aria-label', '关闭')
  return dialog
}

/** Matches dialogs and their dark backdrops. A tap on a backdrop closes the dialog. */
const overlaySelector = '[role=dialog], .van-overlay'

/** The buttons that have opened the current overlays. When an overlay closes, its button gets the focus back. */
const openers: (TappedButton | null)[] = []

async function onOverlayCountChange(count: number, previousCount = 0) {
  // This function is also called once when this file loads, although no overlay has opened or closed.
  if (count === previousCount) return
  const isOpening = count > previousCount
  if (isOpening) openers.push(lastTapped)
  // If an overlay has closed, the list still contains its opener, at the index `count`.
  const opener = openers[count]
  openers.length = count
  // The tapped button disappears with its overlay, so remember the button that opened the overlay instead. If the tap
  // has also opened a page, the remembered button gets the focus when the user comes back.
  const tappedOverlay = lastTapped?.element.closest(overlaySelector)
  if (!isOpening && tappedOverlay && opener) lastTapped = opener
  // Dialogs appear and disappear one tick later than other overlays.
  await nextTick()
  await nextTick()
  const topDialog = hideContentBehindDialog()
  if (!isOpening) restoreFocusAfterClosingOverlay(opener, topDialog)
  else if (topDialog) labelAndFocusDialog(topDialog)
}

/**
 * Moves the focus back to the button that opened the closed overlay. `openDialog` is the dialog that is still open, if
 * any.
 */
function restoreFocusAfterClosingOverlay(opener: TappedButton | null | undefined, openDialog: HTMLElement | undefined) {
  // Only move the focus if it was in the closed dialog, or on the overlay that the user has tapped to close the dialog.
  const { activeElement, body } = document
  const focusedOverlay = activeElement?.closest(overlaySelector)
  const isFocusInClosedOverlay = focusedOverlay && focusedOverlay !== openDialog
  const hasLostFocus = activeElement === body || isFocusInClosedOverlay
  if (hasLostFocus) focusButtonOrNextElement(opener, openDialog)
}
watch(() => activeOverlays.size, onOverlayCountChange, { immediate: true, flush: 'sync' })

/** Moves the focus back into the topmost dialog if the user tabs out of it. */
addEventListener('focusin', ({ target }) => {
  const isBehindDialog = (target as Element).closest('[aria-hidden=true]')
  // Focus the dialog itself and not its title, so that the next Tab also reaches a close button before the title.
  if (isBehindDialog) findTopDialog()?.focus({ preventScroll: true })
})

// ---- removed buttons ----

/**
 * Moves the focus to the next button if the last tapped one has disappeared, for example because the user has deleted a
 * row. Screen readers would otherwise start again at the top of the page.
 */
function restoreLostFocus() {
  if (!lastTapped) return
  const { element, place } = lastTapped
  // When a button is removed, the browser moves the range to the button's former parent.
  const isStillOnPage = place.startContainer === element
  if (isStillOnPage) return
  // If something is loading there, wait for it. The observer then calls this function again.
  const formerParent = place.startContainer as Element
  if (formerParent.querySelector('.lm-bone, .van-loading')) return
  const removedButton = lastTapped
  lastTapped = null
  // Don't take the focus away from a new page, a dialog or a text field. If a text field lost the focus, the phone's
  // keyboard would close.
  if (document.activeElement === document.body) focusButtonOrNextElement(removedButton, findTopDialog())
}

/**
 * Calls `restoreLostFocus` whenever the page's content changes, but lets new pages and dialogs take the focus first.
 */
const removalObserver = new MutationObserver(() => setTimeout(restoreLostFocus))
let removalTimer = 0
/**
 * Watches for ten seconds in case the last tapped button disappears. A later change has nothing to do with the tap, and
 * the screen reader may have moved on to another part of the page.
 */
function watchForRemovedButton() {
  removalObserver.observe(document.body, { childList: true, subtree: true })
  clearTimeout(removalTimer)
  removalTimer = window.setTimeout(() => removalObserver.disconnect(), 10_000)
}

// ---- picker wheels ----

/**
 * Lets screen readers skip most of the numbers in a long wheel, such as years or minutes. Otherwise, users would have
 * to listen to all of them before they reach the next wheel. Screen readers still read the multiples of ten and the
 * numbers close to the selected one.
 */
function hideDistantNumbersFromScreenReaders(items: HTMLElement[], selectedIndex: number) {
  const isNumber = (item: HTMLElement) => /^\d+[年月日时分]?$/.test(item.textContent)
  const isLongWheel = items.length > 31 && items.every(isNumber)
  for (const [index, item] of items.entries()) {
    const isNearSelected = Math.abs(index - selectedIndex) <= 5
    const isMultipleOfTen = Number.parseInt(item.textContent, 10) % 10 === 0
    item.setAttribute('aria-hidden', String(isLongWheel && !isNearSelected && !isMultipleOfTen))
  }
}

/**
 * Tells screen readers which item of each picker wheel is selected, because Vant only shows that visually. The Tab key
 * only reaches the selected item, so that users don't have to tab through long lists, such as years.
 */
function markSelectedPickerItems() {
  const wheelSelector = '.van-picker-column__wrapper'
  // Most overlays contain no wheels. Check this first, because `findTopDialog` forces the browser to compute the
  // layout.
  if (!document.querySelector(wheelSelector)) return
  for (const wheel of findTopDialog()?.querySelectorAll(wheelSelector) ?? []) {
    const items = [...wheel.children] as HTMLElement[]
    const selectedIndex = items.findIndex((item) => item.matches('[class*=--selected]'))
    // A picker for date and time has two tabs, and the wheels of the hidden tab stay in the DOM.
    const isInHiddenTab = wheel.closest('[aria-hidden=true]') !== null
    for (const [index, item] of items.entries()) {
      const isSelected = index === selectedIndex
      item.setAttribute('aria-pressed', String(isSelected))
      item.tabIndex = isSelected && !isInHiddenTab ? 0 : -1
    }
    hideDistantNumbersFromScreenReaders(items, selectedIndex)
  }
}
/** Updates these marks whenever a wheel changes, for example because its items have loaded late. */
const wheelObserver = new MutationObserver(markSelectedPickerItems)
watch(
  () => activeOverlays.size > 0,
  (hasOpenOverlay) => {
    if (!hasOpenOverlay) return wheelObserver.disconnect()
    return wheelObserver.observe(document.body, { subtree: true, childList: true, attributeFilter: ['class'] })
  },
  { immediate: true, flush: 'sync' },
)

/** Selects the previous or the next item of a picker wheel if the user has pressed an arrow key. */
function turnPickerWheel(event: KeyboardEvent) {
  const item = (event.target as Element).closest('.van-picker-column__item')
  let newItem: Element | null | undefined
  if (event.key === 'ArrowUp') newItem = item?.previousElementSibling
  if (event.key === 'ArrowDown') newItem = item?.nextElementSibling
  if (!(newItem instanceof HTMLElement)) return
  event.preventDefault()
  newItem.click()
  newItem.focus({ preventScroll: true })
}
addEventListener('keydown', turnPickerWheel)

// ---- text fields ----

const scrollerSelector = '.van-popup > .rest, .van-popup, .scroller'

/**
 * Returns the height of the button bar that can cover a text field. A field in the bar itself, such as the one for
 * comments, is always visible.
 */
function getHeightOfCoveringBar(field: Element, scroller: Element) {
  const bars = [...scroller.querySelectorAll<HTMLElement>('.lm-foot, .lm-bar')]
  // Ignore the bars of the page's bottom sheets.
  const bar = bars.find((element) => element.closest(scrollerSelector) === scroller)
  return !bar || bar.contains(field) ? 0 : bar.offsetHeight
}

/**
 * Makes the browser leave room for the button bar when it scrolls to the focused text field. When the phone's keyboard
 * opens, the bar moves up with it and would otherwise cover the field.
 */
function leaveRoomForButtonBar({ type, target }: FocusEvent) {
  const field = target as HTMLElement
  const scroller = field.closest<HTMLElement>(scrollerSelector)
  const canType = isTextField(field) || field.isContentEditable
  if (!scroller || !canType) return
  const isFocused = type === 'focusin'
  scroller.style.scrollPaddingBottom = isFocused ? `${getHeightOfCoveringBar(field, scroller)}px` : ''
}
addEventListener('focusin', leaveRoomForButtonBar)
addEventListener('focusout', leaveRoomForButtonBar)

// ---- keyboard ----

// While the user navigates with the Tab key, the class `keys` makes the focus visible.
const { classList } = document.documentElement
addEventListener('pointerdown', () => classList.remove('keys'))

/** Matches elements that only look like buttons. Excludes text boxes, where the user types with Enter and Space. */
const customButtonSelector = '[role][tabindex="0"]:not(button):not([role=dialog]):not([role=textbox])'

addEventListener('keydown', (event) => {
  const target = event.target as HTMLElement
  if (event.key === 'Tab') classList.add('keys')
  // While the user is typing a Chinese character, Escape cancels that character.
  if (event.key === 'Escape' && !event.isComposing) closeTopOverlay()
  // Browsers already click a real button when the user presses Enter or Space. Do the same for other elements.
  const isTapKey = event.key === 'Enter' || event.key === ' '
  if (!isTapKey || !target.matches(customButtonSelector)) return
  event.preventDefault()
  if (!event.repeat) target.click()
})
