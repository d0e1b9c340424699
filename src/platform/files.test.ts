/*
 * Stubs `fetch` to reject unless `cache` is 'reload', so the test only passes if `downloadFile`
 * tries a second time after the first rejection.
 */
import { expect, test, vi } from 'vitest'
import { downloadFile } from './files'

test('downloads a picture again if the browser may not read its cached copy', async () => {
  vi.stubGlobal('fetch', async (_url: string, { cache }: RequestInit) => {
    if (cache !== 'reload') throw new TypeError('Failed to fetch')
    return new Response('picture')
  })
  const { file } = await downloadFile('https://pictures.example.com/1.jpg')
  expect(await file?.text()).toBe('picture')
})
