/*
 * Tests the shared helpers for image URLs, money, times and addresses, mostly with tables of
 * inputs and expected results. The image tests set the hosts in the store before each case. The
 * time tests fix the clock, because several results depend on the current time.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { $showImg, splitImagePaths, toStoredPath } from '@/actions/images'
import { store } from '@/store'
import { formatAddress } from './formatAddress'
import { getTotalInCentsRoundedDown, toCents, toYuan, formatYuan } from './money'
import { accurateTime, filters, formatDeadline, formatTime, timeFMD, timeP, formatRelativeDate } from './time'

describe('$showImg', () => {
  beforeEach(() => {
    store.$patch({ httpImg: 'https://img.town', staticPath: 'https://web.town/h5' })
  })
  const quality = '?x-oddddss-process=image/quality,q_80'
  // The columns are path, mode, quality and URL. With quality 1 an uploaded image gets the image
  // host and the suffix, a static one only the static host, and a full URL stays as it is.
  test.each([
    ['', 0, 1, ''],
    [null, 0, 1, ''],
    ['/shop/1.jpg', 0, 1, `https://img.town/shop/1.jpg${quality}`],
    ['/clip.mp4', 0, 0, 'https://img.town/clip.mp4'],
    ['/static/image/gj.png', 0, 1, 'https://web.town/h5/static/image/gj.png'],
    ['https://else.town/a.png', 0, 1, 'https://else.town/a.png'],
    ['/emoji/aini.png', 3, 1, `${location.origin}/emoji/aini.png`],
  ] as const)('returns the URL of %s in mode %s', (path, mode, quality, url) => {
    expect($showImg(path, mode, quality)).toBe(url)
  })

  test('returns no URL for uploaded images until the image host is known', () => {
    store.httpImg = ''
    expect(['/shop/1.jpg', '/static/a.png'].map((path) => $showImg(path))).toEqual([
      '',
      'https://web.town/h5/static/a.png',
    ])
  })

  test('removes the host from the path of an uploaded file', () => {
    expect(toStoredPath('img.town/a/1.jpg')).toBe('/a/1.jpg')
    expect(toStoredPath('http://localhost:5173/img/1.jpg')).toBe('/img/1.jpg')
    expect(splitImagePaths('/a.jpg|/b.jpg')).toEqual(['/a.jpg', '/b.jpg'])
    expect(splitImagePaths(null)).toEqual([])
  })
})

test('truncates a total to cents only after adding up the prices', () => {
  const sums: Parameters<typeof getTotalInCentsRoundedDown>[0][] = [
    [['4.35', 1]],
    [[0.125, 3]],
    [[12.345], ['0.01']],
    [[undefined, 2]],
    [],
  ]
  // 0.125 × 3 is 0.375, so 37 cents; cutting each price to 12 cents first would give 36. 4.35 ×
  // 100 is slightly below 435 in floating point, yet must not become 434. A price without a
  // quantity counts once.
  expect(sums.map(getTotalInCentsRoundedDown)).toEqual([435, 37, 1235, 0, 0])
})

test('converts amounts from the server, whether they are strings, numbers or invalid', () => {
  expect(toCents('19.99')).toBe(1999)
  expect(toCents(0.1) + toCents(0.2)).toBe(30)
  expect([formatYuan('12.5'), formatYuan(null), formatYuan('?'), toYuan(5)]).toEqual(['12.50', '0.00', '0.00', '0.05'])
})

describe('times', () => {
  // Months count from 0, so this is 11 March 2024.
  const now = new Date(2024, 2, 11, 9, 5, 7)
  beforeEach(() => void vi.useFakeTimers({ now }))
  const minutes = 60
  const hours = 3600
  const days = 86_400
  // The rows lie close to the limits: 1799 seconds are still 29 minutes, 1800 are half an hour. A
  // time in the future counts as just now, and from ten days on the date is shown.
  test.each([
    [-5, '刚刚'],
    [59, '刚刚'],
    [61, '1分钟前'],
    [30 * minutes - 1, '29分钟前'],
    [30 * minutes, '半小时前'],
    [61 * minutes, '1小时前'],
    [25 * hours, '1天前'],
    [10 * days - hours, '9天前'],
    [10 * days, '2024-3-1'],
  ])('describes a time %s seconds ago as %s', (secondsAgo, text) => {
    expect(accurateTime(now.getTime() - secondsAgo * 1000)).toBe(text)
  })

  test('formats server times', () => {
    const seconds = new Date(2024, 2, 1, 9, 5, 7).getTime() / 1000
    expect(timeFMD(seconds)).toBe('2024年3月1日')
    expect(timeP(String(seconds))).toBe('2024-03-01 09:05:07')
    expect([formatTime(null), formatTime('0'), formatTime('soon')]).toEqual(['', '', ''])
    expect([formatDeadline('有效期至', seconds), formatDeadline('有效期至', '0')]).toEqual(['有效期至2024年3月1日', ''])
    expect(filters[2].name).toBe('timeP')
  })

  // Calendar days count, not hours: 23:59 on 10 March is yesterday, though only about nine hours
  // ago. Tomorrow gets a plain date, and another year is written out.
  test.each([
    ['2024-03-11 00:04', '今天 0:04'],
    [new Date(2024, 2, 10, 23, 59).getTime() / 1000, '昨天 23:59'],
    ['2024-03-09 10:04:11', '3月9日'],
    ['2023-12-20', '2023年12月20日'],
    ['2024-03-12 08:00', '3月12日'],
    ['', ''],
    [0, ''],
    ['soon', ''],
  ])('formats %s relative to today as "%s"', (time, text) => expect(formatRelativeDate(time)).toBe(text))
})

// A region that both parts contain appears once, such as 青禾县 in the second row. Overlaps by chance
// stay: 21号 before 1号楼, or 渝北区 before 北区大道.
test.each([
  [['重庆市/重庆市/青禾县/桑溪镇', '镇中学传达室'], '重庆市青禾县桑溪镇镇中学传达室'],
  [['重庆市/县/青禾县', '青禾县桑溪镇 2 组'], '重庆市青禾县桑溪镇 2 组'],
  [['青禾县桑溪镇槐树街', '青禾县桑溪镇槐树街20号'], '青禾县桑溪镇槐树街20号'],
  [[null, '20 号二楼'], '20 号二楼'],
  [['重庆市/重庆市/青禾县', '槐花巷12/3号'], '重庆市青禾县槐花巷12/3号'],
  [['青禾县人民路21号', '1号楼301'], '青禾县人民路21号1号楼301'],
  [['青禾县桑溪镇12号', '12号楼301'], '青禾县桑溪镇12号12号楼301'],
  [['重庆市/重庆市/渝北区', '北区大道8号'], '重庆市渝北区北区大道8号'],
])('joins the address %o as "%s"', (parts, text) => expect(formatAddress(...parts)).toBe(text))
