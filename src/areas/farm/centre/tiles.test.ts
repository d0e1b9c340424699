/*
 * Covers the tiles in `./tiles`: which ones a role is refused, whether their links point to known
 * pages, and where the video tile leads. `toast` and `$navTo` are replaced by mocks, and their
 * last calls are compared with the expected message and page.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $navTo } from '@/actions/navigate'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import { isPage } from '@/runtime/pages'
import { parseUrl } from '@/runtime'
import { openTile, tiles } from './tiles'

vi.mock('@/common/feedback', async (real) => ({ ...(await real<object>()), toast: vi.fn() }))
vi.mock('@/actions/navigate', () => ({ $navTo: vi.fn() }))
beforeEach(() => void vi.clearAllMocks())

const rows = tiles.flatMap(([, group]) => group)
/**
 * These three lists follow the order in which the tiles are defined, which the comparison of
 * titles depends on.
 */
const farm = ['添加存栏', '投料喂养', '喂养记录', '交易市场', '创建单据', '病情申报']
const records = ['档案概况', '存栏信息', '出栏信息', '未入栏']
const vet = ['兽医未处理', '兽医已处理']

test.each([
  ['管理员', vet],
  ['兽医', [...farm, ...records]],
  ['管理员和兽医', []],
  ['游客', [...farm, ...vet, ...records]],
  ['超级管理员', [...farm, ...vet, ...records]],
  [undefined, [...farm, ...vet, ...records]],
])('to somebody who is %s these tiles stay closed: %o', (role, closed) => {
  const refused = rows.filter(({ to }) => {
    // Each tile starts with empty mocks, so a refusal counts only for the tile that caused it.
    vi.clearAllMocks()
    if (to) openTile(to, role)
    // A tile counts as closed only if the message was shown and no navigation took place.
    return vi.mocked(toast).mock.lastCall?.[0] === '暂无权限' && !vi.mocked($navTo).mock.calls.length
  })
  expect(refused.map(({ title }) => title)).toEqual(closed)
})

test('every tile leads to a page that is planned', () => {
  const strange = rows.filter(({ to }) => to?.startsWith('/') && !isPage(parseUrl(to).path))
  expect(strange).toEqual([])
})

test.each([
  [1, { jiankong_status: '2' }, '/pages/buysellcattle/video/videolist', undefined],
  [1, { jiankong_status: 3 }, '/pages/buysellcattle/video/breedingList', undefined],
  [1, { jiankong_status: 0 }, undefined, '暂无权限'],
  [1, '', undefined, '暂无权限'],
  [0, { jiankong_status: 2 }, undefined, undefined],
])('videos, after code %s and %o', async (code, data, page, words) => {
  vi.spyOn(api.merchant, 'Merchant_status').mockResolvedValue({ code, msg: '', data } as never)
  // Waits for the handler, as the page or message is only known after the mocked reply.
  await rows.find(({ title }) => title === '养殖视频')!.onClick!()
  expect(vi.mocked($navTo).mock.lastCall?.[0]).toBe(page)
  expect(vi.mocked(toast).mock.lastCall?.[0]).toBe(words)
})
