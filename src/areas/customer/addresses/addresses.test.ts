/*
 * Checks which address is chosen after the list loads again. The server and the page hooks are
 * mocked: a test sets the next reply, calls the captured `onShow` callback as if the user came
 * back to the page, lets pending promises settle, and reads the chosen ID.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { storage } from '@/common/storage'
import { useAddressChoice } from './useAddressChoice'

/**
 * Vitest moves `vi.mock` above the imports, so the objects its factories use must be created with
 * `vi.hoisted`.
 */
const server = vi.hoisted(() => ({ getAddressList: vi.fn() }))
const shown = vi.hoisted(() => ({ again: () => undefined as unknown }))
vi.mock('@/api', () => ({ api: { user: server } }))
vi.mock('@/runtime', () => ({
  onShow: (load: () => unknown) => (shown.again = load),
  onPullDownRefresh: () => {},
  onBeforeSubmit: () => {},
  onRefetch: () => {},
}))

test('who comes back has the address he added, or keeps the one he chose, unless it is gone', async () => {
  storage.set('token_mobile', 'mine')
  server.getAddressList.mockResolvedValue({ code: 0 })
  const address = useAddressChoice({ region: true })
  expect(address.loading).toBe(true)
  await flushPromises()
  expect(address.lost).toBe(true)
  // Without IDs, the reply contains an empty list.
  const show = async (code: number, ...ids: number[]) => {
    server.getAddressList.mockResolvedValue({ code, data: ids.map((id) => ({ id })) })
    await shown.again()
    await flushPromises()
    return address.chosen?.id
  }
  expect(await show(1, 1, 2, 3)).toBe(1)
  expect(server.getAddressList).toHaveBeenCalledWith({ type: 2 })
  address.choose({ id: 2 })
  // The user chose 2 and it is still listed, so it stays, although 4 comes first.
  expect(await show(1, 4, 1, 2)).toBe(2)
  expect(await show(0)).toBe(2)
  // 2 is gone, so the first address replaces it.
  expect(await show(1, 4, 1)).toBe(4)
  expect(await show(1, 4, 1, 5)).toBe(5)
  expect(await show(1)).toBeUndefined()
})

test.each([
  ['the first', undefined, 1],
  ['the one that is named', '2', 2],
  ['the first, if the named one is gone', 9, 1],
  ['none', null, undefined],
])('at first the choice is %s', async (_, first, chosen) => {
  server.getAddressList.mockResolvedValue({ code: 1, data: [{ id: 1 }, { id: 2 }] })
  const address = useAddressChoice({ first })
  await flushPromises()
  expect(address.chosen?.id).toBe(chosen)
  address.choose({ id: 2 })
  await shown.again()
  await flushPromises()
  expect(address.chosen?.id).toBe(2)
})
