/*
 * Joins the parsed courses into one string for each case, which makes a missing price visible as a
 * trailing space.
 */
import { expect, test } from 'vitest'
import { parseSetMeal } from './parseSetMeal'

// `null` gives no courses, just like an empty string.
test.each([
  ['主食|米饭*1.2,面条*1.3#饮品|可乐*2.5', '主食: 米饭 2, 面条 3; 饮品: 可乐 5'],
  ['主食|米饭*1.2，面条', '主食: 米饭 2, 面条 '],
  ['主食|米饭*1', '主食: 米饭 '],
  ['到店任选#', '到店任选: '],
  ['', ''],
  [null, ''],
])('parses the set meal %s', (content, expected) => {
  const courses = parseSetMeal(content).map(
    (course) => `${course.name}: ${course.dishes.map(({ name, price }) => `${name} ${price}`).join(', ')}`,
  )
  expect(courses.join('; ')).toBe(expected)
})
