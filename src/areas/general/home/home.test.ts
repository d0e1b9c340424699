import { beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import { $navTo } from '@/actions/navigate'
import { store } from '@/store'
import { openEntry } from './openEntry'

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
const out = undefined
const refusal = { code: 0, data: null }
const data = (record: object | string) => ({ code: 1, data: record })

test.each([
  ['/pages/index/news', out, undefined, undefined],
  [videos, out, undefined, undefined],
  [supplies, out, '无疫情爆发，暂无服务', undefined],
  [driver, refusal, '正在验证司机身份中..', undefined],
  ['https://example.org', data(''), undefined, 'https://example.org'],
  [videos, data({ jiankong_status: '3' }), undefined, videos],
  [videos, data({ jiankong_status: 1 }), '暂无权限', undefined],
  [videos, refusal, undefined, undefined],
  [freight, data({ status: 2 }), undefined, freight],
  [freight, data({ status: 3 }), '申请失败可重新申请', undefined],
  [freight, data(''), undefined, '/pages/my/merchans_apply/merchans_select'],
  [wholesale, data({ status: 1 }), undefined, wholesale],
  [wholesale, data(''), '暂无权限', undefined],
  [driver, data({ is_sj: 2 }), '正在验证司机身份中..', driver],
  [driver, data({ is_sj: 1 }), '正在审核中，请耐心等待', undefined],
  [driver, data({ is_sj: 0 }), '正在验证司机身份中..', '/pages/my/driverorder/drverorderApply'],
])('%s with %j', async (target, reply, words, page) => {
  store.login = reply !== out
  const answer = async () => ({ msg: '', ...reply }) as never
  vi.spyOn(api.merchant, 'Merchant_status').mockImplementation(answer)
  vi.spyOn(api.user, 'userInfo').mockImplementation(answer)
  void openEntry(target)
  await vi.advanceTimersByTimeAsync(1000)
  expect(vi.mocked(toast).mock.lastCall?.[0]).toBe(words)
  expect(vi.mocked($navTo).mock.lastCall?.[0]).toBe(page)
})
