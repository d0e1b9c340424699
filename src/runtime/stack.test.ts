import { expect, test } from 'vitest'
import { renewed, renewTop, stack, type Page } from './stack'

test('what a page could not load anew holds up nothing that comes later', async () => {
  const hooks = new Map([['renew', new Set([() => Promise.reject(new Error('lost'))])]])
  stack.top = { hooks } as unknown as Page
  renewTop()
  await expect(renewed()).resolves.toBeUndefined()
})
