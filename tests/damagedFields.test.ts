/*
 * Runs tryAll for two kinds of damage, with 15 minutes for each.
 */
import { test } from 'vitest'
import { tryAll } from './tryAll.ts'

test.each(['missing', 'kinds'] as const)('every page bears damaged answers: %s', { timeout: 900_000 }, tryAll)
