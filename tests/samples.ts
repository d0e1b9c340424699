import { readdirSync } from 'node:fs'
import type { PagePath } from '@/app/pages'
import type { QueryValues } from '@/runtime/address'

/** What pages are opened with when all of them are tried; a page that needs nothing isn't listed. */
export const samples: Partial<Record<PagePath, QueryValues>> = {
  'pages/index/newsDetail': { id: 1 },
}

/** Every page that has been built. */
export const builtPages = readdirSync('src/pages', { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.vue'))
  .map((file) => `pages/${file.slice(0, -'.vue'.length).replaceAll('\\', '/')}` as PagePath)
