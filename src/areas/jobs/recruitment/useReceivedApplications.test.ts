/*
 * Tests the decisions a company can take on an application, from the swipe button to the status
 * that the applicant sees. `fetch` leads straight to the server's request handler, so the
 * composable, the API layer and the server tables are exercised together. Every case depends on
 * freshly reset tables and on a company login that is stored before the list is created.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { getCodeLabel } from '@/common/labels'
import { storage } from '@/common/storage'
import { handleRequest } from '../../../../server/handleRequest'
import { resetTables } from '../../../../server/tables'
import { callApi, logIn } from '../../../../server/testing'
import { applicationStatusLabels, receivedApplicationLists, type ReceivedApplicationListName } from './jobApplications'
import { useReceivedApplications } from './useReceivedApplications'

const doNothing = vi.hoisted(() => () => {})
vi.mock('@/runtime', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  onReachBottom: doNothing,
  onPullDownRefresh: doNothing,
  onReturn: doNothing,
  onRefetch: doNothing,
}))
// Builds the request without the caller's signal, so cancelling has no effect on the handler.
vi.stubGlobal('fetch', (url: string, init: RequestInit) =>
  handleRequest(new Request(url, { ...init, signal: undefined })),
)

beforeEach(resetTables)

/** ID of 赵大勇's application to the shop of 周德海. */
const relationship_id = 7401

/**
 * Waits for loading to end before searching. `row` is undefined if the application isn't among the
 * loaded rows, which is how a wrong list shows up.
 */
async function loadList(name: ReceivedApplicationListName) {
  const applications = useReceivedApplications(name)
  await vi.waitFor(() => expect(applications.list.loading).toBe(false))
  return { ...applications, row: applications.list.rows.find(({ id }) => id === relationship_id) }
}

test.each([
  ['notifications', '合适', 'upcomingInterviews', '待面试'],
  ['notifications', '不合适', 'unsuitable', '已拒绝'],
  ['submitted', '合适', 'upcomingInterviews', '待面试'],
  ['submitted', '不合适', 'unsuitable', '已拒绝'],
  ['unsuitable', '合适', 'upcomingInterviews', '待面试'],
  ['unsuitable', '不合适', 'unsuitable', '已拒绝'],
  ['upcomingInterviews', '不合适', 'unsuitable', '已拒绝'],
  ['upcomingInterviews', '完成', 'pastInterviews', '已完成'],
] as const)(
  'in the list "%s", the button "%s" moves an application to "%s" and shows the applicant the status "%s"',
  async (listName, buttonText, nextListName, statusLabel) => {
    const companyToken = await logIn('13800000002')
    // The composable takes no token, so its requests rely on the stored one, whereas `callApi` is
    // given its token directly.
    storage.set('token_mobile', companyToken)
    const { status } = receivedApplicationLists[listName]
    if (status > 1) await callApi('/api/Recruit/refuseResume', { relationship_id, status }, companyToken)

    const { list, row, getSwipeActions } = await loadList(listName)
    getSwipeActions(row!)
      .find(({ text }) => text === buttonText)!
      .onClick()
    // `onClick` isn't awaited. The row disappears only after a successful submission, so this also
    // ensures that the server has the decision before the next list loads.
    await vi.waitFor(() => expect(list.rows).not.toContain(row))
    expect((await loadList(nextListName)).row).toBeDefined()
    const sentApplications = await callApi('/api/Recruit/getRelationshipRecord', {}, await logIn('13800000004'))
    expect(getCodeLabel(applicationStatusLabels, sentApplications.data[0].status)).toBe(statusLabel)
  },
)
