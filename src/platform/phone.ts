import { showConfirm, toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { isNative } from './native'
import { isPhoneMocked, withMock } from './mockPhone'

/**
 * Opens the phone app with a number to call. Shows `missingMessage` instead if there is no number.
 *
 * Numbers with `*`, `#` or `%` count as missing. Some numbers come from other users, and calling a number like
 * "**21*…#" would forward all calls of the caller to somebody else.
 */
export function callPhone(number?: Numeric | null, missingMessage = '暂无联系电话') {
  if (!number || /[*#%]/.test(String(number))) return toast(missingMessage)
  return withMock('call', String(number), () => void (location.href = `tel:${number}`))
}

/** Opens the phone's messaging app with a prepared text message, which the user then sends. */
export function composeSms(number?: Numeric | null, text = '', missingMessage = '暂无联系电话') {
  if (!number) return toast(missingMessage)
  // iPhones expect "&" before the text and Android phones "?". Both accept "?&".
  const url = `sms:${number}?&body=${encodeURIComponent(text)}`
  return withMock('message', { number: String(number), text }, () => void (location.href = url))
}

/**
 * Copies text by selecting it in a text field. This also works in browsers that don't let the app use the clipboard.
 */
function copyBySelection(text: string) {
  const focusedElement = document.activeElement
  const field = document.createElement('textarea')
  // Keeps the phone from showing its keyboard.
  field.readOnly = true
  field.value = text
  field.style.cssText = 'position: fixed; top: 0; opacity: 0'
  document.body.append(field)
  field.focus({ preventScroll: true })
  field.setSelectionRange(0, text.length)
  const isCopied = document.execCommand('copy')
  field.remove()
  if (focusedElement instanceof HTMLElement) focusedElement.focus({ preventScroll: true })
  return isCopied
}

/** Copies text in a browser. Returns false if the browser refuses. */
export async function copyInBrowser(text: string) {
  try {
    // Don't wait for anything before this line. Safari only allows copying immediately after a tap.
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    // WeChat's browser on Android refuses access to the clipboard. Without HTTPS, `navigator.clipboard` doesn't exist.
    return copyBySelection(text)
  }
}

/** Copies text to the clipboard. Returns false if the phone or the browser refuses. */
export async function copyText(text: string) {
  return withMock('copy', text, async () => {
    if (!isNative) return copyInBrowser(text)
    try {
      const { Clipboard } = await import('@capacitor/clipboard')
      await Clipboard.write({ string: text })
      return true
    } catch {
      return false
    }
  })
}

/** An entry in the phone's address book. */
export interface PhoneContact {
  displayName?: string | null
  phoneNumbers?: { value?: string | null }[]
}

/** Returns the phone's address book. Returns undefined if the app can't read it, after telling the user why. */
export async function getContacts(): Promise<PhoneContact[] | undefined> {
  const showError = (content: string) => void showConfirm({ content, cancelText: false })
  if (isPhoneMocked) return withMock('contacts', undefined, () => mockContacts)
  if (!isNative) return showError('Get address book failed: 请在手机 App 中使用通讯录')
  const { Contacts } = await import('@capacitor-community/contacts')
  try {
    const { contacts } = await Contacts.requestPermissions()
    if (contacts === 'denied') return showError('Get address book failed: 请在手机设置中允许访问通讯录')
  } catch (error) {
    return showError(`Get address book failed: ${error instanceof Error ? error.message : error}`)
  }
  try {
    const { contacts } = await Contacts.getContacts({ projection: { name: true, phones: true } })
    return contacts.map(({ name, phones = [] }) => ({
      displayName: name?.display,
      phoneNumbers: phones.map(({ number }) => ({ value: number })),
    }))
  } catch (error) {
    console.info(error)
    return showError('error')
  }
}

const createMockContact = (displayName: string, ...numbers: string[]): PhoneContact => ({
  displayName,
  phoneNumbers: numbers.map((value) => ({ value })),
})
const mockContacts = [
  createMockContact('林小满', '138 0000 0001'),
  createMockContact('赵大勇', '138 0000 0004', '023-4567 8901'),
  createMockContact('', '138 0000 0005'),
  createMockContact('镇上的老表'),
]
