import { expect, test } from 'vitest'
import { daysOf, gatePage, shownAtGate } from './tickets'

const web = 'https://web.town/index/school/index/#'

test.each([
  [`${web}/pages/ticket/tickethx?id=5&destroyid=51`, '/pages/ticket/tickethx?id=5&destroyid=51'],
  [`${web}/pages/ticket/tickethx?id=5#more`, '/pages/ticket/tickethx?id=5'],
  ['/pages/ticket/tickethx?id=5', undefined],
  [`${web}/pages/ticket/tickethx`, undefined],
  [`${web}/pages/ticket/tickethxres?type=suc`, undefined],
  [`${web}/pages/publicPage/successpay?x=/pages/ticket/tickethx?id=5`, undefined],
  ['6901234567892', undefined],
])('the gate reads %s', (code, page) => {
  expect(gatePage(code)).toBe(page)
})

test.each([
  ['2026-12', 30],
  ['2028-02', 28],
])('%s is asked for until the midnight %i days after its first', (month, days) => {
  const [from, to] = daysOf(month).split(',').map(Number) as [number, number]
  expect(new Date(from * 1000).toString()).toContain('01 ')
  expect((to - from) / 86_400).toBe(days)
})

const parts = JSON.stringify([
  { id: 51, title: '摩天轮', status: 1 },
  { id: 52, title: '川剧', status: 2 },
])
test.each([
  // A package that is no longer sold leaves the bought ticket good.
  [{ status: 2, ticketing: { type: 1, title: '温泉', status: 1 } }, undefined, { title: '温泉', good: true }],
  [{ status: 3, ticketing: { type: 1, title: '温泉', status: 2 } }, undefined, { title: '温泉', good: false }],
  [{ status: 3, ticketing: { type: '2' }, ticketing_data: parts }, '51', { title: '摩天轮', good: true }],
  [{ status: 2, ticketing: { type: 2 }, ticketing_data: parts }, '52', { title: '川剧', good: false }],
  [{ status: 2, ticketing: { type: 2 }, ticketing_data: parts }, undefined, undefined],
  [{ status: 2, ticketing: { type: 2 }, ticketing_data: '[' }, '51', undefined],
])('%o with part %s lets in by its own state', (ticket, part, expected) => {
  const shown = shownAtGate(ticket, part)
  expect(shown && { title: shown.what.title, good: shown.good }).toEqual(expected)
})
