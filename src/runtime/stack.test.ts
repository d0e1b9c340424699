/*
 * Gives the top page a refetch listener that rejects, and checks that `waitForRefetch` swallows
 * the error.
 */
import { expect, test } from 'vitest'
import { waitForRefetch, refetchTopPage, stack, type Page } from './stack'

test('continues after a refetch even if the page could not load its data', async () => {
  const hooks = new Map([['refetch', new Set([() => Promise.reject(new Error('no response'))])]])
  // A refetch reads only `hooks` from the page, so the other fields can be absent.
  stack.top = { hooks } as unknown as Page
  refetchTopPage()
  await expect(waitForRefetch()).resolves.toBeUndefined()
})
