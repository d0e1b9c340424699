import { showConfirm, toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { isPhoneMocked, withMock } from './mockPhone'
import { isNative } from './native'

/**
 * Opens the phone's dialler with a number. Shows `missingMessage` instead if there is no number.
 *
 * Numbers with `*`, `#` or `%` count as missing, because they can be commands to the phone network. The number may come
 * from another user, and calling "**21*…#" would forward all of the caller's incoming calls to somebody else.
 */
export function callPhone(number?: Numeric | null, missingMessage = '暂无联系电话') {
  const isNetworkCommand = /[*#%]/.test(String(number))
  if (!number || isNetworkCommand) return toast(missingMessage)
  return withMock('call', String(number), () => void (location.href = `tel:${number}`))
}

/** Opens the phone's messaging app with a prepared text message, which the user then sends. */
export function composeSms(number?: Numeric | null, text = '', missingMessage = '暂无联系电话') {
  if (!number) return toast(missingMessage)
  // Before the text, iPhones expect "&" and Android phones "?". Both accept "?&".
  const url = `sms:${number}?&body=${encodeURIComponent(text)}`
  return withMock('message', { number: String(number), text }, () => void (location.href = url))
}

/**
 * Copies text by selecting it in a temporary text field. This also works if the browser denies access to the clipboard.
 */
function copyTextWithTemporaryField(text: string) {
  const focusedElement = document.activeElement
  const field = document.createElement('textarea')
  // Don't let the phone show its keyboard.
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

/** Copies text to the clipboard in a browser. Returns false if the browser doesn't allow it. */
export async function copyTextInBrowser(text: string) {
  try {
    // Don't `await` anything before this line, because Safari only allows copying immediately after a tap.
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    // WeChat's browser on Android refuses access to the clipboard. Without HTTPS, `navigator.clipboard` doesn't exist.
    return copyTextWithTemporaryField(text)
  }
}

/** Copies text to the clipboard. Returns false if the phone or the browser doesn't allow it. */
export async function copyText(text: string) {
  return withMock('copy', text, async () => {
    if (!isNative) return copyTextInBrowser(text)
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

/** Returns the phone's address book. If the app can't read it, tells the user why and returns undefined. */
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
  createMockContact('何老师', '+86 138-0000-0008'),
]
