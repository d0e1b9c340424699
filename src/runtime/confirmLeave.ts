import { showConfirm } from '@/common/feedback'
import { isTextField } from '@/common/isTextField'
import { getPersistedState } from './persist'
import { getOpenPageIds, type Page } from './stack'

/*
 * Asks users before they leave pages with a form that they have filled in but not sent.
 */

/** Returns the name under which `persist` saves the `unsentFields` of a page. */
export const getUnsentFieldsKey = (pageId: string) => `${pageId} typed`

/** The app always asks before discarding a text of at least this length, because it took the user a lot of work. */
const minLongTextLength = 50

/**
 * Remembers whether a text field contains a long text that the user has typed but not sent. `PageFrame` calls this
 * function whenever the user types, so that pages don't have to.
 */
export function trackUnsentLongText({ unsentFields }: Page, field: Element) {
  // Ignore search fields. Users often paste the long name of a product there, and don't mind losing it.
  if (!isTextField(field) || field.type === 'search') return
  // After a restart, the restored page has new elements, so recognise the field by its name or placeholder.
  const key = `long text in ${field.dataset.name ?? field.placeholder}`
  unsentFields[key] = field.value.length >= minLongTextLength && 'important'
}

/** The app asks before closing a form if the user has filled in at least this many fields. */
const minFilledFields = 3

/**
 * Whether a page contains a form that the user has filled in but not sent. Reads the persisted state, because a
 * restored page may not be rendered yet.
 */
export function hasUnsentForm(pageId: string) {
  const fields = getPersistedState()[getUnsentFieldsKey(pageId)] ?? {}
  // Each persisted value is wrapped in an array.
  const filledFields = Object.values(fields).flat().filter(Boolean)
  return filledFields.includes('important') || filledFields.length >= minFilledFields
}

/** Whether the page on top contains an unsent form. */
export const hasUnsentFormOnTop = () => getOpenPageIds().slice(-1).some(hasUnsentForm)

/** Forgets which fields of a page contain unsent input, so that users can leave the page without a warning. */
export function markInputSent(page?: Page) {
  const unsentFields = page?.unsentFields ?? {}
  for (const name in unsentFields) delete unsentFields[name]
}

/** Asks the user whether to leave without sending the form. Returns false if the user wants to stay. */
export function showUnsentFormWarning() {
  return showConfirm({ content: '填好的内容还没有提交，要离开吗？', confirmText: '离开', cancelText: '继续填写' })
}

/** Asks the user before leaving a page with an unsent form. Returns false if the user wants to stay. */
export async function confirmLeave() {
  if (!hasUnsentFormOnTop()) return true
  return showUnsentFormWarning()
}
