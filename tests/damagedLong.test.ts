import { test } from 'vitest'
import { openPhone } from './browser.ts'
import { tryAll } from './tryAll.ts'

test('opens every page without new faults although replies contain very long texts', { timeout: 900_000 }, () =>
  tryAll('long', openPhone, 4),
)
