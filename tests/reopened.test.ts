import { expect, test } from 'vitest'
import { onAndroid } from './android.ts'
import { openPhone, type Phone } from './browser.ts'

/** The phone closes the app in the back. Gives back what lies on its disk. */
async function closeInBack(phone: Phone) {
  await phone.settles()
  await phone.page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await phone.page.waitForTimeout(300)
  const disk = await phone.page.context().storageState({ indexedDB: true })
  await phone.close()
  return disk
}

/** The app starts anew, with that on the disk, so many minutes later. */
async function openAnew(disk: Awaited<ReturnType<typeof closeInBack>>, minutes = 1) {
  const phone = await openPhone()
  await onAndroid(phone)
  await phone.page.context().setStorageState(disk)
  await phone.page.clock.setSystemTime(Date.now() + minutes * 60_000)
  await phone.start()
  return phone
}

const valueOf = ({ page }: Phone, label: string) =>
  page.getByLabel(label).filter({ visible: true }).first().inputValue()

test('a long form is there again, with the pages below it', async () => {
  let phone = await openPhone({ as: '周德海' })
  await onAndroid(phone)
  await phone.open('pages/appmerchant/index/pdm/index_pdm')
  await phone.open('pages/appmerchant/index/pdm/pdm_pub1')
  await phone.type('商品名称', '新米')
  const disk = await closeInBack(phone)
  phone = await openAnew(disk)
  await phone.isAt('pages/appmerchant/index/pdm/pdm_pub1')
  expect(await valueOf(phone, '商品名称')).toBe('新米')
})

test('who was paying in WeChat is asked before he pays the same again', async () => {
  let phone = await openPhone({ as: '林小满' })
  const { asked } = await onAndroid(phone)
  await phone.open('pages/publicPage/pay', { merchant_id: 12 })
  for (const key of ['1', '2', '确认', '微信']) await phone.tap(key)
  await expect.poll(asked).toContain('CapacitorWechat.openMiniProgram')
  phone = await openAnew(await closeInBack(phone))
  await phone.isAt('pages/publicPage/pay')
  await phone.tap('确认')
  await phone.tap('微信')
  await phone.sees('刚才在微信付好了吗？')
})
