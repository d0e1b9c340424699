import { toast } from '@/common/feedback'
import type { Numeric } from '@/common/same'
import { isNative, phone } from './native'
import { standIn } from './standIn'

/** Opens the dialler with this number; without one it says so. */
export function callPhone(number?: Numeric | null, missing = '暂无联系电话') {
  if (!number) return toast(missing)
  return standIn('call', String(number), () => void (location.href = `tel:${number}`))
}

/** Puts a text on the clipboard; false when the phone refuses. */
export async function copyText(text: string) {
  return standIn('copy', text, async () => {
    const { Clipboard } = await import('@capacitor/clipboard')
    return Clipboard.write({ string: text }).then(
      () => true,
      () => false,
    )
  })
}

/** Lets the user choose somebody from the phone's address book. */
export async function pickContact() {
  if (isNative) return (await phone('pickContact').catch(() => undefined))?.contact
  return standIn('contact', undefined, () => ({ name: '林小满', phone: '13800000001' }))
}
