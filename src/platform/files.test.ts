import { expect, test, vi } from 'vitest'
import { download } from './files'

test('a picture that the browser has kept from a page, and may not read, comes from its server', async () => {
  vi.stubGlobal('fetch', async (_address: string, { cache }: RequestInit) => {
    if (cache !== 'reload') throw new TypeError('Failed to fetch')
    return new Response('picture')
  })
  const { file } = await download('https://pictures.example.com/1.jpg')
  expect(await file?.text()).toBe('picture')
})
