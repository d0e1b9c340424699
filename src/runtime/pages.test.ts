/*
 * Searches the text of the code in `src` and `server` for page paths, and fails with the file and
 * path of those that `pages` doesn't contain.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { pages } from './pages'

const isPage = (path: string) => pages.some((page) => page === path)
const isFolder = (path: string) => pages.some((page) => page.startsWith(`${path}/`))

test('all page paths in the code exist, also those that TypeScript doesn’t check', () => {
  const files = ['src', 'server'].flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => `${folder}/${file}`),
  )
  const codeFiles = files.filter((file) => /\.(vue|ts)$/.test(file) && !file.endsWith('.test.ts'))
  const usedPaths = codeFiles.flatMap((file) => {
    // The match ends in a word character, so `/pages/registration/${pageName}` gives the folder
    // `pages/registration`.
    const matches = readFileSync(file, 'utf8').matchAll(/\/(pages[\w/-]*\w)/g)
    return Array.from(matches, ([, path]) => ({ file, path: path! }))
  })
  // If the search found nothing, the check below would pass without testing anything.
  expect(usedPaths.length).toBeGreaterThan(300)
  // Also accept folders, because some code joins a folder and a variable: `/pages/registration/${pageName}`.
  expect(usedPaths.filter(({ path }) => !isPage(path) && !isFolder(path))).toEqual([])
})
