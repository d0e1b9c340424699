import type { Phone } from '../scripts/phone.ts'

/**
 * Chooses one value in each column of the open picker, even if the value is scrolled out of view. In date and time
 * pickers, leave out the units, such as 年 (year).
 */
export async function choosePickerValues({ page }: Phone, ...values: string[]) {
  const columns = page.locator('.van-picker-column').filter({ visible: true })
  for (const [index, value] of values.entries()) {
    const item = columns.nth(index).getByText(new RegExp(`^${value}[年月日时分]?$`))
    await item.dispatchEvent('click')
  }
}

/** Chooses 11 o'clock tomorrow in the open picker. The canteen accepts this time, no matter when the test runs. */
export function chooseLunchTomorrow(phone: Phone) {
  const tomorrow = new Date()
  tomorrow.setDate(tomorrow.getDate() + 1)
  const padTwoDigits = (number: number) => String(number).padStart(2, '0')
  const year = String(tomorrow.getFullYear())
  const month = padTwoDigits(tomorrow.getMonth() + 1)
  const day = padTwoDigits(tomorrow.getDate())
  return choosePickerValues(phone, year, month, day, '11')
}

/** Chooses a delivery address in an order form, which has preselected the user's first address. */
export async function chooseAddress(phone: Phone, streetAddress: string) {
  await phone.tap(/^地址：/)
  await phone.expectText('选择地址')
  await phone.tap(streetAddress)
  await phone.tap('确认')
}
