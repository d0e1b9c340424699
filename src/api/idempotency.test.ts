import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { catalogue } from './catalogue'
import { needsIdempotencyKey } from './idempotency'

/** These requests look as if they change something, but they only read data. */
const readOnlyMethods = [
  'Recruit.chargeCompany',
  'cattel.goodListb',
  'love.checkImg',
  'merchant.ApcosList_setslist',
  'ticket.is_admin',
  'yunba.is_admin',
]

test('all requests that change something have an idempotency key', () => {
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.(vue|ts)$/.test(file) && !file.endsWith('.test.ts'))
    .map((file) => readFileSync(`src/${file}`, 'utf8'))
  // Requests that `submit` sends, at most four lines below a `call: …` or a function named `send…`.
  const submittedMethods = sources
    .filter((code) => code.includes('submit('))
    .flatMap((code) => [...code.matchAll(/(?<!\.)\b(?:call|send\w*)\b[^\n]*(?:\n[^\n]*){0,4}?\bapi\.(\w+)\.(\w+)/g)])
  // Requests whose replies contain no data: `'group.method': null` in `Replies`.
  const methodsWithoutData = sources.flatMap((code) => [...code.matchAll(/'(\w+)\.(\w+)': null$/gm)])
  expect(submittedMethods.length).toBeGreaterThan(200)
  expect(methodsWithoutData.length).toBeGreaterThan(150)

  const paths: Record<string, Record<string, string>> = catalogue
  const matchesWithoutKey = [...submittedMethods, ...methodsWithoutData].filter(
    ([, group, name]) => !needsIdempotencyKey(paths[group!]![name!]!),
  )
  const methodsWithoutKey = new Set(matchesWithoutKey.map(([, group, name]) => `${group}.${name}`))
  expect([...methodsWithoutKey].sort()).toEqual(readOnlyMethods)
})
