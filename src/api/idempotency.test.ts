import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { catalogue } from './catalogue'
import { needsIdempotencyKey } from './idempotency'

/** `submit` sends these as well, or only their `code` tells something, but they change nothing. */
const onlyReads = [
  'Recruit.chargeCompany',
  'love.checkImg',
  'merchant.ApcosGetlog',
  'merchant.ApcosList_setslist',
  'ticket.is_admin',
  'yunba.is_admin',
]

test('no browser repeats by itself what changes something', () => {
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.(vue|ts)$/.test(file) && !file.endsWith('.test.ts'))
    .map((file) => readFileSync(`src/${file}`, 'utf8'))
  // What `submit` sends: `call: () => api.group.method(…)`, or the same above it, perhaps on a line of its own.
  const sent = sources
    .filter((code) => code.includes('submit('))
    .flatMap((code) => [...code.matchAll(/\b(?:call|send)\b[^\n]*(?:\n[^\n]*)?\bapi\.(\w+)\.(\w+)/g)])
  // What has nothing to tell: `'group.method': null` in `Replies`.
  const silent = sources.flatMap((code) => [...code.matchAll(/'(\w+)\.(\w+)': null$/gm)])
  expect(sent.length).toBeGreaterThan(200)
  expect(silent.length).toBeGreaterThan(150)

  const paths: Record<string, Record<string, string>> = catalogue
  const repeated = [...sent, ...silent].filter(([, group, name]) => !needsIdempotencyKey(paths[group!]![name!]!))
  const names = new Set(repeated.map(([, group, name]) => `${group}.${name}`))
  expect([...names].sort()).toEqual(onlyReads)
})
