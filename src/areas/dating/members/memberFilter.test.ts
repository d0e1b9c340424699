/*
 * Checks how typed minimums and maximums become request params, and which error message comes back
 * for a missing or reversed end.
 */
import { expect, test } from 'vitest'
import { createEmptyMemberRangeInputs, parseMemberRangeInputs } from './memberFilter'

// Each case names only the inputs that differ from empty. The result is either an object with all
// three ranges or a message.
test.each([
  [{}, { love_age: '', love_height: '', love_weight: '' }],
  [
    { love_age_low: '20', love_age_high: '30' },
    { love_age: '20|30', love_height: '', love_weight: '' },
  ],
  // Compared as strings, "9" would be greater than "10".
  [
    { love_age_low: '9', love_age_high: '10' },
    { love_age: '9|10', love_height: '', love_weight: '' },
  ],
  [{ love_age_high: '30' }, '请输入最低年龄'],
  [{ love_height_low: '160' }, '请输入最高身高'],
  [{ love_weight_low: '80', love_weight_high: '60' }, '请输正确的体重区间'],
])('converts the typed ranges %o or finds an error in them', (inputs, result) =>
  expect(parseMemberRangeInputs({ ...createEmptyMemberRangeInputs(), ...inputs })).toEqual(result),
)
