/*
 * Follows a delivery through the lists of `useDeliveries`, with requests answered by the server's
 * own handler in the same process. Each case puts the delivery into a starting list, presses a
 * button there, and then looks for it in a newly loaded target list. Finally it logs in as the
 * sender to see which status that side gets.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/common/storage'
import { getLabel } from '@/common/labels'
import { handle } from '../../../../server/handle'
import { resetTables } from '../../../../server/tables'
import { callApi, logIn } from '../../../../server/testing'
import { deliveryLists, deliveryWords, type DeliveryListName } from './deliveries'
import { useDeliveries } from './useDeliveries'

const none = vi.hoisted(() => () => {})
// The page hooks do nothing here, so lists load only when a test creates them.
vi.mock('@/runtime', async (actual) => ({
  ...(await actual<object>()),
  onReachBottom: none,
  onPullDownRefresh: none,
  onReturn: none,
  onRefetch: none,
}))
vi.stubGlobal('fetch', (url: string, init: RequestInit) => handle(new Request(url, { ...init, signal: undefined })))

// Decisions change the server's tables, so without a reset a case would start where the previous
// one ended.
beforeEach(resetTables)

/** What 赵大勇 has sent to the shop of 周德海. */
const relationship_id = 7401

async function listed(name: DeliveryListName) {
  const found = useDeliveries(name)
  await vi.waitFor(() => expect(found.list.loading).toBe(false))
  return { ...found, row: found.list.rows.find(({ id }) => id === relationship_id) }
}

// Rejecting a row in `unsuitable` again still removes it from the loaded list; it is back once the
// list is loaded anew.
test.each([
  ['news', '合适', 'interviews', '待面试'],
  ['news', '不合适', 'unsuitable', '已拒绝'],
  ['delivered', '合适', 'interviews', '待面试'],
  ['delivered', '不合适', 'unsuitable', '已拒绝'],
  ['unsuitable', '合适', 'interviews', '待面试'],
  ['unsuitable', '不合适', 'unsuitable', '已拒绝'],
  ['interviews', '不合适', 'unsuitable', '已拒绝'],
  ['interviews', '完成', 'records', '已完成'],
] as const)('%s: %s leads to %s, and its sender reads %s', async (from, button, to, word) => {
  const token = await logIn('13800000002')
  storage.set('token_mobile', token)
  const { status } = deliveryLists[from]
  // Lists with a status above 1 don't hold the delivery at first, so it is moved there before
  // loading.
  if (status > 1) await callApi('/api/Recruit/refuseResume', { relationship_id, status }, token)

  const { list, row, actions } = await listed(from)
  actions(row!)
    .find(({ text }) => text === button)!
    .onClick()
  await vi.waitFor(() => expect(list.rows).not.toContain(row))
  expect((await listed(to)).row).toBeDefined()
  const sent = await callApi('/api/Recruit/getRelationshipRecord', {}, await logIn('13800000004'))
  expect(getLabel(deliveryWords, sent.data[0].status)).toBe(word)
})
