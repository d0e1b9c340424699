/*
 * Runs `openServiceEntry` against a table of targets and server replies, and compares the last
 * toast and the last opened page with the expected ones. Feedback and navigation are mocks, while
 * the rules that choose between them run for real.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $navTo } from '@/actions/navigate'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import { store } from '@/store'
import { openServiceEntry } from './openServiceEntry'

// Vitest moves `vi.mock` calls above the imports, so `openServiceEntry` already gets these mocks
// when it loads.
vi.mock('@/common/feedback', () => ({ toast: vi.fn(), $Loading: vi.fn() }))
vi.mock('@/actions/navigate', () => ({ $navTo: vi.fn() }))
beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
})

const videos = '/pages/buysellcattle/video/videolist'
const freight = '/pages/my/driverorder/createdriverOrder'
const driver = '/pages/my/driverorder/freightDriver'
const supplies = '/pages/userModule/community/businessCommittee/guaranteed'
const wholesale = '/pages/merchant/shop/shop?id=4553'
const guest = undefined
const errorReply = { code: 0, data: null }
const createReply = (data: object | string) => ({ code: 1, data })

test.each([
  ['/pages/index/news', guest, undefined, undefined],
  [videos, guest, undefined, undefined],
  [supplies, guest, '无疫情爆发，暂无服务', undefined],
  [driver, errorReply, '正在验证司机身份中..', undefined],
  ['https://example.org', createReply(''), undefined, 'https://example.org'],
  [videos, createReply({ jiankong_status: '3' }), undefined, videos],
  [videos, createReply({ jiankong_status: 1 }), '暂无权限', undefined],
  [videos, errorReply, undefined, undefined],
  [freight, createReply({ status: 2 }), undefined, freight],
  [freight, createReply({ status: 3 }), '申请失败可重新申请', undefined],
  [freight, createReply(''), undefined, '/pages/my/merchans_apply/merchans_select'],
  [wholesale, createReply({ status: 1 }), undefined, wholesale],
  [wholesale, createReply(''), '暂无权限', undefined],
  [driver, createReply({ is_sj: 2 }), '正在验证司机身份中..', driver],
  [driver, createReply({ is_sj: 1 }), '正在审核中，请耐心等待', undefined],
  [driver, createReply({ is_sj: 0 }), '正在验证司机身份中..', '/pages/my/driverorder/drverorderApply'],
])('opening %s with the reply %j shows the right message and page', async (target, reply, message, page) => {
  // A guest row has no reply, so the reply also decides whether the user is logged in. Each row
  // sets this anew, because the store is shared between rows.
  store.login = reply !== guest
  const sendReply = async () => ({ msg: '', ...reply }) as never
  vi.spyOn(api.merchant, 'Merchant_status').mockImplementation(sendReply)
  vi.spyOn(api.user, 'userInfo').mockImplementation(sendReply)
  // Not awaited, because the fake clock only moves in the next line, and a wait on a timer would
  // otherwise never end.
  void openServiceEntry(target)
  await vi.advanceTimersByTimeAsync(1000)
  // Without a call, `lastCall` is undefined, which is what rows without a message or page expect.
  // An approved driver still expects the verifying toast, which comes before the check.
  expect(vi.mocked(toast).mock.lastCall?.[0]).toBe(message)
  expect(vi.mocked($navTo).mock.lastCall?.[0]).toBe(page)
})
