/*
 * Checks the grouping of birth years for two fixed current years, independent of today's date.
 */
import { expect, test } from 'vitest'
import { getBirthYearGroups } from './registrationSteps'

// In 2026 the last group starts in 2006 and repeats '00后'; in 2030 it starts in 2010.
test.each([
  [2026, ['50后', '60后', '70后', '80后', '90后', '00后', '00后'], [1946, 1955], [2006, 2008]],
  [2030, ['50后', '60后', '70后', '80后', '90后', '00后', '10后'], [1950, 1959], [2010, 2012]],
])('offers the birth years of everybody who is 18 to 80 years old in %i', (currentYear, titles, first, last) => {
  const groups = getBirthYearGroups(currentYear)
  expect(groups.map(({ title }) => title)).toEqual(titles)
  const getFirstAndLastYear = ({ years }: (typeof groups)[number]) => [years[0], years.at(-1)]
  expect([getFirstAndLastYear(groups[0]!), getFirstAndLastYear(groups.at(-1)!)]).toEqual([first, last])
  // Both ages count: 80 - 18 + 1 = 63 years.
  expect(groups.flatMap(({ years }) => years)).toHaveLength(63)
})
