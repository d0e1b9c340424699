import type { PagePath } from '@/app/pages'
import type { QueryValues } from '@/runtime/address'

/** What pages are opened with when all of them are tried; a page that needs nothing isn't listed. */
export const samples: Partial<Record<PagePath, QueryValues>> = {
  'pages/index/newsDetail': { id: 1 },
}
