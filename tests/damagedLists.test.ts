/*
 * Runs tryAll for three kinds of damage, with 15 minutes for each.
 */
import { test } from 'vitest'
import { tryAll } from './tryAll.ts'

test.each(['long', 'parts', 'payload'] as const)('every page bears damaged answers: %s', { timeout: 900_000 }, tryAll)
