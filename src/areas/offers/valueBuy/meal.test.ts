/*
 * Flattens the groups from `readMeal` into one string, so that each case compares names, goods and
 * prices at once.
 */
import { expect, test } from 'vitest'
import { readMeal } from './meal'

// Without a dot there is no price, so "米饭*1" ends in a blank.
test.each([
  ['主食|米饭*1.2,面条*1.3#饮品|可乐*2.5', '主食: 米饭 2, 面条 3; 饮品: 可乐 5'],
  ['主食|米饭*1.2，面条', '主食: 米饭 2, 面条 '],
  ['主食|米饭*1', '主食: 米饭 '],
  ['到店任选#', '到店任选: '],
  ['', ''],
  [null, ''],
])('a set meal %s', (content, words) => {
  const groups = readMeal(content).map(
    ({ name, goods }) => `${name}: ${goods.map(({ label, price }) => `${label} ${price}`).join(', ')}`,
  )
  expect(groups.join('; ')).toBe(words)
})
