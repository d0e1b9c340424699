import { test } from 'vitest'
import { openPhone } from './browser.ts'
import { tryAll } from './tryAll.ts'

test('every page bears damaged answers: long', { timeout: 900_000 }, () => tryAll('long', openPhone, 4))
