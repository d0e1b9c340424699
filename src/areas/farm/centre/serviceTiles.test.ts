/*
 * Checks which service tiles a farm role can open, that the tiles' links lead to known pages, and
 * what the camera tile does after different replies. Navigation and toasts are mocked, so a test
 * reads the outcome from their recorded calls.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $navTo } from '@/actions/navigate'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import { parseUrl } from '@/runtime'
import { isPage } from '@/runtime/pages'
import { openFarmLinkIfAllowed, serviceTileGroups } from './serviceTiles'

vi.mock('@/common/feedback', async (importOriginal) => ({ ...(await importOriginal<object>()), toast: vi.fn() }))
vi.mock('@/actions/navigate', () => ({ $navTo: vi.fn() }))
beforeEach(() => void vi.clearAllMocks())

const allTiles = serviceTileGroups.flatMap(([, tiles]) => tiles)
/**
 * The titles stand in the order of `serviceTileGroups`, because the role test compares arrays and
 * would fail on a different order.
 */
const farmTiles = ['添加存栏', '投料喂养', '喂养记录', '交易市场', '创建单据', '病情申报']
const recordTiles = ['档案概况', '存栏信息', '出栏信息', '未入栏']
const vetTiles = ['兽医未处理', '兽医已处理']

test.each([
  ['管理员', vetTiles],
  ['兽医', [...farmTiles, ...recordTiles]],
  ['管理员和兽医', []],
  ['游客', [...farmTiles, ...vetTiles, ...recordTiles]],
  ['超级管理员', [...farmTiles, ...vetTiles, ...recordTiles]],
  [undefined, [...farmTiles, ...vetTiles, ...recordTiles]],
])('shows an error message to a user with the role %s for these tiles: %o', (role, deniedTitles) => {
  const denied = allTiles.filter(({ to }) => {
    // Without this, a tile that has no link would be judged by the toast of the tile before it.
    vi.clearAllMocks()
    if (to) openFarmLinkIfAllowed(to, role)
    return vi.mocked(toast).mock.lastCall?.[0] === '暂无权限' && !vi.mocked($navTo).mock.calls.length
  })
  expect(denied.map(({ title }) => title)).toEqual(deniedTitles)
})

test('links only to pages that exist', () => {
  // Tiles without a link and links that don't start with "/", such as the customer service link,
  // are left out.
  const brokenTiles = allTiles.filter(({ to }) => to?.startsWith('/') && !isPage(parseUrl(to).path))
  expect(brokenTiles).toEqual([])
})

test.each([
  [1, { jiankong_status: '2' }, '/pages/buysellcattle/video/videolist', undefined],
  [1, { jiankong_status: 3 }, '/pages/buysellcattle/video/breedingList', undefined],
  [1, { jiankong_status: 0 }, undefined, '暂无权限'],
  [1, '', undefined, '暂无权限'],
  [0, { jiankong_status: 2 }, undefined, undefined],
])('opens the page for what the cameras monitor: code %s, data %o', async (code, data, page, message) => {
  // `as never` lets a row pass data that doesn't fit the record type, such as an empty string.
  vi.spyOn(api.merchant, 'Merchant_status').mockResolvedValue({ code, msg: '', data } as never)
  await allTiles.find(({ title }) => title === '养殖视频')!.onClick!()
  expect(vi.mocked($navTo).mock.lastCall?.[0]).toBe(page)
  expect(vi.mocked(toast).mock.lastCall?.[0]).toBe(message)
})
