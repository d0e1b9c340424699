/*
 * Runs tryAll for the single kind 'refused', within 15 minutes.
 */
import { test } from 'vitest'
import { tryAll } from './tryAll.ts'

test('no page takes a refusal for "none"', { timeout: 900_000 }, () => tryAll('refused'))
