/*
 * Checks the conversions of profile fields in both directions, and the messages for invalid input,
 * looking each field up by its index.
 */
import { expect, test } from 'vitest'
import { profileFields } from './profileFields'

const currentYear = new Date().getFullYear()

// An empty stored code is shown as 0, yet an empty input is stored as undefined, so that an
// unanswered choice isn't saved as code 0.
test.each([
  // index of the field, profile, value that the user sees, input, stored value
  [0, { love_age: 1990 }, currentYear - 1990, '30', currentYear - 30],
  [0, {}, '', '', ''],
  [2, { love_sex: '' }, 0, '1', 1],
  [2, {}, '', '', undefined],
  [11, { love_marry: 2 }, 2, '0', 0],
  [19, {}, '', '/front', '/front'],
  [20, {}, '', '/back', '|/back'],
  [20, { love_ids: '/front|/old' }, '/old', '/back', '/front|/back'],
])('converts field %i of the profile %o for editing and back', (flag, profile, inputValue, input, storedValue) => {
  const { toInputValue, toStoredValue } = profileFields[flag]!
  expect(toInputValue!(profile)).toBe(inputValue)
  expect(toStoredValue!(input, profile)).toBe(storedValue)
})

// The ages 17, 18, 80 and 81 pin both limits as inclusive. Three photos are the fewest accepted.
test.each([
  [0, '', '18岁后再来'],
  [0, '17', '18岁后再来'],
  [0, '18', ''],
  [0, '80', ''],
  [0, '81', '请输入正确的年龄'],
  [21, '/a|/b', '最少3张照片'],
  [21, '/a|/b|/c', ''],
])('validates field %i with the input "%s": "%s"', (flag, input, error) =>
  expect(profileFields[flag]!.getError!(input)).toBe(error),
)
