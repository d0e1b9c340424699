import { expect, test } from 'vitest'
import { store } from '@/store'
import { casesOf, claimsOf } from './application'
import { bornInTime, isOfSchoolAge } from './district'

test.each([
  ['2014-09-01', true],
  ['2014-09-02', false],
  ['', true],
])('an application for somebody born on %s can be sent: %s', (birthday, right) => {
  expect(bornInTime(birthday)).toBe(right)
})

test.each([
  ['20141231', true],
  ['20150831', true],
  ['20150901', false],
  ['20151201', false],
  ['20160101', false],
])('whoever is born on %s is old enough: %s', (birthday, right) => {
  expect(isOfSchoolAge(birthday)).toBe(right)
})

test('special cases keep their proofs when the application is sent again', () => {
  store.httpImg = 'https://img.town'
  const other = '2.现役军人子女|5.国家消防人员子女'
  const cases = casesOf({ other, other_img: '/a.jpg,/b.jpg' })
  expect(cases.flatMap(({ on, picture }, at) => (on ? [[at, picture]] : []))).toEqual([
    [1, '/a.jpg'],
    [4, '/b.jpg'],
  ])
  expect(claimsOf(cases)).toEqual({ other, other_img: ['https://img.town/a.jpg', 'https://img.town/b.jpg'] })
  store.httpImg = ''
  expect(claimsOf(cases)).toEqual({ other, other_img: ['/a.jpg', '/b.jpg'] })
})
