/*
 * Runs `useAddressChoice` against a mocked server and mocked page hooks. A test sets the server's
 * next reply and calls `page.show` to reload, and the composable compares the new list with the
 * IDs of the previous one. `hasJustAddedAddress` is shared by all tests here and decides whether
 * an unknown ID may replace the chosen address.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { storage } from '@/common/storage'
import { hasJustAddedAddress } from './hasJustAddedAddress'
import { useAddressChoice } from './useAddressChoice'

const server = vi.hoisted(() => ({ getAddressList: vi.fn() }))
const page = vi.hoisted(() => ({ show: () => undefined as unknown }))
vi.mock('@/api', () => ({
  api: { user: server },
  toSuccessReply: (data: unknown) => ({ code: 1, msg: '', data }),
}))
vi.mock('@/runtime', () => ({
  onShow: (load: () => unknown) => (page.show = load),
  onPullDownRefresh: () => {},
  onBeforePayment: () => {},
  onBeforeSubmit: () => {},
  onRefetch: () => {},
}))

test('chooses an address that the user has just added, and otherwise keeps the chosen one unless it is deleted', async () => {
  storage.set('token_mobile', 'mine')
  server.getAddressList.mockResolvedValue({ code: 0 })
  const address = useAddressChoice({ requireRegion: true })
  expect(address.loading).toBe(true)
  await flushPromises()
  expect(address.loadFailed).toBe(true)
  const getChosenIdAfterReload = async (code: number, ...ids: number[]) => {
    server.getAddressList.mockResolvedValue({ code, data: ids.map((id) => ({ id })) })
    await page.show()
    await flushPromises()
    return address.chosen?.id
  }
  // The user has added an address before opening this order form.
  hasJustAddedAddress.value = true
  expect(await getChosenIdAfterReload(1, 1, 2, 3)).toBe(1)
  // There was no earlier list to compare with, so 1 was chosen only as the first row. The flag is
  // reset all the same.
  expect(address.addedAddress).toBeUndefined()
  expect(server.getAddressList).toHaveBeenCalledWith({ type: 2 })
  address.choose({ id: 2 })
  expect(await getChosenIdAfterReload(1, 4, 1, 2)).toBe(2)
  expect(await getChosenIdAfterReload(0)).toBe(2)
  expect(await getChosenIdAfterReload(1, 4, 1)).toBe(4)
  // Another phone of the same account has added the address 5, and this phone the address 6.
  expect(await getChosenIdAfterReload(1, 4, 1, 5)).toBe(4)
  hasJustAddedAddress.value = true
  // The previous list was 4, 1, 5, so only 6 counts as new. Choosing it resets the flag, which is
  // why 7 is ignored below.
  expect(await getChosenIdAfterReload(1, 4, 1, 5, 6)).toBe(6)
  expect(address.addedAddress?.id).toBe(6)
  expect(await getChosenIdAfterReload(1, 4, 1, 5, 6, 7)).toBe(6)

  // The login expires while the page is open, and the user logs in again.
  address.choose({ id: 5 })
  storage.remove('token_mobile')
  expect(await getChosenIdAfterReload(1, 4, 5)).toBeUndefined()
  storage.set('token_mobile', 'mine')
  // 5 was remembered when the list became empty for the guest. Otherwise the first address, 4,
  // would be chosen.
  expect(await getChosenIdAfterReload(1, 4, 5)).toBe(5)
  expect(await getChosenIdAfterReload(1)).toBeUndefined()
})

test('reloads an old list after the user has added an address, but keeps what the user chooses meanwhile', async () => {
  const toReply = (...ids: number[]) => ({ code: 1, data: ids.map((id) => ({ id })) })
  for (const chosenId of [undefined, 2]) {
    server.getAddressList.mockResolvedValue(toReply(1, 2))
    const address = useAddressChoice()
    await flushPromises()
    hasJustAddedAddress.value = true
    vi.useFakeTimers()
    // Not awaited yet, because the reload pauses for a second on the fake clock when the new
    // address is missing from the list.
    const loading = page.show()
    // Choosing resets the flag before the old list is checked, so this round neither pauses nor
    // switches to 3.
    if (chosenId) address.choose({ id: chosenId })
    // Lets the first request finish with the old list before the reply changes.
    await vi.advanceTimersByTimeAsync(0)
    server.getAddressList.mockResolvedValue(toReply(1, 2, 3))
    await vi.runAllTimersAsync()
    vi.useRealTimers()
    await loading
    await page.show()
    await flushPromises()
    expect(address.chosen?.id).toBe(chosenId ?? 3)
  }
})

test.each([
  ['the first address', undefined, 1],
  ['the address with the given ID', '2', 2],
  ['the first address if the given ID no longer exists', 9, 1],
  ['no address', null, undefined],
])('initially chooses %s', async (_, first, chosenId) => {
  server.getAddressList.mockResolvedValue({ code: 1, data: [{ id: 1 }, { id: 2 }] })
  const address = useAddressChoice({ initialId: first })
  await flushPromises()
  // IDs match as numbers, so '2' finds 2. An unknown 9 falls back to the first row, but `null`
  // turns this fallback off.
  expect(address.chosen?.id).toBe(chosenId)
  address.choose({ id: 2 })
  await page.show()
  await flushPromises()
  // After a reload, the user's choice takes precedence over `initialId`, even if that is `null`.
  expect(address.chosen?.id).toBe(2)
})
