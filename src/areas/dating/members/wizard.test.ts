/*
 * Checks the birth-year rows for two fixed years, so the outcome doesn't depend on the current
 * date.
 */
import { expect, test } from 'vitest'
import { birthYears } from './wizard'

// In 2026, 1996–2005 is named after 2004 and 2006–2008 after 2006, so '00后' appears twice.
test.each([
  [2026, ['50后', '60后', '70后', '80后', '90后', '00后', '00后'], [1946, 1955], [2006, 2008]],
  [2030, ['50后', '60后', '70后', '80后', '90后', '00后', '10后'], [1950, 1959], [2010, 2012]],
])('in %i people of 18 to 80 find the year of their birth', (year, titles, first, last) => {
  const rows = birthYears(year)
  expect(rows.map(({ title }) => title)).toEqual(titles)
  const ends = ({ years }: (typeof rows)[number]) => [years[0], years.at(-1)]
  expect([ends(rows[0]!), ends(rows.at(-1)!)]).toEqual([first, last])
  // Both ages count: 80 - 18 + 1 = 63.
  expect(rows.flatMap(({ years }) => years)).toHaveLength(63)
})
