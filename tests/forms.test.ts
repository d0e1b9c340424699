// @vitest-environment happy-dom
// @vitest-environment-options { "settings": { "enableIframePageLoading": true } }
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { VNode } from 'vue'
import type { Phone } from '../scripts/phone.ts'
import { setFault } from '../server/faults.ts'
import type { PagePath } from '../src/runtime/pages.ts'
import { expectOnlyKnownFaults, getPagesToCheck } from './checkAllPages.ts'
import { openPhoneWithoutBrowser } from './phoneWithoutBrowser.ts'
import { getStoredSampleValues, sampleQueries, getSampleUser } from './samples.ts'

declare global {
  /** The app's persisted forms. Only the test build exposes them, see `build.ts`. */
  var persistedState: {
    /** Returns the user's changes, which the app saves before the phone closes it. */
    get(): object
    /** Restores the user's changes. */
    restore(changes: object): void
    /** Returns all fields of all persisted forms, including fields that the user hasn't changed. */
    getAllFields(): [formKey: string, fields: Record<string, unknown>][]
  }
}

/** Actions of the user on a page before the phone closes the app. */
interface UserInput {
  /** Names of the text fields that the user fills in. */
  filledFields: string[]
  /** Index of the radio button, checkbox or other choice that the user taps, or -1 for none. */
  choiceIndex: number
}

let phone: Phone

/** Input for each text field. Fields for text, numbers and amounts all accept it. */
const typedText = '67'

/** Restarts the app for the sample user of this page, and restores the saved changes. */
async function restartApp(path: PagePath, savedChanges = '{}') {
  // Replace the open page with a page without a form, so that no form remains from before the restart.
  await phone?.relaunch('pages/my/give_bose/give_bose')
  phone = await openPhoneWithoutBrowser({ as: getSampleUser(path) })
  persistedState.restore(JSON.parse(savedChanges) as object)
}

/** Opens a page with its sample query. To restore saved changes, pass the ID that the page had before the restart. */
async function openSamplePage(path: PagePath, pageId?: string) {
  await phone.setStoredValues(getStoredSampleValues(path))
  await phone.relaunch(path, sampleQueries[path], pageId)
}

/** Returns the ID of the open page, under which the app saves the page's forms. */
function getPageId() {
  const { stack } = history.state as { stack: [pageId: string][] }
  return stack[0]![0]
}

/** Returns the JSON values of all persisted fields on the open page, including fields that the user can't see. */
function getFieldValues() {
  const prefix = `${getPageId()} `
  const values = new Map<string, string>()
  for (const [formKey, fields] of persistedState.getAllFields()) {
    if (!formKey.startsWith(prefix)) continue
    const formName = formKey.slice(prefix.length)
    for (const [fieldName, value] of Object.entries(fields)) {
      values.set(`${formName} ${fieldName}`, JSON.stringify(value) ?? 'nothing')
    }
  }
  return values
}

const findVisibleElements = <ElementType extends HTMLElement>(selector: string) =>
  [...document.querySelectorAll<ElementType>(`[data-page]:not(.away) :is(${selector})`)].filter((element) =>
    element.checkVisibility(),
  )

/** Finds all text fields that the app persists, keyed by a unique name. The app never saves passwords and codes. */
function findTextFields() {
  const textFields = new Map<string, HTMLInputElement>()
  const selector = 'textarea, input:not([type=password], [type=radio], [type=file])'
  for (const field of findVisibleElements<HTMLInputElement>(selector)) {
    const label = field.closest('label')?.querySelector('.name')?.textContent
    const name = [label, field.getAttribute('aria-label'), field.placeholder].filter(Boolean).join(' ')
    if (field.readOnly || field.disabled || /密码|验证|核验|口令/.test(name)) continue
    const duplicateCount = [...textFields.keys()].filter((key) => key.replace(/ #\d+$/, '') === name).length
    textFields.set(duplicateCount ? `${name} #${duplicateCount}` : name, field)
  }
  return textFields
}

const findChoices = () =>
  findVisibleElements<HTMLInputElement>('[role=radio], [role=checkbox], [aria-pressed], [type=radio], .van-rate__item')
const isChosen = (choice: HTMLInputElement) =>
  choice.checked || ['aria-checked', 'aria-pressed'].some((attribute) => choice.getAttribute(attribute) === 'true')

function typeInto(field: HTMLInputElement | HTMLTextAreaElement, text: string) {
  field.value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

async function enterInput({ filledFields, choiceIndex }: UserInput) {
  const textFields = findTextFields()
  for (const name of filledFields) {
    const field = textFields.get(name)
    // Filling in one field can remove another.
    if (field?.isConnected) typeInto(field, typedText)
  }
  // Some forms only receive the text after their page has rendered again.
  if (filledFields.length) await phone.waitUntilLoaded()
  if (choiceIndex < 0) return
  findChoices()[choiceIndex]?.click()
  await phone.waitUntilLoaded()
}

/** Returns the names of every second text field. The remaining fields keep the server's values. */
function getEverySecondField(firstIndex: 0 | 1) {
  const names = [...findTextFields().keys()]
  return names.length > 1 ? names.filter((_, index) => index % 2 === firstIndex) : names
}

/** Enters the user's input and returns the changes that the app saves when the phone closes it. */
async function enterInputAndSave(input: UserInput) {
  await enterInput(input)
  return { input, pageId: getPageId(), savedChanges: JSON.stringify(persistedState.get()) }
}

/**
 * Enters input and saves it twice, as if the phone then closed the app: `late` after the page has loaded its data, and
 * `early` while the data is still loading.
 */
async function enterInputLateAndEarly(path: PagePath) {
  const choiceIndex = findChoices().findIndex((choice) => !isChosen(choice))
  const late = await enterInputAndSave({ filledFields: getEverySecondField(0), choiceIndex })
  await restartApp(path)
  await phone.holdResponses()
  await openSamplePage(path)
  const early = await enterInputAndSave({ filledFields: getEverySecondField(1), choiceIndex: -1 })
  await phone.deliverResponses()
  return { late, early }
}

/** Yields all virtual nodes below a node. They include closed pop-ups, which have no elements on the page. */
function* walkNodes(node: VNode): Generator<VNode> {
  yield node
  const children = [node.component?.subTree, node.children].flat()
  for (const child of children) {
    if (child && typeof child === 'object' && 'type' in child) yield* walkNodes(child as VNode)
  }
}

/**
 * Opens all pop-ups of the page and returns their text areas. It doesn't tap buttons to open them, because some of the
 * buttons are in list rows that the sample data doesn't contain.
 */
async function openAllPopups() {
  const content = document.querySelector<Element & { _vnode: VNode }>('[data-page]:not(.away) .scroller > .content')!
  for (const { props } of [...walkNodes(content._vnode)]) {
    if (props?.show !== false) continue
    const updateShow = props['onUpdate:show'] as ((isShown: boolean) => void) | undefined
    updateShow?.(true)
  }
  await phone.waitUntilLoaded()
  return findVisibleElements<HTMLTextAreaElement>('textarea').filter((area) => area.closest('.van-popup'))
}

/** Opens one page after the other, each with its sample user, and yields the path of the open page. */
async function* openEachPage() {
  let currentUser = ''
  for (const path of getPagesToCheck()) {
    if (currentUser !== getSampleUser(path) || !(await phone.isSignedIn())) await restartApp(path)
    currentUser = getSampleUser(path)
    await openSamplePage(path)
    yield path
  }
}

// Some forms start with the current time, so stop the clock. Otherwise their values would differ between two restarts.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())

test('restores the user’s input after the phone has closed the app, and reloads all other fields', async () => {
  const faults = new Set<string>()
  const formPages: [PagePath, Awaited<ReturnType<typeof enterInputLateAndEarly>>][] = []
  for await (const path of openEachPage()) {
    const hasPersistedForm = getFieldValues().size > 0
    const hasForm = findVisibleElements('.form').length > 0
    if (hasPersistedForm) formPages.push([path, await enterInputLateAndEarly(path)])
    else if (hasForm) faults.add(`forms · ${path} · isn't persisted`)
  }

  // An hour later, when the user returns, the server has newer values.
  setFault({ path: '/api/*', damage: ['newer'] })
  vi.setSystemTime(Date.now() + 3_600_000)
  for (const [path, savedInputs] of formPages) {
    let expectedValues = new Map<string, string>()
    let expectedValuesInput = ''
    for (const [moment, { input, pageId, savedChanges }] of Object.entries(savedInputs)) {
      // The restored form must equal a form that the user opens and fills in now.
      if (expectedValuesInput !== JSON.stringify(input)) {
        await restartApp(path)
        await openSamplePage(path)
        await enterInput(input)
        expectedValues = getFieldValues()
        expectedValuesInput = JSON.stringify(input)
      }
      await restartApp(path, savedChanges)
      await openSamplePage(path, pageId)
      const restoredValues = getFieldValues()
      for (const field of new Set([...expectedValues.keys(), ...restoredValues.keys()])) {
        const [restored, expected] = [restoredValues.get(field), expectedValues.get(field)]
        if (restored === expected) continue
        faults.add(`forms · ${path} · closed ${moment} · ${field} is ${restored}, not ${expected}`)
      }
    }
  }
  expectOnlyKnownFaults('forms', faults)
}, 1_200_000)

test('restores the text in a pop-up when the user opens it again after the phone has closed the app', async () => {
  const faults = new Set<string>()
  for await (const path of openEachPage()) {
    const textAreas = await openAllPopups()
    if (!textAreas.length) continue
    for (const area of textAreas) typeInto(area, typedText)
    await phone.waitUntilLoaded()
    const noFurtherInput: UserInput = { filledFields: [], choiceIndex: -1 }
    const { pageId, savedChanges } = await enterInputAndSave(noFurtherInput)
    await restartApp(path, savedChanges)
    await openSamplePage(path, pageId)
    const restoredTexts = (await openAllPopups()).map(({ value }) => value)
    if (restoredTexts.length !== textAreas.length || restoredTexts.some((text) => text !== typedText)) {
      faults.add(`forms · ${path} · its pop-ups contain "${restoredTexts.join('", "')}"`)
    }
  }
  expectOnlyKnownFaults('forms', faults)
}, 1_200_000)

// The phone may close the app much later. If the app then restored the old input, it could overwrite newer changes by
// other users.
test.each<PagePath>([
  'pages/my/driverorder/driverInformation',
  'pages/appmerchant/mine/memberSet',
  'pages/userModule/dating/my/myInterest',
])('stops persisting the input on %s once the server has saved it, although the page stays open', async (path) => {
  await restartApp(path)
  await openSamplePage(path)
  const getChangedFields = () => {
    const changesByForm = Object.entries(persistedState.get())
    const changesOnPage = changesByForm.filter(([formKey]) => formKey.startsWith(`${getPageId()} `))
    return changesOnPage.flatMap(([, changes]) => Object.keys(changes as object))
  }
  await enterInput({ filledFields: getEverySecondField(0), choiceIndex: -1 })
  expect(getChangedFields()).not.toEqual([])
  const saveButton = findVisibleElements('.lm-btn').at(-1)!
  const waitOptions = { timeout: 20_000 }
  // The button may still ignore taps after the previous action.
  await vi.waitUntil(() => saveButton.getAttribute('aria-disabled') === 'false', waitOptions)
  saveButton.click()
  await vi.waitFor(() => expect(getChangedFields()).toEqual([]), waitOptions)
})
