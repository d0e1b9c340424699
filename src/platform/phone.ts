import { showConfirm, toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { isNative } from './native'
import { isPhoneMocked, withMock } from './mockPhone'

/**
 * Opens the dialler with this number; without one it says so. Strangers write numbers, too, and one like "**21*…#" would
 * divert all calls of whoever dials it.
 */
export function callPhone(number?: Numeric | null, missing = '暂无联系电话') {
  if (!number || /[*#%]/.test(String(number))) return toast(missing)
  return withMock('call', String(number), () => void (location.href = `tel:${number}`))
}

/** Opens the phone's messages with a number and a text, which the user sends himself. */
export function composeSms(number?: Numeric | null, text = '', missing = '暂无联系电话') {
  if (!number) return toast(missing)
  // iOS wants "&" before the text, Android "?"; both take them together.
  const address = `sms:${number}?&body=${encodeURIComponent(text)}`
  return withMock('message', { number: String(number), text }, () => void (location.href = address))
}

/** Copies what is marked in a field, as browsers did before they had a clipboard for pages. */
function copyMarked(text: string) {
  const before = document.activeElement
  const field = document.createElement('textarea')
  // No keyboard comes up for it then.
  field.readOnly = true
  field.value = text
  field.style.cssText = 'position: fixed; top: 0; opacity: 0'
  document.body.append(field)
  field.focus({ preventScroll: true })
  field.setSelectionRange(0, text.length)
  const isCopied = document.execCommand('copy')
  field.remove()
  if (before instanceof HTMLElement) before.focus({ preventScroll: true })
  return isCopied
}

/** WeChat's browser refuses its clipboard on Android, and by plain http there is none. */
export async function copyInBrowser(text: string) {
  try {
    // At once: Safari takes it only as part of the tap.
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return copyMarked(text)
  }
}

/** Puts a text on the clipboard; false when the phone refuses. */
export async function copyText(text: string) {
  return withMock('copy', text, async () => {
    if (!isNative) return copyInBrowser(text)
    try {
      await (await import('@capacitor/clipboard')).Clipboard.write({ string: text })
      return true
    } catch {
      return false
    }
  })
}

/** Somebody in the phone's address book. */
export interface PhoneContact {
  displayName?: string | null
  phoneNumbers?: { value?: string | null }[]
}

/** Everybody in the phone's address book; nothing when it can't or may not be read, which the user has been told. */
export async function getContacts(): Promise<PhoneContact[] | undefined> {
  const say = (content: string) => void showConfirm({ content, cancelText: false })
  if (isPhoneMocked) return withMock('contacts', undefined, () => townspeople)
  if (!isNative) return say('Get address book failed: 请在手机App里打开通讯录')
  const { Contacts } = await import('@capacitor-community/contacts')
  try {
    const { contacts } = await Contacts.requestPermissions()
    if (contacts === 'denied') return say('Get address book failed: 请在手机设置里允许读取通讯录')
  } catch (error) {
    return say(`Get address book failed: ${error instanceof Error ? error.message : error}`)
  }
  try {
    const { contacts } = await Contacts.getContacts({ projection: { name: true, phones: true } })
    return contacts.map(({ name, phones = [] }) => ({
      displayName: name?.display,
      phoneNumbers: phones.map(({ number }) => ({ value: number })),
    }))
  } catch (error) {
    console.info(error)
    return say('error')
  }
}

const person = (displayName: string, ...numbers: string[]): PhoneContact => ({
  displayName,
  phoneNumbers: numbers.map((value) => ({ value })),
})
const townspeople = [
  person('林小满', '138 0000 0001'),
  person('赵大勇', '138 0000 0004', '023-4567 8901'),
  person('', '138 0000 0005'),
  person('镇上的老表'),
]
