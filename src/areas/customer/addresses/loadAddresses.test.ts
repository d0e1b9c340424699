import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { storage } from '@/common/storage'
import { useAddressChoice } from './useAddressChoice'

const server = vi.hoisted(() => ({ getAddressList: vi.fn() }))
const page = vi.hoisted(() => ({ show: () => undefined as unknown }))
vi.mock('@/api', () => ({ api: { user: server } }))
vi.mock('@/runtime', () => ({
  onShow: (load: () => unknown) => (page.show = load),
  onPullDownRefresh: () => {},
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
  expect(await getChosenIdAfterReload(1, 1, 2, 3)).toBe(1)
  expect(server.getAddressList).toHaveBeenCalledWith({ type: 2 })
  address.choose({ id: 2 })
  expect(await getChosenIdAfterReload(1, 4, 1, 2)).toBe(2)
  expect(await getChosenIdAfterReload(0)).toBe(2)
  expect(await getChosenIdAfterReload(1, 4, 1)).toBe(4)
  expect(await getChosenIdAfterReload(1, 4, 1, 5)).toBe(5)
  expect(await getChosenIdAfterReload(1)).toBeUndefined()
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
  expect(address.chosen?.id).toBe(chosenId)
  address.choose({ id: 2 })
  await page.show()
  await flushPromises()
  expect(address.chosen?.id).toBe(2)
})
