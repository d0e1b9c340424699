/*
 * Checks the two age limits on either side of their cutoff days, and that special categories
 * survive being read from a saved application and turned back into request parameters.
 */
import { expect, test } from 'vitest'
import { store } from '@/store'
import { getSpecialCategoryOptions, toSpecialCategoryParams } from './application'
import { isOldEnoughForSchoolApplication, isOldEnoughForSchoolRegistration } from './district'

test.each([
  ['2014-09-01', true],
  ['2014-09-02', false],
  ['', true],
])('accepts an application for a child born on "%s": %s', (birthday, isAccepted) => {
  expect(isOldEnoughForSchoolApplication(birthday)).toBe(isAccepted)
})

// Here the cutoff day itself is refused, since 20150901 < 20150901 is false, whereas the
// application test above accepts its own cutoff day.
test.each([
  ['20141231', true],
  ['20150831', true],
  ['20150901', false],
  ['20151201', false],
  ['20160101', false],
])('registers a child born on %s: %s', (birthday, isAccepted) => {
  expect(isOldEnoughForSchoolRegistration(birthday)).toBe(isAccepted)
})

test('keeps the supporting documents of the special categories when the application is sent again', () => {
  store.httpImg = 'https://img.town'
  // Labels count from 1 and options from 0, so "2." and "5." select indexes 1 and 4. Pictures pair
  // with them in order.
  const other = '2.现役军人子女|5.国家消防人员子女'
  const categories = getSpecialCategoryOptions({ other, other_img: '/a.jpg,/b.jpg' })
  const selectedPictures = categories.flatMap(({ isSelected, picture }, index) =>
    isSelected ? [[index, picture]] : [],
  )
  expect(selectedPictures).toEqual([
    [1, '/a.jpg'],
    [4, '/b.jpg'],
  ])
  expect(toSpecialCategoryParams(categories)).toEqual({
    other,
    other_img: ['https://img.town/a.jpg', 'https://img.town/b.jpg'],
  })
  store.httpImg = ''
  // The same `categories` now give bare paths, so the image host is read at conversion.
  expect(toSpecialCategoryParams(categories)).toEqual({ other, other_img: ['/a.jpg', '/b.jpg'] })
})
