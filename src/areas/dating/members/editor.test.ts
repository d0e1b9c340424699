/*
 * Checks that editors turn stored values into field values and input into what is kept, and which
 * inputs they complain about.
 */
import { expect, test } from 'vitest'
import { editors } from './editor'

const year = new Date().getFullYear()

// The age cases are computed from the current year, so they hold in any year. The last two cases
// show that adding the back keeps the place of the front, empty or not.
test.each([
  // the editor's number, the record, what stands in the field, what is typed, what is kept
  [0, { love_age: 1990 }, year - 1990, '30', year - 30],
  [0, {}, '', '', ''],
  [2, { love_sex: '' }, 0, '1', 1],
  [11, { love_marry: 2 }, 2, '0', 0],
  [19, {}, '', '/front', '/front'],
  [20, {}, '', '/back', '|/back'],
  [20, { love_ids: '/front|/old' }, '/old', '/back', '/front|/back'],
])('editor %i of %o', (flag, me, stands, typed, kept) => {
  const { read, write } = editors[flag]!
  expect(read!(me)).toBe(stands)
  expect(write!(typed, me)).toBe(kept)
})

test.each([
  [0, '', '18岁后再来'],
  [0, '17', '18岁后再来'],
  [0, '18', ''],
  [0, '80', ''],
  [0, '81', '请输入正确的年龄'],
  [21, '/a|/b', '最少3张照片'],
  [21, '/a|/b|/c', ''],
])('editor %i says to "%s": "%s"', (flag, typed, words) => expect(editors[flag]!.fault!(typed)).toBe(words))
