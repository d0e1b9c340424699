import { findLastSms } from '../../server/sms.ts'
import { choosePicture, type Phone } from '../browser.ts'

/**
 * Waits until buttons react again. They ignore taps for up to a second after the previous action. Wait in the page,
 * because its own timers can be late on a busy machine.
 */
export const waitForTapCooldown = ({ page }: Phone) =>
  page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 1100)))

/** Requests an SMS code and enters it. */
export const enterSmsCode = (mobile: string) => async (phone: Phone) => {
  await phone.tap('获取')
  await phone.expectText('发送成功')
  await phone.fillIn('验证码', findLastSms(mobile)!.code)
}

/** Taps the first empty slot for pictures, and chooses pictures. */
export const addPictures = (count: number) => (phone: Phone) => choosePicture(phone, '添加', count)

/** Opens the calendar of a date field, and chooses a day of next month. */
export const chooseDayOfNextMonth = (field: string, day: number) => async (phone: Phone) => {
  await phone.tap(field)
  const calendar = phone.page.locator('.van-calendar')
  await calendar.locator('.van-calendar__header-action').nth(2).tap()
  await calendar.locator('.van-calendar__day').getByText(String(day), { exact: true }).tap()
  await calendar.waitFor({ state: 'hidden' })
}
