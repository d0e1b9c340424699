/*
 * Runs tryAll for the single kind 'payload', within 15 minutes.
 */
import { test } from 'vitest'
import { tryAll } from './tryAll.ts'

test('every page bears damaged answers: payload', { timeout: 900_000 }, () => tryAll('payload'))
