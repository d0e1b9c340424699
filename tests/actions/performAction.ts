import { expect, test } from 'vitest'
import type { PagePath } from '@/runtime/pages'
import type { QueryValues } from '@/runtime/pageUrl'
import { receivedRequests, setFault } from '../../server/faults.ts'
import { needsIdempotencyKey } from '../../src/api/idempotency.ts'
import { openPhone, type Phone } from '../browser.ts'
import { choosePickerValues } from '../pickers.ts'

/** A row of a list or a dialog, followed by a text or a button in it: `['五谷礼盒', '删除']`. */
type TextInRow = [row: string, text: string]

/** An action of a user, and its expected result. */
export interface Action {
  /** What the app does. This is also the title of the test. */
  title: string
  /** Nickname or phone number of the user. */
  user: string
  page: PagePath
  query?: QueryValues
  /**
   * What the user does:
   *
   * - `'提交'` taps a text or a button.
   * - `['五谷礼盒', '删除']` taps a button in a row of a list, or in a dialog.
   * - `{ 姓名: '林一诺', 出生日期: '2014/06/05' }` fills in form fields. A slash separates the columns of a picker. If
   *   several fields have the same label, pass an array with their values.
   * - A function does anything else, such as adding pictures.
   *
   * The last step sends the request. The test repeats this step, because the server refuses the request at first.
   */
  steps: (string | TextInRow | Record<string, string | string[]> | ((phone: Phone) => Promise<unknown>))[]
  /** All requests that change something on the server, with their fields, in the order in which the app sends them. */
  sends: Record<string, object>
  /** Message that the page shows if the server refuses the action. By default, this is the server's own message. */
  errorMessage?: string
  /** Texts that the page shows afterwards. `['五谷礼盒', '已下架']` is a text in a certain row. */
  shows?: (string | TextInRow)[]
  /** Texts that the page no longer shows afterwards, such as the name of a deleted row. */
  hides?: (string | TextInRow)[]
}

/**
 * Returns a locator for the visible list rows, cards and dialogs that contain a text. Ignores dialogs that are closing.
 */
const locateRows = ({ page }: Phone, text: string) =>
  page
    .locator('.lm-card, .lm-row, .lm-voucher, [role=dialog]:not([class*="-leave-"])')
    .filter({ hasText: text, visible: true })

const locateText = (phone: Phone, text: string | TextInRow) =>
  typeof text === 'string' ? phone.locateText(text) : locateRows(phone, text[0]).filter({ hasText: text[1] })

async function tapButtonInRow(phone: Phone, row: string, name: string) {
  const { page } = phone
  const button = page.getByText(name, { exact: true }).or(page.getByLabel(name, { exact: true }))
  // A card can contain several rows. The last match is the innermost one.
  await locateRows(phone, row).filter({ has: button }).last().locator(button).last().tap()
}

/** Fills in a text field, or chooses a value. `index` is the position among the visible fields with the same label. */
async function fillInField(phone: Phone, label: string, value: string, index: number) {
  const { page } = phone
  const labelOrPlaceholder = page.getByText(label, { exact: true }).or(page.getByPlaceholder(label, { exact: true }))
  const row = page.locator('.lm-row:not(:has(.lm-row))').filter({ has: labelOrPlaceholder, visible: true }).nth(index)
  await row.waitFor()
  const input = row.locator('input:not([type=radio]), textarea')
  const radioButton = row.getByRole('radiogroup').getByText(value, { exact: true })
  if (await input.count()) return input.fill(value)
  if (await radioButton.count()) return radioButton.tap()
  await row.tap()
  await choosePickerValues(phone, ...value.split('/'))
  const confirmButton = page.locator('.van-picker__confirm').filter({ visible: true })
  await confirmButton.tap()
  return confirmButton.waitFor({ state: 'hidden' })
}

async function performStep(phone: Phone, step: Action['steps'][number]) {
  if (typeof step === 'string') return phone.tap(step)
  if (typeof step === 'function') return step(phone)
  if (Array.isArray(step)) return tapButtonInRow(phone, ...step)
  for (const [label, values] of Object.entries(step)) {
    for (const [index, value] of [values].flat().entries()) await fillInField(phone, label, value, index)
  }
  return undefined
}

/** Returns all requests that were sent to change something on the server, without the login token. */
const getSentChanges = () =>
  receivedRequests
    .filter(({ path }) => needsIdempotencyKey(path))
    .map(({ path, code, fields: { token, ...fields } }) => ({ path, fields, isAccepted: code === 1 || code === 200 }))

/**
 * Performs an action, and checks what the server receives and what the page shows. The server refuses the last step at
 * first, so the page must show an error, keep the input and let the user try again.
 */
async function performAction(action: Action) {
  const { user, page, query, steps, sends, errorMessage = '暂时无法办理', shows = [], hides = [] } = action
  const phone = await openPhone({ as: user })
  await phone.openPage(page, query)

  /** The last step, together with the steps that open its confirm dialog. */
  let stepsToRepeat: Action['steps'] = []
  let refusedPath: string | undefined
  for (const [index, step] of steps.entries()) {
    const isLastStep = index === steps.length - 1
    if (isLastStep) {
      await phone.waitUntilLoaded()
      refusedPath = Object.keys(sends)[getSentChanges().length]
      if (refusedPath) setFault({ path: refusedPath, refuse: errorMessage, times: 1 })
    }
    await performStep(phone, step)
    // A confirm dialog closes after the tap, so the user has to open it again.
    const isInDialog = await phone.page.evaluate(() => globalThis.wasLastTapInDialog)
    stepsToRepeat = isInDialog ? [...stepsToRepeat, step] : [step]
  }
  if (refusedPath) {
    await phone.expectText(errorMessage)
    for (const step of stepsToRepeat) await performStep(phone, step)
  }

  const expectedChanges = Object.entries(sends).map(([path, fields]) => ({ path, fields, isAccepted: true }))
  await expect.poll(getSentChanges).toEqual(expectedChanges)
  await phone.waitUntilLoaded()

  const findVisibleTexts = async () => {
    const texts = [...shows, ...hides]
    const areVisible = await Promise.all(texts.map((text) => locateText(phone, text).first().isVisible()))
    return texts.filter((_, index) => areVisible[index])
  }
  await expect.poll(findVisibleTexts).toEqual(shows)
  // The app may have sent the request again in the meantime.
  expect(getSentChanges()).toEqual(expectedChanges)
}

/**
 * Tests actions. Each row of the table is a test. Choose an entry that is neither the first nor the default, so that
 * the test fails if the page ignores the choice.
 */
export function testActions(actions: Action[]) {
  for (const action of actions) test(action.title, () => performAction(action))
}
