import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { catalogue } from './catalogue'
import { neverTwice } from './neverTwice'

/** Sent by `submit` as well, since the user asks for it. */
const onlyReads = ['merchant.ApcosGetlog', 'merchant.ApcosList_setslist']

test('no browser repeats by itself what `submit` sends', () => {
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.(vue|ts)$/.test(file) && !file.endsWith('.test.ts'))
    .map((file) => readFileSync(`src/${file}`, 'utf8'))
    .filter((code) => code.includes('submit('))
  // `call: () => api.group.method(…)`, or the same above it, perhaps on a line of its own.
  const calls = sources.flatMap((code) => [
    ...code.matchAll(/\b(?:call|send)\b[^\n]*(?:\n[^\n]*)?\bapi\.(\w+)\.(\w+)/g),
  ])
  const paths: Record<string, Record<string, string>> = catalogue
  const sent = new Map(calls.map(([, group, name]) => [`${group}.${name}`, paths[group!]![name!]!]))
  expect(sent.size).toBeGreaterThan(200)
  expect([...sent].flatMap(([name, path]) => (neverTwice(path) ? [] : name)).sort()).toEqual(onlyReads)
})
