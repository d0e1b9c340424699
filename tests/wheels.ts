import type { Phone } from '../scripts/phone.ts'

/** A day or an hour on the wheels that are open, wherever they stand. */
export async function turnTo({ page }: Phone, ...values: string[]) {
  const wheels = page.locator('.van-picker-column').filter({ visible: true })
  for (const [at, value] of values.entries()) {
    await wheels.nth(at).getByText(value, { exact: true }).dispatchEvent('click')
  }
}

/** The next time at which a canteen takes guests, whatever o'clock it is now. */
export function turnToLunch(phone: Phone) {
  const tomorrow = new Date()
  tomorrow.setDate(tomorrow.getDate() + 1)
  const two = (number: number) => String(number).padStart(2, '0')
  return turnTo(phone, `${tomorrow.getFullYear()}`, two(tomorrow.getMonth() + 1), two(tomorrow.getDate()), '11')
}
