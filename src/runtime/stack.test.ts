import { expect, test } from 'vitest'
import { waitForRefetch, refetchTopPage, stack, type Page } from './stack'

test('what a page could not load anew holds up nothing that comes later', async () => {
  const hooks = new Map([['refetch', new Set([() => Promise.reject(new Error('lost'))])]])
  stack.top = { hooks } as unknown as Page
  refetchTopPage()
  await expect(waitForRefetch()).resolves.toBeUndefined()
})
