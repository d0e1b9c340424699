/*
 * Checks the pinyin grouping with real names: one test feeds names, sorted by hand under their
 * letters, to `getPinyinInitial`, and the other groups the whole `cities` list.
 */
import { expect, test } from 'vitest'
import { cities, groupByPinyinInitial } from './cities'
import { getPinyinInitial } from './pinyin'

test('finds the first letter of each city name by its real pronunciation', () => {
  const expected = {
    A: '安庆 鞍山 阿里',
    B: '北京 亳州 蚌埠',
    C: '重庆 长沙 长春 朝阳 成都',
    D: '儋州 大理',
    E: '鄂尔多斯 恩施',
    F: '福州',
    G: '广州 赣州',
    H: '哈尔滨 葫芦岛',
    J: '济南 吉林',
    K: '喀什 开封',
    L: '六安 吕梁 拉萨 漯河 乐山',
    M: '马鞍山 牡丹江',
    N: '那曲 宁波',
    P: '莆田 盘锦',
    Q: '齐齐哈尔 衢州',
    R: '日喀则 日照',
    S: '上海 朔州',
    T: '台州 塔城 吐鲁番',
    W: '温州 乌海',
    X: '厦门 西安 香港',
    Y: '雅安 伊犁',
    Z: '郑州 枣庄',
    '#': '9 ？',
  }
  const initials = Object.values(expected).map((names) => names.split(' ').map(getPinyinInitial).join(''))
  // Three names under A must give "AAA", so a wrong initial shows up beside its expected letter.
  expect(initials).toEqual(Object.entries(expected).map(([letter, names]) => letter.repeat(names.split(' ').length)))
})

test('groups all cities from A to Z without duplicates', () => {
  const groups = groupByPinyinInitial(cities, ({ cityName }) => cityName)
  // No city begins with I, O, U or V, and empty groups are left out.
  expect(groups.map(({ letter }) => letter).join('')).toBe('ABCDEFGHJKLMNPQRSTWXYZ')
  expect(new Set(cities.map(({ cityCode }) => cityCode)).size).toBe(cities.length)
  expect(cities.length).toBeGreaterThan(370)
  const names = groups.find(({ letter }) => letter === 'C')!.rows.map(({ cityName }) => cityName)
  // 重庆 is compared as 虫庆, so it belongs with the names read "chong", directly before 崇左.
  expect(names.indexOf('重庆市')).toBe(names.indexOf('崇左市') - 1)
})
